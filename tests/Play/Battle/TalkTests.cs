/*
 * Plays the captain's talk from the choice of ships through the battle to the table at its end:
 * typed lines, ready ones, voice and praise. What he does himself goes through keys and taps,
 * while what others say reaches him as messages sent to his seat. A friend is a second connection
 * whose messages are built by hand. The helpers for one evening of talk run in a fixed order,
 * since later ones count on the lines, the pause and the praise that earlier ones left behind.
 */
using Tessarn.Engine.Input;
using Tessarn.Engine.Scenes;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Battle.Hud;
using Tessarn.Game.Lobby.Match;
using Tessarn.Game.Platform;
using Tessarn.Game.Ui;
using Tessarn.Harbour.Battle;
using Tessarn.Shared.Protocol;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;
using Xunit;

namespace Tessarn.Tests.Play.Battle;

/// <summary>What the captains of a battle say to each other and think of each other.</summary>
public sealed class TalkTests : SeaTest
{
    /// <summary>The choice of the ship before the battle.</summary>
    SelectShipPanel? Choice => Game.Stage.FindAny<SelectShipPanel>();

    /// <summary>
    /// The captain is on side 2. He may have no friend, one on the other side or one on his own,
    /// and only the last gives him the button to speak.
    /// </summary>
    [Theory]
    [InlineData(null, false), InlineData(1, false), InlineData(2, true)]
    public void Who_has_a_friend_on_his_own_side_can_talk_to_him_until_the_clock_of_the_choice_has_run_out(int? friendsSide, bool canTalk)
    {
        Open(side: 2, EscortMap, Destroyer, friendsSide, choose: true);
        // The clock's label is empty at first, and an empty text cannot be read as a number.
        Game.Reach(() => Choice is { labelTime.Text: not "" });
        var (seconds, begun) = (int.Parse(Choice!.labelTime.Text), Game.Stage.Clock.Time);
        Game.Play(1);
        Assert.Equal(canTalk, Game.Stage.FindAny<AgoraModules>() is { btnSpeak.Object.IsActive: true });
        List<string> last = [];
        Game.Reach(() =>
        {
            // The same number stands there for many steps, so it is noted only when it differs
            // from the last one: 10, 10, 9 becomes 10, 9. Steps without a big number add nothing.
            if (Choice is { labelTA: { Object.IsActive: true, Text: { Length: > 0 } big } } && last.LastOrDefault() != big) last.Add(big);
            return Choice == null;
        }, 120);
        // A clock that began at 30 may take from 28 to 34 until the choice is gone.
        Assert.InRange(Game.Stage.Clock.Time - begun, seconds - 2, seconds + 4);
        // The last seconds stand large in the middle.
        Assert.Equal(["10", "9", "8", "7", "6", "5"], last.Take(6));
    }

    /// <summary>
    /// The order of the calls is part of the test. RestsAfterALine needs the line that was said
    /// just before it, and the count of lines at the table includes those of the battle.
    /// </summary>
    [Fact]
    public void A_line_is_said_once_and_praise_reaches_whom_it_is_meant_for()
    {
        Sail(side: 2);
        var (mate, enemy) = (Mates[0], Enemies[0]);
        TypesWithoutSteering();
        TalksInTheBattle(mate, enemy);
        RestsAfterALine();
        Finish(Own.Team);
        GoOnToTheTable();
        TalksAtTheTable(mate, enemy);
        PraisesAndIsPraised(mate, enemy, Enemies[1]);
        // Nobody's words stay, and the next ones are seen again.
        Assert.Equal("", Said(mate));
        // The mate's words from the table have vanished by now, so a second line proves that his
        // row can show one again.
        Hear(mate, "Bye");
        Assert.Equal("Bye", Said(mate));
    }

