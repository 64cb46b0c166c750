/*
 * Hands out scene objects by template name and takes them back for reuse. Spawn prefers an
 * instance waiting in the name's pool and makes one only when none is left; Despawn finds the pool
 * through homes and puts the instance back, inactive, under this component. Waiting and Out
 * together give a pool's size, which Step holds against CullAbove where CullDespawned is set. Wake
 * reads Preload, so the string has to be set before it runs.
 */
namespace Tessarn.Game.Battle.World;

/// <summary>Keeps objects that come and go many times a minute: released ones wait, hidden, for the next use.</summary>
public sealed class SpawnPool : Component
{
    /// <summary>One template's instances.</summary>
    public sealed class PrefabPool
    {
        internal readonly Stack<SceneObject> Waiting = [];
        internal int Out;
        internal double NextCull;

        public int PreloadAmount, CullAbove = int.MaxValue, CullMaxPerPass = 5;
        public float CullDelay = 10;
        public bool CullDespawned;
    }

    public const string Folder = "Prefab/Effects/";
    /// <summary>Names with how many instances are made in advance: "Bullet:24 Explosion_1:6".</summary>
    public string Preload = "";

    readonly Dictionary<string, PrefabPool> pools = [];
    readonly Dictionary<SceneObject, PrefabPool> homes = [];

    public IReadOnlyDictionary<string, PrefabPool> Pools => pools;

    protected override void Wake()
    {
        foreach (var entry in Preload.Split(' ', StringSplitOptions.RemoveEmptyEntries))
        {
            var colon = entry.IndexOf(':');
            // An entry without a colon throws here. Of two entries with the same name the later
            // one wins.
            pools[entry[..colon]] = new() { PreloadAmount = int.Parse(entry.AsSpan(colon + 1), System.Globalization.CultureInfo.InvariantCulture) };
        }
        foreach (var (name, pool) in pools)
            for (var i = 0; i < pool.PreloadAmount; i++)
                if (Make(name, pool) is { } made) Keep(made, pool);
    }

    /// <summary>An instance that looks as its last user left it. Null when there is no such template.</summary>
    public SceneObject? Spawn(string name, Transform? parent)
    {
        if (!pools.TryGetValue(name, out var pool)) pools[name] = pool = new();
        // Passes over popped instances that OrNull turns into null; an empty stack ends the
        // search, and Make takes over.
        SceneObject? found = null;
        while (found == null && pool.Waiting.TryPop(out var waiting)) found = waiting.OrNull();
        found ??= Make(name, pool);
        if (found == null) return null;
        // Counted only once there is an instance, so a name without a template leaves the pool's
        // size alone.
        pool.Out++;
        found.Transform.SetParent(parent, false);
        found.Active = true;
        return found;
    }

    SceneObject? Make(string name, PrefabPool pool)
    {
        if (ResourceLoader.CreateAndInitObject(Folder + name, null) is not { } made) return null;
        made.Active = false;
        homes[made] = pool;
        return made;
    }

    /// <summary>Takes an instance back. What came from elsewhere is destroyed.</summary>
    public void Despawn(SceneObject it)
    {
        if (!homes.TryGetValue(it, out var pool))
        {
            it.Destroy();
            return;
        }
        // A second release is ignored, or the stack would hold the object twice and hand it to two
        // users. Being inactive is not proof enough, as a user may have hidden it while it was
        // out.
        if (!it.Active && pool.Waiting.Contains(it)) return;
        pool.Out--;
        Keep(it, pool);
    }

    void Keep(SceneObject it, PrefabPool pool)
    {
        it.Active = false;
        it.Transform.SetParent(Transform, false);
        pool.Waiting.Push(it);
    }

    protected override void Step()
    {
        foreach (var pool in pools.Values)
        {
            // With CullAbove at 10, 8 out and 9 waiting, a pass destroys 5 and the next, 10
            // seconds later, the last 2. Instances in use count towards the size but are not
            // culled.
            if (!pool.CullDespawned || pool.Waiting.Count + pool.Out <= pool.CullAbove || Clock.Time < pool.NextCull) continue;
            pool.NextCull = Clock.Time + pool.CullDelay;
            for (var i = 0; i < pool.CullMaxPerPass && pool.Waiting.Count + pool.Out > pool.CullAbove && pool.Waiting.TryPop(out var surplus); i++)
            {
                homes.Remove(surplus);
                surplus.Destroy();
            }
        }
    }

    public void Clear()
    {
        // Goes by homes and not by the stacks, so instances still in use are destroyed too.
        foreach (var it in homes.Keys) if (it.IsAlive()) it.Destroy();
        homes.Clear();
        pools.Clear();
    }
}
