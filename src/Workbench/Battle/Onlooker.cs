using System.Globalization;
using System.Numerics;
using Tessarn.Game.Battle.Hud;
using Tessarn.Game.Battle.Hud.Modes;
using Tessarn.Game.Battle.Session;
using Tessarn.Game.Battle.World;
using Tessarn.Game.Flow;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;

namespace Tessarn.Workbench.Battle;

/// <param name="Jerk">The longest step of a ship between two frames, as a multiple of what its speed allows.</param>
/// <param name="Hud">Frames in which a number on the interface was not the server's.</param>
/// <param name="Where">Which ship that was, and when.</param>
sealed record Impression(int Fps, double Jerk, int Hud, int Frames, string Where);

/// <summary>Sits beside a player through a whole battle: do ships move smoothly, and does the interface tell the truth?</summary>
sealed class Onlooker(SampleGame sample)
{
    /// <summary>A ship that hardly moves may still be put right by a hand's breadth.</summary>
    const int Lag = 2;
    const float LeastSpeed = 2, Memory = 0.5f;
    const float LongestBattle = 2700;

    readonly Dictionary<int, (int Life, string Task)> truth = [];
    readonly Dictionary<ViewShipObj, (Vector3 Place, Queue<float> Speeds)> seen = [];
    double jerk;
    string where = "";
    int wrong, frames;
    bool hasTask;

    public static Impression Watch(MatchOptions options, int fps)
    {
        using var sample = new SampleGame(options.Account, options.Mode.ToString(CultureInfo.InvariantCulture), fps, options.Delay, seed: options.Seed);
        if (!sample.Arrive()) throw new InvalidOperationException("The player never came to the battle");
        return new Onlooker(sample).Watch(fps);
    }

    Impression Watch(int fps)
    {
        var captain = new Captain(sample.Game);
        sample.Game.PlayUntil(() =>
        {
            captain.Play();
            if (GameCore.Instance.GetGameBattle() is { state: BattleState.RUN_GAME, remoteWorld: { } world } battle) Look(battle, world, 1f / fps);
            return GameCore.Instance.battle?.state is BattleState.TO_OVER or BattleState.END or null;
        }, LongestBattle);
        if (sample.Game.Faults is [var fault, ..]) throw new InvalidOperationException(fault);
        if (!hasTask) throw new InvalidOperationException("No panel at the top of the screen told what the battle is about");
        return new(fps, Math.Round(jerk, 2), wrong, frames, where);
    }

    void Look(GameBattle battle, RemoteWorld world, float frameTime)
    {
        var server = sample.Fight;
        truth[server.Frame] = Numbers(server.World, server.World.GetShipById(world.selfShip.id)!);
        frames++;
        if (battle.batUI is BatUISource hud && Shown(hud) is { } shown)
        {
            hasTask = true;
            if (world.frame > Lag && !IsTrue(world.frame, shown)) wrong++;
        }
        foreach (var ship in world.ships)
        {
            if (ship.viewObj is not ViewShipObj twin) continue;
            if (twin.state != ObjectState.ALIVE || ship.IsDead()) { seen.Remove(twin); continue; }
            var place = twin.shipTrans.Position with { Y = 0 };
            var (last, speeds) = seen.GetValueOrDefault(twin, (place, []));
            // What is seen lies a moment back: a ship that has just run aground still glides up to it.
            speeds.Enqueue(MathF.Max(ship.GetLinearSpeed(), LeastSpeed));
            if (speeds.Count > Memory / frameTime) speeds.Dequeue();
            var step = Vector3.Distance(place, last) / (speeds.Max() * frameTime);
            if (step > jerk) (jerk, where) = (step, $"ship {ship.id} in frame {world.frame} from {last} to {place}");
            seen[twin] = (place, speeds);
        }
    }

    /// <summary>The interface is written ten times a second: it may still show the frame before, or two when they came at once.</summary>
    bool IsTrue(int frame, (int Life, string Task) shown)
    {
        var recent = Enumerable.Range(frame - Lag, Lag + 1).Where(truth.ContainsKey).Select(f => truth[f]).ToList();
        return recent.Exists(it => it.Life == shown.Life) && recent.Exists(it => it.Task == shown.Task);
    }

    /// <summary>What has to be on the screen, from the server's own records.</summary>
    static (int Life, string Task) Numbers(RemoteWorld world, PhysicsShipObj own)
    {
        var isFirst = own.team == TEAM_TYPE.TEAM_1;
        (T, T) Sides<T>(T first, T second) => isFirst ? (first, second) : (second, first);
        object? mode = world switch
        {
            { teamdeathObjs: [var match, ..] } => Sides(match.team1Score, match.team2Score),
            { foothodObjs: [var point, ..] } => point.lockFrame > 0 ? "" : Sides(Percent(point.GetTeam1ScorePer()), Percent(point.GetTeam2ScorePer())),
            { payloadObj: [var ship, ..] } => ship.lockFrame > 0 ? ModePanel.FrameToTime(ship.lockFrame) : ModePanel.FrameToTime(ship.leftFrame),
            { assaultPointObjs: [var point, ..] } => (ModePanel.FrameToTime(point.lockFrames > 0 ? point.lockFrames : point.leftFrames), point.assaultPlayerCount),
            { airportModeObjs: [var airports, ..] } => Sides(airports.team1Airport.GetAirportHPPercent(), airports.team2Airport.GetAirportHPPercent()),
            _ => null,
        };
        return (own.IsDead() ? 0 : own.GetCurrentHp(), $"{mode}");
    }

    static string Percent(float share) => share < 0.01f ? "" : (int)(share * 100) + "%";

    /// <summary>What is on the screen; null while the battle's task is not shown yet.</summary>
    static (int Life, string Task)? Shown(BatUISource hud)
    {
        object? mode =
            hud.tdmTrans.Object.IsActive ? (int.Parse(hud.tdmTrans.tdmTeamScoreLable.Text, CultureInfo.InvariantCulture), int.Parse(hud.tdmTrans.tdmOpponentScoreLable.Text, CultureInfo.InvariantCulture))
            : hud.foothTrans.Object.IsActive ? hud.foothTrans.foothIcon.SpriteName == "CapLock" ? "" : (hud.foothTrans.foothSelfPer.Text, hud.foothTrans.foothEmyPer.Text)
            : hud.escortTrans.Object.IsActive ? hud.escortTrans.escortLockIcon.Active ? hud.escortTrans.escortLockTime.Text : hud.escortTrans.escortTime.Text
            : hud.assaultTrans.Object.IsActive ? (hud.assaultTrans.time.Text, int.Parse(hud.assaultTrans.count.Text, CultureInfo.InvariantCulture))
            : hud.airportTrans.Object.IsActive ? (int.Parse(hud.airportTrans.myAirportHP.Text, CultureInfo.InvariantCulture), int.Parse(hud.airportTrans.otherAirportHP.Text, CultureInfo.InvariantCulture))
            : null;
        return mode == null || hud.playerUI == null ? null : (hud.playerUI.lifeBar.curLife, $"{mode}");
    }
}
