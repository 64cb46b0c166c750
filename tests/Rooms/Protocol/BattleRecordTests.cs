using Tessarn.Shared.Protocol.Records;
using Xunit;

namespace Tessarn.Tests.Rooms.Protocol;

public class BattleRecordTests
{
    /// <summary>The bytes are what other peers of this protocol write and expect.</summary>
    public static TheoryData<BattleRecord, string> Bodies => new()
    {
        { new PB_TN_CS_StartGame(), "" },
        { new PB_TN_SC_DepthBomb(), "" },
        { new PB_TN_CS_ClientMsg { msg = 1 }, "08 01" },
        { new PB_TN_CS_ClientMsg(), "08 00" },
        { new PB_TN_CS_ClientMsg { msg = -1 }, "08 FF FF FF FF FF FF FF FF FF 01" },
        { new PB_TN_SC_LoginSucceed { server_id = 0 }, "08 00" },
        { new PB_TN_SC_LoginSucceed(), "" },
        { new PB_Ping { user_data = "" }, "0A 00" },
        { new PB_Ping(), "" },
        { new PB_TN_CS_Login { user_id = "7", version = "1.0.0" }, "0A 01 37 12 05 31 2E 30 2E 30" },
        { new PB_TN_CS_Login { user_id = "7" }, "0A 01 37" },
        { new PB_TN_ChatMsg { player_id = 5, msg = "hi" }, "08 05 12 02 68 69" },
        { new PB_TN_MoveState { y = 1 }, "1D 00 00 80 3F" },
        { new PB_TN_MoveCmdExs { movecmds = { 1, 2 } }, "08 01 08 02" },
        { new PB_TN_PlayerShipSelect { player_id = 1, ship_data = new() { ship_id = 3, deck_idx = 0 } }, "08 01 10 00 1A 04 08 03 28 00" },
        { new PB_TN_PlayerVoiceChat { hear = true }, "08 00 10 01 18 00" },
        { new PB_TN_SC_Teamdeath { frame = 1, cur_frame = 0 }, "08 01 20 00" },
    };

    [Theory, MemberData(nameof(Bodies))]
    public void A_body_has_the_bytes_of_the_protocol(BattleRecord record, string body)
    {
        var bytes = Convert.FromHexString(body.Replace(" ", ""));
        Assert.Equal(bytes, (byte[])Codec.Encode((dynamic)record));
        Assert.Equal(bytes, AnyRecord.ThereAndBack(record.GetType())(bytes));
    }

    [Fact]
    public void Presence_is_more_than_a_value()
    {
        var over = Codec.Decode<PB_TN_SC_GameOver>(Convert.FromHexString("2800"));
        Assert.True(over.winner_mvpSpecified);
        Assert.False(over.loser_mvpSpecified);
        over.winner_mvpSpecified = false;
        over.loser_mvpSpecified = true;
        Assert.Equal("3000", Convert.ToHexString(Codec.Encode(over)));
        over.Resetloser_mvp();
        Assert.False(over.ShouldSerializeloser_mvp());
    }

    [Fact]
    public void Packed_lists_and_fields_of_a_newer_peer_are_read()
    {
        var frame = Codec.Decode<PB_TN_MoveCmdExs>(Convert.FromHexString("FA010268690A020102"));
        Assert.Equal([1u, 2], frame.movecmds);
        Assert.Equal("08010802FA01026869", Convert.ToHexString(Codec.Encode(frame)));
    }

    [Theory]
    [InlineData("2003")]
    [InlineData("20FFFFFFFFFFFFFFFFFF01")]
    public void A_number_outside_an_enumeration_fails(string body)
        => Assert.ThrowsAny<Exception>(() => Codec.Decode<PB_TN_SC_PropInfo>(Convert.FromHexString(body)));

    [Fact]
    public void A_copy_is_independent()
    {
        var info = new PB_TN_SC_PlayerInfo { prepare_info = new() { ship_datas = { new() { ship_id = 4 } } } };
        var copy = Codec.Copy(info);
        copy.prepare_info!.ship_datas[0].ship_id = 5;
        copy.prepare_info.ship_datas.Add(new());
        Assert.Equal(4u, Assert.Single(info.prepare_info.ship_datas).ship_id);
    }
}
