namespace Tessarn.Game.Ui.Drag;

/// <summary>A row of an <see cref="EntryList"/>: the entry, and how it is shown.</summary>
public sealed class EntryRow(object entry, EntryList.Kind? kind, Vector3 position) : CommonNYScrollBase<EntryBox, object>(entry, position, kind?.Height ?? 0)
{
    public EntryList.Kind? Kind => kind;
}

public sealed class EntryBox : Component;

/// <summary>
/// A long list of anything. Tell once how each type of entry is shown, then hand over the entries:
/// <code>
/// listRank.Show&lt;RankInfo&gt;("RerodeviPrefab/ItemRank", 105, ShowRank);
/// listRank.Fill(ranks);
/// listRank.JumpTo(own);
/// </code>
/// It stands on a panel with a clip region. Its entries count from 0 in <c>boxes</c>.
/// </summary>
public sealed class EntryList : RowList<EntryRow, EntryBox, object>
{
    public sealed record Kind(string Template, int Height, Action<Transform, object> Write);

    readonly Dictionary<Type, Kind> kinds = [];

    public EntryList() => offset = 0;

    /// <param name="template">The row's template; its middle stands in the middle of the row.</param>
    /// <param name="height">From one row to the next, the gap between them included.</param>
    /// <param name="write">Writes an entry into a row, which may have shown another one before.</param>
    public void Show<T>(string template, int height, Action<Transform, T> write) where T : notnull =>
        kinds[typeof(T)] = new(template, height, (row, entry) => write(row, (T)entry));

    /// <summary>Begins anew at the top with these entries.</summary>
    public void Fill(IEnumerable<object> entries)
    {
        Clear();
        Append(entries);
        ResetToTop();
    }

    public void Append(IEnumerable<object> entries) => Add([.. entries]);

    /// <summary>Where an entry stands; -1 when it is not in the list.</summary>
    public int IndexOf(object entry) => boxes.FindIndex(row => Equals(row.baseMsg, entry));

    protected override EntryRow GenerateBox(object entry)
    {
        var kind = kinds.GetValueOrDefault(entry.GetType());
        if (kind == null) Object.Report($"{Object} wasn't told how to show a {entry.GetType().Name}");
        return new(entry, kind, Place(kind?.Height ?? 0));
    }

    protected override string? KindOf(EntryRow row) => row.Kind?.Template;
    protected override void Dress(EntryBox box, EntryRow row) => row.Kind!.Write(box.Transform, row.baseMsg);
}