    /// <summary>The letters work neither ship nor guns nor windows.</summary>
    void TypesWithoutSteering()
    {
        // Enter opens the field, and the second Enter closes it empty, so no line is said here.
        Game.Hand.Strike(Key.Enter);
        Key[] letters = [Key.W, Key.D, Key.T, Key.Space];
        // The keys are held down, not struck, while the order is read. A letter that got through
        // to the helm would then be seen in it.
        foreach (var letter in letters) Game.Stage.Keyboard.Press(letter);
        Game.Play(0.5f);
        var order = Battle.pc.GetUserCmd(Battle.remoteWorld!.selfShip, 0)!;
        Assert.Equal((0, 0), (order.forward, order.turn));
        // Outside the field, T opens the ready lines, as the next steps make use of.
        Assert.False(Hud.itemChat.IsOpen);
        Assert.False(Controls.thirdSkillBtn!.skillPressed);
        // They are let go before the field is closed, or the ship would start to steer with keys
        // still held.
        foreach (var letter in letters) Game.Stage.Keyboard.Release(letter);
        Game.Hand.Strike(Key.Enter);
        Game.Play(0.5f);
    }

    /// <summary>He types a line and picks a ready one. Of the others he reads his mates alone.</summary>
    void TalksInTheBattle(Seat mate, Seat enemy)
    {
        // Four lines are said and three are to be read. Only the rude part of the own one is
        // starred out, the colour tag in the mate's is dropped and the enemy's does not show at
        // all.
        Say("Follow me, shithead");
        Hear(mate, "[FF0000]Coming");
        Hear(enemy, "Never");
        Game.Hand.Strike(Key.T);
        Game.Play(0.5f);
        // The ready line's words are taken from the list itself, so the test does not depend on
        // how they are put.
        var ready = PickReadyLine(Hud.itemChat.Child<Transform>("ItemChatSelect/ScrollChat/GridChat"), "SYSCHAT_BATTLE");
        Assert.Equal(
            [Line(Own, "Follow me, ****head"), Line(mate, "Coming"), Line(Own, ready)],
            Hud.killTipGrid.Transform.Children.Select(static line => line.Object.Get<UIKillTip>()!.talkLabel.Text));

        // Each line begins with the name in the own side's colour, closed again by [-] before the
        // words.
        static string Line(Seat by, string text) => $"{SideColors.Tag(true)}{by.User.nickname}:[-]  {text}";
    }

    void RestsAfterALine()
    {
        // In the first round the last line is too fresh and T opens nothing. After a pause of 5 it
        // works, and the list is left open for the Escape that follows.
        foreach (var mayTalk in new[] { false, true })
        {
            Game.Hand.Strike(Key.T);
            Assert.Equal(mayTalk, Hud.itemChat.IsOpen);
            Game.Play(5);
        }
        // Who has nothing to say after all stays in the battle.
        Game.Hand.Strike(Key.Escape);
        Assert.False(Hud.itemChat.IsOpen);
    }

    void TalksAtTheTable(Seat mate, Seat enemy)
    {
        // At the table Enter would lead on to the lobby, so the field is tapped instead.
        Say("Well done", "PopScoreTotal(Clone)/Talk");
        Assert.Equal("Well done", Said(Own));
        // The room keeps the enemy's line as well, though the captain does not read it. There were
        // four in the battle, his own, the mate's, the enemy's and the ready one, and this makes
        // the fifth.
        Assert.Equal(5, Battle.battleChatRoom!.allChats.Count);
        Hear(mate, "You too");
        Hear(enemy, "Never");
        Assert.Equal(("You too", ""), (Said(mate), Said(enemy)));
        Game.Hand.Tap("PopScoreTotal(Clone)/Chat/BtnChat");
        Game.Play(0.5f);
        var lines = Game.Hand.Find("PopScoreTotal(Clone)/Chat/ItemChatSelect/ScrollChat/GridChat").Transform;
        // Arguments are worked out from left to right, so the line is tapped before his row is
        // read. Turned round, the comparison would see the former words.
        Assert.Equal(PickReadyLine(lines, "SYSCHAT_RESULT"), Said(Own));
    }

