using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Ui.Tweens;

namespace Tessarn.Game.Ui.Drag;

/// <summary>
/// A long vertical list under the finger: it keeps a record for every row, glides on after a throw and springs back from
/// beyond its ends. The lists that derive from it make the rows and show those in view.
/// </summary>
public abstract class NYScrollDragPanel<TRow, TMessage> : NDragPanel, ITouchTarget where TRow : class
{
    List<TRow>? _boxes;
    /// <summary>Length of all rows laid out so far.</summary>
    protected int _curLength;
    /// <summary>Refuses drags while everything fits into the view.</summary>
    public bool draginFit = true;
    /// <summary>Frames the list; without another it is the panel beside the list itself.</summary>
    public Panel clipPanel { get => field ??= Object.Get<Panel>()!; set; } = null!;
    public float dragAcer = 100;
    /// <summary>Length of what stands above the first row.</summary>
    public int baseLength;
    /// <summary>Room above and below every row.</summary>
    public int offset = 10;
    bool _isBottom = true, _isTop = true;

    public List<TRow> boxes => _boxes ??= [];
    public int curLength => _curLength;
    public int finalLength => _curLength + baseLength;
    public virtual bool isBottom { get => _isBottom; set => _isBottom = value; }
    public virtual bool isTop { get => _isTop; set => _isTop = value; }

    protected float ViewHeight => clipPanel.ClipRegion.W;
    /// <summary>The content's place when its first row is at the top of the view.</summary>
    public float TopY => ViewHeight * 0.5f + clipPanel.ClipOffset.Y + clipPanel.ClipRegion.Y;
    public float BottomY => Math.Max(TopY, finalLength - ViewHeight * 0.5f + clipPanel.ClipOffset.Y + clipPanel.ClipRegion.Y + offset);

    public virtual void Add(List<TMessage> messages)
    {
        foreach (var message in messages)
            if (message != null && GenerateBox(message) is { } row) boxes.Add(row);
    }

    public virtual void Refresh(List<TMessage> messages) { }

    public virtual void Insert(TMessage message, int index)
    {
        if (index < 0) return;
        var isLast = index >= boxes.Count;
        if ((isLast ? GenerateBox(message) : InsertGenerateBox(message, index)) is not { } row) return;
        boxes.Insert(isLast ? boxes.Count : index, row);
    }

    public virtual void Remove(int start, int count) { }

    public virtual void Clear()
    {
        boxes.Clear();
        _curLength = 0;
    }

    public virtual void Replace() { }
    protected virtual TRow? GenerateBox(TMessage message) => null;
    protected virtual TRow? InsertGenerateBox(TMessage message, int index) => null;

    public void ResetToTop()
    {
        Halt();
        if (target.IsAlive()) target.LocalPosition = target.LocalPosition with { Y = TopY };
    }

    bool ITouchTarget.Scrolled(float steps)
    {
        if (!target.IsAlive() || draginFit && ViewHeight > finalLength) return false;
        var at = target.LocalPosition;
        // Turning on while it still moves goes on from where it is bound for.
        var from = target.Object.Get<NSpringPos>() is { isPlay: true } moving ? moving.to.Y : at.Y;
        Settle(at, Math.Clamp(from - steps * ScrollView.WheelStep, TopY, BottomY));
        return true;
    }

    public override void DragStart()
    {
        if (draginFit && ViewHeight > finalLength) return;
        base.DragStart();
    }

    public override void DragEnd()
    {
        base.DragEnd();
        if (!target.IsAlive()) return;
        var (top, bottom) = (TopY, BottomY);
        var at = target.LocalPosition;
        var goal = at.Y < top ? top : at.Y > bottom ? bottom : Math.Clamp(at.Y + dragAmount.Y * lastDragSpeed.Y * dragAcer, top, bottom);
        Settle(at, goal);
    }

    protected void Settle(Vector3 at, float goal)
    {
        isBottom = goal == BottomY;
        isTop = goal == TopY;
        NSpringPos.Begin(target!, MathF.Abs(goal - at.Y) > ViewHeight ? 0.5f : 0.2f, at with { Y = goal }, NSpringTween.TweenType.EaseOut);
    }
}

/// <summary>One row of a list: its message, its place, and its box while it is in view.</summary>
public abstract class CommonNYScrollBase<TBox, TMessage> where TBox : Component
{
    public TBox? baseBox;
    public TMessage baseMsg;
    /// <summary>The row's middle inside the content; rows run downwards.</summary>
    public Vector3 position;
    public int height;
    /// <summary>The row's span, measured down from the top of the content.</summary>
    public float minpos, maxpos;

    protected CommonNYScrollBase(TMessage message, Vector3 position, int height)
    {
        baseMsg = message;
        this.height = height;
        Measure(position);
    }

    public virtual void Refresh() { }

    public virtual void SetPos(Vector3 position)
    {
        Measure(position);
        if (baseBox.IsAlive()) baseBox.Transform.LocalPosition = position;
    }

    public int GetHeight() => height;
    public Vector3 GetPos() => position;
    public bool shouldShow(float up, float bottom) => !(maxpos < up || bottom < minpos);

    void Measure(Vector3 at)
    {
        position = at;
        maxpos = height * 0.5f - at.Y;
        minpos = maxpos - height;
    }
}
