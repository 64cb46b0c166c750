/*
 * Plays through team battles in a legion's chat and checks what the game shows against the state
 * of the harbour's world. A test opens the legion, then changes the world through Do or
 * Harbour.Change, or taps a key in the game, and lets time pass before it reads the boxes again.
 * Teams.Tell carries a change to the chat, and HearAll with a following Play lets the game take it
 * in. There, JoinTeam and Tell serve the tests that begin from the one team already waiting when
 * the legion opens. A box found before a change is kept and asked again afterwards, so the checks
 * also cover boxes that are updated in place.
 */
using Tessarn.Engine.Sound;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Flow;
using Tessarn.Game.Lobby.Chat;
using Tessarn.Game.Services;
using Tessarn.Harbour.Lobby;
using Tessarn.Shared.Account;
using Tessarn.Shared.Base;
using Xunit;

namespace Tessarn.Tests.Play.Lobby;

/// <summary>Members of a legion gather for a battle.</summary>
public sealed class TeamTests : LegionTest
{
    [Fact]
    public void A_team_shows_who_sits_in_it_and_whom_it_takes_on()
    {
        OpenLegion(static p => (p.arena, p.score) = (7, 600));
        var team = Boxes<N_TeamBattleBox>().Single();
        // One row for each slot, in order: the two captains come first, and the three places left
        // over show seat_empty instead of a name and a flag.
        team.slots.Select(static slot => slot.Transform).Shows("""
            NameLabel | FlagIcon | EmptyIcon
            Ines K    | FR       | -
            Okonkwo   | NG       | -
            -         | -        | seat_empty
            -         | -        | seat_empty
            -         | -        | seat_empty
            """);
        // The expected sprite is built from the leader's own account, so the check holds whatever
        // league she has there.
        team.Transform.Shows($"""
            SpriteTeamArena top_arena_{AccountOf("Ines K").player.arena} | LocalLabel Local | FreeHint Free places are filled when you start.
            """);
        // The key says at once that this one is beyond his league.
        Assert.True(team.joinBtn.Object.Get<Sprite>()!.Grey);
        // Only the minutes are compared, because the rest of the label runs on while the test
        // plays.
        Assert.StartsWith("9m ", team.Transform.Read("TimeRemainLabel"));
        Tap(team.switchBtn.Transform, 0.3f);
        Assert.Equal(TextTool.Instance.Text("GLOBAL_MATCH_TIPS_1"), Warning);
        // Another one takes on the whole world.
        Harbour.Change(() =>
        {
            var bram = AccountOf("Bram").Id;
            TeamSeat seat = new() { account = bram, shipId = Petrel };
            // MATCH_GLOBAL is what turns the label of this box from Local to Global.
            Team team = new() { id = bram + "|1|", leader = bram, matchRegion = GameConfig.MATCH_GLOBAL, seats = [seat] };
            Teams.Tell(World, World.Clans.Open(OwnClan), team, TeamBattleStatus.CREATE);
        });
        HearAll(game);
        game.Play(2);
        // The newest box is the last in the list. The variable team still means the first one,
        // whose second slot is Okonkwo's, as the table above shows.
        Assert.Equal("Global", Boxes<N_TeamBattleBox>()[^1].Transform.Read("LocalLabel"));
        Tap(team.slots[1].Transform);
        Assert.Equal("Okonkwo", Read("PlayerWindow(Clone)", "NameLabel"));
    }

