using System.Numerics;
using Tessarn.Harbour.Battle.Judges;
using Tessarn.Harbour.Battle.Judges.Modes;
using Tessarn.Shared.Protocol;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;

namespace Tessarn.Harbour.Battle;

/// <summary>
/// The battle that counts. Its world is the game's own simulation fed with the very records that the players get, so that
/// all agree without being told; only the decisions are made here.
/// </summary>
sealed class Fight
{
    public const int FirstFrame = 1, LeadOfOwnShip = 2;
    const int CorrectionFrames = 5;
    /// <summary>Hulls so near each other that they may touch.</summary>
    const float Beside = 6;

    readonly BattleContext context = new();
    readonly List<NetPacket> toAll = [];
    readonly List<PB_TN_FireCmd> shots = [];
    readonly List<PB_TN_AbilityCmd> abilities = [];
    readonly IJudge[] judges;

    public readonly IReadOnlyList<Seat> Seats;
    public readonly MapInfo Map;
    public readonly ParseSVG Outline;
    public readonly RemoteWorld World;
    public readonly ModeRules Mode;
    public readonly Gunnery Gunnery;
    public readonly Torpedoes Torpedoes;
    public readonly Squadrons Squadrons;
    public readonly Depths Depths;
    public readonly Casualties Casualties;
    public readonly Crates Crates;
    public readonly Random Random;
    public readonly int TotalFrames;

    public Fight(IReadOnlyList<Seat> seats, MapInfo map, GAME_MODE mode, int seed)
    {
        (Seats, Map, Random) = (seats, map, new(seed));
        using var visit = context.Enter();
        Outline = context.LoadMap(map);
        Mode = ModeRules.Of(mode, this);
        TotalFrames = Mode.TotalFrames;
        // Somebody has to be "you" in a world made for players; here it means nothing.
        var captains = seats.Select(s => new PB_TN_SC_PlayerInfo
        {
            player_id = s.Id, prepare_info = new() { is_you = s == seats[0], team = s.Team }, static_info = s.Describe(seats[0], true),
        });
        World = new ReplayWorld(captains, TotalFrames) { isShown = false };
        foreach (var seat in seats) (seat.Body, seat.Reckoning) = (World.GetShipById(seat.Id)!, new(seat));
        World.Init(FirstFrame + LeadOfOwnShip, FirstFrame);
        // Weapons before Casualties: who has no points left after this frame's hits isn't promoted. The mode last: it tells how things
        // stand after all that was struck and sunk.
        judges =
        [
            Gunnery = new(this), Torpedoes = new(this), Squadrons = new(this), Depths = new(this), Casualties = new(this), Crates = new(this), Mode,
        ];
        (World.mending, World.rewarding) = (Casualties.Mend, Casualties.TellSunk);
    }

    /// <summary>For whoever looks into the battle between its steps.</summary>
    public BattleContext.Visit Enter() => context.Enter();

    /// <summary>The frame that is stepped next.</summary>
    public int Frame => World.frame;
    /// <summary>The last word, once somebody has won.</summary>
    public PB_TN_SC_GameOver? Result { get; private set; }
    public bool IsOver => Result != null;

    public Seat? SeatOf(uint id) => id >= 1 && id <= Seats.Count ? Seats[(int)id - 1] : null;

    /// <summary>Who is afloat beside a ship on its side.</summary>
    public IEnumerable<Seat> MatesOf(Seat seat) => Seats.Where(s => s != seat && s.Team == seat.Team && !s.Body.IsDead());

    /// <summary>Puts every ship to sea and the mode's objects into the world.</summary>
    public void Begin()
    {
        using var visit = context.Enter();
        foreach (var seat in Seats) Casualties.Enter(seat, FirstFrame);
        World.HandlePlayerStates(0, true);
        Mode.Begin();
    }

    /// <summary>All that a player who comes now must be told to stand where the others are.</summary>
    public List<NetPacket> TellLateComer()
    {
        using var visit = context.Enter();
        var told = new List<NetPacket>();
        foreach (var seat in Seats) told.Add(NetPacket.Build(Casualties.Describe(seat, Frame)));
        if (Mode.Tell(Frame) is { } record) told.Add(record.Packet);
        told.AddRange(Torpedoes.Running(Frame));
        told.AddRange(Squadrons.Flying(Frame));
        told.AddRange(Crates.Afloat(Frame));
        return told;
    }

    /// <summary>Tells all players, and the battle's own world, what has been decided for this frame.</summary>
    public void Tell<T>(T record) where T : BattleRecord, new() => Tell(Decision.Of(record));

    public void Tell(Decision record)
    {
        var kind = record.Body.GetType().Name;
        if (record.Body is IFrameStamped { frame: var due } && due < Frame)
            throw new ArgumentException($"{kind} is meant for frame {due}, which has passed");
        toAll.Add(record.Packet);
        if (!World.Add(record.Body)) throw new ArgumentException($"{kind} changes nothing in a battle");
    }

