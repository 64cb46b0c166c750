using System.Numerics;
using System.Reflection;
using Tessarn.Harbour.Battle;
using Tessarn.Shared.Protocol;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;
using Xunit;

namespace Tessarn.Tests.Rooms.Battle;

/// <summary>A game knows of a battle only what the servers tell it, and its player may come at any time.</summary>
public sealed class LateComerTests : FightTest
{
    /// <summary>What counts for one player alone, or for pictures.</summary>
    static readonly string[] own = ["isPlayer", "isFirstTime", "needShowRehp", "tempRebornFrame", "allowCreatePos", "lost", "dead"];

    [Theory, MemberData(nameof(Modes))]
    public void Whoever_comes_finds_the_battle_as_it_is_for_all_others(int mode)
    {
        const int between = 200, look = 10;
        int[] ships = [Submarine, Carrier, Destroyer, Cruiser, Battleship];
        var fight = Open(mode, [.. ships.Select(static (ship, i) => Captain("me" + i, new(ship, 3, 0, [])))]);
        var crates = Drifting(fight.World);
        for (var player = new Player(fight); ; player = fight.Frame % between == 0 ? new(fight) : player)
        {
            told.Clear();
            Step(fight);
            if (fight.IsOver) return;
            player.Hear(told);
            Assert.Equal(Objects(fight.World).Select(static it => it.GetType()), Objects(player.World).Select(static it => it.GetType()));
            Assert.Equal(crates, player.Crates);
            if (fight.Frame % look != 1) continue;
            var difference = Differences(fight.World, player.World).FirstOrDefault();
            Assert.True(difference == null, $"Frame {fight.Frame}: {difference}");
        }
    }

    /// <summary>Those that drift on a sea, as it has told its player.</summary>
    static SortedSet<uint> Drifting(RemoteWorld world)
    {
        var afloat = new SortedSet<uint>();
        world.propDelegate = (crate, isThere) => { if (isThere) afloat.Add(crate.id); else afloat.Remove(crate.id); };
        return afloat;
    }

    /// <summary>Compares each figure of each ship, torpedo, aircraft and of what the mode is about.</summary>
    static IEnumerable<string> Differences(RemoteWorld servers, RemoteWorld player) =>
        from pair in Objects(servers).Zip(Objects(player))
        from figure in Figures(pair.First).Zip(Figures(pair.Second))
        where !IsSame(figure.First, figure.Second)
        select $"{figure.First.Name} of a {pair.First.GetType().Name} is {figure.First.Value}, and {figure.Second.Value} for who has come late";

    /// <summary>All that the lists of a sea hold, each ship once, and the airports that belong together.</summary>
    static IEnumerable<object> Objects(RemoteWorld world)
    {
        var lists = typeof(RemoteWorld).GetFields(BindingFlags.Instance | BindingFlags.Public)
            .Select(field => field.GetValue(world)).OfType<System.Collections.IList>();
        foreach (var it in lists.SelectMany(static list => list.Cast<object>()))
        {
            yield return it;
            if (it is not AirportModeObj mode) continue;
            yield return mode.team1Airport;
            yield return mode.team2Airport;
        }
    }

    static IEnumerable<(string Name, object Value)> Figures(object it)
    {
        // Of a wreck only the time until it is back counts.
        if (it is PhysicsShipObj { state: ObjectState.DEAD } wreck) return [("state", wreck.state), ("reBorn", (float)wreck.reBorn)];
        return from type in Types(it.GetType())
            from field in type.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly)
            where !own.Contains(field.Name)
            let value = field.GetValue(it) is XBox2D body ? body.GetPosition() : field.GetValue(it)
            where value is Vector2 or Enum || value?.GetType().IsPrimitive == true
            select (field.Name, value);

        static IEnumerable<Type> Types(Type? type) { for (; type != null; type = type.BaseType) yield return type; }
    }

    /// <summary>A torpedo that is told of under way is a step behind for good, which is two units at most, and seconds are told whole.</summary>
    static bool IsSame((string Name, object Value) one, (string Name, object Value) two) => (one.Value, two.Value) switch
    {
        (Vector2 a, Vector2 b) => Vector2.Distance(a, b) < 2.01f,
        (float a, float b) => MathF.Abs(a - b) <= 1,
        _ => Equals(one.Value, two.Value),
    };

    /// <summary>The sea of a player who comes now.</summary>
    sealed class Player
    {
        readonly BattleContext context = new();
        readonly List<PB_TN_MoveState> poses = [];
        public readonly RemoteWorld World;
        public readonly SortedSet<uint> Crates;

        public Player(Fight fight)
        {
            using var visit = context.Enter();
            context.LoadMap(fight.Map);
            var you = fight.Seats[0];
            var players = fight.Seats.Select(seat => new PB_TN_SC_PlayerInfo
            {
                player_id = seat.Id, prepare_info = seat.Introduce(you), static_info = seat.Describe(you, false),
            });
            World = new ReplayWorld(players, fight.TotalFrames);
            Crates = Drifting(World);
            Hear(fight.TellLateComer().Select(static packet => Messages.Read(packet)!));
            World.HandlePlayerStates(0, true);
            World.Init(fight.Frame, fight.Frame);
        }

        public void Hear(IEnumerable<BattleRecord> told)
        {
            using var visit = context.Enter();
            foreach (var record in told)
                if (record is PB_TN_MoveStates now) poses.AddRange(now.movestates);
                else if (record is PB_TN_MoveCmdExs commands) Step(commands.movecmds);
                else World.Add(record);
        }

        void Step(List<uint> commands)
        {
            var actions = new PB_TN_Actions();
            foreach (var packed in commands)
            {
                var command = MoveCommand.Unpack(packed, (uint)World.frame);
                var action = new PB_TN_Action { usercmds = { command } };
                action.movestates.AddRange(poses.Where(pose => pose.pid == command.pid));
                actions.actions.Add(action);
            }
            poses.Clear();
            World.AddPlayerAction(World.frame, actions);
            World.UpdateRemote(XBox2D.DT);
        }
    }
}
