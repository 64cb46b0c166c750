/*
 * Fills the fleet list and decides where a touch on a card leads. RefreshItemChoose goes through
 * the kinds, RefreshGridShip lays out the cards of one kind, and RefreshCell ties each card to
 * Choose, which shows the ship or opens the yard. That pass writes cells and guideBuildIndex;
 * ShowToBuild, ShowBuildGuide and ShowGuided read them, so the list must be filled before they
 * run. ForwardSpecialPos sets where the list stands when the tab opens.
 */
using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Ui;

namespace Tessarn.Game.Lobby.Ships;

// The fleet: a section for each kind of ship.
public sealed partial class ShipModule
{
    const int PerLine = 4;
    /// <summary>
    /// FrameHeight holds one line of cards, and each further line adds LineHeight.
    /// </summary>
    const float FrameHeight = 334, LineHeight = 267;

    public Table gridQuality = null!;
    public ScrollView scrollQuality = null!;
    public EventTrigger btnToBuild = null!;
    public Label labelToBuild = null!;
    /// <summary>On a card the hand points at the mark that tells what to do, and leaves the name alone.</summary>
    static readonly Vector3 guidePlace = new(144, -78, 0);
    /// <summary>
    /// Filled by RefreshGridShip. A refresh replaces the entry, so it points at the card that shows
    /// the ship now.
    /// </summary>
    readonly Dictionary<int, ShipCell> cells = [];
    /// <summary>The ship that the hand wants built.</summary>
    int guideBuildIndex = -1;

    public void RefreshItemChoose()
    {
        // PutGuide does nothing while a hand is shown, so the old one has to go before the cards
        // can claim it again.
        HideItemGuide();
        var kinds = ShipOutsideDB.shipOutside!.viewShip;
        for (var i = 0; i < kinds.Count; i++)
        {
            var section = ChildAt(gridQuality.Transform, i, "ItemShipQuality").Transform;
            var kind = ShipOutsideDB.shipOutside.shipsCategory[kinds[i]];
            section.Child<Sprite>("SpriteKind").SpriteName = kind.img;
            section.Child<Label>("LabelQuality").SetText(kind.name);
            var grid = section.Child<Grid>("GridShip");
            RefreshGridShip(grid, kinds[i]);
            // Counts the cards, so it has to follow RefreshGridShip. Whole-number division gives
            // 334 for none to four cards, 601 for five to eight and 868 for nine.
            section.Child<Sprite>("SpriteFrame").Height = FrameHeight + LineHeight * ((Math.Max(grid.Transform.ChildCount, 1) - 1) / PerLine);
        }
        gridQuality.Reposition();
        ShowToBuild();
    }

    /// <summary>A ship that can be built stands beside the list, however far down that has it.</summary>
    void ShowToBuild()
    {
        // The fallback is -1 because 0 is a valid ship index; a plain default could not be told
        // from the first ship.
        var ship = cells.Keys.FirstOrDefault(static ship => ShipStatus(ship) == CanBuild, -1);
        btnToBuild.Object.Active = ship >= 0;
        if (ship < 0) return;
        labelToBuild.SetText(ShipName(ship));
        BtnBindChangeEvent(btnToBuild, () => Choose(ship, CanBuild));
    }

    void RefreshGridShip(Grid gridShip, int category)
    {
        var table = ShipOutsideDB.shipOutside!.shipsBase;
        // A missing list of ids counts as empty. The sort is stable, so ships of equal quality
        // keep the order of useShipIds.
        var ships = (Owner.useShipIds ?? []).Where(ship => table[ship].category == category).OrderBy(ship => table[ship].quality).ToList();
        for (var i = 0; i < ships.Count; i++)
        {
            var made = ChildAt(gridShip.Transform, i, "ItemShipChoose");
            made.Name = table[ships[i]].name;
            // The card is entered in cells before it is drawn, and is drawn with the ship's
            // present status whether it is new or used again.
            RefreshCell(cells[ships[i]] = made.Get<ShipCell>()!, ships[i]);
        }
        gridShip.Reposition();
    }

    /// <summary>What stands there is used again.</summary>
    static SceneObject ChildAt(Transform list, int place, string template) => place < list.ChildCount
        ? list.GetChild(place).Object
        : ResourceLoader.CreateAndInitObject("RerodeviPrefab/" + template, list)!;

    void RefreshCell(ShipCell cell, int ship)
    {
        var status = ShipStatus(ship);
        cell.Show(ship, Owner.dock.ships[ship], status);
        // The touch acts on the status read here, not on a fresh one, so the list has to be
        // refreshed when the fleet changes.
        BtnBindScrollItemEvent(cell.spriteBg, cell.spriteSelect, () => Choose(ship, status));
        // Tests the same conditions as PutGuide below and must come first: once the hand is shown,
        // isGuideShow would hide which card received it.
        if (status == CanBuild && LearnsBuild && !isGuideShow) guideBuildIndex = ship;
        PutGuide(cell, guidePlace, status switch { CanBuild => LearnsBuild, CanEnhance => LearnsEnhance, CanUpgrade => LearnsUpgrade, _ => false });
    }

