using System.Collections.Concurrent;
using Tessarn.Harbour.Battle.Links;
using Tessarn.Harbour.Battle.Robots;
using Tessarn.Harbour.Battle.Judges;
using Tessarn.Harbour.Battle.Judges.Modes;
using Tessarn.Shared.Protocol;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;

namespace Tessarn.Harbour.Battle;

/// <summary>
/// One battle from its first captain to the last farewell. Players come, choose their ships, load the sea and are told how
/// things stand; then a frame goes out every tenth of a second until somebody has won. It is pumped by one thread at a time.
/// </summary>
sealed class Battle
{
    public const int FrameMs = 100;
    const int MusterMs = 60_000, FarewellMs = 300_000;
    /// <summary>A player alone whose game stands still, a lesson open or a window dragged, finds the battle where it was.</summary>
    const int StillMs = 1000, StillInLessonMs = 300, LongestStillMs = 300_000;

    readonly BattleOrder order;
    readonly GAME_MODE mode;
    readonly MapInfo map;
    readonly Func<BattleOutcome, Task> finished;
    readonly Random random;
    readonly List<Seat> seats;
    readonly Seat? onlyPlayer;
    readonly ShipChoice? choice;
    readonly ConcurrentQueue<(string Account, BattleLink Link)> arrivals = new();
    /// <summary>All that was told to everybody, for the recordings.</summary>
    readonly MemoryStream log = new();
    Fight? fight;
    long musteredAt, nextFrame, endedAt, heardAt;
    Phase phase;
    /// <summary>The lobby knows the result before any player asks for it: the last frame waits until it is saved.</summary>
    Task saved = Task.CompletedTask;
    NetPacket[] lastFrame = [];

    enum Phase { Choice, Muster, Running, Ending, Over, Gone }

    public Battle(int number, BattleOrder order, Func<BattleOutcome, Task> finished, int seed, long now)
    {
        (Number, this.order, this.finished, random) = (number, order, finished, new(seed));
        mode = (GAME_MODE)order.Mode;
        map = ShipDB.GetMapInfo(order.Map) ?? throw new InvalidDataException($"There is no map {order.Map}");
        seats = Roster.Fill(order, mode, random);
        onlyPlayer = seats.FindAll(static s => s.Captain != null) is [var player] ? player : null;
        if (order.Captains.Any(static c => c.Choose)) choice = new(seats, random, now);
        else Muster(now);
    }

    /// <summary>All ships are known: the sea is made for them.</summary>
    void Muster(long now)
    {
        fight = new(seats, map, mode, random.Next());
        Roster.Man(fight, order, mode);
        (phase, musteredAt) = (Phase.Muster, now);
    }

    /// <summary>Later battles have higher ones.</summary>
    public int Number { get; }
    public bool IsGone => phase == Phase.Gone;
    /// <summary>There is none while the ships are being chosen.</summary>
    public Fight Fight => fight ?? throw new InvalidOperationException("The ships are still being chosen");
    public bool HasFought(string account) => seats.Exists(s => s.Captain?.Id == account && s.Recording is { HasBegun: true });
    /// <summary>Whether there is still something to be fought for a player.</summary>
    public bool Expects(string account) => phase is Phase.Choice or Phase.Muster or Phase.Running && seats.Exists(s => s.Captain?.Id == account);

    /// <summary>Where a player's side talks, also when the battle is over; null without a seat.</summary>
    public string? ChannelOf(string account) => seats.Find(s => s.Captain?.Id == account) is { } seat ? $"{order.BattleId}{(int)seat.Team}" : null;

    /// <summary>A player's game has called. It is welcomed with the next pump.</summary>
    public void Call(string account, BattleLink link) => arrivals.Enqueue((account, link));

    /// <summary>Tells a player's game who is there, and what to load once that is settled.</summary>
    void Welcome(string account, BattleLink link, long now)
    {
        var seat = seats.Find(s => s.Captain?.Id == account)!;
        if (seat.Link is { IsOpen: true } before)
        {
            before.Send(NetPacket.Build(new PB_TN_SC_Kickout()));
            before.Close();
        }
        (seat.Link, seat.IsThere, seat.Recording, heardAt) = (link, false, new(log), now);
        seat.Send(new PB_TN_SC_LoginSucceed());
        foreach (var other in InOrderFor(seat)) seat.Send(new PB_TN_SC_PlayerInfo { player_id = other.Id, prepare_info = other.Introduce(seat) });
        if (phase == Phase.Choice) seat.Send(Prepare(ROOM_STATE.ROOM_STATE_PREPARE, choice!.FramesLeft(now)));
        else Launch(seat);
    }

    /// <summary>A player's own record comes first: teams are sorted by it.</summary>
    IEnumerable<Seat> InOrderFor(Seat seat) => seats.OrderByDescending(s => s == seat);

