using Tessarn.Engine.Input;
using Tessarn.Engine.Scenes;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Battle.Hud;
using Tessarn.Game.Battle.Session;
using Tessarn.Game.Lobby.Match;
using Tessarn.Game.Platform;
using Tessarn.Game.Ui;
using Tessarn.Harbour.Battle;
using Tessarn.Shared.Base;
using Tessarn.Shared.Protocol;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;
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
        Game.Reach(() => Game.Stage.FindAny<SelectShipPanel>() is { labelTime.Text: not "" });
        var (seconds, begun) = (int.Parse(Game.Stage.FindAny<SelectShipPanel>()!.labelTime.Text), Game.Stage.Clock.Time);
        Game.Play(1);
        Assert.Equal(canTalk, Game.Stage.FindAny<AgoraModules>() is { btnSpeak.Object.IsActive: true });
        List<string> last = [];
        Game.Reach(() =>
        {
            if (Game.Stage.FindAny<SelectShipPanel>() is { labelTA: { Object.IsActive: true, Text: { Length: > 0 } big } } && last.LastOrDefault() != big) last.Add(big);
            return Game.Stage.FindAny<SelectShipPanel>() == null;
        }, 120);
        Assert.InRange(Game.Stage.Clock.Time - begun, seconds - 2, seconds + 4);
        // The last seconds stand large in the middle.
        Assert.Equal(["10", "9", "8", "7", "6", "5"], last.Take(6));
    }

    [Fact]
    public void A_line_is_said_once_and_praise_reaches_whom_it_is_meant_for()
    {
        Sail(side: 2);
        var (own, mate, enemy) = (Own, Mates[0], Enemies[0]);
        // The letters that he types work neither ship nor guns nor windows.
        Game.Hand.Strike(Key.Enter);
        Key[] letters = [Key.W, Key.D, Key.T, Key.Space];
        foreach (var letter in letters) Game.Stage.Keyboard.Press(letter);
        Game.Play(0.5f);
        var order = Battle.pc.GetUserCmd(Battle.remoteWorld!.selfShip, 0)!;
        Assert.Equal((0, 0, false, false), (order.forward, order.turn, Hud.itemChat.IsOpen, Hud.pc.thirdSkillBtn!.skillPressed));
        foreach (var letter in letters) Game.Stage.Keyboard.Release(letter);
        Game.Hand.Strike(Key.Enter);
        Game.Play(0.5f);
        Say("Follow me, shithead");
        Hear(mate, "[FF0000]Coming");
        Hear(enemy, "Never");
        Game.Hand.Strike(Key.T);
        Game.Play(0.5f);
        var ready = Hud.itemChat.Child<Transform>("ItemChatSelect/ScrollChat/GridChat").GetChild(1);
        Game.Hand.Tap(ready.Object);
        Game.Play(0.5f);
        Assert.StartsWith("SYSCHAT_BATTLE", ready.Child<Label>("Label").keyText);
        Assert.Equal([Line(own, "Follow me, ****head"), Line(mate, "Coming"), Line(own, ready.Child<Label>("Label").Text)], Hud.killTipGrid.Transform.Children.Select(static line => line.Object.Get<UIKillTip>()!.talkLabel.Text));

        // After a line he rests for a moment.
        foreach (var mayTalk in new[] { false, true })
        {
            Game.Hand.Strike(Key.T);
            Assert.Equal(mayTalk, Hud.itemChat.IsOpen);
            Game.Play(5);
        }
        // Who has nothing to say after all stays in the battle.
        Game.Hand.Strike(Key.Escape);
        Assert.False(Hud.itemChat.IsOpen);
        Finish(own.Team);
        var rows = GoOnToTheTable().Object.AllBelow<ScoreRow>().ToList();
        ScoreRow Row(Seat of) => rows.Find(row => row.Data?.GetId() == of.Id)!;
        Say("Well done", "PopScoreTotal(Clone)/Talk");
        Assert.Equal("Well done", Said(own));
        Assert.Equal(5, Battle.battleChatRoom!.allChats.Count);
        Hear(mate, "You too");
        Hear(enemy, "Never");
        Assert.Equal(("You too", ""), (Said(mate), Said(enemy)));
        Game.Hand.Tap("PopScoreTotal(Clone)/Chat/BtnChat");
        Game.Play(0.5f);
        ready = Game.Hand.Find("PopScoreTotal(Clone)/Chat/ItemChatSelect/ScrollChat/GridChat").Transform.GetChild(1);
        Assert.StartsWith("SYSCHAT_RESULT", ready.Child<Label>("Label").keyText);
        Game.Hand.Tap(ready.Object);
        Game.Play(0.5f);
        Assert.Equal(ready.Child<Label>("Label").Text, Said(own));

        var other = Enemies[1];
        Game.Hand.Tap(Row(mate).btnPraise.Object);
        Game.Play(0.5f);
        Game.Hand.Tap(Row(other).btnPraise.Object);
        Game.Play(0.5f);
        Game.Hand.Tap(Row(enemy).btnPraise.Object);
        own.Send(new PB_TN_PlayerLike { player_id = enemy.Id, dst_player_id = own.Id, like = true });
        Game.Play(1);
        var notice = Game.Stage.FindAny<PraiseNotice>()!;
        Assert.Equal((enemy.User.nickname, "A worthy opponent!"), (notice.labelName.Text, notice.labelMsg.Text));
        Game.Play(4);
        Assert.Null(Game.Stage.FindAny<PraiseNotice>());
        own.Send(new PB_TN_PlayerLike { player_id = mate.Id, dst_player_id = own.Id, like = true });
        Game.Play(1);
        notice = Game.Stage.FindAny<PraiseNotice>()!;
        Assert.Equal((mate.User.nickname, "Nice work."), (notice.labelName.Text, notice.labelMsg.keyText));
        Assert.Equal(new[] { (own.Id, true, "2"), (mate.Id, true, "1"), (other.Id, true, "1"), (enemy.Id, true, "1") }.Order(), rows.Where(static row => row.labelLikes.Text != "").Select(static row => (row.Data!.GetId(), !row.btnPraise.Object.IsActive, row.labelLikes.Text)).Order());
        // They like each other.
        Assert.Equal(new[] { mate.Id, enemy.Id }.Order(), rows.Where(static row => row.spriteMP.Object.IsActive).Select(static row => row.Data!.GetId()).Order());
        // Nobody's words stay, and the next ones are seen again.
        Assert.Equal("", Said(mate));
        Hear(mate, "Bye");
        Assert.Equal("Bye", Said(mate));

        string Said(Seat by) => Row(by) is { itemChatMsg: { IsActive: true, Transform.LocalScale.X: > 0.9f } } row ? row.labelMsg.Text : "";

        static string Line(Seat by, string text) => $"{SideColors.Tag(true)}{by.User.nickname}:[-]  {text}";
    }

    [Fact]
    public void Friends_on_one_side_see_who_of_them_speaks_from_the_choice_of_their_ships_to_the_table()
    {
        var account = Open(side: 2, DeathmatchMap, Destroyer, friendsSide: 2, choose: true)!;
        Game.Reach(() => Game.Stage.FindAny<SelectShipPanel>() is { allyInfo.Count: > 0 });
        var (friend, hears) = (new KVBattleNetworkMT(GameConfig.SERVER, GameConfig.BAT_PORT), "");
        friend.AddConnectedListener(() => friend.SendPacket(NetPacket.Build(new PB_TN_CS_Login { user_id = account })));
        friend.AddHandleMsgListener((_, packet) => { if (Messages.Read(packet) is PB_TN_PlayerVoiceChat voice && voice.player_id == ReadyGameData.Instance.playerId) hears = voice.speak ? "logo_speak" : "logo_hear"; });
        friend.Connect();
        Game.Stage.Input += friend.Update;
        Game.Play(1);
        // Each side has a channel of its own.
        Assert.EndsWith("2", AgoraSystem.Instance.channelId);
        var names = Game.Stage.FindAny<SelectShipPanel>()!.allyInfo.Where(static it => it.prepare_info!.type == PLAYER_TYPE.IS_PLAYER).Select(static it => it.prepare_info!.user_data.nickname).ToList();

        Speak(true, friendSpeaks: false);
        Assert.Equal(["logo_speak", "logo_hear"], Marks(Cards(), static card => (card.Child<Label>("ItemName/LabelName"), card.Child<Sprite>("ItemName/SpriteVoice"))));

        Say("Ready?", "ItemVC/BtnChat");
        Assert.Equal("Ready?", Cards().First(card => card.Child<Label>("ItemName/LabelName").Text == names[0]).Child<Label>("ItemChatMsg/LabelMsg").Text);
        friend.SendPacket(NetPacket.Build(new PB_TN_PlayerShipSelect { state = SHIP_SELECT_STATE.SHIP_SELECT_STATE_CONFIRM, ship_data = new() { ship_id = Destroyer } }));
        Game.Play(0.5f);
        Assert.Equal(names[1], Assert.Single(Cards(), static card => card.Child<SceneObject>("ItemSelect/SpriteReady").IsActive).Child<Label>("ItemName/LabelName").Text);
        ConfirmTheShip();
        Assert.Equal(["logo_speak", "logo_hear"], Marks(Game.Stage.FindAny<BattleInfoPop>()!.Object.AllBelow<BattleInfoRow>(), static row => (row.labelName, row.spriteVoice)));

        friend.SendPacket(NetPacket.Build(new PB_TN_CS_StartGame()));
        TakeTheHelm();
        Speak(false, friendSpeaks: true);
        Game.Stage.Keyboard.Press(Key.Tab);
        Game.Play(0.5f);
        Assert.Equal(["logo_hear", "logo_speak"], Marks(Game.Stage.FindAny<ScoreTotalPop>()!.Object.AllBelow<ScoreRow>(), static row => (row.labelName, row.spriteVoice)));
        Game.Stage.Keyboard.Release(Key.Tab);
        Finish(Own.Team);
        var table = GoOnToTheTable();
        Assert.Equal(["logo_hear", "logo_speak"], Rows());
        Fight.Seats.Last(static seat => seat.Captain != null).Link!.Close();
        Game.Play(0.5f);
        Assert.Equal(["logo_hear", "logo_exit"], Rows());

        IEnumerable<Transform> Cards() => Game.Stage.FindAny<SelectShipPanel>()!.itemTop.Child<Transform>("SpriteTB/GridShip").Children;

        void Speak(bool isOn, bool friendSpeaks)
        {
            Game.Hand.Strike(Key.V);
            friend.SendPacket(NetPacket.Build(new PB_TN_PlayerVoiceChat { hear = true, speak = friendSpeaks }));
            Game.Play(1);
            Assert.Equal(isOn ? "logo_speak" : "logo_hear", hears);
        }

        List<string> Rows() => Marks(table.Object.AllBelow<ScoreRow>(), static row => (row.labelName, row.spriteVoice));

        // The player's own first. Nobody else has any.
        List<string> Marks<T>(IEnumerable<T> cards, Func<T, (Label Name, Sprite Mark)> read)
        {
            var marks = cards.Select(read).Where(static it => it.Mark.Object.Active).ToDictionary(static it => it.Name.Text, static it => it.Mark.SpriteName);
            Assert.Equal(names.Order(), marks.Keys.Order());
            return [.. names.Select(name => marks[name])];
        }
    }

    /// <summary>And leaves the field once more, as somebody does who thinks better of it.</summary>
    /// <param name="field">At the end of a battle, Enter leads on to the lobby.</param>
    void Say(string line, string? field = null)
    {
        foreach (var text in new[] { line, "" })
        {
            if (field != null) Game.Hand.Tap(field); else Game.Hand.Strike(Key.Enter);
            Game.Hand.Type(text);
            Assert.False(Game.Stage.Platform.HoldsMouse);
            Game.Hand.Strike(Key.Enter);
            Game.Play(0.5f);
        }
    }

    void Hear(Seat from, string line)
    {
        Own.Send(new PB_TN_ChatMsg { player_id = from.Id, msg = line });
        Game.Play(0.5f);
    }
}