    void Choose(int ship, int status)
    {
        // Statuses are ordered: above CanBuild the ship has a page of its own, while CanBuild and
        // anything lower open the yard.
        if (status > CanBuild) { ShowShip(ship); return; }
        // The hand would lie over the popup. ShowBuildGuide puts it back if the yard closes
        // without a new ship.
        if (LearnsBuild) HideItemGuide();
        OpenOverTab<BuildPop>("PopBuild")?.Show(masterControl, ship, ShowBuildGuide);
    }

    /// <summary>The yard has closed.</summary>
    public void ShowBuildGuide(int s_index, bool hasBuild)
    {
        if (!this.IsAlive()) return;
        if (hasBuild)
        {
            // Reset before BuildShipAnimation, whose refresh of the list may name the next ship to
            // build; done afterwards it would wipe that out.
            guideBuildIndex = -1;
            BuildShipAnimation(s_index);
        }
        else if (guideBuildIndex >= 0) PutGuide(cells[guideBuildIndex], guidePlace, LearnsBuild);
    }

    /// <summary>The first visit shows how long the list is; later ones begin where the hand points.</summary>
    IEnumerator<Wait> ForwardSpecialPos()
    {
        yield return Wait.FrameEnd;
        yield return Wait.FrameEnd;
        // The sections are arranged before the list is moved, because ShowGuided measures the
        // distance between their positions.
        gridQuality.Reposition();
        scrollQuality.Value = 0;
        yield return Wait.FrameEnd;
        if (IsLearnt(GameConfig.GUIDE_SCROLL))
        {
            ShowGuided();
            yield break;
        }
        // Jumps to the end, rests for a second and runs back at 1.5 a second, which takes about
        // 2/3 of a second.
        scrollQuality.Value = 1;
        yield return Wait.Seconds(1);
        while (scrollQuality.Value > 0)
        {
            scrollQuality.Value -= 1.5f * Clock.Delta;
            yield return Wait.FrameEnd;
        }
        // Reported only after the whole run, so a visit that is broken off shows it again next
        // time.
        Owner.FinishLesson(GameConfig.GUIDE_SCROLL);
    }

    /// <summary>Scrolls to the ship that the hand wants built.</summary>
    void ShowGuided()
    {
        if (!isGuideShow || guideBuildIndex < 0 || !LearnsBuild) return;
        // Two steps up: from the card to its grid, and from the grid to its section.
        var section = cells[guideBuildIndex].Transform.Parent!.Parent!;
        // Y falls further down the list. With the first section at 0 and this one at -601 the
        // distance is 601; if the range is only 500, the list stops at 500.
        scrollQuality.Position = Math.Min(gridQuality.Transform.GetChild(0).LocalPosition.Y - section.LocalPosition.Y, scrollQuality.Range);
    }
}

/// <summary>A ship in the list, with what there is to do for it.</summary>
public sealed class ShipCell : Component
{
    static readonly Color isReady = new(1, 0.933f, 0.518f);

    public EventTrigger spriteBg = null!;
    public Transform spriteSelect = null!;
    public SceneObject spriteBuild = null!, spriteUpgrade = null!, spriteMax = null!, spriteCan = null!, veil = null!, spritePack = null!;
    public Sprite spriteProp = null!;
    public Label labelProp = null!;

    /// <param name="status">As <see cref="BasePanel.ShipStatus"/> tells it.</param>
    public void Show(int index, Ship ship, int status)
    {
        // The marks follow from the order of the statuses. Up to CanBuild the build mark shows,
        // with spriteCan at CanBuild itself and the veil below it; above that, the ship gets the
        // upgrade mark or, at AtTop, the one for the maximum.
        spriteBg.Object.Get<ShipCard>()!.Show(index, ship.level, ship.active);
        spritePack.Active = ship.CheckShipHasPack();
        spriteBuild.Active = status <= BasePanel.CanBuild;
        spriteCan.Active = status == BasePanel.CanBuild;
        veil.Active = status < BasePanel.CanBuild;
        spriteUpgrade.Active = status is BasePanel.CanEnhance or BasePanel.CanUpgrade;
        spriteMax.Active = status == BasePanel.AtTop;
        spriteProp.Color = labelProp.Color = status == BasePanel.CanBuild ? isReady : Color.White;
        // The status itself is the number in front of the stroke.
        labelProp.Text = $"{BasePanel.Digits(status)}/4";
    }
}