    [Fact]
    public void A_team_takes_captains_up_to_two_leagues_from_its_leader_and_all_from_Platinum_on()
    {
        OpenLegion();
        var team = Boxes<N_TeamBattleBox>().Single();
        // The leader is taken from the message the box itself holds, so setting her league here
        // changes the answer without any news from the harbour.
        var leader = ((TeamBattleMsg)team.rawData!).teamData!.Values.Single(static captain => captain.name == "Ines K");
        // Against her 7, he passes with 5 and 9 but not with 4 or 10, so a gap of two is the
        // limit. From 10 on the gap stops counting if both have come that far: 15 takes 10 and 21,
        // but not 9, and 7 doesn't take 10.
        foreach (var (hers, own, canJoin) in new[]
        {
            (7, 4, false), (7, 5, true), (7, 9, true), (7, 10, false), (15, 9, false), (15, 10, true), (15, 21, true),
        })
        {
            (leader.arena, Me.arena) = (hers, own);
            // Both leagues stand on either side only so that a failure names the row it comes
            // from.
            Assert.Equal((hers, own, canJoin), (hers, own, team.CheckCanJoinByArenaGap()));
        }
        // Nobody sits in two.
        foreach (var other in new[] { "somebody|1|", "" })
        {
            // The last row above left her at 15 and him at 21, a pair that may join, so the key
            // depends on teamId alone.
            Me.teamId = other;
            game.Play(0.3f);
            Assert.Equal(other == "", team.joinBtn.Object.Get<BoxCollider>()!.Enabled);
        }
        // The leader is still at 15, so 7 is too low for her, and the tap brings a warning that
        // ends with the leagues listed.
        Me.arena = 7;
        Tap(team.joinBtn.Transform, 0.3f);
        Assert.EndsWith("Diamond League I,Diamond League II,Diamond League III,Master League I,Master League II", Warning);
    }

    [Fact]
    public void A_team_comes_back_with_the_best_of_its_captains_first()
    {
        OpenLegion();
        // The scores below are 9 for Ines K, 5 for Okonkwo and 3 for Bram, which gives the order
        // in a defeat or a draw. In the victory Bram is marked as the best and goes to the front
        // in spite of his 3, and the other two keep their order.
        foreach (var (result, shown) in new[]
        {
            (0, "DEFEAT | - | Ines K | FR | Okonkwo | Bram"),
            (1, "VICTORY | total_mvp_logo | Bram | NL | Ines K | Okonkwo"),
            (2, "DRAW | - | Ines K | FR | Okonkwo | Bram"),
        })
        {
            Harbour.Change(() => Chat.Add(World, World.Clans.Open(OwnClan), BaseMsgType.BattleResult, Me, new BattleResultMsg
            {
                msg = new() { result = result, players = [Sailed("Okonkwo", 5), Sailed("Bram", 3, result == 1), Sailed("Ines K", 9)] },
            }));
            HearAll(game);
            game.Play(2);
            var box = Boxes<N_Battleresbox>()[^1].Transform;
            box.Shows("ResLabel | MvpSprite | Slot0/NameLabel | Slot0/FlagIcon | Slot1/NameLabel | Slot2/NameLabel", shown);
        }
        // Only three have sailed, so further slots are left alone. Escape closes each window, or
        // it would still be open when the next captain is tapped.
        foreach (var slot in Boxes<N_Battleresbox>()[^1].slots.Take(3))
        {
            Tap(slot.Transform);
            Assert.Equal(slot.nameLabel.Text, Read("PlayerWindow(Clone)", "NameLabel"));
            Press(Escape);
        }

        // The mark for the best and the score are set apart from each other, which lets a captain
        // with a low score be the best.
        BattleResPlayer Sailed(string name, float score, bool isBest = false)
        {
            var captain = AccountOf(name).player;
            return new() { user_id = captain.id, name = name, region = captain.region, mvp = isBest, mvp_score = score };
        }
    }

    /// <summary>
    /// Looked up anew at each use, and Single throws unless exactly one team exists. Whoever needs
    /// the team after its removal must keep it beforehand.
    /// </summary>
    Team There => World.Teams.All.Single();

    /// <summary>Joins the team that waits in the chat.</summary>
    N_TeamBattleBox JoinTeam()
    {
        var team = Boxes<N_TeamBattleBox>().Single();
        game.Hand.Tap("JoinBtn");
        // Waits for his seat in the box and for the label of the menu, so a test goes on only when
        // both have caught up.
        game.ReachLive(() => team.CheckInTeam(Me.id) && View.teamBattleLabel.PlainText == "Waiting for team-mates");
        return team;
    }

    /// <summary>The legion hears what becomes of a team.</summary>
    void Tell(Team about, params TeamBattleStatus[] news)
    {
        // All the news is told in one go and in the order given, before the game hears any of it.
        // He must be in a legion, since its chat is where the news goes.
        Do((world, me) =>
        {
            foreach (var status in news) Teams.Tell(world, world.Clans.Open(me.player.clan)!, about, status);
        });
        HearAll(game);
        game.Play(1);
    }

