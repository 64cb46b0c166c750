using System.Numerics;

namespace Tessarn.Engine.Widgets.Spare;

/// <summary>
/// Shows a long list with as many rows as it has children: those that leave the view at one end come in at the other.
/// Real indices run from 0 downwards.
/// </summary>
public sealed class WrapList : Component, IContent
{
    public float ItemSize = 100;
    /// <summary>How many entries the list has, in view or not.</summary>
    public int Count;
    /// <summary>Fills a row: its object, its place among the children, its real index (0, -1, -2 …).</summary>
    public Action<Transform, int, int>? OnFill;
    ScrollView? view;
    Transform[] rows = [];
    /// <summary>The entry that stands in each row.</summary>
    int?[] shown = [];
    float? lastPosition;

    public Vector2 ContentSize => new(0, Count * ItemSize);

    protected internal override void Wake()
    {
        view = Object.GetAbove<ScrollView>();
        rows = [.. Transform.Children];
        Refresh();
    }

    /// <summary>Fills all rows anew.</summary>
    public void Refresh()
    {
        shown = new int?[rows.Length];
        lastPosition = null;
        Follow();
    }

    protected internal override void LateStep() => Follow();

    void Follow()
    {
        var position = view?.Position ?? 0;
        if (rows.Length == 0 || position == lastPosition) return;
        lastPosition = position;
        // The rows in hand stand around what is in view, one of them before it.
        var first = Math.Clamp((int)(position / ItemSize) - 1, 0, Math.Max(0, Count - rows.Length));
        for (var i = 0; i < rows.Length; i++)
        {
            var entry = first + i;
            // An entry keeps its row while it is in view.
            var row = entry % rows.Length;
            var isThere = entry < Count;
            rows[row].Object.Active = isThere;
            if (!isThere || shown[row] == entry) continue;
            shown[row] = entry;
            rows[row].LocalPosition = new(0, -entry * ItemSize, 0);
            OnFill?.Invoke(rows[row], row, -entry);
        }
    }
}
