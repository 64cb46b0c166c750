using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Tables;

namespace Tessarn.Shared.Sim;

public enum DiveStatus
{
    /// <summary>Under water.</summary>
    CAN_UP,
    /// <summary>At the surface.</summary>
    CAN_DOWN,
    UP_PROGRESS,
    DOWN_PROGRESS,
    NONE,
}

/// <summary>How the small map shows a ship.</summary>
public enum MapPointState { ReBorn, Dead, Stay }

/// <summary>The other half: what the server's events do to a ship. The client decides none of it.</summary>
partial class PhysicsShipObj
{
    /// <summary>The experience at which a captain rises a level.</summary>
    public static readonly int[] CAPTAIN_LVL_EXP = [100, 200, 300, 400, 500];
    /// <summary>Oxygen, in frames, without which a submarine stays up.</summary>
    public const int CAN_DIVE_DOWN_MIN_OXYGEN = 30;
    public const float DIVE_UP_LIMIT = 0, DIVE_DOWN_LIMIT = 30;

    public readonly List<EffectObject> effects = [];
    public int dropHp { get; private set; }
    public int currentExp { get; private set; }
    public float diveDepth { get; private set; }
    /// <summary>Depths that the presentation has not played yet, with the seconds to play them in.</summary>
    public Queue<Vector2> diveQueue { get; private set; } = new();
    public DiveStatus diveStatus { get; private set; } = DiveStatus.NONE;
    public int oxygenFrames { get; private set; }
    /// <summary>Counts the ship's lives and corrections, so that commands from before one are told apart.</summary>
    public uint section;
    public int killCount, deadCount, assistCount;
    /// <summary>Whether the last repair is to be seen.</summary>
    public bool needShowRehp = true;
    public MapPointState mapState { get; private set; } = MapPointState.Dead;
    /// <summary>Seconds until the ship returns; -1 while it sails.</summary>
    public int reBorn { get; private set; }
    int tempRebornFrame;
    public bool isFirstTime, disconnect;
    public readonly PB_TN_PlayerVoiceChat? playerVoice;

    public bool IsDead() => state == ObjectState.DEAD;
    public int GetMaxHp() => (int)(property.hp * GetCaptainShipAddition());
    public int GetCurrentHp() => GetMaxHp() - dropHp;

    /// <summary>A ship without points is still in play: it sinks when the server says so.</summary>
    public void KillHp(int h)
    {
        if (!IsDead()) Drop(h);
    }

    /// <summary>Returns what came back: nothing to a ship that is whole, or sunk.</summary>
    public int AddHp(int h, bool needShow)
    {
        if (IsDead()) return 0;
        var before = dropHp;
        needShowRehp = needShow;
        Drop(-h);
        return before - dropHp;
    }

    void Drop(int h) => dropHp = (int)Math.Clamp((long)dropHp + h, 0, GetMaxHp());

    /// <summary>Seconds that a full repair takes with this crew.</summary>
    public int GetRepair() => (int)((1 + GetCaptainCrewAddition() * (property.crewData.repair * -0.5f) * GameConfig.CREW_ADD_FACTOR) * property.repair);

    /// <summary>Seconds that a mount reloads with this crew. Aircraft that fly far take twice as long.</summary>
    public float GetReload(CannonProperty gun, bool isFarFlight) => gun.GetGunType() switch
    {
        GUN_TYPE.GUN_SUB_GUN => gun.coolDown,
        GUN_TYPE.GUN_TORPEDO => WithCrew(gun, property.crewData.torpedo_reload),
        GUN_TYPE.GUN_PLANE => WithCrew(gun, property.crewData.plane_reload) * (isFarFlight ? 2 : 1),
        _ => WithCrew(gun, property.crewData.gun_reload),
    };

    float WithCrew(CannonProperty gun, int skill) => gun.coolDown * (skill * -0.33333334f * GetCaptainCrewAddition() * GameConfig.CREW_ADD_FACTOR + 1);

    /// <summary>The same in steps, by which the game and the server count.</summary>
    public int GetReloadFrames(CannonProperty gun, bool isFarFlight) => (int)(GetReload(gun, isFarFlight) * GameConfig.PHYSIC_FRAME);

    public int GetCaptainLevel()
    {
        var level = 0;
        while (level < CAPTAIN_LVL_EXP.Length && currentExp >= CAPTAIN_LVL_EXP[level]) level++;
        return level;
    }

    public void SetExp(int exp) => currentExp = Math.Min(exp, CAPTAIN_LVL_EXP[^1]);

