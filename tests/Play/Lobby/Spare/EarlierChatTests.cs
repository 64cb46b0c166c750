/*
 * Plays the clan chat in a started lobby, waiting for live answers, and feeds a ClanFeed by hand
 * to check which lines remain. The first two tests go through windows and requests; the last
 * builds its messages itself and needs the lobby just for its account and clock.
 */
using Tessarn.Engine.Input;
using Tessarn.Game.Flow;
using Tessarn.Game.Lobby.Chat;
using Tessarn.Game.Lobby.Chat.Spare;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Shared.Account;
using Tessarn.Shared.Base;
using Tessarn.Workbench.Screens;
using Xunit;

namespace Tessarn.Tests.Play.Lobby.Spare;

/// <summary>The clan's tab of before, against the real server, and how its lines close one another.</summary>
public sealed class EarlierChatTests : GameTest
{
    [Fact]
    public void A_line_that_is_typed_comes_back_and_a_wish_is_fulfilled()
    {
        var game = StartInLobby("--account", "rich");
        Open.ContainerClan(game.Lobby);
        var view = game.Stage.FindAny<ChatPanelView>()!;
        game.ReachLive(() => view.downPanel.Object.Active);
        game.Hand.Tap("DownPanel/ChatBtn");
        game.Hand.Type("Evening!");
        game.Hand.Strike(Key.Enter);
        game.ReachLive(() => view.boxes[^1].baseMsg is ChatMsg { msg: "Evening!" });

        game.Play(1);
        game.Hand.Tap("N_RequestBox(Clone)/Box/DonateBtn");
        game.ReachLive(() => view.boxes.Exists(static row => row.baseBox?.Face is N_RequestBox { receivedLabel.Text: "1/6" }));
    }

    [Fact]
    public void A_seat_in_a_team_is_looked_up()
    {
        var game = StartInLobby("--account", "rich");
        // The team's id is known only from the reply, so joining happens in the callback.
        RerodeviIO.N_CreateTeamMsg(static reply => GameCore.Instance.JoinTeam(reply!.teamId!), Me.id, 2, 0, "");
        game.ReachLive(GameCore.Instance.HasInTeam);
        var isIn = false;
        ClanPanel.TeamMatchTest(() => isIn = true);
        game.ReachLive(() => isIn);
    }

    [Fact]
    public void Lines_close_what_they_are_about()
    {
        StartInLobby("--account", "rich");
        var (now, removed) = (GameTime.getTime(), new List<(int, int)>());
        // Records each removal as its start and length.
        var feed = new ClanFeed(Me) { removeAction = (start, count) => removed.Add((start, count)) };
        AskLegionMsg Ask(int idx, int status, int answers = 0) => new() { msgType = 7, idx = idx, id = "p1", ts = now, status = status, msgIdx = answers };
        TeamBattleMsg Team(int idx, string id, int status) => new() { msgType = 8, idx = idx, ts = now, teamId = id, status = status };

        feed.AddChat([Ask(1, 0), Ask(2, 1, answers: 1), Ask(3, 0), Ask(4, 3, answers: 3), Team(5, "a", 0), Team(5, "a", 0), Team(6, "b", 0), Ask(7, 0)]);
        Assert.Equal([2, 5, 6, 7], feed.chatMsgList.Select(static msg => msg.idx));

        feed.AddChat([Ask(8, 2, answers: 7), Team(9, "b", 1), new BattleResultMsg { msgType = 9, idx = 10, ts = now, teamId = "a" }]);
        Assert.Equal([2, 6, 8, 10], feed.chatMsgList.Select(static msg => msg.idx));
        Assert.True(((TeamBattleMsg)feed.chatMsgList[1]).isBattle);

        removed.Clear();
        feed.AddChat([.. Enumerable.Range(11, 400).Select(idx => new ChatMsg { idx = idx, ts = now })]);
        // 4 old lines and 400 new ones: the oldest 4 go, in a single removal from the top.
        Assert.Equal([(0, 4)], removed);
    }
}
