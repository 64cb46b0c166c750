using System.Numerics;
using Tessarn.Shared.Protocol;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;

namespace Tessarn.Harbour.Battle.Judges.Modes;

/// <summary>A record that decides something, packed for the players and as it is for the battle's own world.</summary>
sealed record Decision(NetPacket Packet, BattleRecord Body)
{
    public static Decision Of<T>(T record) where T : BattleRecord, new() => new(NetPacket.Build(record), record);
}

/// <summary>
/// What a battle is about. The mode's object lives in the shared simulation and goes on by itself; these rules look at it
/// after each frame and tell everybody when its course changes.
/// </summary>
abstract class ModeRules(Fight fight) : IJudge
{
    /// <summary>So long nobody can take what the battle is about. Its state has to be LOCK meanwhile: otherwise this time stands still.</summary>
    public const int LockFrames = 200;
    protected const int RopeFrames = 60;
    /// <summary>Even an unchanged course is told again now and then.</summary>
    const int RepeatFrames = 50;

    protected readonly Fight Fight = fight;

    public static ModeRules Of(GAME_MODE mode, Fight fight) => mode switch
    {
        GAME_MODE.GM_Teamdeath => new Deathmatch(fight),
        GAME_MODE.GM_CapturePoint => new Capture(fight),
        GAME_MODE.GM_Guide => new Training(fight),
        GAME_MODE.GM_Escort => new Escort(fight),
        GAME_MODE.GM_Assault => new Assault(fight),
        GAME_MODE.GM_Airport => new Airports(fight),
        _ => throw new ArgumentOutOfRangeException(nameof(mode), mode, "A battle without rules"),
    };

    public abstract int TotalFrames { get; }
    /// <summary>Where a team's ships are needed, and how near; null when only the enemy matters.</summary>
    public virtual (Vector2 At, float Radius)? Objective(TEAM_TYPE team) => null;
    /// <summary>What a team may fire at besides ships.</summary>
    public virtual Vector2? Structure(TEAM_TYPE team) => null;
    /// <summary>Who has won when the time is over.</summary>
    public abstract TEAM_TYPE WinnerAtTheEnd();
    /// <summary>Two figures whose order tells the winner.</summary>
    public abstract (uint Team1, uint Team2) Scores(TEAM_TYPE winner);

    public virtual void Begin() { if (Make(Fight.FirstFrame) is { } first) Fight.Tell(first); }

    /// <summary>The mode as it stands, for whoever comes between two frames; null before there is anything to be seen of it.</summary>
    public Decision? Tell(int frame)
    {
        Follow();
        return Make(frame);
    }

    /// <summary>Takes over how far the mode's object has gone by itself.</summary>
    protected virtual void Follow() { }
    protected abstract Decision? Make(int frame);
    /// <summary>
    /// Looks at the world and settles the mode's course. True when it is another one than before: what isn't compared for that reaches the
    /// players only when the course is told again.
    /// </summary>
    protected abstract bool Judge(int frame);

    public virtual void Decide(int frame)
    {
        if (frame == Fight.FirstFrame) return;
        Follow();
        if ((Judge(frame) || frame % RepeatFrames == 0) && Make(frame) is { } record) Fight.Tell(record);
    }

    /// <summary>What a hit takes, when the mode wants it otherwise.</summary>
    public virtual int Harm(Seat victim, GUN_TYPE type, int points) => points;

    /// <summary>Seconds until a sunk ship sails again.</summary>
    public virtual int ReturnSeconds(TEAM_TYPE team) => 12;
    public virtual PB_TN_MoveState Berth(Seat seat, int frame) => Casualties.Berth(Fight, seat, frame);
    public virtual void OnSunk(Seat victim, Seat? killer, int frame) { }

    /// <summary>A shell or bomb that met no ship.</summary>
    public virtual void Strike(TEAM_TYPE team, Seat? by, Vector2 at, GUN_TYPE type, float points, int frame) { }
    public virtual PB_TN_SC_HittedPlayer? StrikeStructure(Seat by, object? struck, GUN_TYPE type, float points, int frame) => null;
    /// <summary>Whether bombs of a team have a target here that is no ship.</summary>
    public virtual bool IsStructure(TEAM_TYPE team, Vector2 at) => false;
    /// <summary>What shoots at a team's aircraft here, besides ships.</summary>
    public virtual uint? AirGuns(TEAM_TYPE team, Vector2 at) => null;

    /// <summary>Ships of a team at the surface within a circle. They are credited with being there.</summary>
    protected int Count(TEAM_TYPE team, Vector2 at, float radius, bool attacks)
    {
        var count = 0;
        foreach (var seat in Fight.Seats)
        {
            if (seat.Team != team || seat.Body.IsDead() || seat.Body.IsSubmerged || Vector2.Distance(seat.Body.GetPos(), at) > radius) continue;
            count++;
            seat.Tally.Experience += 0.2f;
            if (attacks) seat.Tally.Capture += 0.3f;
            else seat.Tally.Contain += 0.3f;
        }
        return count;
    }

    /// <summary>When the time is over the attackers may go on as long as one of them is there; alone, the rope burns down.</summary>
    protected static bool RopeIsOut(bool areThere, int full, ref int left, ref bool isHeld)
    {
        var isStarted = !isHeld;
        isHeld = areThere;
        if (left > 0) return false;
        if (isStarted && !areThere) return true;
        left = full;
        return false;
    }

    /// <summary>A circle that the map's outline names.</summary>
    protected static MapPlace Place(Fight fight, string name) => fight.Outline.places.Find(p => p.Name == name) is { Name: not null } place
        ? place : throw new InvalidDataException($"mapSVG/{fight.Map.svg}.svg has no circle \"{name}\"");

    protected static TEAM_TYPE Ahead(int one, int two) => one == two ? TEAM_TYPE.TEAM_NEUTRAL : one > two ? TEAM_TYPE.TEAM_1 : TEAM_TYPE.TEAM_2;
    public static TEAM_TYPE Against(TEAM_TYPE team) => team == TEAM_TYPE.TEAM_1 ? TEAM_TYPE.TEAM_2 : TEAM_TYPE.TEAM_1;
}
