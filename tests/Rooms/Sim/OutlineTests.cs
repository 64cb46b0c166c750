using System.Numerics;
using Tessarn.Shared.Sim;
using Tessarn.Shared.Tables;
using Xunit;

namespace Tessarn.Tests.Rooms.Sim;

public class OutlineTests
{
    const string Box = """<rect fill="#FF0000" x="-0.5" y="-0.5" width="1" height="1"/>""";

    static ParseSVG Read(string drawn) => new($"""<!DOCTYPE svg><svg xmlns="http://www.w3.org/2000/svg">{drawn}</svg>""");

    [Theory]
    [InlineData("M10,10L20,10L20,20z", "10 10, 20 10, 20 20")]
    [InlineData("M0,0L10,0L10,10", "0 0, 10 0, 10 10, 0 0")]
    [InlineData("M1-2h4v6H1z", "1 -2, 5 -2, 5 4, 1 4")]
    [InlineData("m1,1c9,9,9,9,4,0s9,9,0,4z", "1 1, 5 1, 5 5")]
    [InlineData("M0,0L9,0,9,9zM50,50L60,50,60,60zm1,1l1,0,0,1z", "0 0, 9 0, 9 9 / 50 50, 60 50, 60 60 / 61 61, 62 61, 62 62")]
    [InlineData("M0,0L5,0M9,9a1,1,0,0,1,2,2", "0 0, 5 0, 0 0")]
    [InlineData("M0,0L1.5e-3,7z", "")]
    [InlineData("M0,0L5,5z", "")]
    [InlineData("", "")]
    public void Path_data_becomes_closed_outlines(string data, string outlines)
    {
        var wall = Assert.Single(Read($"""<g><g><path fill="#00FFFF" d="{data}"/></g></g>""").svgShapes);
        Assert.Equal(outlines, string.Join(" / ", wall.shapes.Select(static shape => string.Join(", ", shape.Vertices.Select(Told)))));

        static string Told(Vector2 corner) => FormattableString.Invariant($"{corner.X:0.##} {corner.Y:0.##}");
    }

    [Fact]
    public void The_reference_box_is_one_unit_about_the_middle_of_the_sea()
    {
        var map = Read("""
            <rect fill="#FF0000" x="450" y="275" width="100" height="50"/><rect fill="#FF0000" x="0" y="0" width="1" height="1"/>
            <polygon fill="#FFFFFF" points="600,250 500 300, 500,250"/><circle id="capture" cx="500" cy="250" r="40"/><line fill="#00FFFF" x1="1" x2="2"/>
            """);
        var border = Assert.Single(map.svgShapes);
        Assert.Equal(XBox2D.AIR_WALL_DEF, border.userData);
        Assert.Equal([new(1, 1), new(0, 0), new(0, 1)], border.shapes[0].Vertices);
        Assert.Equal(new MapPlace("capture", new(0, 1), 0.4f), Assert.Single(map.places));
        Assert.Null(map.bezierEscorts);
    }

    [Fact]
    public void A_route_is_a_dense_even_line_from_its_first_place()
    {
        var route = Read(Box + """
            <line stroke="#FF8000" x1="0" y1="0" x2="100" y2="0"/><line fill="#FF0800" x1="100" y1="0" x2="200" y2="-100"/>
            """).bezierEscorts!;
        Assert.InRange(route.Count, 1900, 2300);
        Assert.True(Vector2.Distance(route[0], Vector2.Zero) < 0.5f && Vector2.Distance(route[^1], new(200, 100)) < 2);
        Assert.All(route.Zip(route.Skip(1)), static step => Assert.InRange(Vector2.Distance(step.First, step.Second), 0.03f, 0.25f));
    }

    [Fact]
    public void Every_map_leaves_its_teams_their_places_and_its_objectives_open_water()
    {
        string[] walls = [XBox2D.NORMAL_WALL_DEF, XBox2D.LOW_WALL_DEF, XBox2D.AIR_WALL_DEF];
        foreach (var map in ShipDB.maps)
        {
            using var visit = new BattleContext().Enter();
            var outline = BattleContext.Current.LoadMap(map);
            var open = outline.places.Select(static p => (p.Position, p.Radius))
                .Concat(outline.redTeamArea.Concat(outline.blueTeamArea).SelectMany(static a => a.Vertices).Select(static v => (v, 15f)))
                .Concat(outline.propSpots.Select(static p => (p, 15f)))
                .Concat((outline.bezierEscorts ?? []).Where(static (_, i) => i % 100 == 0).Select(static p => (p, 30f)));
            Assert.True(outline.redTeamArea.Count == 1 && outline.blueTeamArea.Count == 1, map.name);
            foreach (var (at, radius) in open)
                for (var i = 0; i < 8; i++)
                {
                    var (sin, cos) = MathF.SinCos(i * MathF.PI / 4);
                    var from = at + new Vector2(cos, sin) * radius;
                    Assert.False(XBox2D.RayCastByUserData(walls, from, at), $"{map.name}: land near {at}");
                }
        }
    }
}
