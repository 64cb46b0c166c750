using System.Globalization;
using System.Numerics;
using Tessarn.Engine.Scenes;
using Tessarn.Engine.Timing;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Battle.Hud;
using Tessarn.Game.Battle.Session;
using Tessarn.Game.Battle.World;
using Tessarn.Game.Flow;
using Tessarn.Harbour.Battle;
using Tessarn.Shared.Base;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;

namespace Tessarn.Workbench.Battle;

/// <param name="Jerk">The longest step of a ship between two frames, as a multiple of what its speed allows.</param>
/// <param name="Untrue">The first figure on the interface that was not the server's; empty if none was.</param>
/// <param name="Where">Which ship that was, and when.</param>
sealed record Impression(int Fps, double Jerk, string Untrue, int Frames, string Where);

/// <summary>Sits beside a player through a whole battle: do ships move smoothly, and does the interface tell the truth?</summary>
sealed class Onlooker(SampleGame sample)
{
    /// <summary>A ship that hardly moves may still be put right by a hand's breadth.</summary>
    const float LeastSpeed = 2, Memory = 0.5f;
    const float LongestBattle = 2700;

    readonly Dictionary<int, string[]> truth = [];
    /// <summary>Where the battle was since the interface was written last. Whoever has come back catches up by several frames at once.</summary>
    readonly Queue<(double Time, int Frame)> lately = new();
    readonly Dictionary<ViewShipObj, (Vector3 Place, Queue<float> Speeds)> seen = [];
    double jerk;
    string where = "";
    int frames;
    bool hasTask;

    public string Untrue { get; private set; } = "";

    /// <param name="seconds">How long he stays at most.</param>
    public static Impression Watch(MatchOptions options, int fps, float seconds = LongestBattle)
    {
        using var sample = new SampleGame(options.Account, options.Battle, fps, options.Delay, seed: options.Seed);
        if (!sample.Arrive()) throw new InvalidOperationException("The player never came to the battle");
        return new Onlooker(sample).Watch(fps, seconds);
    }

    Impression Watch(int fps, float seconds)
    {
        var helmsman = new Helmsman(sample.Game);
        sample.Game.PlayUntil(() =>
        {
            helmsman.Play();
            Look();
            return GameCore.Instance.battle?.state is BattleState.TO_OVER or BattleState.END or null;
        }, seconds);
        if (sample.Game.Faults is [var fault, ..]) throw new InvalidOperationException(fault);
        if (!hasTask) throw new InvalidOperationException("No panel at the top of the screen told what the battle is about");
        return new(fps, Math.Round(jerk, 2), Untrue, frames, where);
    }

