using Tessarn.Shared.Protocol.Records;

namespace Tessarn.Harbour.Battle.Judges.Modes;

/// <summary>The team that sinks most wins.</summary>
sealed class Deathmatch(Fight fight) : ModeRules(fight)
{
    const uint Id = 100;
    const int Target = 10;
    int one, two;

    public override int TotalFrames => 3000;
    public override TEAM_TYPE WinnerAtTheEnd() => Ahead(one, two);
    public override (uint Team1, uint Team2) Scores(TEAM_TYPE winner) => ((uint)one, (uint)two);

    protected override Decision? Make(int frame) => Decision.Of(new PB_TN_SC_Teamdeath
    {
        frame = (uint)frame, id = Id, cur_frame = frame - 1, max_frame = TotalFrames, team1score = one, team2score = two, target_score = Target,
    });

    public override void OnSunk(Seat victim, Seat? killer, int frame) => killer?.Tally.Capture += 1;

    protected override bool Judge(int frame)
    {
        var (before1, before2) = (one, two);
        one = Fight.Seats.Where(static s => s.Team == TEAM_TYPE.TEAM_2).Sum(static s => s.Tally.Deaths);
        two = Fight.Seats.Where(static s => s.Team == TEAM_TYPE.TEAM_1).Sum(static s => s.Tally.Deaths);
        if (one >= Target || two >= Target) Fight.Finish(WinnerAtTheEnd());
        return (one, two) != (before1, before2);
    }
}
