/*
 * Moves a strip of pages and keeps a bar of grids in step with it. A tap on a grid goes through
 * EventManage to NaviPanel.SwitchPage, and a swipe reaches the same method from DragEnd.
 * SwitchPage springs the strip and reports a changed page through switchPageAction, which
 * NaviBar.Wake points at SetPage to lay out the grids. The marker instead reads the strip's
 * position in each FixedStep. The page limits are held by both panel and bar and must agree.
 */
using Tessarn.Engine.Input;
using Tessarn.Engine.Tweens.Spare;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Ui.Drag;
using Tessarn.Game.Ui.Tweens;

namespace Tessarn.Game.Ui.Spare;

/// <summary>A strip of pages side by side that is swiped or flipped; page 0 stands in the middle.</summary>
public sealed class NaviPanel : NDragPanel
{
    const float SpringStrength = 15, NearPage = 0.3f;

    public float pageLength = 500;
    public int minPage = -2, maxPage = 2;
    public float dragFlipSpeed = 5;
    public Action<int>? switchPageAction;
    public int curPage;

    /// <summary>
    /// While curPage is still 0 this only springs the strip to the middle; switchPageAction is not
    /// called.
    /// </summary>
    public void Init() => SwitchPage(0);

    public void SwitchPage(int page)
    {
        if (page < minPage || page > maxPage || !target.IsAlive()) return;
        // Springs even when the page is unchanged, which is what brings a strip back after a short
        // drag. Page 2 at length 500 stands at X = -1000.
        SpringPosition.Begin(target.Object, target.LocalPosition with { X = -pageLength * page }, SpringStrength);
        if (page == curPage) return;
        curPage = page;
        switchPageAction?.Invoke(page);
    }

    /// <summary>Where the strip stands along the bar, 0 to 1.</summary>
    public float PageNaviPos => Math.Clamp((-target!.LocalPosition.X - pageLength * (minPage - 0.5f)) / (pageLength * (maxPage - minPage + 1)), 0, 1);

    public override void DragStart()
    {
        // A spring still running would pull the strip against the finger.
        if (target.OrNull()?.Object.Get<SpringPosition>() is { } spring) spring.Enabled = false;
        base.DragStart();
    }

    public override void DragEnd()
    {
        base.DragEnd();
        if (!target.IsAlive()) return;
        var page = curPage;
        var at = -target.LocalPosition.X / pageLength;
        // Speed decides before distance, and a strip moving right leads to the lower page. Without
        // speed, a strip at X = -680 with length 500 is at 1.36; from page 1 that is 0.36 away,
        // more than NearPage, so page 2 follows.
        if (MathF.Abs(lastDragSpeed.X) >= dragFlipSpeed) page += lastDragSpeed.X > 0 ? -1 : 1;
        else if (MathF.Abs(at - curPage) > NearPage) page += at > curPage ? 1 : -1;
        // SwitchPage ignores pages out of range, so without the clamp a flip past the end would
        // leave the strip where it was dropped.
        SwitchPage(Math.Clamp(page, minPage, maxPage));
    }
}

/// <summary>The bar above the strip: the present page's grid is wide and raised, and a marker follows the strip.</summary>
public sealed class NaviBar : ButtonInterface
{
    public NaviPanel naviPanel = null!;
    public Transform naviHighLight = null!;
    public float barCenterWidth = 150, defaultHeight = 80, barLength = 450;
    public int minPage = -2, maxPage = 2;
    public List<NaviGrid> naviGrids = [];

    protected override void Wake()
    {
        Action[] switches = [SwitchPage0, SwitchPage1, SwitchPage2, SwitchPage3, SwitchPage4];
        // Passing false replaces earlier actions, so the latest bar to wake owns these keys. Level
        // 0 is heard only while eventLevel is 0 or less.
        for (var i = 0; i < switches.Length; i++) EventManage.SetEvent("naviSelect" + i, switches[i], 0, false);
        naviPanel.switchPageAction = SetPage;
    }

    public override void procTouchUp(SceneObject n)
    {
        // Grid names count from 1 and event keys from 0: "NaviGrid1" runs "naviSelect0", which
        // goes to page -2.
        if (n.Name is ['N', 'a', 'v', 'i', 'G', 'r', 'i', 'd', >= '1' and <= '5' and var which])
            EventManage.ProcessEvent("naviSelect" + (which - '1'));
    }

