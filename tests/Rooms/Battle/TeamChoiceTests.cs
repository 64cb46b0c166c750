/*
 * Plays the choice of ships before a battle, with players linked to a server, and checks who
 * learns what and when the battle starts. Players send wishes, Run lets seconds pass, and the
 * answers are read from the messages that a player has received. A wish becomes visible only after
 * a Run, so wishes sent without one between them are judged together by their outcome. The first
 * two tests bring in all three players through Come; the last brings in the host alone.
 */
using Tessarn.Shared.Protocol.Records;
using Xunit;
using static Tessarn.Tests.Rooms.Battle.FightTest;

namespace Tessarn.Tests.Rooms.Battle;

/// <summary>Two mates and an opponent choose what they sail.</summary>
public sealed class TeamChoiceTests() : LinkTest(chooses: true, ("host", 1, 1), ("mate", 1, 0), ("foe", 2, 1))
{
    /// <summary>
    /// No ship with this number is in the fleets that the players are shown, so a wish for it must
    /// change nothing.
    /// </summary>
    const int NotBuilt = 5;

    /// <summary>The mates that no player steers.</summary>
    static readonly uint[] Robots = [5, 7, 9];

    (Player Host, Player Mate, Player Foe) Come()
    {
        var all = (new Player(this, "host"), new Player(this, "mate"), new Player(this, "foe"));
        Run(1);
        return all;
    }

    [Fact]
    public void Mates_see_what_each_could_sail_and_all_see_who_each_is()
    {
        var (host, mate, _) = Come();
        // The ship of the last battle is proposed; a newcomer is to choose.
        Assert.Equal(new(Destroyer, 0, false), host.Choice(host.Id));
        // A ship and a deck of -1 mean that nothing is chosen, or that the asker isn't shown the
        // choice.
        Assert.Equal(new(-1, -1, false), mate.Choice(mate.Id));

        // And his crews.
        const string fleet = "0 at 4 with 0, 1 at 2 with 1, 2 at 3 with 0", crews = "0 and 0, 1 and 10";
        // The list follows the players: host, mate, foe. The host gets the ships and crews of his
        // own side only, so the foe's entries are empty, while the user data further down come for
        // all three.
        var infos = players.ConvertAll(player => host.Introduction(player.Id));
        var ships = infos.Select(static info => info.ship_datas.Select(static ship => $"{ship.ship_id} at {ship.level} with {ship.deck_idx}"));
        Assert.Equal([fleet, fleet, ""], ships.Select(static all => string.Join(", ", all)));
        var decks = infos.Select(static info => info.crew_datas.Select(static crew => $"{crew.gun_reload} and {crew.speed}"));
        Assert.Equal([crews, crews, ""], decks.Select(static all => string.Join(", ", all)));

        var users = infos.ConvertAll(static info => info.user_data);
        Assert.Equal([("host", 1u), ("mate", 0u), ("foe", 1u)], users.Select(static user => (user.nickname, user.arena_level)));
        Assert.All(users, static user => Assert.Equal(("SE", "Gulls", 3, 100), (user.country, user.legion_name, user.level, user.trophy)));
    }

