using Tessarn.Harbour.Battle;
using Tessarn.Shared.Protocol.Records;
using Xunit;

namespace Tessarn.Tests.Rooms.Battle;

/// <summary>Two captains on each side come, talk, leave and come back.</summary>
public sealed class FellowshipTests() : LinkTest(chooses: false, ("host", 1, 1), ("mate", 1, 1), ("foe", 2, 1), ("rival", 2, 1))
{
    Fight Fight => server.Latest!.Fight;
    Seat SeatOf(string account) => Fight.Seats.First(seat => seat.Captain?.Id == account);

    Player Come(string account)
    {
        var player = new Player(this, account);
        Run(0.5);
        return player;
    }

    void Sail(params Player[] those)
    {
        foreach (var player in those) player.Send(new PB_TN_CS_StartGame());
        Run(1);
    }

    /// <summary>A game that is silent for long is taken for lost.</summary>
    void Wait(int seconds)
    {
        for (; seconds > 0; seconds--)
        {
            foreach (var player in players) player.Send(new PB_TN_CS_GameplayPing());
            Run(1);
        }
    }

    void Lose(Player player)
    {
        player.Leave();
        players.Remove(player);
        Wait(62);
    }

    [Fact]
    public void What_is_said_and_who_speaks_stays_with_the_own_side_and_praise_reaches_all()
    {
        Player[] all = [Come("host"), Come("mate"), Come("foe"), Come("rival")];
        var ids = all.Select(static player => player.Id).ToArray();
        Talk();
        Sail(all);
        // However much each has said before.
        for (var times = 0; times < 8; times++) Talk();
        // Who comes back sees who speaks.
        all[0].Leave();
        Run(1);
        all[0] = Come("host");
        var speaking = all[0].All<PB_TN_SC_PlayerInfo>().Where(static info => info.prepare_info is { voice_chat.speak: true, team: TEAM_TYPE.TEAM_1, is_you: false });
        Assert.Equal([ids[1]], speaking.Select(static info => info.player_id).Distinct());
        Sail(all[0]);
        Fight.Finish(TEAM_TYPE.TEAM_1);
        // They may look at the results for minutes.
        Wait(60);
        Talk();
        // Who goes home leaves the others to it.
        Lose(all[3]);
        all[1].Heard.Clear();
        all[0].Send(new PB_TN_ChatMsg { msg = "Aye" });
        Run(0.3);
        Assert.Single(all[1].All<PB_TN_ChatMsg>());

        void Talk()
        {
            foreach (var (i, from) in all.Index())
            {
                foreach (var player in all) player.Heard.Clear();
                var (own, another, praised) = (ids[i], ids[(i + 1) % 4], ids[3 - i]);
                // Whoever he says that he is.
                from.Send(new PB_TN_ChatMsg { player_id = another, msg = "Aye" });
                from.Send(new PB_TN_PlayerVoiceChat { player_id = another, hear = i != 1, speak = true });
                from.Send(new PB_TN_PlayerLike { player_id = another, dst_player_id = praised, like = true });
                Run(0.3);
                var side = all.Chunk(2).ElementAt(i / 2);
                foreach (var player in all)
                {
                    var isMate = side.Contains(player);
                    Assert.Equal(isMate ? [(own, "Aye")] : [], player.All<PB_TN_ChatMsg>().Select(static line => (line.player_id, line.msg)));
                    var voices = player.All<PB_TN_PlayerVoiceChat>().Select(static voice => (voice.player_id, voice.hear, voice.speak));
                    Assert.Equal(isMate ? [(own, i != 1, true)] : [], voices);
                    Assert.Equal([(own, praised)], player.All<PB_TN_PlayerLike>().Select(static like => (like.player_id, like.dst_player_id)));
                }
            }
        }
    }

