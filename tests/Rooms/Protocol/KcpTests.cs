/*
 * Pins down the bytes that Kcp sends, as hex text, and how it reacts to hand-written segments. The
 * tests drive one end by itself: Send and Input hand it data, Update moves its clock and makes it
 * send, and the constructor's callback collects the datagrams in sent.
 */
using Tessarn.Shared.Protocol.Links;
using Xunit;

namespace Tessarn.Tests.Rooms.Protocol;

public class KcpTests
{
    readonly List<string> sent = [];
    readonly Kcp kcp;

    public KcpTests() => kcp = new(0x01020304, datagram => sent.Add(Convert.ToHexString(datagram)));

    /// <summary>
    /// Numbers go low byte first: 0x01020304 reads 04030201, and the window 8000 is 128.
    /// </summary>
    const string Conv = "04030201", Window = "8000", Zero = "00000000", One = "01000000";

    /// <summary>Other implementations read these bytes: conversation, command, fragment, window, time, number, next expected, length.</summary>
    [Fact]
    public void Segments_have_the_layout_of_the_protocol()
    {
        kcp.Send([7, 8]);
        kcp.Update(1000);
        Assert.Equal([$"{Conv}5100{Window}E8030000{Zero}{Zero}020000000708"], sent);

        sent.Clear();
        kcp.Input(Convert.FromHexString($"{Conv}5200{Window}E8030000{Zero}{Zero}{Zero}"), 1010);
        Assert.True(kcp.AllArrived);
        kcp.Input(Convert.FromHexString($"{Conv}5100{Window}09000000{Zero}{One}0100000009"), 1010);
        Assert.Equal([9], kcp.Receive());
        // 53 asks for the window. The acknowledgement (52) of the data above and the answer (54)
        // leave in one datagram.
        kcp.Input(Convert.FromHexString($"{Conv}5300{Window}{Zero}{Zero}{One}{Zero}"), 1010);
        kcp.Update(1010);
        Assert.Equal([$"{Conv}5200{Window}09000000{Zero}{One}{Zero}" + $"{Conv}5400{Window}{Zero}{Zero}{One}{Zero}"], sent);
    }

    /// <summary>Two later segments that arrived say that this one did not.</summary>
    [Fact]
    public void A_lost_segment_goes_again_before_its_time_is_up()
    {
        for (var i = 0; i < 3; i++) kcp.Send([(byte)i]);
        kcp.Update(0);
        sent.Clear();
        foreach (var number in new[] { "01000000", "02000000" })
        {
            kcp.Input(Convert.FromHexString($"{Conv}5200{Window}{Zero}{number}{Zero}{Zero}"), 10);
            kcp.Update(10);
        }
        // Segment 0 leaves again with the new time 10 (0A000000), the moment the second later
        // number is acknowledged.
        Assert.Equal([$"{Conv}5100{Window}0A000000{Zero}{Zero}0100000000"], sent);
    }

    [Fact]
    public void A_closed_window_stops_the_flow_until_the_other_side_answers()
    {
        // A window of 0 holds the data back; in eight seconds a single question (53) goes out. The
        // answer with room then releases the data as the second datagram.
        kcp.Input(Convert.FromHexString($"{Conv}54000000{Zero}{Zero}{Zero}{Zero}"), 0);
        kcp.Send([1]);
        for (uint now = 0; now < 8000; now += 10) kcp.Update(now);
        Assert.Equal([$"{Conv}5300{Window}{Zero}{Zero}{Zero}{Zero}"], sent);
        kcp.Input(Convert.FromHexString($"{Conv}5400{Window}{Zero}{Zero}{Zero}{Zero}"), 8000);
        kcp.Update(8000);
        Assert.Equal(2, sent.Count);
    }

    [Fact]
    public void Whoever_has_room_again_says_so_at_once()
    {
        // Fills the window with unread messages. Two hex digits and three zero bytes make the
        // number, which works up to 255.
        for (var number = 0; number < Kcp.Window; number++) kcp.Input(Convert.FromHexString($"{Conv}5100{Window}{Zero}{number:X2}000000{Zero}0100000009"), 0);
        kcp.Update(0);
        sent.Clear();
        kcp.Receive();
        kcp.Update(1);
        Assert.Equal([$"{Conv}5400{Window}{Zero}{Zero}80000000{Zero}"], sent);
    }
}