    /// <summary>Once a frame.</summary>
    public void Look()
    {
        if (GameCore.Instance.GetGameBattle() is not { state: BattleState.RUN_GAME, remoteWorld: { } world } battle) return;
        var (fight, clock) = (sample.Fight, sample.Game.Stage.Clock);
        var frameTime = clock.Delta;
        lately.Enqueue((clock.Time, world.frame));
        while (clock.Time - lately.Peek().Time > Clock.FixedDelta + frameTime * 1.5) lately.Dequeue();
        if (!truth.ContainsKey(fight.Frame)) truth[fight.Frame] = Told(fight, fight.SeatOf(world.selfShip.id)!);
        frames++;
        if (battle.batUI is BatUISource hud && Shown(hud) is { } shown)
        {
            hasTask = true;
            if (Untrue == "" && truth.ContainsKey(lately.Peek().Frame)) Untrue = FirstUntrue(world.frame, shown);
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

    /// <summary>The interface is written ten times a second: it may still show what was true before.</summary>
    string FirstUntrue(int frame, string[] shown)
    {
        var first = lately.Peek().Frame;
        var recent = Enumerable.Range(first, frame - first + 1).Where(truth.ContainsKey).Select(f => truth[f]).ToList();
        var wrong = Array.FindIndex(shown, line => !recent.Exists(told => told.Contains(line)));
        return wrong < 0 ? "" : $"{shown[wrong]} in frame {frame}, not {string.Join(" or ", recent.Select(told => told[wrong]).Distinct())}";
    }

    /// <summary>What has to be on the screen, from the server's own records.</summary>
    static string[] Told(Fight fight, Seat own)
    {
        var ship = own.Body;
        var life = ship.IsDead() ? 0 : ship.GetCurrentHp();
        var deeds = (own.Tally.Kills, own.Tally.Deaths, own.Tally.Assists);
        var sunk = (Sunk(TEAM_TYPE.TEAM_1), Sunk(TEAM_TYPE.TEAM_2));
        var (frames, task) = TaskOf(fight, own.Team);
        int? seconds = frames is { } left ? (left + GameConfig.PHYSIC_FRAME - 1) / GameConfig.PHYSIC_FRAME : null;
        return Lines(life, Math.Max(ship.reBorn, 0), deeds, OwnFirst(own.Team, sunk), seconds, task);

        int Sunk(TEAM_TYPE by) => fight.Seats.Where(seat => seat.Team == by).Sum(static seat => seat.Tally.Kills);
    }

    static (T Own, T Others) OwnFirst<T>(TEAM_TYPE own, (T First, T Second) sides) => own == TEAM_TYPE.TEAM_1 ? sides : (sides.Second, sides.First);

    /// <summary>How many frames the clock has left, if one shows, and how the mode's task stands.</summary>
    static (int? Frames, string Task) TaskOf(Fight fight, TEAM_TYPE own)
    {
        var left = fight.TotalFrames - fight.Frame + 1;
        switch (fight.World)
        {
            case { teamdeathObjs: [var match, ..] }:
                return (left, Deathmatch(OwnFirst(own, (match.team1Score, match.team2Score)), match.targetScore));
            case { foothodObjs: [{ lockFrame: > 0 and var locked }, ..] }:
                return (locked, "");
            case { foothodObjs: [var point, ..] }:
                var scores = (Percent(point.GetTeam1ScorePer()), Percent(point.GetTeam2ScorePer()));
                var isScoring = (point.ScoringTeam == TEAM_TYPE.TEAM_1, point.ScoringTeam == TEAM_TYPE.TEAM_2);
                return (null, Capture(OwnFirst(own, scores), OwnFirst(own, isScoring), Math.Abs(point.percent) / 10));
            case { payloadObj: [var payload, ..] }:
                return (payload.lockFrame > 0 ? payload.lockFrame : payload.leftFrame, Escort(payload.m_curProgress * 100 / payload.m_totalProgress));
            case { assaultPointObjs: [{ lockFrames: > 0 } point, ..] }:
                return (point.lockFrames, Assault(point.assaultPlayerCount, 0));
            case { assaultPointObjs: [var point, ..] }:
                return (point.leftFrames, Assault(point.assaultPlayerCount, (int)(point.GetCurPointPercent() * 100)));
            case { airportModeObjs: [var airports, ..] }:
                return (left, Airports(OwnFirst(own, (airports.team1Airport.GetAirportHPPercent(), airports.team2Airport.GetAirportHPPercent()))));
            default:
                return (null, "");
        }
    }

    static string Percent(float share) => share < 0.01f ? "" : (int)(share * 100) + "%";

    /// <summary>What is on the screen; null while the battle's task is not shown yet.</summary>
    static string[]? Shown(BatUISource hud)
    {
        if (TaskOn(hud) is not (var clock, var task) || hud.playerUI == null) return null;
        var returnsIn = hud.reBorn.Object.Active ? Number(hud.reBorn) : 0;
        var deeds = (Number(hud.itemKDA, "LabelKill"), Number(hud.itemKDA, "LabelDead"), Number(hud.itemKDA, "LabelAssist"));
        var sunk = (Number(hud.itemKillScore, "LabelSelfScore"), Number(hud.itemKillScore, "LabelEnemyScore"));
        return Lines(hud.playerUI.lifeBar.curLife, returnsIn, deeds, sunk, Seconds(clock), task);
    }

    /// <summary>What the panel at the top of the screen shows.</summary>
    static (string Clock, string Task)? TaskOn(BatUISource hud)
    {
        if (hud.tdmTrans is { Object.IsActive: true } deathmatch)
        {
            var scores = (Number(deathmatch.tdmTeamScoreLable), Number(deathmatch.tdmOpponentScoreLable));
            return (deathmatch.tdmTimeRemainingLable.Text, Deathmatch(scores, Number(deathmatch.tdmTargetScoreLable)));
        }
        if (hud.foothTrans is { Object.IsActive: true } capture)
        {
            if (capture.foothIcon.SpriteName == "CapLock") return (capture.foothMsgHint.Text, "");
            var isScoring = (capture.foothSelfPb.FillAmount == 1, capture.foothEmyPb.FillAmount == 1);
            var taken = (int)MathF.Round(capture.foothDropPb.FillAmount * 1000) / 10;
            return ("", Capture((capture.foothSelfPer.Text, capture.foothEmyPer.Text), isScoring, taken));
        }
        if (hud.escortTrans is { Object.IsActive: true } escort)
        {
            var clock = escort.escortLockIcon.Active ? escort.escortLockTime : escort.escortTime;
            return (clock.Text, Escort((int)(escort.escortPbFront.FillAmount * 100 + 1e-4f)));
        }
        if (hud.assaultTrans is { Object.IsActive: true } assault)
            return (assault.time.Text, Assault(Number(assault.count), (int)(assault.progress.FillAmount * 100)));
        if (hud.airportTrans is { Object.IsActive: true } airport)
            return (airport.airportTime.Text, Airports((Number(airport.myAirportHP), Number(airport.otherAirportHP))));
        return null;
    }

    // Both sides of the comparison speak in these words.
    static string[] Lines(int life, int returnsIn, (int, int, int) deeds, (int, int) sunk, int? seconds, string task) =>
    [
        $"life {life}", $"back in {returnsIn} s", $"ships sunk, own losses and assists {deeds}", $"ships sunk by each side {sunk}",
        $"clock {seconds} s", $"task {task}",
    ];

    static string Deathmatch((int, int) scores, int target) => $"scores {scores} of {target}";
    static string Capture((string, string) scores, (bool, bool) isScoring, int taken) =>
        $"scores {scores}, who scores {isScoring}, the point is {taken} % taken";
    static string Escort(int way) => $"{way} % of the way";
    static string Assault(int ships, int taken) => $"{ships} ships at the point, {taken} % taken";
    static string Airports((int, int) lives) => $"airports at {lives} %";

    static int Number(Label label) => int.Parse(label.Text, CultureInfo.InvariantCulture);
    static int Number(SceneObject panel, string label) => Number(panel.Transform.Child<Label>(label));

    /// <summary>The time in a text such as "Unlocks in: 1:05".</summary>
    static int? Seconds(string text)
    {
        if (text.Split(' ')[^1].Split(':') is not [var minutes, var seconds] || !int.TryParse(seconds, out var rest)) return null;
        return int.Parse(minutes, CultureInfo.InvariantCulture) * 60 + rest;
    }
}
