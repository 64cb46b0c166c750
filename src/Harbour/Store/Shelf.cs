using System.Runtime.InteropServices;
using System.Security.Cryptography;

namespace Tessarn.Harbour.Store;

/// <summary>A record that the server keeps: found by its id, stored as the JSON of its fields.</summary>
public interface IRecord
{
    string Id { get; }
}

/// <summary>Takes part in the saving of a command's changes.</summary>
interface IShelf
{
    void Collect(List<(string Kind, string Id, string? Data)> changes);
    void Settle();
    void Revert(Store store);
}

/// <summary>All records of one kind, in memory. Whoever changes one opens it, so that it is saved or put back afterwards.</summary>
public sealed class Shelf<T> : IShelf where T : class, IRecord
{
    readonly string kind;
    readonly Dictionary<string, T> records = [];
    /// <summary>Checksums of what the store has: the texts themselves would take as much memory again.</summary>
    readonly Dictionary<string, UInt128> saved = [];
    readonly HashSet<string> open = [];

    public Shelf(string kind, Store store)
    {
        this.kind = kind;
        foreach (var (id, data) in store.ReadAll(kind))
        {
            records[id] = JSON.toClass<T>(data);
            saved[id] = Sum(data);
        }
    }

    static UInt128 Sum(string? data) => data == null ? 0 : MemoryMarshal.Read<UInt128>(SHA256.HashData(MemoryMarshal.AsBytes(data.AsSpan())));

    public IReadOnlyCollection<T> All => records.Values;

    /// <summary>For reading only.</summary>
    public T? Find(string? id) => id != null ? records.GetValueOrDefault(id) : null;

    public T? Open(string? id) => Find(id) is { } record ? Open(record) : null;

    /// <summary>A record is good for one command: a refusal puts another in its place, and what the old one is told would be lost.</summary>
    public T Open(T record)
    {
        if (records.TryGetValue(record.Id, out var kept) && kept != record)
            throw new InvalidOperationException($"The {kind} {record.Id} was found in an earlier command: find it anew by its id");
        open.Add(record.Id);
        return record;
    }

    public T Add(T record)
    {
        records.Add(record.Id, record);
        return Open(record);
    }

    public void Remove(string id)
    {
        records.Remove(id);
        open.Add(id);
    }

    void IShelf.Collect(List<(string Kind, string Id, string? Data)> changes)
    {
        foreach (var id in open)
        {
            var data = records.TryGetValue(id, out var record) ? JSON.Dump(record, skipNull: true) : null;
            var sum = Sum(data);
            if (sum == saved.GetValueOrDefault(id)) continue;
            changes.Add((kind, id, data));
            if (data == null) saved.Remove(id);
            else saved[id] = sum;
        }
    }

    void IShelf.Settle() => open.Clear();

    void IShelf.Revert(Store store)
    {
        foreach (var id in open)
            if (store.Read(kind, id) is { } data)
            {
                records[id] = JSON.toClass<T>(data);
                saved[id] = Sum(data);
            }
            else
            {
                records.Remove(id);
                saved.Remove(id);
            }
        open.Clear();
    }
}
