namespace Tessarn.Game.Battle.World;

/// <summary>Paints a ship by its damage, and marks one that lies under water.</summary>
public sealed class ShipMatController : Component
{
    /// <summary>Stays on the surface above the hull, whatever the hull's depth.</summary>
    public Transform? subRender;
    List<Model>? _mats;

    List<Model> mats => _mats ??= Object.AllBelow<Model>(hiddenToo: false);

    public void SetMatColor(Color color) { if (subRender?.Object.GetBelow<SeaMark>() is { } mark) mark.Color = color; }
    public void SwitchSubRender(bool active) { if (subRender != null) subRender.Object.Active = active; }

    /// <summary>From clean to burnt out.</summary>
    public void SetShipBurn(float intensity) { foreach (var model in mats) model.Soot = Math.Clamp(intensity, 0, 1); }

    protected override void LateStep()
    {
        if (subRender != null) subRender.Position = new(Transform.Position.X, PrefabManager.SeaHeight, Transform.Position.Z);
    }
}

/// <summary>Switches particles that belong together.</summary>
public sealed class ParticlesController : Component
{
    public List<ParticleBase> psList = [];

    protected override void Wake() { if (psList.Count == 0) psList = Object.AllBelow<ParticleBase>(); }

    public void SetEmit(bool b, bool isPlayer) { foreach (var particles in psList) particles.EmitSet(b, isPlayer); }
}

/// <summary>Particles that other ships do without on a slow machine.</summary>
public sealed class ParticleBase : Component
{
    public ParticleSystem? ps;

    protected override void Wake() => ps ??= Object.Get<ParticleSystem>();

    public void EmitSet(bool b, bool isPlayer)
    {
        if (GameConfig.GAME_SETTING == GameConfig.HI_DEVICE || isPlayer)
        {
            Loop(b);
            return;
        }
        if (!ps.IsAlive()) return;
        ps.Object.Destroy();
        ps = null;
    }

    public void Loop(bool b)
    {
        if (!ps.IsAlive() || b == ps.IsPlaying) return;
        if (!b)
        {
            ps.Stop();
            return;
        }
        ps.IsLooping = true;
        ps.Play();
    }
}

/// <summary>Burns for a while after a hit on a ship that has lost half of its points.</summary>
public sealed class ShipBurnEmitSys : Component
{
    public ParticleSystem? pSysFire, pSysGlow, pSysSmoke;
    public float burnTime = 10;
    public float burnCount;

    IEnumerable<ParticleSystem> All => new[] { pSysFire, pSysGlow, pSysSmoke }.OfType<ParticleSystem>();

    public void BurnSet(float hpRate)
    {
        if (hpRate > 0.5f) return;
        burnCount = 0;
        PlayBurn();
    }

    public void PlayBurn()
    {
        foreach (var particles in All)
        {
            particles.IsLooping = true;
            if (!particles.IsPlaying) particles.Play();
        }
    }

    public void StopBurn()
    {
        foreach (var particles in All) particles.Stop();
    }

    protected override void Step()
    {
        if (pSysFire is not { IsPlaying: true }) return;
        burnCount += Clock.Delta;
        if (burnCount < burnTime) return;
        burnCount = 0;
        StopBurn();
    }
}