    /// <summary>The way to the next level, 0 to 1.</summary>
    public float GetCaptainExpPercent()
    {
        var level = GetCaptainLevel();
        if (level == CAPTAIN_LVL_EXP.Length) return 1;
        var from = level == 0 ? 0 : CAPTAIN_LVL_EXP[level - 1];
        return (float)(currentExp - from) / (CAPTAIN_LVL_EXP[level] - from);
    }

    public float GetCaptainShipAddition() => CaptainAddition(GetCaptainLevel());
    public float GetCaptainCrewAddition() => CaptainAddition(GetCaptainLevel());
    public static float CaptainAddition(int level) => level >= 2 && level <= CAPTAIN_LVL_EXP.Length ? 1 + 0.05f * (level - 1) : 1;

    public bool HasSkill(string skill) => ShipProperty.HasSkill(property.basePro.weapon, skill);
    public bool CheckHasDiveSkill() => property.dives;
    /// <summary>All under water: out of reach of guns, and heard rather than seen.</summary>
    public bool IsSubmerged => CheckHasDiveSkill() && diveStatus == DiveStatus.CAN_UP;
    /// <summary>High enough to use its guns.</summary>
    public bool IsAtSurface => !CheckHasDiveSkill() || diveStatus == DiveStatus.CAN_DOWN;
    public int GetMaxOxygenByFrame() => property.oxygen * GameConfig.PHYSIC_FRAME;

    public void AddEffect(PB_TN_SC_PlayerEffect eff)
    {
        var running = effects.Find(e => e.effect.type == eff.type);
        if (running != null) running.ChangeState(eff);
        else effects.Add(running = new(eff, this));
        if (eff.type != EFFECT_TYPE.EFFECT_DIVING) return;
        diveDepth = running.diveDepth;
        diveStatus = running.GetDiveState();
        diveQueue = new([new(diveDepth, 0)]);
    }

    public void RunEff(float dt)
    {
        if (IsDead()) return;
        for (var i = 0; i < effects.Count;)
        {
            var effect = effects[i];
            var dives = effect.effect.type == EFFECT_TYPE.EFFECT_DIVING;
            effect.Update();
            if (dives) diveQueue.Enqueue(new(diveDepth = effect.diveDepth, dt));
            if (!effect.IsOver()) { i++; continue; }
            if (dives) diveStatus = effect.GetDiveState();
            effects.RemoveAt(i);
        }
    }

    /// <summary>Air comes back three times as fast as it goes.</summary>
    public void ShowOxygen()
    {
        if (!CheckHasDiveSkill()) return;
        if (IsAtSurface) oxygenFrames = Math.Min(oxygenFrames + 3, GetMaxOxygenByFrame());
        else if (oxygenFrames > 0) oxygenFrames--;
    }

    /// <summary>Puts the ship into play, or says when it will be.</summary>
    public bool Active(PB_TN_SC_DynamicPlayerInfo inf)
    {
        dropHp = (int)inf.drop_hp;
        SetExp((int)inf.exp);
        section = inf.section;
        if (killCount == 0) killCount = (int)inf.kill_cnt;
        if (deadCount == 0) deadCount = (int)inf.dead_cnt;
        assistCount = (int)inf.assist_cnt;
        oxygenFrames = inf.oxygen_frames;
        diveQueue = new();
        diveDepth = inf.diving_depth;
        diveStatus = inf.diving_depth == 0 ? DiveStatus.CAN_DOWN : DiveStatus.CAN_UP;
        effects.Clear();
        foreach (var effect in inf.effect_players) AddEffect(effect);

        if (inf.ms != null) SetMoveState(inf.ms);
        if (GetCurrentHp() <= 0)
        {
            SetDead((int)inf.reborn_frames / GameConfig.PHYSIC_FRAME);
            return false;
        }
        reBorn = -1;
        allowCreatePos = needShowRehp = true;
        box2d.bodyDef.active = true;
        shipPosQueue!.Clear();
        box2d.ResetVelocity();
        state = ObjectState.ALIVE;
        mapState = MapPointState.ReBorn;
        return true;
    }

    public void SetDead(int rebornSecs)
    {
        mapState = MapPointState.Dead;
        state = ObjectState.DEAD;
        reBorn = rebornSecs;
        tempRebornFrame = 0;
    }

    /// <summary>Counts a sunk ship's time. Once it goes under it is in nobody's way, on every machine from the same step on.</summary>
    public void RunReBorn()
    {
        if (!IsDead()) return;
        tempRebornFrame++;
        if (tempRebornFrame % GameConfig.PHYSIC_FRAME == 0) reBorn--;
        if (tempRebornFrame == (int)(GameConfig.shipDeadDelay * GameConfig.PHYSIC_FRAME)) box2d.bodyDef.active = allowCreatePos = false;
    }

    public void UpdateTargetingState() => validTarget = !IsDead() && !IsSubmerged;
}
