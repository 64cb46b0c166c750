using System.Net;
using System.Numerics;
using System.Runtime.CompilerServices;
using Tessarn.Harbour.Battle;
using Tessarn.Harbour.Battle.Robots;
using Tessarn.Shared.Account;
using Tessarn.Shared.Protocol;
using Tessarn.Shared.Protocol.Links;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;
using Tessarn.Shared.Tables;
using Xunit;

namespace Tessarn.Tests.Rooms.Battle;

/// <summary>Battles stepped by hand: what the judges decide, and what they tell.</summary>
public abstract class FightTest : IDisposable
{
    public const int Deathmatch = 0, Capture = 1, Training = 2, Escort = 3, Assault = 4, Airport = 5;
    /// <summary>All that are fought; the training is played.</summary>
    public static TheoryData<int> Modes => [.. Enumerable.Range(0, Wishes.Modes.Length).Where(static mode => mode != Training)];

    public const int Battleship = 0, Cruiser = 1, Destroyer = 2, Carrier = 12, Submarine = 13;

    protected readonly List<BattleRecord> told = [];
    BattleServer? server;
    /// <summary>What a test asks of ships and sea between two steps, it asks in this battle.</summary>
    BattleContext.Visit visit;

    /// <summary>One captain. Robots sail and fire for everybody, also for him until he boards.</summary>
    private protected Fight Begin(int mode, int ship = Destroyer, PB_TN_SC_CrewData? crew = null) => Open(mode, Captain("me", new(ship, 3, 0, []), crew));

    /// <summary>The captains have the first seats of team 1. Opposite each of them lies a ship of the same kind.</summary>
    private protected Fight Open(int mode, params BattleCaptain[] captains) => Open(Order(mode, captains));

    private protected Fight Open(BattleOrder order)
    {
        told.Clear();
        Dispose();
        server = new(0, new MemoryNetwork(1), seed: 7);
        server.Open(order, static _ => Task.CompletedTask);
        var fight = server.Latest!.Fight;
        fight.Begin();
        visit = fight.Enter();
        return fight;
    }

    /// <summary>On the first map of the mode.</summary>
    public static BattleOrder Order(int mode, params BattleCaptain[] captains) =>
        new("b", BattleKind.Normal, mode, Wishes.Map($"{mode}")!.id, 1, captains);

    /// <summary>Like <see cref="Begin"/>, but every ship has a captain who gives no orders.</summary>
    private protected Fight BeginStill(int mode, params int[] ships)
    {
        var fight = Open(mode, [.. ships.DefaultIfEmpty(Destroyer).Select(static (ship, i) => Captain("me" + i, new(ship, 3, 0, [])))]);
        foreach (var seat in fight.Seats) Board(seat);
        Step(fight);
        return fight;
    }

    public static BattleCaptain Captain(string id, CaptainShip ship, PB_TN_SC_CrewData? crew = null) => new(
        id, Team: 1, Choose: false, "Me", "SE", "", Trophies: 100, Level: 3, Arena: 1, IsVip: false, Wins: 10, ship.ShipId, [ship], [crew ?? new()]);

    private protected void Step(Fight fight, int times = 1)
    {
        for (; times > 0; times--) told.AddRange(fight.Step().Select(static packet => Messages.Read(packet)!));
    }

    /// <summary>Steps until something has come about.</summary>
    private protected void StepUntil(Fight fight, Func<bool> isSo, [CallerArgumentExpression(nameof(isSo))] string what = "")
    {
        for (var frame = 0; !isSo(); frame++)
        {
            Assert.True(frame < 3000, $"It never comes about: {what}");
            Step(fight);
        }
    }

    /// <summary>All ships mend in one frame, and then not for a while: what changes there is the test's doing.</summary>
    private protected void StepPastRepair(Fight fight)
    {
        do Step(fight);
        while (fight.Frame % RemoteWorld.RepairFrames != 1);
    }

    /// <summary>A player takes the ship over.</summary>
    private protected static void Board(Seat seat)
    {
        seat.Link = new(ConnectionType.KCP_CONNECTION, IPAddress.Loopback, new MemoryNetwork(1), static _ => null!);
        seat.IsThere = true;
    }

