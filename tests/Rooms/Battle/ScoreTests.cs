/*
 * Plays short battles and compares what the fight reports of each captain with what the test has
 * brought about. A test begins a fight, picks ships by side, lets them hit or sink one another and
 * steps the fight on until the outcome shows. The first test keeps a ledger of its own beside the
 * fight, and the lobby test goes through a server and its callback. The others read the tallies on
 * the seats or the battle events gathered in told.
 */
using Tessarn.Harbour.Battle;
using Tessarn.Shared.Protocol.Links;
using Tessarn.Shared.Protocol.Records;
using Xunit;

namespace Tessarn.Tests.Rooms.Battle;

/// <summary>What a captain has done in battle counts for him, on either side.</summary>
public sealed class ScoreTests : FightTest
{
    const TEAM_TYPE One = TEAM_TYPE.TEAM_1, Two = TEAM_TYPE.TEAM_2, Nobody = TEAM_TYPE.TEAM_NEUTRAL;

    [Theory, InlineData(One), InlineData(Two), InlineData(Nobody)]
    public void The_last_word_tells_what_each_captain_has_done_and_who_was_the_best_of_each_side(TEAM_TYPE winner)
    {
        var fight = BeginStill(Deathmatch);
        var (one, two) = (Side(fight, One), Side(fight, Two));
        // The test's own ledger. A seat that does nothing keeps its zeros and is compared too.
        var done = fight.Seats.ToDictionary(static seat => seat.Id, static _ => new Deeds(0, 0, 0, 0));
        // Each side has its hero, a helper, and one who only fires.
        Sinks(one[2], two[0], one[1]);
        Sinks(one[2], two[1], one[1]);
        Sinks(two[3], one[0], two[4]);
        Hurts(two[0], one[4], 3000);
        // Fires more than the helper one[1], whose two helping hits ask for 2000 each: 5000
        // against 4000. The order of the best at the end rests on this.
        Hurts(one[3], two[4], 5000);
        Step(fight, 5);
        fight.Finish(winner);

        var result = fight.Result!;
        foreach (var side in (Seat[][])[one, two])
        {
            var total = side.Sum(seat => done[seat.Id].Points);
            foreach (var seat in side)
            {
                var (own, told) = (done[seat.Id], result.player_scores.Single(score => score.player_id == seat.Id));
                Assert.Equal((seat.Id, own), (seat.Id, new Deeds((int)told.kill_cnt, (int)told.dead_cnt, (int)told.assist_cnt, (int)told.damage_point)));
                Assert.Equal((float)own.Points / total, told.damage_percent, 0.001f);
                // In a deathmatch that is the aim.
                Assert.Equal(told.kill_cnt, told.capture_point);
            }
            var scores = result.player_scores.Where(score => side.Any(seat => seat.Id == score.player_id));
            Assert.Equal(1, scores.Sum(static score => score.exp_percent), 0.001f);
        }
        // Who has helped stands before who has only fired, even if a little more, and he before who has done nothing.
        var best = result.player_scores.Where(static score => score.player_id % 2 == 1).OrderByDescending(static score => score.mvp_score);
        Assert.Equal([one[2].Id, one[1].Id, one[3].Id], best.Take(3).Select(static score => score.player_id));
        // The first of the pair is the best of the side that won, so the two change places with
        // the winner; without one both are 0.
        Assert.Equal(winner switch { One => (one[2].Id, two[3].Id), Two => (two[3].Id, one[2].Id), _ => (0, 0) }, (result.winner_mvp, result.loser_mvp));

        void Hurts(Seat by, Seat victim, float points)
        {
            var before = victim.Body.GetCurrentHp();
            Hit(fight, by, victim, points);
            Step(fight);
            // Counts the drop in her health and not the points asked for, so a hit of 1e7 adds no
            // more than she loses.
            done[by.Id] = done[by.Id] with { Points = done[by.Id].Points + before - victim.Body.GetCurrentHp() };
        }

        // The helper has to hit first, and his 2000 must leave her afloat, or the sinking would be
        // his. Both add their points through Hurts; only the three counts are added here.
        void Sinks(Seat by, Seat victim, Seat helper)
        {
            Hurts(helper, victim, 2000);
            Hurts(by, victim, 1e7f);
            Step(fight, 2);
            done[by.Id] = done[by.Id] with { Kills = done[by.Id].Kills + 1 };
            done[victim.Id] = done[victim.Id] with { Deaths = done[victim.Id].Deaths + 1 };
            done[helper.Id] = done[helper.Id] with { Assists = done[helper.Id].Assists + 1 };
        }
    }

