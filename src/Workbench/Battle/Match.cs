using System.Numerics;
using Tessarn.Engine.Resources;
using Tessarn.Engine.Scenes;
using Tessarn.Engine.Timing;
using Tessarn.Game.Battle.Session;
using Tessarn.Game.Flow;
using Tessarn.Game.Services;
using Tessarn.Harbour.Battle;
using Tessarn.Harbour.Lobby;
using Tessarn.Harbour.Store;
using Tessarn.Shared.Account;
using Tessarn.Shared.Base;
using Tessarn.Shared.Protocol.Links;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;

namespace Tessarn.Workbench.Battle;

/// <summary>How a battle is to be played.</summary>
/// <param name="Battle">Its mode or its map.</param>
sealed record MatchOptions(string Battle, int Seed = 1, string Account = "regular", bool IsIdle = false, double Loss = 0, double Delay = 0);

/// <param name="Winner">1 the player's side, 2 the other, 0 a draw.</param>
/// <param name="Divergence">Frames in which game and server disagreed on hit points, deaths or the mode.</param>
/// <param name="Sunk">Ships of both sides.</param>
/// <param name="Throws">How often a ship moved in one frame as far as none can.</param>
/// <param name="Apart">Units between the player's ship and where its captain saw it in the same frame, on average.</param>
sealed record MatchResult(int Mode, int Side, int Winner, int Frames, int Kills, int Sunk, int[] Scores,
    int Divergence, int Throws, double Apart, double Seconds);

/// <summary>One battle between the game's own session and the real server, on a clock and a network that are wound on by hand.</summary>
sealed class Match : IDisposable
{
    /// <summary>Seconds until the server hears of a shot over the best connection.</summary>
    const float OwnLag = 0.1f;
    const double FrameMs = 1000 / 60.0, NetworkMs = 5;
    /// <summary>The fastest ship makes two units in a frame.</summary>
    const float Thrown = 4;
    const int LongestMinutes = 45, LessonFrames = 80;

    readonly MatchOptions options;
    readonly GAME_MODE mode;
    readonly Action<string> tell;
    readonly ScratchFolder data = new();
    readonly Stage stage;
    readonly MemoryNetwork network;
    readonly Account account;
    /// <summary>All that both sides must agree on, by the server's frame.</summary>
    readonly Dictionary<int, int> truth = [];
    /// <summary>The frame from which each gun of the player can fire again.</summary>
    readonly Dictionary<uint, int> loaded = [];
    /// <summary>Where the player saw each ship last.</summary>
    readonly Dictionary<uint, Vector2> places = [];
    double owed;
    int seen = -1, compared, divergence, throws, lesson;
    /// <summary>
    /// The player's ship in each frame of its lives, as the server has it and as its captain sees it. Either may be the first to come there.
    /// </summary>
    readonly Dictionary<(int Frame, uint Life), Vector2> sailed = [], watched = [];

    public BattleServer Server { get; }
    public Fight Fight { get; }
    /// <summary>The player's seat, as the server has it.</summary>
    public Seat Seat { get; }
    public HeadlessScene Scene { get; private set; } = null!;
    public HeadlessBattle Battle { get; private set; } = null!;
    public BattleOutcome? Outcome { get; private set; }

    public Match(MatchOptions options, Action<string> tell)
    {
        (this.options, this.tell, stage) = (options, tell, NewStage(data));
        Singletons.Forget();
        network = new(options.Seed) { Delay = Math.Max(1, options.Delay), Jitter = options.Delay / 4, Loss = options.Loss / 100 };
        Network.Default = network;
        Server = new(0, network, options.Seed);
        var world = new World(new Store(null), new Random(options.Seed), Server);
        account = Newcomer.Create(world, [], null, options.Account);
        var map = Wishes.Map(options.Battle)!;
        mode = (GAME_MODE)Wishes.ModeOf(map);
        world.Matches.Reserve(world, account, map.id, outcome => Outcome = outcome, side: options.Seed % 2 + 1);
        // Battles open once the lobby has saved.
        world.Save();
        Fight = Server.Latest!.Fight;
        Seat = Fight.Seats.First(static s => s.Captain != null);
        // Whoever steers in the player's place is a good captain, whose aim the game leads, and goes for what the battle is about.
        var aim = mode == GAME_MODE.GM_Teamdeath ? ROBOT_TYPE.ROBOT_KILLER : ROBOT_TYPE.ROBOT_STRATEGIST;
        Seat.Pilot = new(Fight, Seat, aim, new(Error: 0.3f, Reaction: 0.2f, IsWary: true, Lag: OwnLag + (float)options.Delay / 1000));
        GameCore.Instance.pd = account.player;
        (GameConfig.SERVER, GameConfig.BAT_PORT) = ("127.0.0.1", Server.Port);
        Enter();
    }

    static Stage NewStage(ScratchFolder data)
    {
        Floors.Register();
        // What the battle saves is not the developer's own.
        LaunchSettings.Current = new() { data = data.Path };
        return new(Clock.Driven(), Content.Default());
    }

    /// <summary>Begins, or comes back after the game has been closed.</summary>
    public void Enter()
    {
        Scene = new(() => options.IsIdle ? Helm.Idle(Seat.Id, 0) : Steer(), line => tell($"{Fight.Frame,6}  {line}"));
        Battle = new(account.Id, Scene);
        seen = -1;
    }

