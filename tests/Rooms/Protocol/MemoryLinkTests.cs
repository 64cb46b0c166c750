/*
 * Runs the game's client and a battle listener against each other on a simulated network with
 * loss, delay, swaps and doubles. Time passes when a test calls Run or network.Advance, so minutes
 * of silence cost no waiting. The constructor's listeners write connections, errors and the
 * notices with id 0 or 1 into heard and put other frames into received, and the tests compare
 * these lists with what they expect. Some tests dispose the server and answer from a bare datagram
 * socket at its port.
 */
using System.Net;
using System.Text;
using Tessarn.Game.Battle.Session;
using Tessarn.Harbour.Battle.Links;
using Tessarn.Shared.Protocol;
using Tessarn.Shared.Protocol.Links;
using Tessarn.Shared.Protocol.Records;
using Xunit;

namespace Tessarn.Tests.Rooms.Protocol;

/// <summary>Whole links, both ends, on a network that is wound on by hand.</summary>
public class MemoryLinkTests
{
    readonly MemoryNetwork network = new(seed: 7);
    readonly BattleListener server;
    readonly KVBattleNetworkMT client;
    readonly List<string> heard = [];
    readonly List<NetPacket> received = [];

    public MemoryLinkTests()
    {
        server = new(4000, network);
        client = new("battle", 4000, network);
        client.AddConnectedListener(() => heard.Add("connected"));
        client.AddNetErrListener(heard.Add);
        client.AddHandleMsgListener((id, packet) =>
        {
            // Ids 0 and 1 are notices about the connection, not frames. One without an error text
            // is trimmed to its bare number, as in "0".
            if (id > 1) received.Add(packet);
            else heard.Add($"{id} {packet._error}".Trim());
        });
    }

    void Run(double seconds, Func<bool>? until = null)
    {
        // The condition is asked before each frame, so one that holds already costs no time.
        // Reaching the limit raises no error; the caller has to assert.
        for (var frame = 0; frame < seconds * 60 && until?.Invoke() != true; frame++)
        {
            network.Advance(1000 / 60.0);
            client.Update();
        }
    }

    BattleLink Connect()
    {
        client.Connect();
        Run(5, client.IsConnected);
        return server.Accept()!;
    }

    [Theory]
    [InlineData(0, 0, 1.05)]
    [InlineData(0.2, 0.2, 2)]
    public void Frames_arrive_whole_and_in_order_both_ways(double loss, double swaps, double mostSent)
    {
        // Connects while the line is still clean, so the faults set next strike the frames and not
        // the greeting.
        var link = Connect();
        (network.Loss, network.Swaps, network.Doubles, network.Jitter) = (loss, swaps, loss / 4, loss * 20);
        var frames = Frames.OfAllSizes(200);
        foreach (var frame in frames)
        {
            client.SendPacket(frame);
            link.Send(frame);
        }
        var atServer = new List<NetPacket>();
        Run(60, () =>
        {
            while (link.Receive() is { } packet) atServer.Add(packet);
            return atServer.Count == frames.Count && received.Count == frames.Count;
        });
        Frames.AssertSame(frames, atServer);
        Frames.AssertSame(frames, received);
        // Twice the frames' bytes is the least that must be sent, as they go both ways. A clean
        // line may add 5 percent, a bad one may double the sum.
        Assert.InRange(network.SentBytes / (2.0 * frames.Sum(frame => frame._length)), 1, mostSent);
    }

    [Fact]
    public void A_long_line_is_not_taken_for_a_broken_one()
    {
        // The game greets twice before it has an answer.
        network.Delay = 300;
        // The second of 62 sizes is 1011 bytes. The first 20 frames give the link time to learn
        // the round trip; the 50 after them are counted, and hardly any may go twice.
        var (link, frame) = (Connect(), Frames.OfAllSizes(62)[1]);
        Say(20);
        var before = network.SentBytes;
        Say(50);
        Assert.InRange((network.SentBytes - before) / (50.0 * frame._length), 1, 1.1);
        // Twice the delay of 300 ms, and a little for the steps in which time is wound on.
        Assert.InRange(link.RoundTrip, 600, 620);

        void Say(int times)
        {
            for (; times > 0; times--)
            {
                link.Send(frame);
                Run(0.1);
            }
        }
    }

    [Fact]
    public void Nobody_at_the_port_ends_in_one_notice()
    {
        server.Dispose();
        client.Connect();
        Run(4.9);
        Assert.Empty(heard);
        Run(30);
        Assert.Equal(["1 conv:0 ErrConv:0, err:Timeout", "Disconnected", "1 conv:0 ErrConv:0, err:Connect Failed"], heard);
        Assert.True(network.IsQuiet);
    }

    [Fact]
    public void A_greeting_that_was_lost_is_sent_again()
    {
        network.Loss = 1;
        client.Connect();
        Run(0.7);
        network.Loss = 0;
        Run(1, client.IsConnected);
        Assert.True(client.IsConnected());
    }

