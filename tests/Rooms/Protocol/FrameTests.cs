using Tessarn.Shared.Protocol;
using Tessarn.Shared.Protocol.Links;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Protocol.Spare;
using Xunit;

namespace Tessarn.Tests.Rooms.Protocol;

public class FrameTests
{
    [Fact]
    public void A_frame_tells_its_length_and_its_record()
    {
        var packet = NetPacket.Build(new PB_TN_CS_Login { user_id = "7", version = "1.0.0" });
        Assert.Equal("0E0033010A01371205312E302E30", Convert.ToHexString(packet._bytes));
        packet.TOMSG<PB_TN_CS_Login>(out var login);
        Assert.Equal("7", login.user_id);
        Assert.Throws<InvalidDataException>(() => NetPacket.Build(new PB_TN_ChatMsg { msg = new('x', 65530) }));
    }

    /// <summary>What a message delivers, and how the link ends when something in it is wrong.</summary>
    [Theory]
    [InlineData("04003B01", "04003B01", "")]
    [InlineData("05003B0107 06003B010102", "05003B0107 06003B010102", "")]
    [InlineData("04003B01 040000", "04003B01", "byte.length < dataOffset:9")]
    [InlineData("04003B01 03003B01", "04003B01", "decode pack exception:9")]
    [InlineData("00000000", "", "decode pack exception:9")]
    [InlineData("06003B0107", "", "decode pack exception:9")]
    [InlineData("07", "", "byte.length < dataOffset:9")]
    public void A_message_is_cut_into_frames(string message, string frames, string reason) => AssertCut(Convert.FromHexString(message.Replace(" ", "")), frames, reason);

    [Fact]
    public void A_frame_over_the_limit_is_refused_though_it_is_all_there() => AssertCut([0x03, 0xF0, .. new byte[0xF001]], "", "decode pack exception:9");

    static void AssertCut(byte[] message, string frames, string reason)
    {
        var received = new List<NetPacket>();
        var client = new NetworkClient(ConnectionType.KCP_CONNECTION, new MemoryNetwork());
        client.SetOnAddRecvPacketListener(received.Add);
        client.Accept(_ => new Silence());
        client.OnData(NetworkEvent.RcvMsg, message, "");
        client.OnData(NetworkEvent.RcvMsg, reason == "" ? [] : Convert.FromHexString("04003B01"), "");

        Assert.Equal(reason, reason == "" ? "" : received[^1]._error);
        if (reason != "") received.RemoveAt(received.Count - 1);
        Assert.Equal(frames, string.Join(" ", received.Select(frame => Convert.ToHexString(frame._bytes))));
    }

    sealed class Silence() : Connection((_, _, _) => { })
    {
        public override void Connect(string host, ushort port, uint connectTimeout) { }
        public override ConnectionType GetConnType() => ConnectionType.KCP_CONNECTION;
        public override void Send(byte[] buf, ushort length) { }
        public override void Update() { }
        public override void Close() { }
        public override void Disconnect() { }
        public override uint GetConv() => 9;
        public override uint GetErrConv() => 0;
        public override bool AllSent => true;
        public override int Unsent => 0;
    }

    [Fact]
    public void Values_are_read_as_they_were_written()
    {
        var stream = new NetBitStream();
        stream.BeginWrite(400);
        stream.WriteByte(7);
        stream.WriteBool(true);
        stream.WriteShort(-2);
        stream.WriteInt(-3);
        stream.WriteUInt(uint.MaxValue);
        stream.WriteFloat(1.5f);
        stream.WriteString("Überfahrt");
        stream.WriteObject(new PB_TN_CS_StartGame());
        stream.WriteObject(new PB_TN_ChatMsg { msg = "hi" });
        stream.EncodeHeader();

        var copy = new NetBitStream();
        copy.BeginRead(new NetPacket(stream), out var id);
        copy.ReadByte(out var small);
        copy.ReadBool(out var yes);
        copy.ReadShort(out var negative);
        copy.ReadInt(out var number);
        copy.ReadUInt(out var large);
        copy.ReadFloat(out var real);
        copy.ReadString(out var text);
        copy.ReadObject<PB_TN_CS_StartGame>(out var start);
        copy.ReadObject<PB_TN_ChatMsg>(out var chat);
        Assert.Equal((400, 7, true, -2, -3, uint.MaxValue, 1.5f, "Überfahrt", true, "hi"),
            (id, small, yes, negative, number, large, real, text, start != null, chat!.msg));
        Assert.Equal(stream.BodyLength, copy.BodyLength);
    }

    [Fact]
    public void A_full_stream_takes_and_gives_nothing_more()
    {
        var stream = new NetBitStream();
        stream.WriteString(new('x', NetBitStream.max_body_length - 5));
        stream.WriteInt(5);
        stream.WriteString("ab");
        Assert.Equal(NetBitStream.max_body_length - 3, stream.BodyLength);
        stream.WriteShort(1);
        stream.ReadShort(out var past);
        stream.ReadString(out var text);
        stream.ReadObject<PB_TN_ChatMsg>(out var chat);
        Assert.Equal((0, "", null, NetBitStream.max_body_length - 1), (past, text, chat, stream.BodyLength));
    }

    public static TheoryData<uint, PB_TN_UserCmd> Commands => new()
    {
        { 0x03E80B23, new() { pid = 3, section = 2, mode = USERCMD_MODE.USERCMD_MODE_1, forward = 5, turn = -5, view_cmd = 0 } },
        { 2306, new() { pid = 2, section = 0, mode = USERCMD_MODE.USERCMD_MODE_1, forward = 4, turn = -5, view_cmd = -1000 } },
        { 7 + 2 * 16 + 256 + 3 * 512 + 10 * 4096 + 1500 * 65536, new() { pid = 7, section = 2, mode = USERCMD_MODE.USERCMD_MODE_1, forward = 3, turn = 5, view_cmd = 500 } },
        { 0x00167A01, new() { pid = 1, section = 0, mode = USERCMD_MODE.USERCMD_MODE_0, rho = 5, theta = 359, view_cmd = -1000 } },
        { 2097523219, new() { pid = 3, section = 1, mode = USERCMD_MODE.USERCMD_MODE_0, rho = 5, theta = 90, view_cmd = 0 } },
    };

    [Theory, MemberData(nameof(Commands))]
    public void A_command_fits_into_32_bits(uint bits, PB_TN_UserCmd command)
    {
        Assert.Equal(bits, MoveCommand.Pack(command));
        command.frame = 77;
        Assert.Equal(Codec.Encode(command), Codec.Encode(MoveCommand.Unpack(bits, 77)));
    }
}
