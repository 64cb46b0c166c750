using System.Numerics;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;
using static Tessarn.Shared.Sim.Geometry;

namespace Tessarn.Harbour.Battle.Judges.Modes;

/// <summary>Each team has an airport; the one that loses its own loses the battle.</summary>
sealed class Airports(Fight fight) : ModeRules(fight)
{
    const uint Id = 100, Airport1 = 101, Airport2 = 102;
    const int Points = 450_000, Repair = 1500, LaunchFrames = 300, Flight = 3;
    const float BombPoints = 3500, LongestFlight = 450;

    /// <summary>What has struck since the last record.</summary>
    float hurt1, hurt2;
    int points1 = Points, points2 = Points;

    AirportModeObj? Known => Fight.World.GetAirportModeObj();
    readonly MapPlace place1 = Place(fight, "airport1"), place2 = Place(fight, "airport2");
    MapPlace Of(TEAM_TYPE team) => team == TEAM_TYPE.TEAM_1 ? place1 : place2;

    public override int TotalFrames => 3000;
    public override (Vector2 At, float Radius)? Objective(TEAM_TYPE team) => (Of(Against(team)).Position, 200);
    public override Vector2? Structure(TEAM_TYPE team) => Of(Against(team)).Position;
    public override TEAM_TYPE WinnerAtTheEnd() => Ahead(points1, points2);
    public override (uint Team1, uint Team2) Scores(TEAM_TYPE winner) => ((uint)Math.Max(0, points1), (uint)Math.Max(0, points2));

    protected override Decision? Make(int frame)
    {
        var (one, two) = (place1, place2);
        return Decision.Of(new PB_TN_SC_Airport
        {
            frame = (uint)frame, id = Id, cur_frame = frame - 1, max_frame = TotalFrames,
            max_hp = Points, repair = Repair, radian = AirportObj.HIT_CIRCLE,
            team1_id = Airport1, team1_pos_x = one.Position.X, team1_pos_y = one.Position.Y, team1_ang = AngleTo(-one.Position), team1_hp = points1,
            team2_id = Airport2, team2_pos_x = two.Position.X, team2_pos_y = two.Position.Y, team2_ang = AngleTo(-two.Position), team2_hp = points2,
        });
    }

    /// <summary>The shared airports mend themselves, so the points are theirs less what has struck.</summary>
    protected override void Follow()
    {
        if (Known is not { } known) return;
        points1 = Math.Max(0, known.team1Airport.hp - (int)hurt1);
        points2 = Math.Max(0, known.team2Airport.hp - (int)hurt2);
    }

    protected override bool Judge(int frame)
    {
        var changed = hurt1 + hurt2 > 0;
        (hurt1, hurt2) = (0, 0);
        if (frame % LaunchFrames == 0)
        {
            Launch(TEAM_TYPE.TEAM_1, Airport1);
            Launch(TEAM_TYPE.TEAM_2, Airport2);
        }
        if (points1 <= 0 || points2 <= 0) Fight.Finish(WinnerAtTheEnd());
        return changed;
    }

    void Launch(TEAM_TYPE team, uint airport)
    {
        var from = Of(team).Position;
        // The nearest ship, where it will be; without one the other airport.
        var target = Of(Against(team)).Position;
        var nearest = LongestFlight;
        foreach (var seat in Fight.Seats)
        {
            if (seat.Team == team || seat.Body.IsDead() || seat.Body.IsSubmerged) continue;
            var at = seat.Body.GetPos() + seat.Body.box2d.GetLinearVelocity() * 8;
            if (Vector2.Distance(at, from) < nearest) (target, nearest) = (at, Vector2.Distance(at, from));
        }
        var way = target - from;
        // They turn beyond their mark, so that it lies on the way out.
        Fight.Squadrons.Send(null, team, airport, from, from + way * 1.15f, 1, Flight, BombPoints);
    }

    public override bool IsStructure(TEAM_TYPE team, Vector2 at) => Known?.AirportAt(at) is { } airport && airport.team != team;

    public override void Strike(TEAM_TYPE team, Seat? by, Vector2 at, GUN_TYPE type, float points, int frame)
    {
        if (IsStructure(team, at)) Fight.Gunnery.Add(by?.Id ?? IdOf(team), at, type, frame, Hurt(Against(team), by, type, points));
    }

    public override PB_TN_SC_HittedPlayer? StrikeStructure(Seat by, object? struck, GUN_TYPE type, float points, int frame) =>
        struck is AirportObj airport && airport.team != by.Team ? Hurt(airport.team, by, type, points) : null;

    static uint IdOf(TEAM_TYPE team) => team == TEAM_TYPE.TEAM_1 ? Airport1 : Airport2;

    PB_TN_SC_HittedPlayer Hurt(TEAM_TYPE owner, Seat? by, GUN_TYPE type, float points)
    {
        if (owner == TEAM_TYPE.TEAM_1) hurt1 += points;
        else hurt2 += points;
        if (by != null)
        {
            by.Tally.Capture += points / 400;
            by.Tally.Experience += points / 1500;
        }
        return new() { hitted_player_id = IdOf(owner), hitted_point = (uint)points, max_point = Points, type = type };
    }

    public override uint? AirGuns(TEAM_TYPE team, Vector2 at)
    {
        var other = Against(team);
        return Vector2.Distance(Of(other).Position, at) < AirportObj.AirGunReach ? IdOf(other) : null;
    }
}