    /// <summary>
    /// He praises a mate and two enemies; one enemy and the mate praise him back. That leaves every
    /// kind of row at the table to compare: his own, liked both ways, liked one way and not at all.
    /// </summary>
    void PraisesAndIsPraised(Seat mate, Seat enemy, Seat other)
    {
        foreach (var seat in new[] { mate, other, enemy })
        {
            Game.Hand.Tap(Row(seat).btnPraise.Object);
            Game.Play(0.5f);
        }
        Praise(enemy);
        var notice = Game.Stage.FindAny<PraiseNotice>()!;
        Assert.Equal((enemy.User.nickname, "A worthy opponent!"), (notice.labelName.Text, notice.labelMsg.Text));
        // The first notice has to be gone before the mate's praise comes, so that the next one
        // found can only be his.
        Game.Play(4);
        Assert.Null(Game.Stage.FindAny<PraiseNotice>());
        Praise(mate);
        notice = Game.Stage.FindAny<PraiseNotice>()!;
        Assert.Equal((mate.User.nickname, "Nice work."), (notice.labelName.Text, notice.labelMsg.keyText));

        foreach (var seat in Fight.Seats)
        {
            var (name, row) = (seat.User.nickname, Row(seat));
            // He has 2 likes, from the enemy and the mate. Those he praised have 1, and the rest
            // show an empty label and not a zero. The second enemy did not return the praise and
            // must not have the sign of mutual liking.
            var likes = seat == Own ? "2" : seat == mate || seat == enemy || seat == other ? "1" : "";
            Assert.Equal((name, likes), (name, row.labelLikes.Text));
            // Nobody is praised twice.
            if (likes != "") Assert.False(row.btnPraise.Object.IsActive);
            // They like each other.
            Assert.Equal((name, seat == mate || seat == enemy), (name, row.spriteMP.Object.IsActive));
        }

        // Sent to the captain's seat as news of somebody else's praise, since nobody sits at the
        // others' screens to tap it.
        void Praise(Seat by)
        {
            Own.Send(new PB_TN_PlayerLike { player_id = by.Id, dst_player_id = Own.Id, like = true });
            Game.Play(1);
        }
    }

    /// <summary>What somebody's row at the table says of him.</summary>
    string Said(Seat by) => Row(by) is { itemChatMsg: { IsActive: true, Transform.LocalScale.X: > 0.9f } } row ? row.labelMsg.Text : "";

    /// <returns>What it says.</returns>
    string PickReadyLine(Transform list, string key)
    {
        // Takes the second line of the list, which must therefore hold at least two. The key's
        // beginning shows that it is a ready line of the right kind, for battle or for result.
        var line = list.GetChild(1);
        var words = line.Child<Label>("Label");
        Assert.StartsWith(key, words.keyText);
        Game.Hand.Tap(line.Object);
        Game.Play(0.5f);
        return words.Text;
    }

