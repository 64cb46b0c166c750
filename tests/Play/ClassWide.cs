using System.Collections;
using System.Reflection;
using Tessarn.Game.Flow;
using Tessarn.Shared.Base;
using Tessarn.Shared.Tables;

namespace Tessarn.Tests.Play;

/// <summary>
/// Everything that the game keeps class-wide, as it was before the first game of this process: each test (<see cref="PlayTest"/>)
/// and each game puts it back, so that no flag of one is left for the next.
/// </summary>
static class ClassWide
{
    /// <summary>The servers of this process read them too.</summary>
    static readonly Type[] tables = [typeof(ShipDB), typeof(GameDB), typeof(CrewDB), typeof(PassDB)];

    static readonly List<(FieldInfo Field, object? Value)> start = [.. Floors.All.SelectMany(static floor => floor.GetTypes())
        .Where(static type => !type.ContainsGenericParameters && !type.Name.Contains('<') && !tables.Contains(type))
        .SelectMany(static type => type.GetFields(BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly))
        .Where(static field => !field.IsLiteral && !field.IsDefined(typeof(ThreadStaticAttribute)))
        .Select(static field => (field, Copy(field.GetValue(null))))];

    public static void Reset()
    {
        Singletons.Forget();
        foreach (var (field, value) in start)
            if (!field.IsInitOnly) field.SetValue(null, Copy(value));
            else if (value is IList { IsFixedSize: false, IsReadOnly: false } items && field.GetValue(null) is IList list) Refill(items, list);
            else if (value is IDictionary { IsReadOnly: false } entries && field.GetValue(null) is IDictionary map)
            {
                map.Clear();
                foreach (DictionaryEntry entry in entries) map.Add(entry.Key, entry.Value);
            }
        Game.Ui.Spare.TransPool.ClearAllPool();
    }

    static void Refill(IList from, IList to)
    {
        to.Clear();
        foreach (var item in from) to.Add(item);
    }

    /// <summary>A list or map changes in place: what is kept must be one of its own.</summary>
    static object? Copy(object? value)
    {
        if (value is not (IList { IsFixedSize: false } or IDictionary { IsReadOnly: false })) return value;
        if (value.GetType().GetConstructor([value.GetType()]) is { } copy) return copy.Invoke([value]);
        return value is IList { IsReadOnly: false } list && value.GetType().GetConstructor([]) != null ? Filled(list) : value;
    }

    static object Filled(IList list)
    {
        var copy = (IList)Activator.CreateInstance(list.GetType())!;
        Refill(list, copy);
        return copy;
    }
}
