using System.Text.Json;
using Tessarn.Engine.Resources;
using Tessarn.Engine.Scenes;
using Tessarn.Engine.Timing;
using Tessarn.Game.Battle.Net;
using Tessarn.Game.Battle.Session;
using Tessarn.Game.Battle.Sim;
using Tessarn.Game.Core;
using Tessarn.Harbour.Battle;
using Tessarn.Harbour.Battle.Robots;
using Tessarn.Harbour.Lobby;
using Tessarn.Harbour.Store;

namespace Tessarn.Workbench.Battle;

/// <summary>How a battle is to be played.</summary>
sealed record MatchOptions(int Mode, int Seed = 1, string Account = "regular", bool IsIdle = false, double Loss = 0, double Delay = 0);

/// <param name="Winner">1 the player's side, 2 the other, 0 a draw.</param>
/// <param name="Divergence">Frames in which game and server disagreed on hit points, deaths or the mode.</param>
sealed record MatchResult(int Mode, int Winner, int Frames, int Kills, int[] Scores, int Divergence, double Seconds);

/// <summary>One whole battle between the game's own session and the real server, on a clock and a network that are wound on by hand.</summary>
sealed class Match
{
    const double FrameMs = 1000 / 60.0, NetworkMs = 5;
    const int LongestMinutes = 45, Lessons = 7, LessonFrames = 80;

    readonly MatchOptions options;
    readonly Action<string> tell;
    readonly Stage stage = new(Clock.Driven(), new Content(Content.Default().Folder));
    readonly MemoryNetwork network;
    readonly Dictionary<int, int> truth = [];
    double owed;
    int seen = -1, compared, divergence, lesson;

    public byte[]? Recording { get; private set; }

    public Match(MatchOptions options, Action<string> tell)
    {
        (this.options, this.tell) = (options, tell);
        network = new(options.Seed) { Delay = Math.Max(1, options.Delay), Jitter = options.Delay / 4, Loss = options.Loss / 100 };
    }

    public MatchResult Play()
    {
        Singletons.Forget();
        Network.Default = network;
        using var server = new BattleServer(0, network, options.Seed);
        var world = new World(new Store(null), new Random(options.Seed), server);
        var account = Newcomer.Create(world, [], null, options.Account);
        BattleOutcome? outcome = null;
        world.Matches.Reserve(world, account, options.Mode, o => outcome = o);
        var fight = server.Latest!.Fight;
        var seat = fight.Seats.First(s => s.Captain != null);

        seat.Pilot = new(fight, seat, options.Mode == 0 ? ROBOT_TYPE.ROBOT_KILLER : ROBOT_TYPE.ROBOT_STRATEGIST, Skill.Veteran);

        GameCore.Instance.pd = account.player;
        (GameConfig.SERVER, GameConfig.BAT_PORT) = (server.Address.Host, server.Address.Port);
        var scene = new HeadlessScene(() => options.IsIdle ? Helm.Idle(seat.Id, 0) : Steer(fight, seat), line => tell($"{fight.Frame,6}  {line}"));
        var battle = new HeadlessBattle(account.Id, scene);
        while (!scene.IsOver && battle.Fault == null && stage.Clock.Time < LongestMinutes * 60)
        {
            Frame(battle);
            if (options.Mode == (int)GAME_MODE.GM_Guide && !options.IsIdle) Learn(battle);
            Note(fight);
            Compare(battle);
        }
        battle.Dispose();
        if (battle.Fault != null || outcome == null) throw new InvalidOperationException($"The battle stopped after {stage.Clock.Time:0} s in {battle.state}: {battle.Fault}");
        if (compared < outcome.Seconds * 5) throw new InvalidOperationException($"Only {compared} frames could be compared");
        Recording = outcome.Captains.First(c => c.Id == account.Id).Replay;
        return new(options.Mode, outcome.Winner == 0 ? 0 : outcome.Winner == (int)seat.Team ? 1 : 2, battle.remoteWorld!.frame,
            seat.Tally.Kills, [scene.Result!.SelfScore, scene.Result.EnemyScore], divergence, Math.Round(stage.Clock.Time, 1));
    }

    /// <summary>A captain like those of the server takes the player's place, and all its orders go the player's way.</summary>
    static PB_TN_UserCmd Steer(Fight fight, Seat seat)
    {
        using var visit = fight.Enter();
        var (shots, abilities) = (new List<PB_TN_FireCmd>(), new List<PB_TN_AbilityCmd>());
        var command = seat.Pilot.Steer(fight.Frame, shots, abilities);
        command.fire_cmds.AddRange(shots);
        command.ability_cmds.AddRange(abilities);
        return command;
    }

    /// <summary>Finishes a lesson of the training every few seconds.</summary>
    void Learn(GameBattle battle)
    {
        if (battle.state != BattleState.RUN_GAME || battle.remoteWorld!.frame < (lesson + 1) * LessonFrames || lesson == Lessons) return;
        battle.batNet.SendGuideComplate(++lesson);
    }

    void Frame(GameBattle battle)
    {
        stage.Clock.Advance(FrameMs / 1000);
        for (owed += FrameMs; owed >= NetworkMs; owed -= NetworkMs) network.Advance(NetworkMs);
        battle.Update();
        if (stage.Clock.Frame % 6 == 0) battle.FixedUpdate();
    }

    /// <summary>The server leaves a frame only after its last change.</summary>
    void Note(Fight fight) => truth[fight.Frame] = Digest(fight.World);

    void Compare(GameBattle battle)
    {
        if (battle.state != BattleState.RUN_GAME || battle.remoteWorld is not { } world || world.frame == seen) return;
        seen = world.frame;
        if (!truth.TryGetValue(seen, out var expected)) return;
        compared++;
        if (expected != Digest(world)) divergence++;
    }

    /// <summary>All that both sides must agree on, as one number.</summary>
    static int Digest(RemoteWorld world)
    {
        var hash = new HashCode();
        foreach (var ship in world.ships.OrderBy(static s => s.id)) hash.Add((ship.id, ship.GetCurrentHp(), ship.IsDead(), ship.deadCount));
        foreach (var point in world.foothodObjs) hash.Add((point.percent, point.team1Score, point.team2Score));
        foreach (var point in world.assaultPointObjs) hash.Add((point.curPoint, point.curProgress));
        foreach (var payload in world.payloadObj) hash.Add(payload.m_curProgress);
        foreach (var airports in world.airportModeObjs) hash.Add((airports.team1Airport.hp, airports.team2Airport.hp));
        foreach (var match in world.teamdeathObjs) hash.Add((match.team1Score, match.team2Score));
        return hash.ToHashCode();
    }

    /// <summary>Plays a recording and answers the scores that it ends with.</summary>
    public static (int Frame, int[] Scores) Replay(string recording)
    {
        var stage = new Stage(Clock.Driven(), new Content(Content.Default().Folder));
        var scene = new HeadlessScene(static () => null, static _ => { });
        var replay = new HeadlessReplay(recording, scene);
        while (!scene.IsOver && replay.Fault == null && stage.Clock.Time < LongestMinutes * 60)
        {
            stage.Clock.Advance(FrameMs / 1000);
            replay.Update();
        }
        return scene.Result is { } rows ? (replay.remoteWorld!.frame, [rows.SelfScore, rows.EnemyScore]) : throw new InvalidOperationException($"The replay stopped in {replay.state}: {replay.Fault}");
    }
}