    [Fact]
    public void An_answer_that_comes_too_late_changes_nothing()
    {
        // There and back takes 6 seconds, longer than the client waits for an answer.
        network.Delay = 3000;
        client.Connect();
        Run(30);
        // The notices begin with 1. The one other line must be the end, so "connected" was not
        // heard.
        Assert.Equal("Disconnected", Assert.Single(heard, line => line[0] != '1'));
        server.Dispose();
        Run(1);
        Assert.True(network.IsQuiet);
    }

    [Fact]
    public void An_answer_without_a_number_fails_the_link()
    {
        server.Dispose();
        network.Advance(10);
        var liar = network.OpenDatagrams(new(IPAddress.Loopback, 4000));
        client.Connect();
        network.Advance(10);
        liar.Receive(out var from);
        liar.Send(Encoding.ASCII.GetBytes(KcpConnection.ASIO_KCP_SEND_BACK_CONV_PACKET + "abc"), from!);
        Run(2);
        Assert.Equal(["Disconnected", "1 conv:0 ErrConv:0, err:Connect Failed"], heard);
    }

    [Fact]
    public void Only_the_end_of_its_own_conversation_ends_a_link()
    {
        server.Dispose();
        network.Advance(10);
        var host = network.OpenDatagrams(new(IPAddress.Loopback, 4000));
        client.Connect();
        network.Advance(10);
        host.Receive(out var from);
        // Gives the link number 5, so an end for number 4 must leave it alone.
        Say(KcpConnection.ASIO_KCP_SEND_BACK_CONV_PACKET + "5");
        Say(KcpConnection.ASIO_KCP_DISCONNECT_PACKET + "4");
        Assert.DoesNotContain("Disconnected", heard);
        Say(KcpConnection.ASIO_KCP_DISCONNECT_PACKET + "5");
        Assert.Contains("Disconnected", heard);

        void Say(string words)
        {
            host.Send(Encoding.ASCII.GetBytes(words), from!);
            Run(0.1);
        }
    }

    [Fact]
    public void A_cancelled_connect_is_silent()
    {
        client.Connect();
        network.Advance(20);
        client.Disconnect();
        server.Dispose();
        Run(30);
        Assert.Empty(heard);
        Assert.True(network.IsQuiet);
    }

    [Fact]
    public void A_server_that_falls_silent_is_noticed_later_than_the_battle_misses_its_frames()
    {
        Connect();
        network.Loss = 1;
        // This frame stays unacknowledged. Nothing may be heard of that for 13 seconds; within the
        // next 30 the link must be given up as dead.
        client.SendPacket(Frames.OfAllSizes(2)[0]);
        Run(13);
        Assert.Equal(["connected", "0"], heard);
        Run(30);
        Assert.Equal(["connected", "0", "Disconnected", "1 conv:1 ErrConv:0, err:DeadLink"], heard);
    }

    [Fact]
    public void A_server_that_closes_says_its_last_words_first()
    {
        var link = Connect();
        network.Loss = 0.3;
        link.Send(NetPacket.Build(new PB_TN_SC_Kickout()));
        // Closes at once, while the kickout may still get lost on its way; it has to arrive before
        // the end is reported.
        link.Close();
        Run(3);
        Assert.Equal(["connected", "0", "Disconnected", "1 conv:1 ErrConv:1, err:Disconnect by server"], heard);
        received[0].TOID(out var id);
        Assert.Equal((ushort)MsgType.MT_PB_TN_SC_Kickout, id);
    }

    [Fact]
    public void A_handler_may_close_the_connection()
    {
        var link = Connect();
        client.AddHandleMsgListener((_, packet) =>
        {
            received.Add(packet);
            client.Disconnect();
        });
        // Five frames are sent, but the handler disconnects at the first: the other four must not
        // reach it, nor may an end be reported.
        foreach (var frame in Frames.OfAllSizes(5)) link.Send(frame);
        Run(5);
        Assert.Single(received);
        Assert.Equal(["connected", "0"], heard);
    }

    [Fact]
    public void A_player_who_leaves_without_a_word_is_forgotten()
    {
        var link = Connect();
        client.Disconnect();
        // The server's link has to outlast 59 seconds of silence and be closed by 61.
        Run(59);
        Assert.True(link.IsOpen);
        Run(2);
        Assert.Equal((false, "Silence"), (link.IsOpen, link.Reason));
    }

    [Theory]
    [InlineData("")]
    [InlineData("asio_kcp_disconnect_package nobody")]
    [InlineData("anything else that is no segment")]
    public void An_ill_mannered_guest_harms_nobody(string words)
    {
        var link = Connect();
        var guest = network.OpenDatagrams(new(IPAddress.Loopback, 0));
        // The words come once from a stranger and once more after he has asked to connect.
        foreach (var said in new[] { words, KcpConnection.ASIO_KCP_CONNECT_PACKET, words })
        {
            guest.Send(Encoding.ASCII.GetBytes(said), new(IPAddress.Loopback, server.Port));
            Run(0.1);
        }
        var frame = Frames.OfAllSizes(2)[0];
        client.SendPacket(frame);
        Run(0.1);
        Assert.Equal(frame._bytes, link.Receive()?._bytes);
    }
}