    [Fact]
    public void Who_comes_too_late_for_a_team_is_free_and_can_ask_again()
    {
        OpenLegion();
        // A team already in battle takes nobody, so the request goes out once and leaves him
        // without a team. Once the mark is taken back, JoinTeam succeeds only if the failed
        // attempt left nothing behind in the game.
        Do((world, _) => world.Teams.Open(There).isBattle = true);
        game.Hand.Tap("JoinBtn");
        game.ReachLive(() => Asked("joinTeam") == 1 && !GameCore.Instance.HasInTeam());
        Do((world, _) => world.Teams.Open(There).isBattle = false);
        game.Play(1);
        JoinTeam();
    }

    [Fact]
    public void Who_waits_in_a_team_stays_with_it_and_hears_who_comes_and_goes()
    {
        OpenLegion();
        var team = JoinTeam();
        // What others do with theirs is nothing to him.
        Tell(new() { id = "somebody|1|", leader = There.leader }, TeamBattleStatus.START, TeamBattleStatus.CANCEL);
        // The hand throws when a key can't be pressed, so the exception is the proof that these
        // ways are shut while he waits.
        foreach (var way in new[] { "BtnShop", "BtnBattle", "MenuGold", "MenuSet" })
            Assert.Throws<InvalidOperationException>(() => game.Hand.Tap(way));
        var bram = AccountOf("Bram").Id;
        Do((world, _) => Teams.Enter(world, world.Teams.Open(There), new() { account = bram, shipId = Petrel }));
        game.ReachLive(() => team.CheckInTeam(bram) && IsHeard("TeamJoin"));
        Do((world, me) =>
        {
            // The seat is taken out of the list by hand, which tells nobody. The push that follows
            // is what makes the game look at the team again.
            world.Teams.Open(There).seats.RemoveAll(seat => seat.account == bram);
            world.Push(me.Id, PushEvents.REFRESH_TEAM, There.id);
        });
        game.ReachLive(() => !team.CheckInTeam(bram) && IsHeard("TeamLeave"));

        // Goes by the clip a source holds and not by whether it is still playing, so a short sound
        // that is already over counts too.
        bool IsHeard(string sound)
        {
            var sources = game.Stage.FindAny<AudioManager>()!.Object.AllBelow<SoundSource>();
            return sources.Exists(source => source.Clip?.Name == sound);
        }
    }

    [Fact]
    public void Who_leaves_a_team_finds_all_ways_open_again()
    {
        OpenLegion();
        // Taken before he joins. That the bar differs while he waits gives weight to the later
        // check that it is the same again.
        var bar = Bar();
        var team = JoinTeam();
        Assert.NotEqual(bar, Bar());
        // Its key comes up where the one to join was: a second click there would be taken for part of the first.
        game.Play(1);
        game.Hand.Tap("LeaveBtn");
        // The empty seat alone isn't enough: the box must also offer to take him again.
        game.ReachLive(() => !team.CheckInTeam(Me.id) && team.AllowJoin());
        Assert.DoesNotContain(team.slots, static slot => slot.emptyDrop.SpriteName == "legion_host_bg");
        game.ReachLive(() => View.teamBattleLabel.PlainText == "Team battle");
        Assert.Equal(bar, Bar());
        // This is one of the keys that throw while he sits in a team, so the tap itself is the
        // check.
        game.Hand.Tap("MenuSet");

        // A key that can't be pressed is grey.
        List<string> Bar()
        {
            var widgets = new[] { "BottomMenu", "TopInfo/ItemTween" }.SelectMany(bar => game.Hand.Find(bar).AllBelow<Widget>());
            // Hidden widgets are left out. Each of the others gives its name, colour and greyness,
            // the last being blank for whatever isn't a sprite, so a dimmed label is noticed as
            // well as a grey key.
            return [.. widgets.Where(static it => it.Object.IsActive).Select(static it => $"{it.Object.Name} {it.Color} {(it as Sprite)?.Grey}")];
        }
    }