    sealed record Deeds(int Kills, int Deaths, int Assists, int Points);

    /// <summary>The lobby pays by it.</summary>
    [Theory, InlineData(One), InlineData(Two), InlineData(Nobody)]
    public void The_lobby_learns_who_has_won_and_what_each_of_its_captains_has_done(TEAM_TYPE winner)
    {
        var network = new MemoryNetwork(1);
        using var server = new BattleServer(0, network, seed: 7);
        BattleOutcome? outcome = null;
        var me = Captain("a", new(Destroyer, 3, 0, []));
        var bo = Captain("b", new(Cruiser, 4, 1, [false, true])) with { Team = 2, Name = "Bo", Region = "NO", ClanName = "Gulls" };
        var mel = Captain("mate", new(Destroyer, 3, 0, [])) with { Team = 2, Name = "Mel" };
        server.Open(Order(Deathmatch, me, bo) with { Mates = [mel] }, it => Task.FromResult(outcome = it));
        network.Advance(62_000);
        var fight = server.Latest!.Fight;
        foreach (var seat in fight.Seats)
        {
            // Seats 1 and 2 are a and b. Their 20 sinkings against 1 make each the best of his
            // side, and counts made from the id show a mix-up: seat 2 has 12 deaths and 22
            // assists.
            var id = (int)seat.Id;
            (seat.Tally.Kills, seat.Tally.Deaths, seat.Tally.Assists) = (id <= 2 ? 20 : 1, id + 10, id + 20);
        }
        // Ten frames make a second, and the division drops the rest: frame 605 gives 60, and 60 or
        // 61 is accepted below.
        var seconds = fight.Frame / 10;
        fight.Finish(winner);
        network.Advance(200);
        Assert.Equal(((int)winner, "b"), (outcome!.Winner, outcome.BattleId));
        Assert.InRange(outcome.Seconds, seconds, seconds + 1);
        CaptainOutcome[] players = [.. outcome.Captains.Where(static it => it.Id is "a" or "b")];
        Assert.Equal([("a", 1, winner == One), ("b", 2, winner == Two)], players.Select(static it => (it.Id, it.Team, it.IsMvp)));
        Assert.Equal([(20, 11, 21), (20, 12, 22)], players.Select(static it => (it.Kills, it.Deaths, it.Assists)));
        // Who looks at the recording sees whom they met, and in what.
        Assert.Equal([("Me", "SE", ""), ("Bo", "NO", "Gulls")], players.Select(static it => (it.Name, it.Region, it.ClanName)));
        Assert.Equal([(Destroyer, 3, 0), (Cruiser, 4, 1)], players.Select(static it => (it.ShipId, it.ShipLevel, it.Deck)));
        Assert.Equal(["", "False True"], players.Select(static it => string.Join(' ', it.Active)));
        // Computer players of a team come along.
        var mate = outcome.Captains.Single(static it => it.Id == "mate");
        Assert.Equal(("Mel", 2), (mate.Name, mate.Team));
        Assert.Equal(winner == Nobody ? 0 : 1, outcome.Captains.Count(static it => it.IsMvp));
    }

