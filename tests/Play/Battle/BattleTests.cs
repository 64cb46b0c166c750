using System.Numerics;
using Tessarn.Game.Battle.Session;
using Tessarn.Shared.Account;
using Tessarn.Shared.Protocol;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Workbench.Battle;
using Xunit;

namespace Tessarn.Tests.Play.Battle;

/// <summary>Whole battles between the game's session and the real server.</summary>
public sealed class BattleTests : PlayTest
{
    /// <summary>Every second one is fought over a poor line.</summary>
    public static TheoryData<string, bool> Modes => [.. Wishes.Modes.Index().Select(static mode => (mode.Item, mode.Index % 2 == 1))];

    [Theory, MemberData(nameof(Modes))]
    public void Game_and_server_agree_to_the_end(string mode, bool isPoor)
    {
        using var match = new Match(isPoor ? new(mode, Delay: 150, Loss: 3) : new(mode), static _ => { });
        var result = match.Play();
        Assert.Equal(0, result.Divergence);
        Assert.InRange(result.Apart, 0, 2);
        var (frame, rows) = Match.Replay(match.Recording);
        Assert.Equal((result.Frames, result.Scores[0], result.Scores[1]), (frame, rows.SelfScore, rows.EnemyScore));
        Assert.Equal(match.Seat.Id, Assert.Single(rows.Self, static row => row.isSelf).GetId());
    }

    /// <summary>A fault in any callback of such a battle ends the watch.</summary>
    [Theory]
    [InlineData("capture", "carrier"), InlineData("escort", "submarine"), InlineData("airport", "regular")]
    public void Ships_move_smoothly_and_the_interface_tells_the_truth(string mode, string account)
    {
        var seen = Onlooker.Watch(new(mode, Account: account, Delay: 150), 30, seconds: 150);
        Assert.True(seen.Frames > 2000);
        Assert.True(seen.Jerk is >= 0.5 and <= 2, $"{seen.Jerk} times too far: {seen.Where}");
        Assert.Equal("", seen.Untrue);
    }

    /// <summary>Over most lines all orders come a little late. Led apart by that, whoever fires hits nothing.</summary>
    [Theory]
    [InlineData(50), InlineData(100), InlineData(250)]
    public void The_ship_is_where_its_captain_sees_it(double delay)
    {
        using var match = new Match(new("deathmatch", Delay: delay), static _ => { });
        match.Play(100);
        Assert.InRange(match.Apart, 0, 0.5);
    }

    [Fact]
    public void Who_leaves_is_steered_on_and_finds_the_battle_again()
    {
        using var match = new Match(new("deathmatch"), static _ => { });
        match.Play(20);
        match.Battle.Dispose();
        match.Play(2);
        var left = match.Seat.Body.GetPos();
        match.Play(70);
        Assert.True(Vector2.Distance(left, match.Seat.Body.GetPos()) > 30);

        match.Enter();
        match.Play(5);
        Assert.Equal(BattleState.RUN_GAME, match.Battle.state);
        Assert.InRange(match.Fight.Frame - match.Battle.remoteWorld!.frame, 0, 5);
        Assert.Equal(0, match.Play().Divergence);
    }

    [Fact]
    public void Who_loads_until_the_battle_is_over_sees_how_it_ended()
    {
        using var match = new Match(new("deathmatch", Delay: 150), static _ => { });
        match.Play(20);
        match.Battle.Dispose();
        match.Play(70);
        match.Enter();
        match.Play(5, () => match.Seat.Recording is { } && !match.Seat.IsThere && match.Seat.Link is { IsOpen: true });
        match.Fight.Finish(TEAM_TYPE.TEAM_1);
        match.Play(30, () => match.Scene.IsOver);
        Assert.True(match.Scene.IsOver);
    }

    [Fact]
    public void A_dead_server_ends_in_one_dialog()
    {
        using var match = new Match(new("deathmatch"), static _ => { });
        match.Play(20);
        match.Server.Dispose();
        match.Play(60);
        Assert.Equal((BattleState.FREE, 1), (match.Battle.state, match.Battle.Faults));
    }

    [Fact]
    public void The_own_ship_answers_at_once_however_far_the_server_is()
    {
        using var match = new Match(new("deathmatch", Delay: 150, Loss: 3), static _ => { });
        match.Play(60, () => match.Battle.state == BattleState.RUN_GAME);
        var ship = match.Battle.remoteWorld!.selfShip;
        var start = ship.GetPos();
        match.Play(0.5);
        Assert.True(Vector2.Distance(start, ship.GetPos()) > 0.3f);
    }

    [Fact]
    public void No_shot_is_lost_on_a_bad_line()
    {
        using var match = new Match(new("deathmatch", Delay: 150, Loss: 3), static _ => { });
        match.Play(20, () => match.Battle.state == BattleState.RUN_GAME);
        // Nobody sinks him while he fires.
        foreach (var enemy in match.Fight.Seats.Where(seat => seat.Team != match.Seat.Team)) enemy.Pilot.MayFire = false;
        var fired = new List<uint>();
        match.Battle.remoteWorld!.addBullet += (shot, ship, _) => { if (ship.isPlayer) fired.Add(shot.gun_id); };
        match.Play(600, () => fired.Count >= 30);
        match.Fight.Finish(TEAM_TYPE.TEAM_1);
        match.Play();

        var (recording, counted) = (new ReplayData(match.Recording), new List<uint>());
        while (recording.GetPacket() is { } packet)
            if (Messages.Read(packet) is PB_TN_FireCmd shot && shot.pid == match.Seat.Id) counted.Add(shot.gun_id);
        Assert.True(fired.Count >= 30);
        // What is fired in the last moment of the battle comes too late.
        Assert.InRange(fired.Count - counted.Count, 0, 2);
        var found = 0;
        foreach (var gun in fired) if (found < counted.Count && counted[found] == gun) found++;
        Assert.Equal(counted.Count, found);
    }
}
