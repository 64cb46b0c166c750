namespace Tessarn.Game.Ui.Spare;

/// <summary>Remembers which child a name led to, so that screens can look their widgets up as often as they like.</summary>
public static class TransPool
{
    static readonly Dictionary<string, TransChild> pools = [];
    static readonly TransChild global = new();

    public static Transform? FindChild(Transform? parent, string childName, string? pool)
    {
        if (string.IsNullOrEmpty(pool)) return global.FindChild(parent, childName);
        if (!pools.TryGetValue(pool, out var own)) pools[pool] = own = new();
        return own.FindChild(parent, childName);
    }

    public static void ClearPool(string pool) => pools.Remove(pool);
    public static void ClearGlobalPool() => global.Clear();
    public static void ClearAllPool() { pools.Clear(); global.Clear(); }
}

/// <summary>One pool: the children found so far, by the id of their parent.</summary>
public sealed class TransChild
{
    readonly Dictionary<int, ChildContainer> childs = [];

    public Transform? FindChild(Transform? parent, string? childName)
    {
        if (!parent.IsAlive() || string.IsNullOrEmpty(childName)) return null;
        AutoClear();
        if (!childs.TryGetValue(parent.Object.Id, out var container)) childs[parent.Object.Id] = container = new(parent);
        return container.Find(childName);
    }

    /// <summary>Drops one container whose parent is gone: pools shrink bit by bit as screens close.</summary>
    public void AutoClear()
    {
        foreach (var (id, container) in childs)
        {
            if (container.Root.IsAlive()) continue;
            childs.Remove(id);
            return;
        }
    }

    public void Clear() => childs.Clear();
}

/// <summary>The children of one parent by the name or path that was asked for.</summary>
public sealed class ChildContainer(Transform root)
{
    readonly Dictionary<string, Transform> childList = [];

    public Transform Root => root;

    public Transform? Find(string name)
    {
        if (childList.TryGetValue(name, out var known))
        {
            if (known.IsAlive()) return known;
            childList.Remove(name);
        }
        var found = root.Find(name);
        if (found != null) childList[name] = found;
        return found;
    }
}
