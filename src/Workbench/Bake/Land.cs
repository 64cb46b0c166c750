/*
 * Turns each wall outline of a map into a square grid of heights and writes it with its trees.
 * Save makes one Land for each wall; the constructor measures the distance to the shore, shapes
 * heights from it, and for land that is not low lets rain carve them and settles the result. Write
 * then stores the terrain and plants trees on the finished ground. Both grids use row * cells +
 * column, and places are in units around the outline's middle. Noise and random draws hang on the
 * wall's number, so the order of walls matters.
 */
using System.IO.Compression;
using System.Numerics;
using Tessarn.Engine.Graphics;
using Tessarn.Engine.Ocean;
using Tessarn.Shared.Sim;
using Tessarn.Shared.Tables;

namespace Tessarn.Workbench.Bake;

/// <summary>Raises islands from a map's outlines: beach, cliff and ridges, then rain that carves them. Shallows become rocks awash.</summary>
sealed class Land
{
    /// <summary>Water around the outline, in units.</summary>
    const float Margin = 10;
    /// <summary>
    /// Islands larger than this get 512 cells a side instead of 256, so that their cells do not
    /// grow too coarse.
    /// </summary>
    const float FineSize = 150;
    const string FrozenMap = "polar";

    readonly Vector2[] outline;
    readonly Vector2 middle;
    readonly float size, depth, peak, seed;
    readonly int cells;
    readonly bool isFrozen, isLow;
    readonly float[] heights, inland;

    /// <summary>
    /// Save and SourceOf share this list, so the mark covers the same walls in the same order as
    /// the land. The filter also makes shapes[0] valid for both.
    /// </summary>
    static List<SVGObject> WallsOf(MapInfo map) =>
        ParseSVG.Of(map).svgShapes.FindAll(static wall => wall.userData != XBox2D.AIR_WALL_DEF && wall.shapes.Count > 0);

    /// <summary>What of its outline a map's land is made of.</summary>
    public static string SourceOf(MapInfo map) =>
        string.Join('\n', WallsOf(map).Select(static wall => $"{wall.userData} {string.Join(' ', wall.shapes[0].Vertices)}"));

    /// <summary>Answers how many islands the map has.</summary>
    public static int Save(MapInfo map, string file)
    {
        var walls = WallsOf(map);
        using var stream = new BrotliStream(File.Create(file), CompressionLevel.SmallestSize);
        using var to = new BinaryWriter(stream);
        var isFrozen = map.svg == FrozenMap;
        to.Write(isFrozen);
        to.Write(walls.Count);
        // The index becomes the island's seed: 3 for the first wall, 10.13 for the second. Moving
        // a wall in the list reshapes its island.
        for (var i = 0; i < walls.Count; i++) new Land([.. walls[i].shapes[0].Vertices], isFrozen, walls[i].userData == XBox2D.LOW_WALL_DEF, i).Write(to);
        BakeMark.Keep(file, SourceOf(map));
        return walls.Count;
    }

    /// <summary>
    /// The steps depend on each other: depth needs the whole inland grid, and Height needs depth
    /// and peak.
    /// </summary>
    Land(Vector2[] outline, bool isFrozen, bool isLow, int number)
    {
        var (low, high) = (outline.Aggregate(Vector2.Min), outline.Aggregate(Vector2.Max));
        middle = (low + high) / 2;
        // A square around the longer side: an outline of 100 by 60 gives 120, and so 256 cells of
        // about 0.47 units.
        size = MathF.Max(high.X - low.X, high.Y - low.Y) + 2 * Margin;
        (this.outline, this.isFrozen, this.isLow, seed) = ([.. outline.Select(point => point - middle)], isFrozen, isLow, number * 7.13f + 3);
        cells = isLow ? 128 : size > FineSize ? 512 : 256;
        (heights, inland) = (new float[cells * cells], new float[cells * cells]);
        EachCell((cell, place) => inland[cell] = Inland(place));
        depth = MathF.Max(inland.Max(), 1);
        // A depth of 10 gives a peak of 12.5; from a depth of about 27 on it stays at 27.
        peak = Math.Clamp(depth * 0.85f + 4, 5, 27);
        EachCell((cell, place) => heights[cell] = Height(place, inland[cell]));
        if (isLow) return;
        // Whole-number division: 256 cells get 175,000 drops and 512 get 350,000, or 22,500 and
        // 45,000 when frozen. Fewer than 256 cells would get none, but low land has already
        // returned.
        Rain((isFrozen ? 90_000 : 700_000) * (cells / 256) / 4);
        Settle();
    }