    public void SwitchPage0() => naviPanel.SwitchPage(-2);
    public void SwitchPage1() => naviPanel.SwitchPage(-1);
    public void SwitchPage2() => naviPanel.SwitchPage(0);
    public void SwitchPage3() => naviPanel.SwitchPage(1);
    public void SwitchPage4() => naviPanel.SwitchPage(2);

    public void SetPage(int page)
    {
        // The layout needs exactly one grid for each page.
        if (page < minPage || page > maxPage || naviGrids.Count != maxPage - minPage + 1) return;
        var left = -barLength / 2;
        for (var i = 0; i < naviGrids.Count; i++)
        {
            var isCenter = i == page - minPage;
            // With the default sizes the centre takes 150 and the other four 75 each. For page 0
            // the grids then stand at -187.5, -112.5, 0, 112.5 and 187.5.
            var width = isCenter ? barCenterWidth : (barLength - barCenterWidth) / (maxPage - minPage);
            var place = naviGrids[i].gridSprite.Transform.LocalPosition with { X = left + width / 2 };
            naviGrids[i].SpringGrid(isCenter, place, new(width, defaultHeight), isCenter && page <= minPage, isCenter && page >= maxPage);
            left += width;
        }
    }

    protected override void FixedStep()
    {
        if (naviGrids.Count == 0) return;
        // The whole part is the grid and the fraction the place within it: page 0 of five gives
        // 0.5 * 5 = 2.5, the middle of grid 2.
        var at = naviPanel.PageNaviPos * (maxPage - minPage + 1);
        // At the far end the position is 1 and the index would be one past the last grid.
        var grid = Math.Min((int)at, naviGrids.Count - 1);
        var sprite = naviGrids[grid].gridSprite;
        // Uses the grid's present place and width, so the marker keeps up while the grids are
        // still springing.
        var left = sprite.Transform.LocalPosition.X - sprite.Width / 2;
        naviHighLight.LocalPosition = naviHighLight.LocalPosition with { X = left + Math.Clamp(at - grid, 0, 1) * sprite.Width };
    }
}

public sealed class NaviGrid : Component
{
    const NSpringTween.TweenType Spring = NSpringTween.TweenType.Spring;
    const float SpringTime = 0.5f;

    public Sprite gridSprite = null!, iconSprite = null!;
    public Label nameLabel = null!;
    public Transform leftArrow = null!, rightArrow = null!;

    public void SpringGrid(bool centerGrid, Vector3 posDest, Vector2 gridSize, bool closeLeft, bool closeRight)
    {
        NSpringPos.Begin(iconSprite.Transform, SpringTime, iconSprite.Transform.LocalPosition with { Y = centerGrid ? 30 : 0 }, Spring);
        nameLabel.Object.Active = centerGrid;
        ShowArrow(leftArrow, centerGrid && !closeLeft);
        ShowArrow(rightArrow, centerGrid && !closeRight);
        NSpringPos.Begin(gridSprite.Transform, SpringTime, posDest, Spring);
        NSpringSpriteSize.Begin(gridSprite.Transform, SpringTime, gridSize, Spring);
    }

    static void ShowArrow(Transform arrow, bool isShown)
    {
        // The arrow is activated before its own tweens are replayed; either tween may be missing.
        arrow.Object.Active = isShown;
        if (!isShown) return;
        arrow.Object.Get<NSpringScale>()?.Play();
        arrow.Object.Get<NSpringPos>()?.Play();
    }
}

/// <summary>Turns sideways drags on a page into drags of the strip; one that begins upwards stays with the page.</summary>
public sealed class NaviDrag : Component, ITouchTarget
{
    public enum DragDir { Wait, XAxis, YAxis }

    public NaviPanel naviPanel = null!;
    public Vector2 dragDis;
    public DragDir dirDrag;

    void ITouchTarget.Dragged(Touch touch)
    {
        dragDis += touch.Delta;
        if (dirDrag != DragDir.Wait) return;
        // The first Dragged call settles the direction for the whole touch, with a tie going to
        // XAxis. Later calls only add to dragDis until DragEnded resets both.
        dirDrag = MathF.Abs(dragDis.X) >= MathF.Abs(dragDis.Y) ? DragDir.XAxis : DragDir.YAxis;
        if (dirDrag == DragDir.XAxis) naviPanel.DragStart();
    }

    void ITouchTarget.DragEnded(Touch touch) => (dirDrag, dragDis) = (DragDir.Wait, default);
}