    [Fact]
    public void The_computer_sails_for_who_is_not_there_until_he_comes_and_all_know_it()
    {
        var (host, mate, foe) = (Come("host"), Come("mate"), Come("foe"));
        Sail(host, foe);
        Wait(50);
        Assert.Equal(Fight.FirstFrame, Fight.Frame);
        // The others are waited for, but not for ever.
        Wait(12);
        Assert.InRange(Fight.Frame, 10, 130);
        Assert.Equal(["host", "foe"], Fight.Seats.Where(static seat => seat.IsSteeredByPlayer).Select(static seat => seat.Captain!.Id));
        Sail(mate);
        Assert.InRange((int)mate.All<PB_TN_SC_DynamicGameInfo>().Single().remote_frame, Fight.Frame - 12, Fight.Frame);
        Assert.True(SeatOf("mate").IsSteeredByPlayer);

        Lose(foe);
        foreach (var player in (Player[])[host, mate])
        {
            Assert.Equal(foe.Id, Assert.Single(player.All<PB_TN_PlayerLeave>()).player_id);
            Assert.Equal(PLAYER_STATUS_TYPE.ROBOT_MANAGED_PLAYER_STATUS, LastOf(player, foe.Id));
            Assert.Equal(PLAYER_STATUS_TYPE.RECONNECT_PLAYER_STATUS, LastOf(player, mate.Id));
        }
        // From another machine, while the first is still there.
        var again = Come("host");
        // He has had his introduction.
        Assert.False(again.Sails(again.Id)!.is_first_time);
        Assert.Single(host.All<PB_TN_SC_Kickout>());
        Assert.False(SeatOf("host").IsSteeredByPlayer);
        Sail(again);
        Assert.True(SeatOf("host").IsSteeredByPlayer);
        Assert.Equal(PLAYER_STATUS_TYPE.RECONNECT_PLAYER_STATUS, LastOf(mate, host.Id));

        // Who loads until all is over learns how it ended.
        var late = Come("rival");
        Fight.Finish(TEAM_TYPE.TEAM_2);
        Run(1);
        Assert.Empty(late.All<PB_TN_SC_GameOver>());
        Sail(late);
        Assert.Equal(mate.All<PB_TN_SC_GameOver>().Single().frame, late.All<PB_TN_SC_GameOver>().Single().frame);

        // Whether the computer or its captain sails a ship, as a player was told last.
        static PLAYER_STATUS_TYPE LastOf(Player player, uint about) => player.All<PB_TN_SC_PlayerInfo>().Last(info => info.player_id == about
            && info.status is PLAYER_STATUS_TYPE.ROBOT_MANAGED_PLAYER_STATUS or PLAYER_STATUS_TYPE.RECONNECT_PLAYER_STATUS).status;
    }

    [Fact]
    public void A_recording_is_the_whole_battle_as_its_captain_was_told_it_without_the_talk()
    {
        var (host, mate, foe) = (Come("host"), Come("mate"), Come("foe"));
        Sail(host, mate, foe);
        Wait(62);
        host.Send(new PB_TN_ChatMsg { msg = "Aye" });
        Lose(foe);
        mate.Leave();
        var back = Come("mate");
        Sail(back);
        Run(5);
        Fight.Finish(TEAM_TYPE.TEAM_1);
        Run(1);
        var told = outcome!.Captains.Where(static it => it.Id != "").ToDictionary(static it => it.Id, static it => it.Replay);
        Assert.Null(told["rival"]);
        foreach (var (name, player) in ((string, Player)[])[("host", host), ("mate", back)])
        {
            // It is watched from the side of who stands first in it.
            Assert.Equal(player.Id, player.All<PB_TN_SC_PlayerInfo>().First().player_id);
            var ofBattle = player.Heard.Zip(player.Frames).Where(static it => it.First is not (PB_TN_ChatMsg or PB_TN_SC_GameplayPong or PB_TN_PlayerLeave));
            Assert.Equal(ofBattle.SelectMany(static it => it.Second), told[name]!);
        }
        // For who has left it goes on to the end.
        var end = host.Frames[^1];
        Assert.Equal(end, told["foe"]![^end.Length..]);
    }
}
