using Tessarn.Shared.Protocol.Records;

namespace Tessarn.Game.Battle.World;

/// <summary>Told where something ended: the record, whether it was the own ship's, and the height.</summary>
public delegate void ExplosionReport(PB_TN_SC_Explosion explosion, bool isSelf, float height);

/// <summary>The battle's short-lived things by name.</summary>
public sealed class PrefabManager : Component
{
    /// <summary>Just over the water, so that what lies there is seen.</summary>
    public const float SeaHeight = 0.1f;

    public static PrefabManager? instance;
    public SpawnPool? sp;

    protected override void Wake()
    {
        instance = this;
        sp ??= Object.GetOrAdd<SpawnPool>();
        foreach (var pool in sp.Pools.Values)
            if (pool.PreloadAmount > 0) (pool.CullAbove, pool.CullDelay, pool.CullMaxPerPass, pool.CullDespawned) = (pool.PreloadAmount, 10, 5, true);
    }

    protected override void Destroyed() { if (instance == this) instance = null; }

    public SceneObject? Create(string name, Transform? tf) => sp?.Spawn(name, tf);

    public SceneObject? Create(string name, Vector3 pos, Quaternion rot)
    {
        if (Create(name, null) is not { } made) return null;
        (made.Transform.Position, made.Transform.Rotation) = (pos, rot);
        return made;
    }

    /// <summary>Gives an object back, wherever it hangs.</summary>
    public void Destory(SceneObject? obj) { if (obj.IsAlive()) sp?.Despawn(obj); }

    public void Dis()
    {
        MoveDestroyer.Clear();
        sp?.Clear();
        instance = null;
    }

    internal static PB_TN_SC_Explosion ExplosionAt(Vector3 place, GUN_TYPE type) => new() { x = place.X, y = place.Z, type = type };
    /// <summary>A shell that bursts at an aircraft does so at its height, everything else at the water.</summary>
    internal static float HeightOf(Vector3 place, GUN_TYPE type) => type == GUN_TYPE.GUN_AIR_DEFENSE ? place.Y : SeaHeight;
}

/// <summary>Carries things from one point to another in a given time and releases them there: bombs and falling aircraft.</summary>
public static class MoveDestroyer
{
    sealed class MoveDestroyerOption
    {
        public SceneObject? desTrans;
        public Vector3 desFrom, desTo;
        public float desTime, desCount;
        public GUN_TYPE type;
        public ExplosionReport? desAction;
    }

    static readonly List<MoveDestroyerOption> _destroyers = [];

    public static void AddDestroyer(SceneObject? trans, float t, Vector3 from, Vector3 to, GUN_TYPE GType, ExplosionReport? cb) =>
        _destroyers.Add(new() { desTrans = trans, desTime = trans == null ? 0 : t, desFrom = from, desTo = to, type = GType, desAction = cb });

    public static void Refresh(float dt) => _destroyers.RemoveAll(move => HasEnded(move, dt));

    static bool HasEnded(MoveDestroyerOption move, float dt)
    {
        if (!move.desTrans.IsAlive()) return true;
        move.desCount += dt;
        var isOver = move.desCount >= move.desTime;
        var share = isOver ? 1 : Math.Clamp(move.desCount / move.desTime, 0, 1);
        move.desTrans.Transform.Position = Vector3.Lerp(move.desFrom, move.desTo, share);
        if (!isOver) return false;
        move.desAction?.Invoke(PrefabManager.ExplosionAt(move.desTo, move.type), false, PrefabManager.HeightOf(move.desTo, move.type));
        PrefabManager.instance?.Destory(move.desTrans);
        return true;
    }

    /// <summary>Drops whatever is on its way, without a bang.</summary>
    public static void Clear()
    {
        foreach (var move in _destroyers) PrefabManager.instance?.Destory(move.desTrans);
        _destroyers.Clear();
    }
}

/// <summary>Gives a pooled effect back once its last particle has died.</summary>
public sealed class AutoDead : Component
{
    public ParticleSystem? ps;
    public bool needCheck;

    protected override void Wake() => ps ??= Object.GetBelow<ParticleSystem>();

    protected override void Step()
    {
        if (ps == null) return;
        if (!ps.IsOver)
        {
            needCheck = true;
            return;
        }
        if (!needCheck) return;
        needCheck = false;
        PrefabManager.instance?.Destory(Object);
    }
}
