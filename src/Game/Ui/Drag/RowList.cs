using System.Runtime.InteropServices;

namespace Tessarn.Game.Ui.Drag;

/// <summary>
/// A drag-scroll list that owns boxes only for the rows in view. Boxes that leave it are dressed anew for those that come,
/// so ten thousand rows cost no more than fifty.
/// </summary>
public abstract class RowList<TRow, TBox, TMessage> : NYScrollDragPanel<TRow, TMessage>
    where TRow : CommonNYScrollBase<TBox, TMessage>
    where TBox : Component
{
    /// <summary>Where boxes wait, far outside the view: hiding and showing them would cost memory each time.</summary>
    static readonly Vector3 aside = new(0, 1_000_000, 0);

    readonly Stack<TBox> spare = new();
    readonly List<TRow> shown = [];
    (float Y, float Top, float Height)? shownAt;

    protected abstract TBox MakeBox(Transform parent);
    protected abstract void Dress(TBox box, TRow row);

    /// <summary>Where the next row's middle stands, for a row of this height; the list grows by it.</summary>
    protected Vector3 Place(int height)
    {
        var at = new Vector3(0, -finalLength - height * 0.5f - offset, 0);
        _curLength += height + 2 * offset;
        return at;
    }

    public override void Add(List<TMessage> messages)
    {
        base.Add(messages);
        RefreshView();
    }

    public override void Insert(TMessage message, int index)
    {
        base.Insert(message, index);
        RefreshView();
    }

    public override void Clear()
    {
        foreach (var row in shown) Release(row);
        shown.Clear();
        base.Clear();
        RefreshView();
    }

    /// <summary>Looks again at which rows are in view, though nothing was scrolled.</summary>
    public void RefreshView() => shownAt = null;

    protected override void LateStep()
    {
        if (!target.IsAlive()) return;
        var view = (target.LocalPosition.Y, TopY, clipPanel.ClipRegion.W);
        if (view == shownAt) return;
        shownAt = view;
        var up = view.Y - view.TopY;
        var bottom = up + view.W;
        for (var i = shown.Count - 1; i >= 0; i--)
        {
            if (shown[i].shouldShow(up, bottom)) continue;
            Release(shown[i]);
            shown.RemoveAt(i);
        }
        for (var i = FirstBelow(up); i < boxes.Count && boxes[i].minpos <= bottom; i++)
        {
            var row = boxes[i];
            if (row.baseBox != null) continue;
            row.baseBox = spare.Count > 0 ? spare.Pop() : MakeBox(target);
            row.baseBox.Transform.LocalPosition = row.position;
            Dress(row.baseBox, row);
            shown.Add(row);
        }
    }

    void Release(TRow row)
    {
        if (!row.baseBox.IsAlive()) return;
        row.baseBox.Transform.LocalPosition = aside;
        spare.Push(row.baseBox);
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