    /// <summary>
    /// Follows two friends' voice marks through four places: the cards of the choice, the poster
    /// before the battle, the table called up at sea and the table at the end.
    /// </summary>
    [Fact]
    public void Friends_on_one_side_see_who_of_them_speaks_from_the_choice_of_their_ships_to_the_table()
    {
        var account = Open(side: 2, DeathmatchMap, Destroyer, friendsSide: 2, choose: true)!;
        Game.Reach(() => Choice is { allyInfo.Count: > 0 });
        var hears = "";
        // The friend's end of the line. It keeps the last that was heard of the captain's voice
        // and ignores messages about other players, so hears tells what the friend would see of
        // him.
        var friend = Dial(account, message =>
        {
            if (message is PB_TN_PlayerVoiceChat voice && voice.player_id == ReadyGameData.Instance.playerId)
                hears = voice.speak ? "logo_speak" : "logo_hear";
        });
        Game.Play(1);
        // Each side has a channel of its own.
        Assert.EndsWith("2", AgoraSystem.Instance.channelId);
        // Allies that are no players are left out. The names are taken once, while the choice is
        // still open, and serve to the end of the test.
        var players = Choice!.allyInfo.Select(static it => it.prepare_info!).Where(static it => it.type == PLAYER_TYPE.IS_PLAYER);
        // The player's own first.
        var names = players.Select(static it => it.user_data.nickname).ToList();

        Speak(true, friendSpeaks: false);
        Assert.Equal(["logo_speak", "logo_hear"], Marks(Cards(), static card => (Name(card), card.Child<Sprite>("ItemName/SpriteVoice"))));

        Say("Ready?", "ItemVC/BtnChat");
        Assert.Equal("Ready?", Cards().First(card => Name(card).Text == names[0]).Child<Label>("ItemChatMsg/LabelMsg").Text);
        // The friend confirms over his own connection. One card alone may then show as ready, and
        // it must be his.
        var choice = new PB_TN_PlayerShipSelect { state = SHIP_SELECT_STATE.SHIP_SELECT_STATE_CONFIRM, ship_data = new() { ship_id = Destroyer } };
        friend.SendPacket(NetPacket.Build(choice));
        Game.Play(0.5f);
        Assert.Equal(names[1], Name(Assert.Single(Cards(), static card => card.Child<SceneObject>("ItemSelect/SpriteReady").IsActive)).Text);
        ConfirmTheShip();
        var poster = Game.Stage.FindAny<BattleInfoPop>()!.Object;
        Assert.Equal(["logo_speak", "logo_hear"], Marks(poster.AllBelow<BattleInfoRow>(), static row => (row.labelName, row.spriteVoice)));

        // No client runs for the friend, so his start of the battle is sent by hand before the
        // captain takes the helm.
        friend.SendPacket(NetPacket.Build(new PB_TN_CS_StartGame()));
        TakeTheHelm();
        // The parts are changed over now, and the marks must change places with them.
        Speak(false, friendSpeaks: true);
        Game.Stage.Keyboard.Press(Key.Tab);
        Game.Play(0.5f);
        // The table is on the screen only while the key is held, so it is read before the release.
        Assert.Equal(["logo_hear", "logo_speak"], OfTheTable());
        Game.Stage.Keyboard.Release(Key.Tab);
        Finish(Own.Team);
        GoOnToTheTable();
        Assert.Equal(["logo_hear", "logo_speak"], OfTheTable());
        // The friend's connection is cut. His mark must turn to the one for leaving while the
        // captain's stays.
        Fight.Seats.Last(static seat => seat.Captain != null).Link!.Close();
        Game.Play(0.5f);
        Assert.Equal(["logo_hear", "logo_exit"], OfTheTable());

        IEnumerable<Transform> Cards() => Choice!.itemTop.Child<Transform>("SpriteTB/GridShip").Children;
        static Label Name(Transform card) => card.Child<Label>("ItemName/LabelName");

        void Speak(bool isOn, bool friendSpeaks)
        {
            // The key switches the voice over and knows nothing of isOn, which says what ought to
            // come of it. Calls have to take turns between true and false.
            Game.Hand.Strike(Key.V);
            friend.SendPacket(NetPacket.Build(new PB_TN_PlayerVoiceChat { hear = true, speak = friendSpeaks }));
            Game.Play(1);
            Assert.Equal(isOn ? "logo_speak" : "logo_hear", hears);
        }

        List<string> OfTheTable() => Marks(Table.Object.AllBelow<ScoreRow>(), static row => (row.labelName, row.spriteVoice));

        // Those of both friends. Nobody else has any.
        List<string> Marks<T>(IEnumerable<T> cards, Func<T, (Label Name, Sprite Mark)> read)
        {
            // Only marks that are switched on count, and their names must be exactly the two
            // friends'. The result is put in the order of the names, the captain first, however
            // the rows are sorted.
            var shown = cards.Select(read).Where(static it => it.Mark.Object.Active);
            var marks = shown.ToDictionary(static it => it.Name.Text, static it => it.Mark.SpriteName);
            Assert.Equal(names.Order(), marks.Keys.Order());
            return [.. names.Select(name => marks[name])];
        }
    }

    /// <summary>And leaves the field once more, as somebody does who thinks better of it.</summary>
    /// <param name="field">At the end of a battle, Enter leads on to the lobby.</param>
    void Say(string line, string? field = null)
    {
        // The second round opens the field and leaves it empty, and this must add no line; the
        // counts and lists of the callers would show one.
        foreach (var text in new[] { line, "" })
        {
            if (field != null) Game.Hand.Tap(field);
            else Game.Hand.Strike(Key.Enter);
            Game.Hand.Type(text);
            // While he types, the mouse must be free.
            Assert.False(Game.Stage.Platform.HoldsMouse);
            Game.Hand.Strike(Key.Enter);
            Game.Play(0.5f);
        }
    }

    /// <summary>
    /// Reaches the captain as a message from the given seat. Whether he gets to read it is for the
    /// callers to check.
    /// </summary>
    void Hear(Seat from, string line)
    {
        Own.Send(new PB_TN_ChatMsg { player_id = from.Id, msg = line });
        Game.Play(0.5f);
    }
}