    Vector2 PlaceOf(int column, int row) => (new Vector2(column + 0.5f, row + 0.5f) / cells - new Vector2(0.5f)) * size;

    /// <summary>How far a place lies from the shore; below 0 in the water.</summary>
    float Inland(Vector2 place)
    {
        // Finds the nearest point on any edge and, by counting the edges crossed on the way to one
        // side, whether the place is inside.
        var (nearest, isInside) = (float.MaxValue, false);
        for (var i = 0; i < outline.Length; i++)
        {
            var (a, b) = (outline[i], outline[(i + 1) % outline.Length]);
            var way = b - a;
            // The lower bound keeps a doubled point, an edge without length, from dividing by
            // zero.
            var share = Math.Clamp(Vector2.Dot(place - a, way) / MathF.Max(way.LengthSquared(), 1e-9f), 0, 1);
            nearest = MathF.Min(nearest, Vector2.DistanceSquared(a + way * share, place));
            // Just edges whose ends lie on different sides of the place's row count, so way.Y
            // can't be 0 in the division.
            if (a.Y > place.Y != b.Y > place.Y && place.X < way.X * (place.Y - a.Y) / way.Y + a.X) isInside = !isInside;
        }
        // The noise frays the shore, so near the outline the sign may differ from the true side.
        return (isInside ? 1 : -1) * MathF.Sqrt(nearest) + 1.4f * Noise.Rough(place.X * 0.12f + seed, place.Y * 0.12f, 3, 4);
    }

    /// <summary>
    /// Rows run in parallel, so fill may write no cell but its own. It returns when the whole grid
    /// is done.
    /// </summary>
    void EachCell(Action<int, Vector2> fill) => Parallel.For(0, cells, row =>
    {
        for (var column = 0; column < cells; column++) fill(row * cells + column, PlaceOf(column, row));
    });

