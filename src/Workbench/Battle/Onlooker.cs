using System.Globalization;
using System.Numerics;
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
        var (ship, left) = (own.Body, fight.TotalFrames - fight.Frame + 1);
        (T, T) Sides<T>(T first, T second) => own.Team == TEAM_TYPE.TEAM_1 ? (first, second) : (second, first);
        int Sunk(TEAM_TYPE by) => fight.Seats.Where(seat => seat.Team == by).Sum(static seat => seat.Tally.Kills);
        (int? Frames, object Task) mode = fight.World switch
        {
            { teamdeathObjs: [var match, ..] } => (left, (Sides(match.team1Score, match.team2Score), match.targetScore)),
            { foothodObjs: [{ lockFrame: > 0 and var locked }, ..] } => (locked, ""),
            { foothodObjs: [var point, ..] } => (null, (Sides(Percent(point.GetTeam1ScorePer()), Percent(point.GetTeam2ScorePer())), Sides(point.ScoringTeam == TEAM_TYPE.TEAM_1, point.ScoringTeam == TEAM_TYPE.TEAM_2), Math.Abs(point.percent) / 10)),
            { payloadObj: [var it, ..] } => (it.lockFrame > 0 ? it.lockFrame : it.leftFrame, it.m_curProgress * 100 / it.m_totalProgress),
            { assaultPointObjs: [var point, ..] } => (point.lockFrames > 0 ? point.lockFrames : point.leftFrames, (point.assaultPlayerCount, point.lockFrames > 0 ? 0 : (int)(point.GetCurPointPercent() * 100))),
            { airportModeObjs: [var airports, ..] } => (left, Sides(airports.team1Airport.GetAirportHPPercent(), airports.team2Airport.GetAirportHPPercent())),
            _ => (null, ""),
        };
        return Lines(ship.IsDead() ? 0 : ship.GetCurrentHp(), Math.Max(ship.reBorn, 0), (own.Tally.Kills, own.Tally.Deaths, own.Tally.Assists), Sides(Sunk(TEAM_TYPE.TEAM_1), Sunk(TEAM_TYPE.TEAM_2)),
            mode.Frames is { } frames ? (frames + GameConfig.PHYSIC_FRAME - 1) / GameConfig.PHYSIC_FRAME : null, mode.Task);
    }

    static string[] Lines(int life, int returnsIn, (int, int, int) deeds, (int, int) sunk, int? seconds, object task) =>
        [$"life {life}", $"back in {returnsIn} s", $"ships sunk, own losses and assists {deeds}", $"ships sunk by each side {sunk}", $"clock {seconds} s", $"task {task}"];

    static string Percent(float share) => share < 0.01f ? "" : (int)(share * 100) + "%";

    /// <summary>What is on the screen; null while the battle's task is not shown yet.</summary>
    static string[]? Shown(BatUISource hud)
    {
        var (deathmatch, capture, escort, assault, airport) = (hud.tdmTrans, hud.foothTrans, hud.escortTrans, hud.assaultTrans, hud.airportTrans);
        (string Clock, object Task)? mode =
            deathmatch.Object.IsActive ? (deathmatch.tdmTimeRemainingLable.Text, ((Number(deathmatch.tdmTeamScoreLable), Number(deathmatch.tdmOpponentScoreLable)), Number(deathmatch.tdmTargetScoreLable)))
            : capture.Object.IsActive ? capture.foothIcon.SpriteName == "CapLock" ? (capture.foothMsgHint.Text, "")
                : ("", ((capture.foothSelfPer.Text, capture.foothEmyPer.Text), (capture.foothSelfPb.FillAmount == 1, capture.foothEmyPb.FillAmount == 1), (int)MathF.Round(capture.foothDropPb.FillAmount * 1000) / 10))
            : escort.Object.IsActive ? (escort.escortLockIcon.Active ? escort.escortLockTime.Text : escort.escortTime.Text, (int)(escort.escortPbFront.FillAmount * 100 + 1e-4f))
            : assault.Object.IsActive ? (assault.time.Text, (Number(assault.count), (int)(assault.progress.FillAmount * 100)))
            : airport.Object.IsActive ? (airport.airportTime.Text, (Number(airport.myAirportHP), Number(airport.otherAirportHP)))
            : null;
        if (mode is not { } shown || hud.playerUI == null) return null;
        return Lines(hud.playerUI.lifeBar.curLife, hud.reBorn.Object.Active ? Number(hud.reBorn) : 0, (Counted("LabelKill"), Counted("LabelDead"), Counted("LabelAssist")),
            (Number(hud.itemKillScore.Transform.Child<Label>("LabelSelfScore")), Number(hud.itemKillScore.Transform.Child<Label>("LabelEnemyScore"))), Seconds(shown.Clock), shown.Task);

        int Counted(string deed) => Number(hud.itemKDA.Transform.Child<Label>(deed));
    }

    static int Number(Label label) => int.Parse(label.Text, CultureInfo.InvariantCulture);

    /// <summary>The time in a text such as "Unlocks in: 1:05".</summary>
    static int? Seconds(string text) => text.LastIndexOf(':') is > 0 and var colon && int.TryParse(text[(colon + 1)..], out var seconds) ? int.Parse(text[..colon].Split(' ')[^1], CultureInfo.InvariantCulture) * 60 + seconds : null;
}
