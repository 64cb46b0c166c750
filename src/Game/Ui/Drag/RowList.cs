using System.Runtime.InteropServices;
using Tessarn.Engine.Widgets;

namespace Tessarn.Game.Ui.Drag;

/// <summary>
/// A drag-scroll list that owns boxes only for the rows in view, of several kinds if need be. Boxes that leave it are dressed
/// anew for rows that come, so ten thousand rows cost no more than fifty.
/// </summary>
public abstract class RowList<TRow, TBox, TMessage> : NYScrollDragPanel<TRow, TMessage>
    where TRow : CommonNYScrollBase<TBox, TMessage>
    where TBox : Component, new()
{
    /// <summary>Where boxes wait, far outside the view: hiding and showing them would cost memory each time.</summary>
    static readonly Vector3 aside = new(0, 1_000_000, 0);

    /// <summary>Stands beside the list and tells what of it is in view.</summary>
    public Slider? bar;
    readonly Dictionary<string, Stack<TBox>> spare = [];
    readonly List<(TRow Row, string Kind)> shown = [];
    (float Y, float Top, float Height, float Length)? shownAt;

    protected RowList() => dragAmount = Vector2.UnitY;

    protected override void Wake()
    {
        target ??= (Transform.ChildCount > 0 ? Transform.GetChild(0).Object : new SceneObject("Content", Transform)).Transform;
        clipPanel.Clips = true;
        clipPanel.Object.GetOrAdd<BoxCollider>();
        clipPanel.Object.GetOrAdd<NDragView>().yPanel = this;
        bar?.onChange.Add(FollowBar);
    }

    /// <summary>The template of a row's box; null for a row that is only a place in the list.</summary>
    protected abstract string? KindOf(TRow row);
    protected abstract void Dress(TBox box, TRow row);

    /// <summary>Makes a box under the content. Drags on any part of it scroll the list.</summary>
    protected virtual TBox MakeBox(string kind)
    {
        var made = ResourceLoader.CreateAndInitObject(kind, target)!;
        foreach (var collider in made.AllBelow<BoxCollider>()) collider.Object.GetOrAdd<NDragView>().yPanel = this;
        return made.GetOrAdd<TBox>();
    }

    /// <summary>Where the next row's middle stands, for a row of this height; the list grows by it. A row of no height takes no room.</summary>
    protected Vector3 Place(int height)
    {
        var at = new Vector3(0, -finalLength - Room(height) * 0.5f, 0);
        _curLength += Room(height);
        return at;
    }

    int Room(int height) => height > 0 ? height + 2 * offset : 0;

    public override void Add(List<TMessage> messages)
    {
        base.Add(messages);
        RefreshView();
    }

    protected override TRow? InsertGenerateBox(TMessage message, int index) => GenerateBox(message);

    public override void Insert(TMessage message, int index)
    {
        base.Insert(message, index);
        Arrange(index);
    }

    public override void Remove(int start, int count)
    {
        start = Math.Clamp(start, 0, boxes.Count);
        count = Math.Clamp(count, 0, boxes.Count - start);
        foreach (var row in boxes.GetRange(start, count)) Release(row);
        boxes.RemoveRange(start, count);
        Arrange(start);
    }

    /// <summary>Another message takes a row's place, with a row of its own kind and height.</summary>
    public void Replace(int index, TMessage message)
    {
        Release(boxes[index]);
        if (GenerateBox(message) is { } row) boxes[index] = row;
        else boxes.RemoveAt(index);
        Arrange(index);
    }

    public override void Clear()
    {
        while (shown.Count > 0) ReleaseShown(shown.Count - 1);
        base.Clear();
        RefreshView();
    }

    /// <summary>The row's message has changed: it is shown anew if it is in view.</summary>
    public void Redraw(int index)
    {
        if (boxes[index] is { baseBox: { } box } row) Dress(box, row);
    }

    /// <summary>Brings a row into view: to its top (0), its middle (0.5) or its end (1), as far as the list goes.</summary>
    public void JumpTo(int index, float share = 0.5f, bool glides = false)
    {
        if (index < 0 || index >= boxes.Count) return;
        var row = boxes[index];
        GoTo(TopY + row.minpos - offset - (ViewHeight - Room(row.height)) * share, glides);
    }

    public void JumpToEnd(bool glides = false) => GoTo(BottomY, glides);

    void GoTo(float y, bool glides)
    {
        if (!target.IsAlive()) return;
        Halt();
        y = Math.Clamp(y, TopY, BottomY);
        if (glides) Settle(target.LocalPosition, y);
        else (target.LocalPosition, isBottom, isTop) = (target.LocalPosition with { Y = y }, y == BottomY, y == TopY);
    }

    /// <summary>
    /// Gives the rows from this one on their places.
    /// What one reads stays where it is, unless the list has become too short for it.
    /// </summary>
    void Arrange(int from)
    {
        var reading = target.IsAlive() && target.LocalPosition.Y > TopY ? boxes.Find(static row => row.baseBox != null) : null;
        var before = reading?.position.Y;
        float end = baseLength;
        for (var i = 0; i < boxes.Count; i++)
        {
            var row = boxes[i];
            if (i >= from) row.SetPos(row.position with { Y = -end - Room(row.height) * 0.5f });
            end += Room(row.height);
        }
        _curLength = (int)end - baseLength;
        RefreshView();
        if (!target.IsAlive()) return;
        var at = target.LocalPosition.Y;
        var goal = reading == null ? at : at + before!.Value - reading.position.Y;
        // A list that glides goes on when nothing has moved under it.
        if (goal != at || at > BottomY) GoTo(goal, glides: false);
    }

    /// <summary>Looks again at which rows are in view, though nothing was scrolled.</summary>
    public void RefreshView() => shownAt = null;

    protected override void LateStep()
    {
        if (!target.IsAlive()) return;
        var view = (target.LocalPosition.Y, TopY, ViewHeight, (float)finalLength);
        if (view == shownAt) return;
        shownAt = view;
        bar?.Tell(view.Y - view.TopY, BottomY - view.TopY, view.ViewHeight);
        var up = view.Y - view.TopY;
        var bottom = up + view.ViewHeight;
        for (var i = shown.Count - 1; i >= 0; i--)
            if (!shown[i].Row.shouldShow(up, bottom)) ReleaseShown(i);
        for (var i = FirstBelow(up); i < boxes.Count && boxes[i].minpos <= bottom; i++)
        {
            var row = boxes[i];
            if (row.baseBox != null || KindOf(row) is not { } kind) continue;
            row.baseBox = spare.TryGetValue(kind, out var idle) && idle.Count > 0 ? idle.Pop() : MakeBox(kind);
            row.baseBox.Transform.LocalPosition = row.position;
            Dress(row.baseBox, row);
            shown.Add((row, kind));
        }
    }

    void FollowBar()
    {
        Halt();
        if (target.IsAlive()) target.LocalPosition = target.LocalPosition with { Y = TopY + bar!.Value * (BottomY - TopY) };
    }

    void Release(TRow row) { if (shown.FindIndex(one => one.Row == row) is >= 0 and var index) ReleaseShown(index); }

    void ReleaseShown(int index)
    {
        var (row, kind) = shown[index];
        shown.RemoveAt(index);
        if (row.baseBox.IsAlive())
        {
            row.baseBox.Transform.LocalPosition = aside;
            if (!spare.TryGetValue(kind, out var idle)) spare[kind] = idle = new();
            idle.Push(row.baseBox);
        }
        row.baseBox = null;
    }

    /// <summary>Rows stand in order, so the first in view is found by halves.</summary>
    int FirstBelow(float up)
    {
        var rows = CollectionsMarshal.AsSpan(boxes);
        var (low, high) = (0, rows.Length);
        while (low < high)
        {
            var middle = (low + high) / 2;
            if (rows[middle].maxpos < up) low = middle + 1;
            else high = middle;
        }
        return low;
    }
}
