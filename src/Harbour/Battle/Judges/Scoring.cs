using Tessarn.Harbour.Battle.Judges.Modes;
using Tessarn.Shared.Protocol.Records;

namespace Tessarn.Harbour.Battle.Judges;

static class Scoring
{
    /// <summary>The battle's last word. Shares count within a team.</summary>
    public static PB_TN_SC_GameOver Sum(IReadOnlyList<Seat> seats, TEAM_TYPE winner, uint frame, uint team1, uint team2)
    {
        var over = new PB_TN_SC_GameOver { frame = frame, team1_score = team1, team2_score = team2 };
        foreach (var seat in seats)
        {
            var (own, side) = (seat.Tally, seats.Where(s => s.Team == seat.Team).Select(static s => s.Tally).ToList());
            // A side that has nothing to take has held what is its own.
            Func<Tally, float> task = side.Exists(static t => t.Capture > 0) ? static t => t.Capture : static t => t.Contain;
            over.player_scores.Add(new()
            {
                player_id = seat.Id, mvp_score = own.MvpScore,
                kill_cnt = (uint)own.Kills, dead_cnt = (uint)own.Deaths, assist_cnt = (uint)own.Assists,
                damage_point = (uint)own.Damage, damage_percent = MathSP.Share(own.Damage, side.Sum(static t => t.Damage)),
                capture_point = (uint)task(own), capture_percent = MathSP.Share(task(own), side.Sum(task)),
                contain_point = (uint)own.Contain, contain_percent = MathSP.Share(own.Contain, side.Sum(static t => t.Contain)),
                exp_point = (uint)own.Experience, exp_percent = MathSP.Share(own.Experience, side.Sum(static t => t.Experience)),
            });
        }
        if (winner == TEAM_TYPE.TEAM_NEUTRAL) return over;
        if (Best(seats, winner) is { } hero) over.winner_mvp = hero.Id;
        if (Best(seats, ModeRules.Against(winner)) is { } bravest) over.loser_mvp = bravest.Id;
        return over;
    }

    public static Seat? Best(IReadOnlyList<Seat> seats, TEAM_TYPE team) => seats.Where(s => s.Team == team).MaxBy(static s => s.Tally.MvpScore);
}
