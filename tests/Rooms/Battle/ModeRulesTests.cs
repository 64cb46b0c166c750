using System.Numerics;
using Tessarn.Harbour.Battle;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;
using Xunit;

namespace Tessarn.Tests.Rooms.Battle;

/// <summary>How each mode is won, lost and drawn, from either side.</summary>
public sealed class ModeRulesTests : FightTest
{
    const int Deathmatch = 0, Capture = 1, Escort = 3, Assault = 4, Airport = 5;
    const TEAM_TYPE One = TEAM_TYPE.TEAM_1, Two = TEAM_TYPE.TEAM_2, Nobody = TEAM_TYPE.TEAM_NEUTRAL;

    /// <summary>The maps have the numbers of their modes, save one.</summary>
    Fight Begin(int mode) => BeginStill(mode, mode == Deathmatch ? 2 : mode);

    static Seat[] Side(Fight fight, TEAM_TYPE team) => [.. fight.Seats.Where(seat => seat.Team == team)];
    static TEAM_TYPE Other(TEAM_TYPE team) => team == One ? Two : One;

    /// <summary>How far a side is with what it is after.</summary>
    static int Progress(Fight fight, TEAM_TYPE side) => fight.World switch
    {
        { foothodObjs: [var point, ..] } => side == One ? point.percent : -point.percent,
        { assaultPointObjs: [var point, ..] } => point.curPoint * 1000 + point.curProgress,
        _ => fight.World.GetPayloadObj()!.m_curProgress,
    };

    /// <summary>So many ships of a side lie where they are needed, and so many enemies.</summary>
    void Hold(Fight fight, TEAM_TYPE side, int own, int enemies, int frames = 1)
    {
        for (; frames > 0 && !fight.IsOver; frames--)
        {
            foreach (var team in (TEAM_TYPE[])[side, Other(side)])
                foreach (var (i, seat) in Side(fight, team).Index())
                    Put(seat, i < (team == side ? own : enemies) ? fight.Mode.Objective(team)!.Value.At + new Vector2(team == One ? 12 : -12, i * 4 - 8) : new(480, team == One ? -480 : 480));
            Step(fight);
        }
    }

    [Theory]
    [InlineData(Capture, One), InlineData(Capture, Two), InlineData(Escort, One), InlineData(Assault, One)]
    public void More_ships_come_sooner_to_their_aim_one_enemy_stops_them_and_there_they_win(int mode, TEAM_TYPE side)
    {
        var fight = Begin(mode);
        Assert.Equal(0, Way(3, 0));
        Hold(fight, side, 0, 0, 200);
        var (one, two) = (Way(1, 0), Way(2, 0));
        Assert.True(one > 0 && two > one, $"one ship {one}, two {two}");
        Assert.Equal(0, Way(3, 1));
        foreach (var seat in Side(fight, side)) Sink(fight, seat);
        Step(fight, 2);
        Assert.True(Way(3, 0) <= 0);
        Step(fight, 200);
        var before = fight.Frame;
        Hold(fight, side, 3, 0, 2500);
        Assert.Equal((side, true), (fight.Winner, fight.Frame < fight.TotalFrames - 1));
        AssertOrder(fight);

        int Way(int own, int enemies)
        {
            Hold(fight, side, own, enemies, 2);
            var from = Progress(fight, side);
            Hold(fight, side, own, enemies, 10);
            return Progress(fight, side) - from;
        }
    }

    /// <summary>The game reads off the scores who has won.</summary>
    static void AssertOrder(Fight fight)
    {
        var (one, two) = (fight.Result!.team1_score, fight.Result.team2_score);
        Assert.Equal(fight.Winner, one > two ? One : one < two ? Two : Nobody);
    }

    /// <summary>Nobody sinks, and the clock that all see runs out.</summary>
    [Theory]
    [InlineData(Deathmatch, Nobody, Nobody), InlineData(Deathmatch, One, One), InlineData(Deathmatch, Two, Two)]
    [InlineData(Capture, Nobody, Nobody), InlineData(Capture, One, One), InlineData(Capture, Two, Two)]
    [InlineData(Airport, Nobody, Nobody), InlineData(Airport, One, One), InlineData(Airport, Two, Two)]
    [InlineData(Escort, Nobody, Two), InlineData(Assault, Nobody, Two)]
    public void When_time_is_over_who_is_a_little_ahead_has_won(int mode, TEAM_TYPE ahead, TEAM_TYPE winner)
    {
        var fight = Begin(mode);
        var (one, two) = (ahead == One ? 1 : 0, ahead == Two ? 1 : 0);
        if (mode == Deathmatch && ahead != Nobody) Sink(fight, Side(fight, Other(ahead))[0]);
        if (mode == Capture) fight.World.foothodObjs[0].Refresh(new() { team1_score_frames = 500 + one * 12, team2_score_frames = 500 + two * 12, state = FOOTHOLD_STATE.FOOTHOLD_STATE_NONE });
        while (!fight.IsOver)
        {
            // Aircraft of the airports strike both alike.
            if (mode == Airport) foreach (var airport in (AirportObj[])[fight.World.GetAirportModeObj()!.team1Airport, fight.World.GetAirportModeObj()!.team2Airport]) airport.hp = airport.maxHp - (airport.team == ahead ? 0 : 1000);
            Step(fight);
        }
        Assert.Equal(winner, fight.Winner);
        AssertOrder(fight);
        Assert.InRange(TimeLeft(fight), 0, 1);
    }

    static int TimeLeft(Fight fight) => fight.World switch
    {
        { teamdeathObjs: [var match] } => match.GetRemainingFrame(),
        { airportModeObjs: [var airports] } => airports.GetRemainingFrame(),
        { assaultPointObjs: [var point] } => point.leftFrames,
        { payloadObj: [var payload] } => payload.leftFrame,
        _ => fight.TotalFrames - fight.Frame,
    };
}