    PB_TN_SC_PrepareGameInfo Prepare(ROOM_STATE state, int framesLeft) => new()
    {
        mid = order.BattleId, type = GAME_TYPE.GT_BATTLE, mode = mode, level = (uint)order.Arena, map_id = (uint)map.id,
        total_frames = (uint)(fight?.TotalFrames ?? 0), sight_dis = BattleContext.Sight, sonar_dis = BattleContext.Sonar, match_point = 1, region = "",
        prepare_frames = (uint)framesLeft, room_state = state,
    };

    /// <summary>Sends a player's game to the sea, with every ship that sails there.</summary>
    void Launch(Seat seat)
    {
        seat.Send(Prepare(phase == Phase.Muster ? ROOM_STATE.ROOM_STATE_STARTWAIT : ROOM_STATE.ROOM_STATE_BATTLE, 0));
        foreach (var other in InOrderFor(seat))
            seat.Send(new PB_TN_SC_PlayerInfo { player_id = other.Id, prepare_info = other.Introduce(seat), static_info = other.Describe(seat, seat.IsNew) });
        seat.Send(new PB_TN_SC_StaticGameInfo
        {
            mid = order.BattleId, type = GAME_TYPE.GT_BATTLE, mode = mode, level = (uint)order.Arena, map_id = (uint)map.id,
            total_frames = (uint)Fight.TotalFrames, sight_dis = BattleContext.Sight, sonar_dis = BattleContext.Sonar, match_point = 1, region = "",
        });
        foreach (var other in seats)
            if (other is { Captain: not null, Link: null }) seat.Send(Status(other, PLAYER_STATUS_TYPE.ROBOT_MANAGED_PLAYER_STATUS));
    }

    public void Pump(long now)
    {
        if (phase == Phase.Ending)
        {
            if (!saved.IsCompleted) return;
            Deliver(lastFrame);
            phase = Phase.Over;
        }
        while (arrivals.TryDequeue(out var come)) Welcome(come.Account, come.Link, now);
        foreach (var seat in seats) Hear(seat, now);
        switch (phase)
        {
            case Phase.Choice:
                foreach (var seat in choice!.Follow(now)) TellChoice(seat);
                if (choice.IsOver(now)) Settle(now);
                break;
            case Phase.Muster when seats.TrueForAll(static s => s.Captain == null || s.IsThere) || now - musteredAt > MusterMs:
                Begin(now);
                break;
            case Phase.Running:
                if (IsWaiting(now)) nextFrame = now + FrameMs;
                while (phase == Phase.Running && now >= nextFrame)
                {
                    nextFrame += FrameMs;
                    Step(now);
                    // After a stall many frames are due, but a player alone has given orders for the first only.
                    if (IsWaiting(now)) nextFrame = now + FrameMs;
                }
                break;
            case Phase.Over when now - endedAt > FarewellMs || seats.TrueForAll(static s => s.Link is not { IsOpen: true }):
                Leave();
                break;
        }
    }

    void Leave()
    {
        foreach (var seat in seats) seat.Link?.Close();
        phase = Phase.Gone;
    }

    /// <summary>Ends a battle that is broken as a draw: its players must be free for another one.</summary>
    public void GiveUp(long now)
    {
        if (phase is Phase.Choice or Phase.Muster or Phase.Running) End(now - FarewellMs - 1);
        else Leave();
    }

    void TellChoice(Seat seat) => Pass(seat, seat.Selection(), toAll: false);

    void Settle(long now)
    {
        choice!.Settle();
        Muster(now);
        foreach (var seat in seats) if (seat.Link is { IsOpen: true }) Launch(seat);
    }

    void Begin(long now)
    {
        Fight.Begin();
        (phase, nextFrame, heardAt) = (Phase.Running, now + FrameMs, now);
        foreach (var seat in seats) if (seat.IsThere) Enter(seat);
    }

    void Enter(Seat seat)
    {
        seat.IsNew = false;
        seat.Recording!.Begin();
        foreach (var told in Fight.TellLateComer()) seat.Send(told);
        seat.Send(new PB_TN_SC_DynamicGameInfo { remote_frame = (uint)Fight.Frame, local_frame = (uint)(Fight.Frame + Fight.LeadOfOwnShip) });
    }

    /// <summary>The only player's game stands still, and the battle with it.</summary>
    bool IsWaiting(long now)
    {
        if (onlyPlayer is not { IsSteeredByPlayer: true, Helm.HasOrders: false } player || player.Body.IsDead()) return false;
        var silence = now - heardAt;
        return silence > (mode == GAME_MODE.GM_Guide ? StillInLessonMs : StillMs) && silence < LongestStillMs;
    }

    void Step(long now)
    {
        var packets = Fight.Step();
        foreach (var packet in packets) log.Write(packet._bytes);
        if (Fight.IsOver)
        {
            End(now);
            lastFrame = [.. packets];
        }
        else Deliver(packets);
    }

    /// <summary>Nothing more is fought: the result goes to the lobby.</summary>
    void End(long now)
    {
        saved = finished(Outcome());
        (phase, endedAt) = (Phase.Ending, now);
    }

