using System.Collections.Concurrent;
using Tessarn.Harbour.Battle.Links;
using Tessarn.Harbour.Battle.Robots;
using Tessarn.Harbour.Battle.Rules;
using Tessarn.Shared.Protocol;
using Tessarn.Shared.Protocol.Records;

namespace Tessarn.Harbour.Battle;

/// <summary>
/// One battle from its first captain to the last farewell. Players come, load the sea and are told how things stand; then
/// a frame goes out every tenth of a second until somebody has won. It is pumped by one thread at a time.
/// </summary>
sealed class Battle
{
    const int FrameMs = 100, MusterMs = 60_000, FarewellMs = 300_000, LongestChat = 100;
    /// <summary>A player alone whose game stands still, a lesson open or a window dragged, finds the battle where it was.</summary>
    const int StillMs = 1000, LongestStillMs = 300_000;

    readonly BattleOrder order;
    readonly GAME_MODE mode;
    readonly MapInfo map;
    readonly Fight fight;
    readonly Action<BattleOutcome> finished;
    readonly List<Seat> seats;
    readonly Seat? onlyPlayer;
    readonly ConcurrentQueue<(string Account, BattleLink Link)> arrivals = new();
    readonly long opened;
    long nextFrame, endedAt, heardAt;
    Phase phase;

    enum Phase { Muster, Running, Over, Gone }

    public Battle(int number, BattleOrder order, Action<BattleOutcome> finished, int seed, long now)
    {
        (Number, this.order, this.finished, opened) = (number, order, finished, now);
        mode = (GAME_MODE)order.Mode;
        map = ShipDB.GetMapInfo(order.Map) ?? throw new InvalidDataException($"There is no map {order.Map}");
        var random = new Random(seed);
        seats = Roster.Fill(order, mode, random);
        onlyPlayer = seats.FindAll(static s => s.Captain != null) is [var player] ? player : null;
        fight = new(seats, map, mode, random.Next());
        Roster.Man(fight, order, mode);
    }

    /// <summary>Later battles have higher ones.</summary>
    public int Number { get; }
    public bool IsGone => phase == Phase.Gone;
    public Fight Fight => fight;
    public bool HasFought(string account) => seats.Exists(s => s.Captain?.Id == account && s.HasSailed);
    /// <summary>Whether there is still something to be fought for a player.</summary>
    public bool Expects(string account) => phase is Phase.Muster or Phase.Running && seats.Exists(s => s.Captain?.Id == account);

    /// <summary>A player's game has called. It is welcomed with the next pump.</summary>
    public void Call(string account, BattleLink link) => arrivals.Enqueue((account, link));

    /// <summary>Tells a player's game who is there and what to load.</summary>
    void Welcome(string account, BattleLink link, long now)
    {
        var seat = seats.Find(s => s.Captain?.Id == account)!;
        var isFirstTime = seat.Link == null;
        if (seat.Link is { IsOpen: true } before)
        {
            before.Send(NetPacket.Build(new PB_TN_SC_Kickout()));
            before.Close();
        }
        (seat.Link, seat.IsThere, heardAt) = (link, false, now);
        (seat.Recording, seat.HasSailed) = (new(), false);
        seat.Send(new PB_TN_SC_LoginSucceed());
        // A player's own record comes first: teams are sorted by it.
        var all = seats.OrderByDescending(s => s == seat).ToList();
        foreach (var other in all) seat.Send(new PB_TN_SC_PlayerInfo { player_id = other.Id, prepare_info = other.Introduce(seat) });
        seat.Send(new PB_TN_SC_PrepareGameInfo
        {
            mid = order.BattleId, type = GAME_TYPE.GT_BATTLE, mode = mode, level = (uint)order.Arena, map_id = (uint)map.id, total_frames = (uint)fight.TotalFrames,
            sight_dis = Fight.Sight, sonar_dis = Fight.Sonar, match_point = 1, region = "local", prepare_frames = 150,
            room_state = phase == Phase.Muster ? ROOM_STATE.ROOM_STATE_STARTWAIT : ROOM_STATE.ROOM_STATE_BATTLE,
        });
        foreach (var other in all) seat.Send(new PB_TN_SC_PlayerInfo { player_id = other.Id, prepare_info = other.Introduce(seat), static_info = other.Describe(seat, isFirstTime) });
        seat.Send(new PB_TN_SC_StaticGameInfo
        {
            mid = order.BattleId, type = GAME_TYPE.GT_BATTLE, mode = mode, level = (uint)order.Arena, map_id = (uint)map.id, total_frames = (uint)fight.TotalFrames,
            sight_dis = Fight.Sight, sonar_dis = Fight.Sonar, match_point = 1, region = "local",
        });
    }