    /// <summary>
    /// Height from the distance to the shore: sea floor, low rocks, ice or hills. It reads depth
    /// and peak, so both must be set.
    /// </summary>
    float Height(Vector2 at, float inland)
    {
        if (inland < 0) return MathF.Max(-9, inland * (0.16f + 0.1f * Noise.Hills(at.X * 0.05f, at.Y * 0.05f, seed)));
        // The ground levels off at 0.3 and the rocks gain their full height at the same distance,
        // 2.5 units inland.
        if (isLow)
            return MathF.Min(inland * 0.12f, 0.3f)
                + 1.1f * MathF.Max(0, Noise.Rough(at.X * 0.16f + seed, at.Y * 0.16f, 2, 4)) * MathF.Min(inland * 0.4f, 1);
        // The beach is between 0.25 and about 5 units wide, changing slowly along the shore.
        // Behind stays 0 on it, which holds cliff and hills back.
        var beach = 0.25f + 4.8f * Noise.Step(-0.15f, 0.35f, Noise.Rough(at.X * 0.022f + seed + 9, at.Y * 0.022f, 7, 2) + 0.05f);
        var behind = MathF.Max(0, inland - beach);
        // Bent a little, else the ridges follow the grid.
        var x = at.X + 6 * Noise.Rough(at.X * 0.03f + seed, at.Y * 0.03f, 1, 3);
        var z = at.Y + 6 * Noise.Rough(at.X * 0.03f, at.Y * 0.03f + seed, 5, 3);
        var big = Ridges(x * 0.016f + seed, z * 0.016f, seed * 0.3f, 2);
        var small = Ridges(x * 0.045f + seed, z * 0.045f, 2 + seed, 4);
        var fine = Ridges(x * 0.13f + seed, z * 0.13f, 4 + seed, 3);
        // Climbs from 0 behind the beach towards 1. With a depth of 10 it is 0.63 after 5.7 units.
        var rise = 1 - MathF.Exp(-behind / (depth * 0.42f + 1.5f));
        if (isFrozen)
        {
            // The ice reaches 95 % of its height within 1.65 units, so it stands as a wall at the
            // shore.
            var shelf = 5.6f * (1 - MathF.Exp(-behind / 0.55f)) * (0.85f + 0.55f * Noise.Rough(at.X * 0.035f + seed, at.Y * 0.035f, 3, 3) + 0.1f * fine);
            return shelf + peak * 0.6f * rise * rise * (0.15f + 0.55f * big + 0.18f * small);
        }
        var cliff = (1 - MathF.Exp(-behind / 1.1f)) * (1.1f + 2.2f * Math.Clamp(Noise.Rough(at.X * 0.04f, at.Y * 0.04f + seed, 8, 3) + 0.4f, 0, 1));
        var range = MathF.Pow(Math.Clamp(big * 1.1f, 0, 1), 1.5f);
        // On the beach just the first terms count, a gentle slope from 0.02. The root of rise
        // holds the large ridges back near the coast.
        return MathF.Min(inland, beach) * 0.085f + 0.02f + cliff
            + peak * rise * (MathF.Sqrt(rise) * (0.12f + 0.62f * range + 0.5f * small * (0.25f + range)) + 0.085f * fine);
    }

    /// <summary>
    /// Sums layers of creases, each about twice as fine and half as strong. The answer lies between
    /// 0 and 1; layers must be at least 1, else it divides zero by zero.
    /// </summary>
    static float Ridges(float x, float y, float z, int layers)
    {
        var (sum, weights, weight, before) = (0f, 0f, 1f, 1f);
        for (var i = 0; i < layers; i++)
        {
            // Sharpest where the noise crosses 0: noise of 0 gives 1, 0.3125 gives 0.5 (0.25 once
            // squared), and 0.625 or more gives 0.
            var ridge = MathF.Max(1 - MathF.Abs(Noise.Hills(x, y, z)) * 1.6f, 0);
            ridge *= ridge;
            // Scaled by the layer before, so fine ridges grow on coarse ones and valleys stay
            // smooth.
            sum += weight * ridge * before;
            weights += weight;
            (before, weight, x, y, z) = (Math.Clamp(ridge * 1.2f, 0, 1), weight * 0.5f, x * 2.03f + 3.1f, y * 2.03f + 1.7f, z * 2.03f);
        }
        return sum / weights;
    }

