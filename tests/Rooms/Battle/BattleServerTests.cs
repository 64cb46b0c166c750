using System.Net;
using System.Text;
using Tessarn.Game.Battle.Session;
using Tessarn.Harbour.Battle;
using Tessarn.Shared.Protocol;
using Tessarn.Shared.Protocol.Links;
using Tessarn.Shared.Protocol.Records;
using Xunit;
using static Tessarn.Tests.Rooms.Battle.FightTest;

namespace Tessarn.Tests.Rooms.Battle;

public sealed class BattleServerTests : IDisposable
{
    readonly MemoryNetwork network = new(1);
    readonly BattleServer server;

    public BattleServerTests() => server = new(0, network, seed: 7);
    public void Dispose() => server.Dispose();

    static BattleCaptain Me => FightTest.Captain("me", new(Destroyer, 3, 0, []));

    /// <summary>The captain's game, which sails as soon as it may.</summary>
    KVBattleNetworkMT Come(bool sails = true)
    {
        var link = new KVBattleNetworkMT("battle", server.Port, network);
        link.AddConnectedListener(() =>
        {
            link.SendPacket(NetPacket.Build(new PB_TN_CS_Login { user_id = "me" }));
            if (sails) link.SendPacket(NetPacket.Build(new PB_TN_CS_StartGame()));
        });
        link.Connect();
        return link;
    }

    /// <summary>Time passes for the server and for a game.</summary>
    void Pass(KVBattleNetworkMT link, int seconds)
    {
        for (var i = 0; i < seconds * 10; i++)
        {
            network.Advance(100);
            link.Update();
        }
    }

    /// <summary>Nobody comes: the crew fights the whole battle alone.</summary>
    [Theory, MemberData(nameof(Modes), MemberType = typeof(FightTest))]
    public void Every_mode_is_fought_to_its_end(int mode)
    {
        BattleOutcome? outcome = null;
        server.Open(Order(mode, Me), o => Task.FromResult(outcome = o));
        for (var second = 0; second < 700 && outcome == null; second++) network.Advance(1000);
        Assert.NotNull(outcome);
        Assert.Equal(10, outcome.Captains.Count);
        Assert.Contains(outcome.Captains, static c => c.MvpScore > 0);
    }

    [Fact]
    public void A_broken_battle_is_a_draw_and_holds_nobody()
    {
        var outcomes = new List<BattleOutcome>();
        foreach (var name in new[] { "sound", "broken" }) server.Open(Order(Deathmatch, Me) with { BattleId = name }, o =>
        {
            outcomes.Add(o);
            return Task.CompletedTask;
        });
        server.Latest!.Fight.Seats[1].Pilot = null!;
        var link = Come();
        Pass(link, seconds: 5);
        Assert.False(link.IsConnected());
        Assert.Equal(("broken", 0), (Assert.Single(outcomes).BattleId, outcomes[0].Winner));
        Assert.True(server.Latest.IsGone);
        for (var second = 0; second < 400 && outcomes.Count < 2; second++) network.Advance(1000);
        Assert.Equal("sound", outcomes[^1].BattleId);
    }

    [Fact]
    public void A_battle_is_over_for_its_players_once_its_result_is_saved()
    {
        var (saved, isOver) = (new TaskCompletionSource(), false);
        server.Open(Order(Deathmatch, Me), _ => saved.Task);
        var link = Come();
        link.AddHandleMsgListener((id, _) => isOver |= id == (ushort)MsgType.MT_PB_TN_SC_GameOver);
        Pass(link, seconds: 1);
        server.Latest!.Fight.Finish(TEAM_TYPE.TEAM_1);
        Pass(link, seconds: 1);
        Assert.False(isOver);
        saved.SetResult();
        Pass(link, seconds: 1);
        Assert.True(isOver);
    }

    /// <summary>They all may play behind one router, and none of them says goodbye.</summary>
    [Fact]
    public void Who_comes_after_a_thousand_games_that_have_only_measured_the_way_still_gets_in()
    {
        for (var evening = 0; evening < 2; evening++)
        {
            for (var game = 0; game < 500; game++)
            {
                var line = network.OpenDatagrams(new(IPAddress.Loopback, 0));
                line.Send(Encoding.ASCII.GetBytes(KcpConnection.ASIO_KCP_CONNECT_PACKET), new(IPAddress.Loopback, server.Port));
            }
            // Longer at once would be a sleep.
            for (var wait = 0; wait < 7; wait++)
            {
                network.Advance(20);
                network.Asleep += 10_000;
            }
        }
        server.Open(Order(Deathmatch, Me), static _ => Task.CompletedTask);
        var link = Come();
        Pass(link, seconds: 3);
        Assert.True(server.HasFought("me"));
    }

    [Fact]
    public void A_player_alone_finds_the_battle_where_it_was_left()
    {
        server.Open(Order(Deathmatch, Me), static _ => Task.CompletedTask);
        var link = Come();
        Assert.InRange(FrameAfter(3), 8, 15);
        Assert.InRange(FrameAfter(20), 8, 15);
        link.SendPacket(NetPacket.Build(new PB_TN_MoveCmdEx()));
        Assert.InRange(FrameAfter(20), 16, 30);
        // And after a night with the lid closed, whatever he had ordered for the next frames.
        link.SendPacket(NetPacket.Build(new PB_TN_MoveCmdEx { frame = (uint)server.Latest!.Fight.Frame + 3 }));
        network.Advance(100);
        network.Asleep = 36_000_000;
        Assert.InRange(FrameAfter(20), 20, 35);

        int FrameAfter(int seconds)
        {
            Pass(link, seconds);
            return server.Latest!.Fight.Frame;
        }
    }

    /// <summary>He may be back before the server has noticed that his line is dead.</summary>
    [Theory]
    [InlineData(true), InlineData(false)]
    public void What_the_computer_does_once_a_player_has_left_is_not_his(bool isMissed)
    {
        BattleOutcome? outcome = null;
        server.Open(Order(Deathmatch, Me), o => Task.FromResult(outcome = o));
        var own = server.Latest!.Fight.Seats.First(static s => s.Captain != null);
        // The second time he only looks in.
        foreach (var sails in new[] { true, false })
        {
            var link = Come(sails);
            Pass(link, seconds: 1);
            Assert.Equal((true, sails), (own.Link != null, own.IsSteeredByPlayer));
            (own.Tally.Kills, own.Tally.Assists) = sails ? (2, 1) : (50, 40);
            link.Disconnect();
            for (var second = 0; second < 70 && own.Link != null && (isMissed || !sails); second++) network.Advance(1000);
        }
        server.Latest.Fight.Finish(own.Team);
        network.Advance(1000);
        var mine = outcome!.Captains.Single(static c => c.Id == "me");
        Assert.Equal((2, 1, false, false), (mine.Kills, mine.Assists, mine.IsMvp, mine.HasStayed));
    }

    [Fact]
    public void A_battle_of_friends_makes_up_for_what_their_host_has_missed()
    {
        server.Open(Order(Deathmatch, Me, Me with { Id = "friend" }), static _ => Task.CompletedTask);
        network.Advance(70_000);
        var frame = server.Latest!.Fight.Frame;
        network.Asleep = 10_500;
        network.Advance(1000);
        Assert.InRange(server.Latest.Fight.Frame - frame, 114, 116);
    }
}