    [Fact]
    public void A_team_sees_what_its_captains_choose_and_sails_with_it()
    {
        var (host, mate, foe) = Come();
        host.Wish(Battleship, deck: 1);
        Run(0.5);
        Assert.Equal(new(Battleship, 1, false), host.Choice(host.Id));
        var told = mate.All<PB_TN_PlayerShipSelect>().Single(c => c.player_id == host.Id).ship_data!;
        Assert.Equal("4: 1 0 0 0", $"{told.level}: {string.Join(' ', told.parts_lvl)}");
        Assert.Equal(-1, foe.Choice(host.Id).Ship);
        // Both wishes are refused: the first ship isn't in the fleet, and the second asks for deck
        // 2 where only the decks 0 and 1 exist. The earlier choice stands.
        host.Wish(NotBuilt);
        host.Wish(Cruiser, deck: 2);
        Run(0.5);
        Assert.Equal(new(Battleship, 1, false), host.Choice(host.Id));

        // Confirming fixes the ship but not the deck: the wish for deck 0 is still taken, the one
        // for the cruiser is not, and the choice stays confirmed.
        host.Wish(Battleship, deck: 1, confirms: true);
        host.Wish(Battleship, deck: 0);
        host.Wish(Cruiser);
        mate.Wish(Cruiser, confirms: true);
        Run(5);
        Assert.Equal(new(Battleship, 0, true), mate.Choice(host.Id));
        // Two of three have confirmed, so after five seconds there is still no battle; the foe's
        // confirmation brings it.
        Assert.Empty(host.All<PB_TN_SC_StaticGameInfo>());
        foreach (var robot in Robots) Assert.Equal(new(-1, -1, false), host.Choice(robot));
        foe.Wish(Destroyer, confirms: true);
        Run(3);
        foreach (var player in players) Assert.Single(player.All<PB_TN_SC_StaticGameInfo>());
        Assert.Equal(((uint)Battleship, true), (foe.Sails(host.Id)!.ship_data.ship_id, foe.Sails(foe.Id)!.is_first_time));
        // The foe's mate opposite the newcomer takes the newcomer's kind; the others are as strong as the strongest ship that was chosen.
        Assert.Equal((uint)Cruiser, host.Sails(mate.Id + 1)!.ship_data.ship_id);
        var seats = server.Latest!.Fight.Seats;
        var side = seats.Where(static seat => seat.Team == TEAM_TYPE.TEAM_1);
        foreach (var seat in side) Assert.Equal(new((int)seat.Ship.ship_id, (int)seat.Ship.deck_idx, true), host.Choice(seat.Id));
        Assert.Equal([4, 4, 4], Robots.Select(id => (int)host.Sails(id)!.ship_data.level));
        Assert.Equal(5, side.Select(static seat => seat.Choice.ShipId).Distinct().Count());
        Assert.Equal(10, seats.Select(static seat => seat.User.nickname).Distinct().Count());
        // A card that has been confirmed stays as it is.
        foreach (var robot in Robots) Assert.Single(host.All<PB_TN_PlayerShipSelect>(), c => c.player_id == robot);
        // Team 1 has the odd numbers, as its robots 5, 7 and 9 show. The foe gets no card of
        // theirs, not even at the start.
        Assert.DoesNotContain(foe.All<PB_TN_PlayerShipSelect>(), static c => c.player_id % 2 == 1);
    }

    [Fact]
    public void Who_comes_back_finds_the_choice_and_time_ends_it()
    {
        var host = new Player(this, "host");
        Run(1);
        host.Wish(Battleship, deck: 1, confirms: true);
        Run(9);
        host.Leave();
        Run(1);
        var back = new Player(this, "host");
        // The host is back after about 11 seconds, with 180 to 191 frames left, 18 or 19 seconds.
        // These 17 rounds end just before the time is up, and the four seconds after them carry
        // the room past it.
        for (var second = 0; second < 17; second++)
        {
            back.Send(new PB_TN_CS_GameplayPing());
            // Orders for a sea that isn't there yet.
            back.Send(new PB_TN_MoveCmdEx());
            back.Send(new PB_TN_CS_StartGame());
            Run(1);
        }
        Assert.Equal(new(Battleship, 1, true), back.Choice(back.Id));
        // The deck chosen before he left is now the deck of his first ship, which was 0 in the
        // fleet at the start.
        Assert.Equal([1u, 1, 0], back.Introduction(back.Id).ship_datas.Select(static ship => ship.deck_idx));
        var room = Assert.Single(back.All<PB_TN_SC_PrepareGameInfo>());
        Assert.Equal(ROOM_STATE.ROOM_STATE_PREPARE, room.room_state);
        Assert.InRange(room.prepare_frames, 180u, 191u);
        // One ping goes out in each of the 17 rounds, and up to two answers may be missing at the
        // end.
        Assert.InRange(back.All<PB_TN_SC_GameplayPong>().Count(), 15, 17);

        Run(4);
        var own = back.Sails(back.Id)!;
        Assert.Equal(((uint)Battleship, true), (own.ship_data.ship_id, own.is_first_time));
        // The crew of that deck has come along.
        Assert.Equal((1, 10), (own.crew_data.gun_reload, own.crew_data.speed));
        // The computer's ships are as strong as what was chosen, not as what was proposed.
        Assert.Equal([4, 4, 4], Robots.Select(id => (int)back.Sails(id)!.ship_data.level));
        // The others never came: they are waited for once more, and then their ships sail as the last time.
        Assert.Contains(back.All<PB_TN_SC_PlayerInfo>(), static p => p.status == PLAYER_STATUS_TYPE.ROBOT_MANAGED_PLAYER_STATUS);
        // The same message that came too early during the choice counts now. The 65 seconds have
        // to outlast the wait for the two who never came.
        back.Send(new PB_TN_CS_StartGame());
        Run(65);
        Assert.True(server.Latest!.Fight.Frame > 10);
        Assert.Equal(Destroyer, server.Latest.Fight.Seats.First(static s => s.Captain?.Id == "mate").Choice.ShipId);
    }
}