    public MatchResult Play()
    {
        Play(LongestMinutes * 60, () => Scene.IsOver || Battle.Fault != null);
        Battle.Dispose();
        if (Battle.Fault != null || Outcome == null)
            throw new InvalidOperationException($"The battle stopped after {stage.Clock.Time:0} s in {Battle.state}: {Battle.Fault}");
        if (compared < Outcome.Seconds * 5) throw new InvalidOperationException($"Only {compared} frames could be compared");
        var side = (int)Seat.Team;
        return new(
            Mode: (int)mode, Side: side, Winner: Outcome.Winner == 0 ? 0 : Outcome.Winner == side ? 1 : 2, Frames: Battle.remoteWorld!.frame,
            Kills: Seat.Tally.Kills, Sunk: Fight.Seats.Sum(static s => s.Tally.Deaths), Scores: [Scene.Result!.SelfScore, Scene.Result.EnemyScore],
            Divergence: divergence, Throws: throws, Apart: Math.Round(Apart, 2), Seconds: Math.Round(stage.Clock.Time, 1));
    }

    public void Play(double seconds, Func<bool>? until = null)
    {
        for (var end = stage.Clock.Time + seconds; stage.Clock.Time < end && until?.Invoke() != true;)
        {
            stage.Clock.Advance(FrameMs / 1000);
            for (owed += FrameMs; owed >= NetworkMs; owed -= NetworkMs) network.Advance(NetworkMs);
            Battle.Update();
            if (stage.Clock.Frame % 6 == 0) Battle.FixedUpdate();
            if (mode == GAME_MODE.GM_Guide && !options.IsIdle) Learn();
            // The server leaves a frame only after its last change.
            truth[Fight.Frame] = Digest(Fight.World);
            Compare();
            Follow();
        }
    }

    PB_TN_UserCmd Steer()
    {
        using var visit = Fight.Enter();
        var (shots, abilities) = (new List<PB_TN_FireCmd>(), new List<PB_TN_AbilityCmd>());
        var command = Seat.Pilot.Steer(Fight.Frame, shots, abilities);
        command.fire_cmds.AddRange(shots.Where(IsLoaded));
        command.ability_cmds.AddRange(abilities);
        return command;
    }

    /// <summary>A player's guns reload by the player's own clock, which is ahead of the server's.</summary>
    bool IsLoaded(PB_TN_FireCmd shot)
    {
        var frame = Battle.remoteWorld!.GetLocalFrame();
        if (loaded.GetValueOrDefault(shot.gun_id) > frame) return false;
        var gun = Seat.Body.property.cannons.First(g => g.id == shot.gun_id);
        loaded[shot.gun_id] = frame + Seat.Body.GetReloadFrames(gun, isFarFlight: shot.sub_type == 1);
        return true;
    }

    /// <summary>Finishes a lesson of the training every few seconds.</summary>
    void Learn()
    {
        if (lesson >= PB_TN_CS_ClientMsg.LastLesson || Battle.state != BattleState.RUN_GAME) return;
        if (Battle.remoteWorld!.frame >= (lesson + 1) * LessonFrames) Battle.batNet.SendGuideComplate(++lesson);
    }

    void Compare()
    {
        if (Battle.state != BattleState.RUN_GAME || Battle.remoteWorld is not { } world || world.frame == seen) return;
        // Before its first step a game has not heard of the mode.
        var hasStepped = seen >= 0;
        seen = world.frame;
        if (!hasStepped || !truth.TryGetValue(seen, out var expected)) return;
        compared++;
        foreach (var ship in world.ships)
        {
            var place = ship.GetPos();
            if (ship.IsDead()) places.Remove(ship.id);
            else if (!places.TryAdd(ship.id, place))
            {
                if (Vector2.Distance(places[ship.id], place) > Thrown) throws++;
                places[ship.id] = place;
            }
        }
        if (expected != Digest(world)) divergence++;
    }

    void Follow()
    {
        if (Battle is not { state: BattleState.RUN_GAME, remoteWorld: { selfShip: var own } world }) return;
        if (!Seat.Body.IsDead()) sailed[(Fight.Frame, Seat.Body.section)] = Seat.Body.GetPos();
        if (!own.IsDead()) watched[(world.GetLocalFrame(), own.section)] = own.GetPos();
    }

    /// <summary>How far the player's ship has been from where its captain saw it in the same frame, on average.</summary>
    public double Apart => sailed.Keys.Intersect(watched.Keys).Select(when => Vector2.Distance(sailed[when], watched[when])).Average();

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

    /// <summary>What the server kept of the battle for this player, as the lobby hands it out.</summary>
    public string Recording => Convert.ToBase64String(Outcome!.Captains.First(c => c.Id == account.Id).Replay!);

    /// <summary>Plays a recording and answers how it ends.</summary>
    public static (int Frame, ResultTable Rows) Replay(string recording)
    {
        using var data = new ScratchFolder();
        var stage = NewStage(data);
        var scene = new HeadlessScene(static () => null, static _ => { });
        var replay = new HeadlessReplay(recording, scene);
        replay.InitReplay();
        while (!scene.IsOver && replay.Fault == null && stage.Clock.Time < LongestMinutes * 60)
        {
            stage.Clock.Advance(FrameMs / 1000);
            replay.Update();
        }
        if (scene.Result is not { } rows) throw new InvalidOperationException($"The replay stopped in {replay.state}: {replay.Fault}");
        return (replay.remoteWorld!.frame, rows);
    }

    public void Dispose()
    {
        Battle.Dispose();
        Server.Dispose();
        data.Dispose();
    }
}
