using Tessarn.Game.Services;
using Tessarn.Shared.Sim;

namespace Tessarn.Game.Battle.World;

/// <summary>How the ship burns, and how it goes down.</summary>
partial class ViewShipObj
{
    int lastHp;
    bool isBurnFire;
    float temptime, offsetY, offsetVel = 1, downVecSpeed, downTime;
    /// <summary>What the hull tilts about while it sinks, in its own axes.</summary>
    Vector3 downVec;
    SceneObject? tempDeathShip, downFx;

    /// <summary>Seconds until the sea puts out a sinking ship's fires.</summary>
    const float Awash = 3;
    /// <summary>Makes every hull go under in the same time, whatever its length.</summary>
    const float SinkingLength = 55;

    static bool IsHighQuality => GameConfig.GAME_SETTING == GameConfig.HI_DEVICE;

    /// <summary>Once a frame while the simulated ship is dead.</summary>
    public void RunDead()
    {
        isDeadShip = true;
        switch (state)
        {
            case ObjectState.ALIVE:
                foreach (var gun in cannon) gun.Reset();
                (state, temptime) = (ObjectState.APPEAR, 0);
                break;
            case ObjectState.APPEAR: BurnOut(); break;
            case ObjectState.SHIPDOWN: Sink(Stage.Current.Clock.Delta); break;
        }
    }

    void BurnOut()
    {
        shipUI?.UpdateBlood(0, phyShip.GetMaxHp(), true);
        if (IsHighQuality && tempDeathShip == null && PrefabManager.instance?.Create("death_ship", shipTrans) is { } smoke)
        {
            tempDeathShip = smoke;
            (smoke.Transform.LocalPosition, smoke.Transform.LocalRotation) = (new(0, GetLength() * 0.05f, 0), Quaternion.Identity);
            smoke.Get<ParticlesController>()?.SetEmit(true, false);
        }
        temptime += Stage.Current.Clock.Delta;
        if (temptime >= GameConfig.shipDeadDelay) BeginToSink();
    }

    void BeginToSink()
    {
        if (IsHighQuality) AudioTools.Instance.PlaySE("sank", body.Object, 0, false, 1, GameConfig.SEPLAYERTAG + phyShip.id);
        else if (isPlayer) AudioTools.Instance.PlaySE("sank");

        var random = Stage.Current.Random;
        var (sin, cos) = MathF.SinCos(random.NextSingle() * MathF.Tau);
        (downVec, downVecSpeed) = (new(cos, 0, sin), 2.5f + 2.5f * random.NextSingle());
        // Over its side a hull goes slowly, over bow or stern fast.
        offsetVel = (0.5f + 0.5f * MathF.Acos(MathF.Min(MathF.Abs(sin), 1)) / (MathF.PI / 2)) * GetLength() / SinkingLength;
        (offsetY, downTime) = (0, 0);
        phyShip.allowCreatePos = false;

        downFx = PrefabManager.instance?.Create("ship_down_water", shipTrans.Position with { Y = PrefabManager.SeaHeight }, Quaternion.Identity);
        if (downFx != null)
        {
            downFx.Transform.Forward = shipTrans.Forward with { Y = 0 };
            downFx.Transform.LocalScale = new(GetWidth() / 10, 1, GetLength() / 10);
        }
        state = ObjectState.SHIPDOWN;
        SetShipUI(false);
    }

    void Sink(float dt)
    {
        offsetY -= offsetVel * dt;
        shipTrans.Position += shipTrans.Up * (offsetY * dt);
        shipTrans.Rotation *= Quaternion.CreateFromAxisAngle(downVec, MathSP.DegreeToRadian(downVecSpeed * dt));
        var wasDry = downTime < Awash;
        downTime += dt;
        body.Founder(downTime);
        if (wasDry && downTime >= Awash)
        {
            tempDeathShip?.Get<ParticlesController>()?.SetEmit(false, false);
            body.Burning.StopBurn();
        }
        if (downTime < GameConfig.SHIP_DOWN_TIME) return;
        // The last smoke and foam outlive the hull.
        tempDeathShip?.Transform.SetParent(shipTrans.Parent);
        downFx?.GetBelow<ParticleSystem>()?.Stop();
        state = ObjectState.DEAD;
        SetActive(false);
    }

    void GiveBackEffects()
    {
        PrefabManager.instance?.Destory(tempDeathShip);
        PrefabManager.instance?.Destory(downFx);
        tempDeathShip = downFx = null;
    }

    /// <summary>The more a hull has taken the blacker it gets, and where it was hit just now it burns.</summary>
    void ShowWounds(int hp, int most)
    {
        var share = most > 0 ? Math.Clamp((float)hp / most, 0, 1) : 0;
        if (isPlayer && hp != lastHp)
        {
            lastHp = hp;
            body.Materials.SetShipBurn((1 - share) * 0.5f);
        }
        if (!isBurnFire || !IsHighQuality && !isPlayer) return;
        isBurnFire = false;
        body.Burning.BurnSet(share);
    }

    /// <summary>Something exploded on the ship.</summary>
    public void UpdateShipBurn() => isBurnFire |= !IsDead();
}
