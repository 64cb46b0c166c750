/*
 * Plays whole matches through the workbench's Match and checks what the client's battle holds once
 * chat, player notices, hits and likes have reached it, and how recordings are read back. The live
 * tests first play on, mostly until the state is RUN_GAME, then act through the client's Battle or
 * directly on Seat and Fight. What they did shows only after another Play, so that call has to
 * stand between act and assertion.
 */
using Tessarn.Game.Battle.Session;
using Tessarn.Game.Services;
using Tessarn.Harbour.Battle;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Workbench.Battle;
using Xunit;

namespace Tessarn.Tests.Play.Battle;

public sealed class SessionTests : PlayTest
{
    [Fact]
    public void What_is_said_comes_back_from_the_server_with_its_name()
    {
        using var match = new Match(new("deathmatch"), static _ => { });
        match.Play(10, () => match.Battle.state == BattleState.RUN_GAME);
        var shown = new List<string>();
        // GetSendCallback returns the sender, which is called at once with the text; the lambda
        // collects what comes back to be shown.
        match.Battle.battleChatRoom!.GetSendCallback((_, text) => shown.Add(text))("SYSCHAT_BATTLE_1");
        match.Play(1);
        Assert.Equal(["SYSCHAT_BATTLE_1"], shown);
        Assert.Equal([$"{match.Seat.User.nickname} : SYSCHAT_BATTLE_1"], match.Battle.battleChatRoom.allChats);
    }

    [Fact]
    public void Who_comes_back_no_longer_counts_as_gone()
    {
        using var match = new Match(new("deathmatch"), static _ => { });
        match.Play(10, () => match.Battle.state == BattleState.RUN_GAME);
        var mate = match.Fight.Seats[^1].Id;
        match.Seat.Send(new PB_TN_PlayerLeave { player_id = mate });
        match.Play(1);
        // Checked before the return is sent, since an empty list at the end would prove nothing if
        // the mate had never been in it.
        Assert.Equal([mate], match.Battle.battleChatRoom!.leavePlayerIds);
        const PLAYER_STATUS_TYPE isBack = PLAYER_STATUS_TYPE.RECONNECT_PLAYER_STATUS;
        match.Seat.Send(new PB_TN_SC_PlayerInfo { frame = (uint)match.Fight.Frame, player_id = mate, status = isBack });
        match.Play(1);
        Assert.Empty(match.Battle.battleChatRoom.leavePlayerIds);
    }

    /// <summary>Whatever strikes her, and whoever is struck with her.</summary>
    [Fact]
    public void The_last_hit_on_a_ship_is_worth_no_more_than_she_had_left()
    {
        var told = new List<string>();
        using var match = new Match(new("deathmatch", IsIdle: true), told.Add);
        match.Play(10, () => match.Battle.state == BattleState.RUN_GAME);
        var enemies = match.Fight.Seats.Where(seat => seat.Team != match.Seat.Team).ToList();
        var (one, other) = (enemies[0], enemies[1]);
        Strike(one, GUN_TYPE.GUN_HE_CANNON, 1000);
        // The order matters: one has already lost points, so her last hit may show only the rest,
        // while other is sunk from full. Had one 5000 points, her lines would read 1000 and 4000.
        // The plane's hit afterwards finds other sunk and must add nothing.
        foreach (var victim in new[] { one, other }) Strike(victim, GUN_TYPE.GUN_SUB_GUN, 1e7f);
        Strike(other, GUN_TYPE.GUN_PLANE, 1000);
        match.Play(1);
        // The number is the last word of a line, so "Hit for 250" counts 250; a line ending
        // otherwise would make int.Parse throw.
        var shown = told.Where(static line => line.Contains("Hit for")).Sum(static line => int.Parse(line.Split(' ')[^1]));
        Assert.Equal(one.Body.GetMaxHp() + other.Body.GetMaxHp(), shown);

        void Strike(Seat victim, GUN_TYPE weapon, float points)
        {
            using (match.Fight.Enter()) match.Fight.Gunnery.Hit(match.Seat, victim, victim.Body.GetPos(), weapon, points, match.Fight.Frame);
        }
    }

    [Fact]
    public void Likes_reach_the_rows_while_the_results_show()
    {
        using var match = new Match(new("airport"), static _ => { });
        match.Play(30);
        match.Fight.Finish(TEAM_TYPE.TEAM_1);
        match.Play(60, () => match.Scene.IsOver);
        var (own, other) = (match.Seat.Id, match.Fight.Seats[^1].Id);
        match.Battle.batNet.LikePlayer(own, other);
        match.Play(1);
        // One like is recorded twice, with its receiver and with its giver.
        Assert.Equal([own], match.Battle.GetResultById(other)!.byLikes);
        Assert.Equal([other], match.Battle.GetResultById(own)!.toLikes);

        // The link may go now: nothing of the results is lost.
        match.Server.Dispose();
        match.Play(30);
        Assert.Equal((BattleState.END, 0), (match.Battle.state, match.Battle.Faults));
    }

    [Theory]
    [InlineData("")]
    [InlineData("no base64!")]
    [InlineData("AgA=")]
    [InlineData("/////w==")]
    public void A_broken_recording_says_so(string recording)
    {
        // Assert.Throws takes this exact type only, so a FormatException from the decoding would
        // fail the test.
        var fault = Assert.Throws<InvalidOperationException>(() => Match.Replay(recording));
        Assert.Contains(FontDB.REPLAY_BROKEN, fault.Message);
    }

    [Fact]
    public void A_recording_knows_its_end_unless_it_was_cut()
    {
        using var match = new Match(new("airport"), static _ => { });
        match.Play(30);
        match.Fight.Finish(TEAM_TYPE.TEAM_1);
        var result = match.Play();
        var whole = Convert.FromBase64String(match.Recording);
        Assert.Equal(result.Frames, new ReplayData(match.Recording).endFrame);
        // Bytes are cut, not characters, so the half is still valid base64 and merely lacks its
        // end, which reads as frame 0.
        Assert.Equal(0, new ReplayData(Convert.ToBase64String(whole[..(whole.Length / 2)])).endFrame);
    }
}