    [Fact]
    public void Whose_team_is_called_off_is_free_to_sail_alone()
    {
        OpenLegion();
        JoinTeam();
        // Kept before the removal, because There would throw once the world has no team.
        var team = There;
        Do((world, _) => world.Teams.Remove(team.id));
        Tell(team, TeamBattleStatus.CANCEL);
        Assert.Empty(Boxes<N_TeamBattleBox>());
        // To the shop, home, and into battle.
        foreach (var way in new[] { "BtnShop", "BtnBattle", "BtnBattle" }) Tap(way);
        Assert.True(game.Hand.Sees("PopMatch(Clone)"));
    }

    [Theory, InlineData("its leader begins"), InlineData("he leaves too late"), InlineData("its time has run out"), InlineData("he is sent away")]
    public void Who_sits_in_a_team_sails_with_it_and_is_free_when_its_time_or_his_own_has_run_out(string end)
    {
        OpenLegion();
        game.Hand.Tap("JoinBtn");
        game.ReachLive(() => Boxes<N_TeamBattleBox>().Single().CheckInTeam(Me.id));
        game.Play(1);
        switch (end)
        {
            case "he leaves too late":
                // With the battle begun, his request to leave is still sent but comes too late, so
                // he sails with the others.
                Do(static (world, _) => world.Teams.Open(world.Teams.All.Single()).isBattle = true);
                game.Hand.Tap("LeaveBtn");
                game.ReachLive(() => Asked("leaveTeam") == 1);
                break;
            case "he is sent away":
                SendAway();
                game.ReachLive(() => game.Hand.Sees("NoClanBtns"));
                break;
            case "its leader begins":
                Do(static (world, me) => Teams.Tell(world, world.Clans.Open(me.player.clan)!, world.Teams.All.Single(), TeamBattleStatus.START));
                game.ReachLive(() => Boxes<N_TeamBattleBox>().Count == 0);
                break;
            default:
                // The game's clock is moved by the whole TeamBattleTime. The box has to go by
                // itself here, since the harbour sends no news of it.
                GameTime.timeDif -= GameConfig.TeamBattleTime;
                game.ReachLive(() => Boxes<N_TeamBattleBox>().Count == 0);
                break;
        }
        game.Play(1);
        // In all four cases he is free afterwards. The match window belongs only to the two in
        // which the team has really gone to battle.
        Assert.False(GameCore.Instance.HasInTeam());
        Assert.Equal(end is "its leader begins" or "he leaves too late", game.Hand.Sees("PopMatch(Clone)"));
    }

    [Fact]
    public void A_team_that_is_refused_a_battle_stays_together()
    {
        OpenLegion();
        // Who is refused one is free.
        SwitchShip();
        Tap("TeamMatchBtn", 2);
        // The first request is refused because the current ship's level is negative, so it is
        // counted but gives no team.
        Assert.Equal((1, false), (Asked("createTeam"), GameCore.Instance.HasInTeam()));
        SwitchShip();
        game.Hand.Tap("TeamMatchBtn");
        game.ReachLive(() => View.GetSelfTeamBattleBorder() != null);
        game.Play(1);
        // Whoever has one is led to it.
        View.scrollView.Value = 0;
        Tap("TeamMatchBtn", 2);
        // The count stays at 2, one refused and one granted: this third tap sends nothing and only
        // scrolls the chat from the top to his own team.
        Assert.Equal((2, true), (Asked("createTeam"), View.scrollView.Value > 0.9));
        Interfere("teamMatch", context =>
        {
            // Asked already counts the request in hand, so the first one is refused in due form
            // and the second meets a plain server error. The team has to outlast both.
            if (Asked("teamMatch") == 1) return Answer(context, Refused);
            context.Response.StatusCode = 500;
            return Task.CompletedTask;
        });
        var own = View.GetSelfTeamBattleBorder()!;
        // A leader takes all with him: he is asked first.
        Tap(own.Find("Box/GridBtn/LeaveBtn")!);
        // He has to say no here, or the team would be gone before the battle is asked for.
        game.AnswerDialog("BtnCancel", after: 1);
        // He can ask for it again.
        foreach (var time in new[] { 1, 2 })
        {
            Tap(own.Find("Box/GridBtn/BattleBtn")!, 2);
            Assert.Equal((time, true), (Asked("teamMatch"), GameCore.Instance.HasInTeam()));
        }

        // Nobody sails without one.
        void SwitchShip() => Do(static (_, me) => me.player.dock.ships[me.player.dock.current].level *= -1);
    }
}