    void Deliver(IReadOnlyList<NetPacket> packets)
    {
        foreach (var seat in seats)
            if (seat.IsThere) foreach (var packet in packets) seat.Deliver(packet);
    }

    BattleOutcome Outcome()
    {
        var winner = fight?.Winner ?? TEAM_TYPE.TEAM_NEUTRAL;
        var best = Scoring.Best(seats, winner);
        var seconds = (fight?.Frame ?? 0) / GameConfig.PHYSIC_FRAME;
        var outcome = new BattleOutcome(order.BattleId, (int)winner, seconds, [.. seats.Select(seat => seat.Outcome(isBest: seat == best))]);
        // Players may look at the results for minutes.
        log.SetLength(0);
        log.Capacity = 0;
        return outcome;
    }

    void Hear(Seat seat, long now)
    {
        if (seat.Link is not { } link) return;
        try
        {
            foreach (var packet in link.Listen()) Hear(seat, packet, now);
        }
        // A broken body never comes from the game itself.
        catch (InvalidDataException) { link.Close(); }
        if (!link.IsOpen) Miss(seat);
    }

    void Miss(Seat seat)
    {
        var wasThere = seat.IsThere;
        (seat.Link, seat.IsThere) = (null, false);
        if (phase == Phase.Choice) return;
        Tell(seat, PLAYER_STATUS_TYPE.ROBOT_MANAGED_PLAYER_STATUS);
        if (wasThere) foreach (var other in seats) if (other.IsThere) other.Deliver(NetPacket.Build(new PB_TN_PlayerLeave { player_id = seat.Id }));
    }

    void Hear(Seat seat, NetPacket packet, long now)
    {
        var record = Messages.Read(packet);
        if (record is PB_TN_PlayerShipSelect or PB_TN_ChatMsg or PB_TN_PlayerVoiceChat or PB_TN_PlayerLike && !seat.MaySpeak(now)) return;
        switch (record)
        {
            case PB_TN_CS_GameplayPing:
                var frame = phase is Phase.Choice or Phase.Muster ? 0 : Fight.Frame;
                seat.Deliver(NetPacket.Build(new PB_TN_SC_GameplayPong { server_frame = (uint)frame }));
                break;
            case PB_TN_PlayerShipSelect wish:
                if (phase == Phase.Choice && ShipChoice.Hear(seat, wish)) TellChoice(seat);
                break;
            case PB_TN_ChatMsg { msg: var text }:
                Pass(seat, new PB_TN_ChatMsg { player_id = seat.Id, msg = Wording.Clean(text, Rules.BattleLineLength) }, toAll: false);
                break;
            case PB_TN_PlayerVoiceChat voice:
                (seat.Voice.hear, seat.Voice.speak) = (voice.hear, voice.speak);
                Pass(seat, seat.Voice, toAll: false);
                break;
            case PB_TN_PlayerLike like:
                Pass(seat, new PB_TN_PlayerLike { player_id = seat.Id, dst_player_id = like.dst_player_id, like = like.like }, toAll: true);
                break;
            case { } command when phase != Phase.Choice: Obey(seat, command, now); break;
        }
    }

    void Obey(Seat seat, BattleRecord command, long now)
    {
        switch (command)
        {
            case PB_TN_CS_StartGame when !seat.IsThere:
                (seat.IsThere, heardAt) = (true, now);
                Tell(seat, PLAYER_STATUS_TYPE.RECONNECT_PLAYER_STATUS);
                if (phase == Phase.Muster) break;
                Enter(seat);
                // Whoever has loaded for too long comes to the end at least.
                if (Fight.Result is { } result) seat.Send(result);
                break;
            case PB_TN_FireCmd shot: seat.Helm.Hear(shot); break;
            case PB_TN_AbilityCmd ability: seat.Helm.Hear(ability); break;
            case PB_TN_MoveState pose: seat.Helm.Hear(pose); break;
            case PB_TN_MoveCmdEx steering:
                seat.Helm.Hear(steering, Fight.Frame);
                heardAt = now;
                break;
            case PB_TN_CS_ClientMsg lesson when Fight.Mode is Training training: training.Report(lesson.msg); break;
        }
    }

    void Pass<T>(Seat from, T record, bool toAll) where T : BattleRecord, new()
    {
        var packet = NetPacket.Build(record);
        foreach (var seat in seats) if (toAll || seat.Team == from.Team) seat.Deliver(packet);
    }

    /// <summary>Everybody whose game knows the ships hears how it stands with a player.</summary>
    void Tell(Seat about, PLAYER_STATUS_TYPE status) { foreach (var seat in seats) seat.Send(Status(about, status)); }

    PB_TN_SC_PlayerInfo Status(Seat about, PLAYER_STATUS_TYPE status) => new() { frame = (uint)Fight.Frame, player_id = about.Id, status = status };
}
