using Tessarn.Shared.Protocol.Records;

namespace Tessarn.Shared.Sim;

/// <summary>The airport mode: two airports and a clock.</summary>
public sealed class AirportModeObj : IModeObject<PB_TN_SC_Airport>
{
    public uint id { get; }
    public readonly AirportObj team1Airport, team2Airport;
    public int curFrame { get; private set; }
    public int maxFrame { get; private set; }

    public AirportModeObj(PB_TN_SC_Airport info)
    {
        id = info.id;
        team1Airport = new(info.team1_id, TEAM_TYPE.TEAM_1, new(info.team1_pos_x, info.team1_pos_y), info);
        team2Airport = new(info.team2_id, TEAM_TYPE.TEAM_2, new(info.team2_pos_x, info.team2_pos_y), info);
        Refresh(info);
    }

    public void Refresh(PB_TN_SC_Airport info)
        => (curFrame, maxFrame, team1Airport.hp, team2Airport.hp) = (info.cur_frame, info.max_frame, info.team1_hp, info.team2_hp);

    public void Update(int remoteFrame)
    {
        team1Airport.Update(remoteFrame);
        team2Airport.Update(remoteFrame);
        curFrame = Math.Min(curFrame + 1, maxFrame);
    }

    public int GetRemainingFrame() => maxFrame - curFrame;
    /// <summary>The airport in whose circle a place lies.</summary>
    public AirportObj? AirportAt(Vector2 place)
        => Vector2.Distance(team1Airport.GetPos(), place) < AirportObj.HIT_CIRCLE ? team1Airport
        : Vector2.Distance(team2Airport.GetPos(), place) < AirportObj.HIT_CIRCLE ? team2Airport : null;

    public AirportObj? GetAirportById(uint id) => id == team1Airport.id ? team1Airport : id == team2Airport.id ? team2Airport : null;
}

/// <summary>What the scene shows of an airport.</summary>
public interface IAirportView
{
    /// <summary>Where the anti-air guns stand in the scene.</summary>
    IReadOnlyList<Vector3> aaGunPoses { get; }
}

/// <summary>An airport: a structure to be shot at, which repairs itself and starts aircraft.</summary>
public sealed class AirportObj : TargetableObj
{
    public const float HIT_CIRCLE = 35;
    /// <summary>From its middle. Its guns stand well outside of that.</summary>
    public const float AirGunReach = GameConfig.AntiAirReach + HIT_CIRCLE / 2;
    const int RepairFrames = 50;

    public readonly int maxHp;
    readonly int repair;
    public int hp;
    public IAirportView? view;
    double aaCoolTime = double.NegativeInfinity;

    public AirportObj(uint id, TEAM_TYPE team, Vector2 position, PB_TN_SC_Airport info) : base(team, false, TargetType.TARGETTYPE_STRUCTURE)
    {
        this.id = id;
        (maxHp, repair) = (info.max_hp, info.repair);
        box2d = new(HIT_CIRCLE, this);
        box2d.SetTransform1(position, 0);
    }

    /// <summary>What has fallen to half its points is only repaired up to half.</summary>
    public void Update(int remoteFrame)
    {
        if (remoteFrame % RepairFrames == 0) hp = Math.Min(hp + repair, hp > maxHp / 2 ? maxHp : maxHp / 2);
        validTarget = true;
    }

    public int GetAirportHPPercent() => (int)MathF.Ceiling(MathSP.Share(hp * 100f, maxHp));

    /// <summary>A gun that may fire at an aircraft now, or none while the last one cools.</summary>
    public bool GetRandomAirGun(out Vector3 pos)
    {
        pos = default;
        var now = Stage.Current.Clock.Time;
        if (view is not { aaGunPoses: { Count: > 0 } guns } || now - aaCoolTime < GameConfig.AirGunInterval) return false;
        aaCoolTime = now;
        pos = guns[Stage.Current.Random.Next(guns.Count)];
        return true;
    }
}