    [Fact]
    public void Who_sinks_a_ship_is_mended_and_learns_more_than_who_has_helped_and_who_came_too_early_gets_nothing()
    {
        var fight = BeginStill(Deathmatch);
        var (own, foes) = (Side(fight, One), Side(fight, Two));
        var (killer, helper, early, victim) = (own[0], own[1], own[2], foes[0]);
        Hit(fight, early, victim, 1000);
        // Long enough for the early hit to lose its claim to a share; the helper's hit comes after
        // it and still counts at the sinking.
        Step(fight, 160);
        Hit(fight, helper, victim, 1000);
        foreach (var seat in own) seat.Body.KillHp(seat.Body.GetMaxHp() / 2);
        StepPastRepair(fight);
        // Read after the early and the helping hit, so that what these have earned by themselves
        // is not taken for a gain from the sinking.
        var before = own.Select(static seat => (Points: seat.Body.GetCurrentHp(), seat.Tally.Experience)).ToList();
        // Mending goes by the victim's full health: had she 40000, the killer would get 4000 and
        // the helper 2000.
        var points = victim.Body.GetMaxHp();
        Sink(fight, victim, killer);
        Step(fight, 20);
        // Who has sunk her, helped, come too early, and two others.
        Assert.Equal([points / 10, points / 20, 0, 0, 0], own.Zip(before, static (seat, before) => seat.Body.GetCurrentHp() - before.Points));
        float[] learnt = [.. own.Zip(before, static (seat, before) => seat.Tally.Experience - before.Experience)];
        Assert.True(learnt[0] > learnt[1] && learnt[1] > 0, $"They learn {string.Join(", ", learnt)}");
        Assert.Equal([0, 0, 0], learnt[2..]);
        Assert.Equal((1, 0), (helper.Tally.Assists, early.Tally.Assists));
        Assert.True(killer.Body.currentExp > helper.Body.currentExp);
        // A captain begins at the first level, and a sinking counts for more than the hits that led to it.
        Assert.Equal(100, own[3].Body.currentExp);
        // Holds first the reading before the hit, then the difference. That is taken without a
        // step, so the hit has to bring its experience at once.
        var hurt = killer.Tally.Experience;
        Hit(fight, killer, foes[1], foes[1].Body.GetMaxHp() * 0.6f);
        hurt = killer.Tally.Experience - hurt;
        Assert.True(hurt > 0);
        Step(fight);
        Sink(fight, foes[1], killer);
        Step(fight, 2);
        // Without the first sinking there remain the hit and the second sinking. More than twice
        // hurt therefore means that the sinking alone brought more than the hit.
        Assert.True(killer.Tally.Experience - learnt[0] > 2 * hurt);

    }

    [Fact]
    public void Sinkings_are_counted_in_a_row_until_one_s_own_and_blood_is_first_once()
    {
        var fight = BeginStill(Deathmatch);
        var (own, foes) = (Side(fight, One), Side(fight, Two));
        // A ship that nobody has sunk is no blood.
        Sink(fight, foes[4]);
        Step(fight, 2);
        // Who has sunk a ship has no share in what becomes of the next one.
        Assert.Equal((true, 1), Told(own[0], foes[0]));
        Assert.Equal((false, 2), Told(own[0], foes[1]));
        // This ends the row of own[0]: he stood at 2 and begins again at 1 with the next ship.
        Assert.Equal((false, 1), Told(foes[2], own[0]));
        Assert.Equal((false, 1), Told(own[0], foes[3]));
        Assert.Equal((false, 1), Told(own[1], foes[3]));

        (bool IsFirstBlood, int InARow) Told(Seat by, Seat victim)
        {
            // An earlier call may have sunk one of them, as with own[0] and foes[3], and she has
            // to be back before the next sinking.
            StepUntil(fight, () => !by.Body.IsDead() && !victim.Body.IsDead());
            // Emptied after the wait and right before the sinking, because exactly one battle
            // event with one entry may follow.
            told.Clear();
            Sink(fight, victim, by);
            Step(fight, 2);
            var info = Assert.Single(Assert.Single(told.OfType<PB_TN_SC_BattleEvent>()).infos);
            Assert.Equal((int)by.Id, info.src_pid);
            return (((BATTLE_EVENT_TYPE)info.type_mask).HasFlag(BATTLE_EVENT_TYPE.BET_FIRST_BLOOD), (int)info.cnt);
        }
    }
}