    /// <summary>Drops run down, take earth where it is steep and leave it where it is flat.</summary>
    void Rain(int drops)
    {
        // Earth is taken with a soft round brush of 25 cells, strongest in its middle, so drops do
        // not dig trenches one cell wide. Offsets are steps in the flat array.
        const int brush = 3, longest = 46;
        var random = new Random((int)seed);
        var spots = new List<(int Offset, float Share)>();
        for (var y = -brush; y <= brush; y++)
            for (var x = -brush; x <= brush; x++)
                if (MathF.Sqrt(x * x + y * y) is < brush and var far) spots.Add((y * cells + x, 1 - far / brush));
        var all = spots.Sum(static spot => spot.Share);
        var cell = size / cells;
        for (var i = 0; i < drops; i++)
        {
            var at = new Vector2(random.NextSingle(), random.NextSingle()) * (cells - 8) + new Vector2(4);
            if (heights[(int)at.Y * cells + (int)at.X] < 0.15f) continue;
            var (way, speed, water, load) = (Vector2.Zero, 1f, 1f, 0f);
            for (var step = 0; step < longest; step++)
            {
                var (column, row) = ((int)at.X, (int)at.Y);
                // Stops short of the border, where the brush would wrap into the next row or leave
                // the array.
                if (column <= brush || row <= brush || column >= cells - brush - 2 || row >= cells - brush - 2) break;
                var from = row * cells + column;
                var (u, v) = (at.X - column, at.Y - row);
                var (a, b, c, d) = (heights[from], heights[from + 1], heights[from + cells], heights[from + cells + 1]);
                // Downhill from the slope between the four cells around the drop, with a little of
                // its old direction kept.
                way = way * 0.08f - new Vector2((b - a) * (1 - v) + (d - c) * v, (c - a) * (1 - u) + (d - b) * u) / cell * 0.92f;
                // Flat ground has no way down, and a vector of zero can't be normalized.
                if (way.Length() < 1e-6f) break;
                way = Vector2.Normalize(way);
                var next = at + way;
                var (before, after) = (HeightAt(at), HeightAt(next));
                var fall = after - before;
                // What the drop can carry: a fall of 0.1 at full speed and water gives 0.45. The
                // 0.004 lets it keep a little on nearly flat ground.
                var room = MathF.Max(-fall, 0.004f) * speed * water * 4.5f;
                if (load > room || fall > 0)
                {
                    // Uphill it fills the hollow, but no higher than the step ahead; otherwise it
                    // leaves 30 % of what is too much.
                    var left = fall > 0 ? MathF.Min(fall, load) : (load - room) * 0.3f;
                    load -= left;
                    heights[from] += left * (1 - u) * (1 - v);
                    heights[from + 1] += left * u * (1 - v);
                    heights[from + cells] += left * (1 - u) * v;
                    heights[from + cells + 1] += left * u * v;
                }
                else
                {
                    // Never more than the fall, so a drop does not dig below the place it runs to.
                    // With a fall of 0.1 and no load, 0.126 is cut to 0.1.
                    var taken = MathF.Min((room - load) * 0.28f, -fall);
                    foreach (var (offset, share) in spots) heights[from + offset] -= taken * share / all;
                    load += taken;
                }
                (speed, water, at) = (MathF.Sqrt(MathF.Max(0, speed * speed - fall * 1.2f)), water * 0.985f, next);
                // The drop has reached the sea, and what it still carries is lost.
                if (after < 0.05f) break;
            }
        }
    }

    /// <summary>
    /// Blends four cells; takes grid coordinates, unlike Terrain.HeightAt, which is given places in
    /// units. The cells right and below must exist.
    /// </summary>
    float HeightAt(Vector2 cell)
    {
        var (column, row) = ((int)cell.X, (int)cell.Y);
        var (u, v, at) = (cell.X - column, cell.Y - row, row * cells + column);
        return float.Lerp(float.Lerp(heights[at], heights[at + 1], u), float.Lerp(heights[at + cells], heights[at + cells + 1], u), v);
    }

    /// <summary>Land stays land, whatever the rain took, and single cells are smoothed.</summary>
    void Settle()
    {
        // The least height grows from about 0.064 at the shore to 0.19 from 2 units inland.
        for (var i = 0; i < heights.Length; i++) if (inland[i] > 0.2f) heights[i] = MathF.Max(heights[i], 0.05f + MathF.Min(inland[i], 2) * 0.07f);
        // Smoothing reads from a copy, else cells already smoothed would leak into the next ones.
        var rough = (float[])heights.Clone();
        for (var row = 1; row + 1 < cells; row++)
            for (var column = 1; column + 1 < cells; column++)
            {
                var at = row * cells + column;
                heights[at] = rough[at] * 0.6f + 0.1f * (rough[at - 1] + rough[at + 1] + rough[at - cells] + rough[at + cells]);
            }
    }

