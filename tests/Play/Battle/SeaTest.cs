using System.Numerics;
using Tessarn.Game.Battle.Controls;
using Tessarn.Game.Battle.Hud;
using Tessarn.Game.Battle.Session;
using Tessarn.Game.Flow;
using Tessarn.Game.Lobby.Match;
using Tessarn.Harbour.Battle;
using Tessarn.Harbour.Lobby;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Workbench;
using Xunit;

namespace Tessarn.Tests.Play.Battle;

/// <summary>Battles that the lobby opens, seen by a captain of either side. The other ships lie still and do what the test wants.</summary>
public abstract class SeaTest : IDisposable
{
    protected const int Battleship = 0, Destroyer = 2, Carrier = 12, Submarine = 13;
    protected const int CaptureMap = 1, DeathmatchMap = 2, EscortMap = 3, AssaultMap = 4, AirportMap = 5;
    protected const float Deadly = 1e7f;

    private protected readonly SampleGame sample;

    protected SeaTest()
    {
        ClassWide.Reset();
        sample = new("vip", seed: 1);
        Assert.True(sample.Arrive());
    }

    public void Dispose() => sample.Dispose();

    private protected DrivenGame Game => sample.Game;
    private protected Fight Fight => sample.Fight;
    protected static GameBattle Battle => GameCore.Instance.GetGameBattle()!;
    protected static BatUISource Hud => (BatUISource)Battle.batUI;
    private protected Seat Own => Fight.Seats.First(static seat => seat.Captain != null);
    private protected List<Seat> Mates => [.. Fight.Seats.Where(seat => seat != Own && seat.Team == Own.Team)];
    private protected List<Seat> Enemies => [.. Fight.Seats.Where(seat => seat.Team != Own.Team)];

    /// <summary>Leads from the lobby into a battle, to where its captain may steer.</summary>
    protected void Sail(int side, int map = EscortMap, int ship = Destroyer, int? friendsSide = null)
    {
        Open(side, map, ship, friendsSide, choose: false);
        TakeTheHelm();
        foreach (var seat in Fight.Seats) seat.Pilot.MayMove = seat.Pilot.MayFire = false;
    }

    /// <param name="friendsSide">The side of another player, who has such a ship too; null if he is alone.</param>
    /// <param name="choose">Lets them choose their ships first.</param>
    protected void Open(int side, int map, int ship, int? friendsSide, bool choose)
    {
        var (world, id) = (sample.Harbour.World, GameCore.Instance.pd!.id);
        sample.Harbour.Lobby.Do(() =>
        {
            List<(Account, int)> captains = [(world.Accounts.Open(id)!, side)];
            if (friendsSide is { } other) captains.Add((Newcomer.Create(world, new() { ["udId"] = "friend" }, "SE", "regular"), other));
            foreach (var (captain, _) in captains)
            {
                var dock = captain.player.dock;
                (dock.current, dock.ships[ship].level) = (ship, Math.Max(1, dock.ships[ship].level));
            }
            world.Matches.Open(world, BattleKind.Normal, map, captains, choose);
        });
        new MatchGame(id, null).StartPolling();
    }

    /// <summary>Plays until the captain may steer, and his screen has told where he is.</summary>
    protected void TakeTheHelm()
    {
        Assert.True(Game.PlayUntil(static () => GameCore.Instance.battle is { state: BattleState.RUN_GAME, pc: PlayerController { pause: false } }));
        Game.Play(0.2f);
    }

    private protected void Strike(Seat by, Seat victim, float points = Deadly, GUN_TYPE type = GUN_TYPE.GUN_HE_CANNON)
    {
        using (Fight.Enter()) Fight.Gunnery.Hit(by, victim, victim.Body.GetPos(), type, points, Fight.Frame);
    }

    /// <summary>Ends the battle, in which the winners have done what they were there for.</summary>
    protected void Finish(TEAM_TYPE winner)
    {
        using (Fight.Enter())
            if (Fight.Mode.Structure(winner) is { } target) Fight.Mode.Strike(winner, null, target, GUN_TYPE.GUN_HE_CANNON, 100_000, Fight.Frame);
        Game.Play(0.5f);
        Fight.Finish(winner);
    }

    /// <summary>Turns the view by so many pixels of the mouse, as a hand would.</summary>
    protected void Look(float pixels)
    {
        for (var i = 0; i < 10; i++) { Game.Stage.Pointers.Turn(new(pixels / 10, 0)); Game.Play(0.03f); }
    }

    /// <summary>Lays a ship broadside, on a bearing from the own bow in degrees.</summary>
    private protected void LayBeside(Seat other, float bearing, float away = 60)
    {
        using var visit = Fight.Enter();
        var (ship, turn) = (Own.Body, float.DegreesToRadians(bearing));
        other.Body.box2d.SetTransform1(ship.GetPos() + Vector2.Transform(ship.box2d.bodyForward, Matrix3x2.CreateRotation(-turn)) * away, ship.box2d.GetAngle() + turn + MathF.PI / 2);
    }
}
