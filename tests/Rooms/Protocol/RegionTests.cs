/*
 * Tests how the game measures its way to the regions' servers, and when it may use UDP to a
 * server. RegionServerTestMgr and TestNetwork run on a MemoryNetwork: Serve puts an answering
 * server at a port, and Run winds the network on and updates the manager. Init has to hand over
 * the regions before StartTest; results counts how often the end was reported.
 */
using Tessarn.Engine.Resources;
using Tessarn.Engine.Scenes;
using Tessarn.Engine.Timing;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Harbour.Battle;
using Tessarn.Harbour.Battle.Links;
using Tessarn.Shared.Account;
using Tessarn.Shared.Protocol;
using Tessarn.Shared.Protocol.Links;
using Tessarn.Shared.Protocol.Records;
using Xunit;

namespace Tessarn.Tests.Rooms.Protocol;

public class RegionTests
{
    readonly MemoryNetwork network = new();
    readonly RegionServerTestMgr regions;
    int results;

    public RegionTests()
    {
        _ = new Stage(Clock.Driven(), new Content("none"), new Random(1));
        regions = new(network);
    }

    static RegionServer Region(string name, params int[] ports) => new() { region = name, servers = [.. ports.Select(port => new Servers { host = "127.0.0.1", port = port })] };

    /// <summary>A server that answers pings, as every battle server does, before anybody logs in.</summary>
    void Serve(int port)
    {
        var server = new BattleListener(port, network);
        var links = new List<BattleLink>();
        // Runs as the network is wound on. It takes in one new link a step at most and answers
        // each message with a pong; returning true keeps it going.
        network.Repeat(() =>
        {
            if (server.Accept() is { } link) links.Add(link);
            foreach (var player in links)
                while (player.Receive() != null) player.Send(NetPacket.Build(new PB_Pong()));
            return true;
        });
    }

    void Run(double seconds)
    {
        for (var frame = 0; frame < seconds * 60; frame++)
        {
            network.Advance(1000 / 60.0);
            regions.Update();
        }
    }

    [Fact]
    public void Regions_that_answer_are_listed_and_the_others_hold_nobody_up_for_long()
    {
        Serve(4000);
        regions.Init([Region("Europe", 4000), Region("Asia", 4001), Region("Nowhere")], "7");
        network.Delay = 40;
        Assert.True(regions.StartTest(() => results++));
        // Refused while the first test runs. Its callback would add 100, so the final 1 also shows
        // that it was dropped.
        Assert.False(regions.StartTest(() => results += 100));
        Assert.True(regions.IsNeedWait());
        Run(4);
        Assert.Equal(0, results);
        Run(7);
        Assert.Equal(1, results);
        Assert.False(regions.IsTesting());
        var europe = Assert.Single(regions.GetTestList());
        Assert.Equal("Europe", europe.region);
        // 40 ms each way make 80; the rest is room for the steps of the frames.
        Assert.InRange(europe.ping, 80, 120);
        Assert.Equal("[FF0000]999ms[-]", regions.GetPingByRegion("Asia"));
        Assert.Equal("[FF0000]999ms[-]", regions.GetPingByRegion("Nowhere"));
    }

    [Fact]
    public void A_new_list_ends_the_tests_of_the_old_one()
    {
        regions.Init([Region("Asia", 4001)], "7");
        regions.StartTest(() => results++);
        Run(0.1);
        // Shows that a test was under way, or the quiet after the second Init would prove nothing.
        Assert.False(network.IsQuiet);
        regions.Init([], "8");
        Assert.True(network.IsQuiet);
        Run(11);
        Assert.Equal(0, results);
    }

    /// <summary>Nobody says goodbye: who has measured the way stays with the servers for a minute.</summary>
    [Fact]
    public void A_whole_evening_behind_one_router_measures_the_way()
    {
        using var battles = new BattleServer(4000, network);
        var games = Enumerable.Range(0, 500).Select(_ => new TestNetwork("127.0.0.1", 4000, "7", network)).ToList();
        foreach (var game in games) game.Connect();
        // 300 frames are 5 seconds, in which all 500 games need their five samples.
        for (var frame = 0; frame < 300; frame++)
        {
            network.Advance(1000 / 60.0);
            foreach (var game in games) game.Update();
        }
        Assert.All(games, static game => Assert.Equal(5, game.GetPingSamples().Count));
    }

    /// <summary>
    /// The rows pin down these rules: a negative sample counts as 0 (100 / 3 gives 33); a new test
    /// weighs an eighth (100 * 7/8 + 200 / 8 = 112.5, so 112); halves go to the even number (2.5 to
    /// 2, 3.5 to 4); 10000 is the most. An empty test gives -1, and the next one starts afresh with
    /// 50.
    /// </summary>
    public static TheoryData<int[][], int> Samples => new()
    {
        { [[40, 60, -5]], 33 },
        { [[100], [200]], 112 },
        { [[25000]], 10000 },
        { [[2, 3]], 2 },
        { [[3, 4]], 4 },
        { [[80], []], -1 },
        { [[80], [], [50]], 50 },
    };

    [Theory, MemberData(nameof(Samples))]
    public void Pings_are_smoothed_from_test_to_test(int[][] tests, int ping)
    {
        var region = new RegionServerTest(Region("Europe"), network);
        foreach (var samples in tests) region.UpdatePingValue(samples);
        Assert.Equal(ping, region.GetPing());
    }

    [Fact]
    public void A_server_that_fell_out_of_step_is_reached_over_TCP_for_five_minutes()
    {
        Assert.True(regions.CanUseUDP("a"));
        regions.SetUDPDisconnectDict("a");
        // One millisecond short of five minutes. The ban ends at exactly 300000 ms and doesn't
        // touch another name.
        network.Advance(299999);
        Assert.False(regions.CanUseUDP("a"));
        Assert.True(regions.CanUseUDP("b"));
        network.Advance(1);
        Assert.True(regions.CanUseUDP("a"));
    }
}
