/*
 * Compares the pictures that a battle's map is made of with the geometry in ParseSVG, map by map
 * over ShipDB.maps. One test samples the pixels of the chart on a grid, the other looks up named
 * marks in the template of each team. Both ask IsInside whether a point lies within an outline.
 */
using System.Numerics;
using Tessarn.Engine.Desktop.Interface;
using Tessarn.Engine.Resources;
using Tessarn.Engine.Scenes;
using Tessarn.Engine.Timing;
using Tessarn.Shared.Base;
using Tessarn.Shared.Sim;
using Tessarn.Shared.Tables;
using Xunit;

namespace Tessarn.Tests.Play;

/// <summary>What a battle's map shows, against the sea that ships sail on.</summary>
public sealed class ChartTests : PlayTest
{
    [Fact]
    public void Land_lies_on_the_chart_where_ships_run_aground()
    {
        foreach (var map in ShipDB.maps)
        {
            using var chart = PictureFiles.Read(Content.Default(), "mapTex/" + map.minimap, 1, out _)!;
            var shapes = ParseSVG.Of(map).svgShapes.FindAll(static shape => shape.userData == XBox2D.NORMAL_WALL_DEF);
            var land = shapes.SelectMany(static shape => shape.shapes).ToList();
            var (width, height) = (map.minimapSize[2], map.minimapSize[3]);
            var wrong = 0;
            // 47 steps each way make 2209 places; 2209 / 40 is cut to 55, so up to 54 may differ.
            for (var x = -460; x <= 460; x += 20)
                for (var y = -460; y <= 460; y += 20)
                {
                    // The sea has its origin in the middle with y upwards, the picture in its top
                    // left corner with y downwards: (0, 0) falls on the middle pixel, y = height /
                    // 2 on the top row.
                    var colour = chart.GetPixel((int)((x / width + 0.5f) * chart.Width), (int)((0.5f - y / height) * chart.Height));
                    if (colour.Red > 180 != land.Exists(l => IsInside(l.Vertices, new(x, y)))) wrong++;
                }
            // The shore's line is drawn over the water.
            Assert.True(wrong < 47 * 47 / 40, $"{map.name}: {wrong} places differ");
        }
    }

    [Fact]
    public void Each_team_finds_its_waters_and_its_goals_marked()
    {
        _ = new Stage(Clock.Driven(), Content.Default());
        foreach (var map in ShipDB.maps)
            foreach (var team in (ReadOnlySpan<int>)[1, 2])
            {
                var marks = Stage.Current.Content.Template($"{ResourceLoader.MINIMAPST_PATH}{map.minimap}_{team}")!.Instantiate(null)!.Transform;
                var sea = ParseSVG.Of(map);
                // The second team sees the sea from its own side.
                Vector2 At(string name) => (team == 1 ? 1 : -1) * marks.Find(name)!.LocalPosition.AsVector2();
                Assert.Contains(team == 1 ? sea.redTeamArea : sea.blueTeamArea, area => IsInside(area.Vertices, At("Own")));
                foreach (var place in sea.places) Assert.Equal(place.Position, At(place.Name));
            }
    }

    static bool IsInside(IReadOnlyList<Vector2> corners, Vector2 at)
    {
        // It is when a line from there to the right crosses the outline an odd number of times.
        var isInside = false;
        // Starting from the last corner closes the outline; an empty list would throw here.
        var from = corners[^1];
        foreach (var to in corners)
        {
            // An edge counts only when its ends lie on different sides of at.Y, so a level one is
            // out before the division by zero. Seen from (5, 5), the edge from (10, 0) to (10, 10)
            // is met at x = 10 and crosses.
            var crosses = to.Y > at.Y != from.Y > at.Y && at.X < to.X + (at.Y - to.Y) / (from.Y - to.Y) * (from.X - to.X);
            isInside ^= crosses;
            from = to;
        }
        return isInside;
    }
}