    /// <summary>Decides one frame and steps it. Returns what is to be sent, in order; the last is the frame's commands.</summary>
    public IReadOnlyList<NetPacket> Step()
    {
        using var visit = context.Enter();
        toAll.Clear();
        var frame = Frame;
        foreach (var judge in judges) judge.Decide(frame);
        Gunnery.Report();
        var bundle = new PB_TN_MoveCmdExs();
        var actions = new PB_TN_Actions();
        var poses = new PB_TN_MoveStates();
        foreach (var seat in Seats) Command(seat, frame, bundle, actions, poses);
        if (Result == null && frame + 1 >= TotalFrames) Finish(Mode.WinnerAtTheEnd());
        if (Result != null) toAll.Insert(0, NetPacket.Build(Result));
        if (poses.movestates.Count > 0) toAll.Add(NetPacket.Build(poses));
        World.AddPlayerAction(frame, actions);
        World.UpdateRemote(XBox2D.DT);
        toAll.Add(NetPacket.Build(bundle));
        return toAll;
    }

    void Command(Seat seat, int frame, PB_TN_MoveCmdExs bundle, PB_TN_Actions actions, PB_TN_MoveStates poses)
    {
        var body = seat.Body;
        seat.Reckoning.Follow();
        PB_TN_UserCmd steering;
        PB_TN_MoveState? pose = null;
        if (seat.IsSteeredByPlayer)
        {
            PB_TN_MoveState? told = null;
            while (seat.Helm.Take(frame, body.section) is { } order)
            {
                Obey(seat, order.Shots, order.Abilities, frame, frame - order.Frame);
                told = order.PoseIn(frame) ?? told;
            }
            steering = seat.Helm.Steering;
            pose = seat.Reckoning.Settle(told, frame);
        }
        else
        {
            shots.Clear();
            abilities.Clear();
            steering = seat.Pilot.Steer(frame, shots, abilities);
            Obey(seat, shots, abilities, frame);
        }
        if (pose == null && !body.IsDead() && (frame % CorrectionFrames == 0 || TouchesOther(seat) || seat.Pilot.GoesAstern(frame)))
            pose = body.CreateMoveState();
        var fullAhead = body.IsDead() ? 0 : MoveCommand.MAX_RHO_CMD;
        // Under the number of this seat, whatever number the player has sent.
        var packed = MoveCommand.Pack(new()
        {
            pid = seat.Id, section = body.section, mode = steering.mode,
            view_cmd = Math.Clamp(steering.view_cmd, -MoveCommand.MAX_VIEW_CMD, MoveCommand.MAX_VIEW_CMD),
            forward = Math.Clamp(steering.forward, 0, fullAhead), turn = Math.Clamp(steering.turn, -MoveCommand.MAX_RHO_CMD, MoveCommand.MAX_RHO_CMD),
            rho = Math.Clamp(steering.rho, 0, fullAhead), theta = Math.Clamp(steering.theta, 0, 360),
        });
        bundle.movecmds.Add(packed);
        // The ship sails what all are told.
        var action = new PB_TN_Action();
        action.usercmds.Add(MoveCommand.Unpack(packed, (uint)frame));
        if (pose != null)
        {
            pose.pid = seat.Id;
            poses.movestates.Add(pose);
            action.movestates.Add(pose);
        }
        actions.actions.Add(action);
    }

    /// <param name="late">How many frames after the one that it was meant for the order is carried out.</param>
    void Obey(Seat seat, IEnumerable<PB_TN_FireCmd> shots, IEnumerable<PB_TN_AbilityCmd> abilities, int frame, int late = 0)
    {
        foreach (var shot in shots)
        {
            if (!Gunnery.Accept(seat, shot, frame, late)) continue;
            shot.pid = seat.Id;
            toAll.Add(NetPacket.Build(shot));
        }
        foreach (var ability in abilities) if (ability.type == ABILITY_TYPE.ABILITY_DIVING) Depths.Order(seat, ability.param == 1);
    }

    /// <summary>A collision runs a little differently in each game: who may touch another, or a wreck, is told to all in every frame.</summary>
    bool TouchesOther(Seat seat)
    {
        foreach (var other in Seats)
        {
            var reach = (other.Body.property.size.Y + seat.Body.property.size.Y) / 2 + Beside;
            if (other != seat && Vector2.Distance(other.Body.GetPos(), seat.Body.GetPos()) < reach) return true;
        }
        return false;
    }

    /// <summary>Ends the battle with this frame. Zero is a draw.</summary>
    public void Finish(TEAM_TYPE winner)
    {
        if (Result != null) return;
        Winner = winner;
        var (one, two) = Mode.Scores(winner);
        Result = Scoring.Sum(Seats, winner, (uint)Frame + 1, one, two);
    }

    public TEAM_TYPE Winner { get; private set; }
}

/// <summary>One of the battle's judges. It looks at the world as the last frame left it and decides for the next.</summary>
interface IJudge
{
    void Decide(int frame);
}
