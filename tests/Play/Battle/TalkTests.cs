using System.Numerics;
using Tessarn.Engine.Input;
using Tessarn.Engine.Scenes;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Battle.Hud;
using Tessarn.Game.Lobby.Match;
using Tessarn.Harbour.Battle;
using Tessarn.Shared.Protocol.Records;
using Xunit;

namespace Tessarn.Tests.Play.Battle;

/// <summary>What the captains of a battle say to each other and think of each other.</summary>
public sealed class TalkTests : SeaTest
{
    [Theory]
    [InlineData(null, false), InlineData(1, false), InlineData(2, true)]
    public void Who_has_a_friend_on_his_own_side_can_talk_to_him_until_the_clock_of_the_choice_has_run_out(int? friendsSide, bool canTalk)
    {
        Open(side: 2, EscortMap, Destroyer, friendsSide, choose: true);
        Assert.True(Game.PlayUntil(() => Game.Stage.FindAny<SelectShipPanel>() is { labelTime.Text: not "" }));
        var (seconds, begun) = (int.Parse(Game.Stage.FindAny<SelectShipPanel>()!.labelTime.Text), Game.Stage.Clock.Time);
        Game.Play(1);
        Assert.Equal(canTalk, Game.Stage.FindAny<AgoraModules>() is { btnSpeak.Object.IsActive: true });
        Assert.True(Game.PlayUntil(() => Game.Stage.FindAny<SelectShipPanel>() == null, 120));
        Assert.InRange(Game.Stage.Clock.Time - begun, seconds - 2, seconds + 4);
    }

    [Fact]
    public void A_line_is_said_once_and_praise_reaches_whom_it_is_meant_for()
    {
        Sail(side: 2);
        var (own, mate, enemy) = (Own, Mates[0], Enemies[0]);
        Say("Follow me");
        Hear(mate, "Coming");
        Hear(enemy, "Never");
        Game.Hand.Strike(Key.T);
        Game.Play(0.5f);
        var ready = Hud.itemChat.Child<Transform>("ItemChatSelect/ScrollChat/GridChat").GetChild(1);
        Click(ready);
        Game.Play(0.5f);
        Assert.Equal([$"{own.User.nickname}:  Follow me", $"{mate.User.nickname}:  Coming", $"{own.User.nickname}:  {ready.Child<Label>("Label").Text}"], Hud.killTipGrid.Transform.Children.Select(static line => Markup.Strip(line.Object.Get<UIKillTip>()!.talkLabel.Text)));

        Finish(own.Team);
        Assert.True(Game.PlayUntil(() => Game.Stage.FindAny<RewardPop>() != null));
        Game.Play(4);
        Game.Hand.Tap("PopReward(Clone)/BtnClose");
        Game.Play(2);
        var rows = Game.Stage.FindAny<ScoreTotalPop>()!.Object.AllBelow<ScoreRow>().ToList();
        ScoreRow Row(Seat of) => rows.Find(row => row.Data?.GetId() == of.Id)!;
        Say("Well done", "PopScoreTotal(Clone)/Talk");
        Assert.Equal((true, "Well done"), (Row(own).itemChatMsg.Active, Row(own).labelMsg.Text));
        Assert.Equal(5, Battle.battleChatRoom!.allChats.Count);

        Click(Row(mate).btnPraise.Transform);
        own.Send(new PB_TN_PlayerLike { player_id = enemy.Id, dst_player_id = own.Id, like = true });
        Game.Play(1);
        var notice = Game.Stage.FindAny<PraiseNotice>()!;
        Assert.Equal((enemy.User.nickname, "A worthy opponent!"), (notice.labelName.Text, notice.labelMsg.Text));
        Assert.Equal([(own.Id, true, "1"), (mate.Id, true, "1")], rows.Where(static row => row.labelLikes.Text != "").Select(static row => (row.Data!.GetId(), !row.btnPraise.Object.IsActive, row.labelLikes.Text)).Order());
    }

    /// <summary>And leaves the field once more, as somebody does who thinks better of it.</summary>
    /// <param name="field">At the end of a battle, Enter leads on to the lobby.</param>
    void Say(string line, string? field = null)
    {
        foreach (var text in new[] { line, "" })
        {
            if (field != null) Game.Hand.Tap(field); else Game.Hand.Strike(Key.Enter);
            Game.Hand.Type(text);
            Game.Hand.Strike(Key.Enter);
            Game.Play(0.5f);
        }
    }

    void Click(Transform button)
    {
        var at = Places.CameraOf(button.Object)!.WorldToScreen(button.Position).AsVector2();
        Game.Stage.Pointers.Press(0, at);
        Game.Play(0.1f);
        Game.Stage.Pointers.Release(0, at);
    }

    void Hear(Seat from, string line)
    {
        Own.Send(new PB_TN_ChatMsg { player_id = from.Id, msg = line });
        Game.Play(0.5f);
    }
}