    /// <summary>
    /// A reader needs this order: middle, terrain, tree count, trees. Land without trees still
    /// writes a count of 0.
    /// </summary>
    void Write(BinaryWriter to)
    {
        to.Write(middle.X);
        to.Write(middle.Y);
        var terrain = new Terrain(cells, size, heights, inland);
        terrain.Write(to);
        var trees = isLow || isFrozen ? [] : Trees(terrain);
        to.Write(trees.Count);
        foreach (var (place, kind) in trees)
        {
            // X, height, Z and size. Places count from the island's middle, which keeps them small
            // enough for a Half: between 64 and 128 its steps are 1/16.
            for (var i = 0; i < 4; i++) to.Write((Half)place[i]);
            to.Write((byte)kind);
        }
    }

    /// <summary>Palms on the beach, broad crowns uphill, none on ridges and cliffs.</summary>
    List<(Vector4, int)> Trees(Terrain terrain)
    {
        var random = new Random((int)seed * 31 + 5);
        // About 0.55 trees for each square unit of land: 1,000 units ask for 550.
        var wanted = Math.Clamp((int)(inland.Count(static far => far > 0) * (size / cells) * (size / cells) * 0.55f), 50, 3500);
        var trees = new List<(Vector4, int)>();
        // Limits the tries, so an island with little fit ground ends with fewer trees instead of
        // looping on.
        for (var i = 0; i < wanted * 30 && trees.Count < wanted; i++)
        {
            var at = new Vector2(random.NextSingle() - 0.5f, random.NextSingle() - 0.5f) * size;
            var height = terrain.HeightAt(at.X, at.Y);
            if (height < 0.22f) continue;
            var reach = size / cells;
            var east = terrain.HeightAt(at.X + reach, at.Y) - terrain.HeightAt(at.X - reach, at.Y);
            var north = terrain.HeightAt(at.X, at.Y + reach) - terrain.HeightAt(at.X, at.Y - reach);
            var slope = new Vector2(east, north).Length() / (2 * reach);
            // Slow noise gathers trees into groves; where it is high they also stand on steeper
            // ground.
            var crowd = Noise.Rough(at.X * 0.06f + seed, at.Y * 0.06f, 4, 3) + 0.25f;
            if (slope > 1.35f + 0.9f * crowd || IsRidge(terrain, at, height)) continue;
            var isPalm = height < 1.1f && slope < 0.4f;
            // Palms thin out towards the water. Crowns thin out with height: with a peak of 20,
            // from 11 up to 25.
            var chance = isPalm ? 0.3f * Noise.Step(0.2f, 0.5f, height)
                : Noise.Step(-0.25f, 0.15f, crowd) * (1 - Noise.Step(peak * 0.55f, peak * 1.25f, height));
            if (random.NextSingle() > chance) continue;
            var tall = isPalm ? 0.95f + 0.35f * random.NextSingle()
                : (0.62f + 0.55f * random.NextSingle()) * (1 - 0.45f * Math.Clamp(height / peak, 0, 1));
            // The upper bound of Next is left out of the draw, so the two ranges meet at FirstPalm
            // without overlap.
            var kind = isPalm ? random.Next(TreeBook.FirstPalm, TreeBook.Count) : random.Next(TreeBook.FirstPalm);
            // Sunk a little, so that the foot of the trunk does not hang free on a slope.
            trees.Add((new(at.X, height - 0.1f * tall, at.Y, tall), kind));
        }
        return trees;
    }

    /// <summary>
    /// High ground that stands more than 1.1 above the mean of four places 3.5 units away.
    /// </summary>
    static bool IsRidge(Terrain terrain, Vector2 at, float height)
    {
        const float far = 3.5f;
        var around = (terrain.HeightAt(at.X + far, at.Y) + terrain.HeightAt(at.X - far, at.Y)
            + terrain.HeightAt(at.X, at.Y + far) + terrain.HeightAt(at.X, at.Y - far)) / 4;
        return height > 4 && height - around > 1.1f;
    }
}