    public void Pump(long now)
    {
        while (arrivals.TryDequeue(out var come)) Welcome(come.Account, come.Link, now);
        foreach (var seat in seats) Hear(seat, now);
        switch (phase)
        {
            case Phase.Muster when seats.TrueForAll(static s => s.Captain == null || s.IsThere) || now - opened > MusterMs:
                Begin(now);
                break;
            case Phase.Running:
                if (IsWaiting(now)) nextFrame = now + FrameMs;
                while (phase == Phase.Running && now >= nextFrame)
                {
                    nextFrame += FrameMs;
                    Step(now);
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
    public void GiveUp()
    {
        if (phase is Phase.Muster or Phase.Running) finished(Outcome());
        Leave();
    }

    void Begin(long now)
    {
        fight.Begin();
        (phase, nextFrame, heardAt) = (Phase.Running, now + FrameMs, now);
        foreach (var seat in seats) if (seat.IsThere) Enter(seat);
    }

    void Enter(Seat seat)
    {
        seat.HasSailed = true;
        foreach (var told in fight.TellLateComer()) seat.Send(told);
        seat.Send(new PB_TN_SC_DynamicGameInfo { remote_frame = (uint)fight.Frame, local_frame = (uint)(fight.Frame + Fight.LeadOfOwnShip) });
    }

    bool IsWaiting(long now) => onlyPlayer is { IsSteeredByPlayer: true, Helm.HasOrders: false } player && !player.Body.IsDead() && now - heardAt is > StillMs and < LongestStillMs;

    void Step(long now)
    {
        var packets = fight.Step();
        foreach (var seat in seats) if (seat.HasSailed) foreach (var packet in packets) seat.Keep(packet);
        // The lobby knows the result before any player asks for it.
        if (fight.IsOver) finished(Outcome());
        foreach (var seat in seats) if (seat.IsThere) foreach (var packet in packets) seat.Deliver(packet);
        if (fight.IsOver) (phase, endedAt) = (Phase.Over, now);
    }

    BattleOutcome Outcome()
    {
        var best = Scoring.Best(seats, fight.Winner);
        return new(order.BattleId, (int)fight.Winner, fight.Frame / GameConfig.PHYSIC_FRAME, [.. seats.Select(s => new CaptainOutcome(
            s.Captain?.Id ?? "", (int)s.Team, s.User.nickname, s.User.country, s.User.legion_name, s.Tally.Kills, s.Tally.Deaths, s.Tally.Assists, s == best, s.Tally.MvpScore,
            s.Choice.ShipId, s.Choice.Level, s.Choice.Deck, s.Choice.Active, s.Recording?.ToArray(), !s.HasSailed || s.IsSteeredByPlayer))]);
    }

    void Hear(Seat seat, long now)
    {
        if (seat.Link is not { } link) return;
        if (!link.IsOpen && seat.IsThere)
        {
            seat.IsThere = false;
            Tell(seat, PLAYER_STATUS_TYPE.ROBOT_MANAGED_PLAYER_STATUS);
            foreach (var other in seats) if (other != seat && other.IsThere) other.Deliver(NetPacket.Build(new PB_TN_PlayerLeave { player_id = seat.Id }));
        }
        while (link.Receive() is { } packet)
        {
            try { Hear(seat, packet, now); }
            catch (InvalidDataException)
            {
                // A broken body never comes from the game itself.
                link.Close();
                return;
            }
        }
    }

    void Hear(Seat seat, NetPacket packet, long now)
    {
        switch (Messages.Read(packet))
        {
            case PB_TN_CS_GameplayPing:
                seat.Deliver(NetPacket.Build(new PB_TN_SC_GameplayPong { server_frame = phase == Phase.Muster ? 0 : (uint)fight.Frame }));
                break;
            case PB_TN_CS_StartGame when !seat.IsThere:
                (seat.IsThere, heardAt) = (true, now);
                if (phase == Phase.Muster) break;
                Enter(seat);
                Tell(seat, PLAYER_STATUS_TYPE.RECONNECT_PLAYER_STATUS);
                // Whoever has loaded for too long comes to the end at least.
                if (fight.Result is { } result) seat.Send(result);
                break;
            case PB_TN_FireCmd shot: seat.Helm.Hear(shot); break;
            case PB_TN_AbilityCmd ability: seat.Helm.Hear(ability); break;
            case PB_TN_MoveState pose: seat.Helm.Hear(pose); break;
            case PB_TN_MoveCmdEx steering:
                seat.Helm.Hear(steering, fight.Frame);
                heardAt = now;
                break;
            case PB_TN_CS_ClientMsg lesson when fight.Mode is Training training: training.Report(lesson.msg); break;
            case PB_TN_ChatMsg { msg: var text }:
                Pass(seat, new PB_TN_ChatMsg { player_id = seat.Id, msg = text.Length > LongestChat ? text[..LongestChat] : text }, toAll: false);
                break;
            case PB_TN_PlayerVoiceChat voice:
                (seat.Voice.hear, seat.Voice.speak) = (voice.hear, voice.speak);
                Pass(seat, seat.Voice, toAll: false);
                break;
            case PB_TN_PlayerLike like:
                Pass(seat, new PB_TN_PlayerLike { player_id = seat.Id, dst_player_id = like.dst_player_id, like = like.like }, toAll: true);
                break;
        }
    }

    void Pass<T>(Seat from, T record, bool toAll) where T : BattleRecord
    {
        var packet = NetPacket.Build(record);
        foreach (var seat in seats) if (toAll || seat.Team == from.Team) seat.Deliver(packet);
    }

    void Tell(Seat about, PLAYER_STATUS_TYPE status)
    {
        var packet = NetPacket.Build(new PB_TN_SC_PlayerInfo { frame = (uint)fight.Frame, player_id = about.Id, status = status });
        foreach (var seat in seats) if (seat.IsThere) seat.Send(packet);
    }
}