    /// <summary>A player's order for this frame, or for one that has passed while it was on its way.</summary>
    private protected static void SailAhead(Fight fight, Seat seat, int turn = 0, int gear = MoveCommand.MAX_RHO_CMD, int late = 0)
    {
        var order = MoveCommand.Pack(new() { pid = seat.Id, section = seat.Body.section, mode = USERCMD_MODE.USERCMD_MODE_1, forward = gear, turn = turn });
        seat.Helm.Hear(new() { frame = (uint)(fight.Frame - late), cmd = order }, fight.Frame);
    }

    private protected static Seat[] Side(Fight fight, TEAM_TYPE team) => [.. fight.Seats.Where(seat => seat.Team == team)];

    private protected static void Put(Seat seat, Vector2 at, float angle = 0) => seat.Body.box2d.SetTransform1(at, angle);

    private protected static CannonProperty Gun(Seat seat, uint id) => seat.Body.property.cannons.Find(gun => gun.id == id)!;

    /// <summary>The ship's first mount of a kind.</summary>
    private protected static CannonProperty Gun(Seat seat, string type) => seat.Body.property.cannons.Find(gun => gun.type == type)!;

    /// <summary>Nobody shoots aircraft down from these ships.</summary>
    private protected static void TakeAirGuns(IEnumerable<Seat> seats)
    {
        foreach (var seat in seats) seat.Body.property.basePro.weapon.passive.Clear();
    }

    /// <summary>Of the computer's captains only these move, and only these fire: without a word, nobody.</summary>
    private protected static void Restrain(Fight fight, Func<Seat, bool>? mayMove = null, Func<Seat, bool>? mayFire = null)
    {
        foreach (var seat in fight.Seats) (seat.Pilot.MayMove, seat.Pilot.MayFire) = (mayMove?.Invoke(seat) ?? false, mayFire?.Invoke(seat) ?? false);
    }

    private protected static void Hit(Fight fight, Seat by, Seat victim, float points, GUN_TYPE type = GUN_TYPE.GUN_HE_CANNON) =>
        fight.Gunnery.Hit(by, victim, victim.Body.GetPos(), type, points, fight.Frame);

    private protected static void Sink(Fight fight, Seat victim, Seat? by = null)
    {
        if (by == null) fight.Casualties.Change(victim, -victim.Body.GetMaxHp(), fight.Frame);
        else Hit(fight, by, victim, 1e7f);
    }

    /// <summary>A ship has come back on the near side of a place that was won, in open water, with her bow to the next goal.</summary>
    private protected static void LiesBehind(Fight fight, Seat seat, Vector2 won, Vector2 goal)
    {
        var (at, ahead) = (seat.Body.GetPos(), seat.Body.box2d.bodyForward);
        Assert.InRange(Vector2.Distance(at, won), 40, 80);
        Assert.True(Vector2.Distance(at, goal) > Vector2.Distance(won, goal), $"She lies beyond, at {at}");
        Assert.True(Vector2.Dot(Vector2.Normalize(goal - at), ahead) > 0.9f, $"She lies at {at} on a course of {ahead}");
        Assert.True(Chart.Of(fight.Map).IsFree(at), $"She lies aground at {at}");
    }

    protected IEnumerable<PB_TN_SC_HittedPlayer> Hits() =>
        told.OfType<PB_TN_SC_Explosion>().SelectMany(static it => it.hitted_players)
            .Concat(told.OfType<PB_TN_SC_TorpedoState>().SelectMany(static it => it.hitted_players));

    /// <summary>Fires all barrels of a mount at a place.</summary>
    private protected static bool Accept(Fight fight, Seat by, CannonProperty gun, Vector2 at, int? frame = null, bool isFar = false)
    {
        var way = at - Geometry.GunPosition(by.Body, gun);
        var shot = new PB_TN_FireCmd { pid = by.Id, gun_id = (uint)gun.id, type = gun.GetGunType(), ang = Geometry.AngleTo(way), sub_type = isFar ? 1u : 0 };
        for (var i = 0; i < Math.Max(1, gun.gun_count); i++) shot.bullets.Add(new() { ang = shot.ang, distance = way.Length() });
        return fight.Gunnery.Accept(by, shot, frame ?? fight.Frame, late: 0);
    }

    public void Dispose()
    {
        visit.Dispose();
        server?.Dispose();
    }
}
