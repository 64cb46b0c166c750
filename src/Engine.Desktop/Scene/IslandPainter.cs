/*
 * Turns the terrain of each running island into textures and meshes, keeps them and draws them
 * frame after frame. Update comes first: it loads new islands, drops destroyed ones, and starts
 * over when the sun moves, since shadows are baked into the textures. Load works out slope,
 * sunlight and openness for each cell, and cuts the land into fine parts for near and a coarse one
 * for afar. Paint picks the parts in sight and draws their land, then their trees; Give hands the
 * sea the shore maps from the same dictionary.
 */
using System.Numerics;
using System.Runtime.InteropServices;
using Tessarn.Engine.Graphics;
using Tessarn.Engine.Ocean;
using Tessarn.Engine.Resources;

namespace Tessarn.Engine.Desktop.Scene;

/// <summary>Draws land with its trees, and tells the sea where it is shallow and shaded.</summary>
sealed class IslandPainter(Content content, GpuTexture grain, bool isFine) : IDisposable
{
    /// <summary>Further off, land has fewer triangles and only some of its trees.</summary>
    const float SimpleFrom = 90;
    /// <summary>
    /// With 256 cells a near part is 64 cells wide and has 33 × 33 corners; the far one spans all
    /// 256 with 43 × 43.
    /// </summary>
    const int FineStep = 2, SimpleStep = 6, FarTrees = 5, PartsAcross = 4;
    const float FarTreeSize = 1.35f;

    /// <summary>A square of an island. Only those in sight are drawn, the nearest first, since they hide much of what is behind.</summary>
    sealed record Part(Island Island, Ground Ground, GpuMesh Land, GpuMesh? Trees, Vector3 Middle, float Radius);

    sealed record Ground(GpuTexture Surface, GpuTexture Shore) : IDisposable
    {
        public List<Part> Near { get; } = [];
        /// <summary>All of it, as it looks from afar.</summary>
        public List<Part> Far { get; } = [];

        public void Dispose()
        {
            foreach (var part in Near.Concat(Far))
            {
                part.Land.Dispose();
                part.Trees?.Dispose();
            }
            Surface.Dispose();
            Shore.Dispose();
        }
    }

    /// <summary>As <c>tree.vs</c> takes it.</summary>
    readonly record struct TreeCorner(Vector3 Foot, Vector2 Corner, Growth Growth);
    /// <summary>
    /// Foot, corner and these four make nine floats, which MakeTrees describes to the card as 3, 2
    /// and 4; both must change together.
    /// </summary>
    readonly record struct Growth(float Height, float Kind, float Sun, float Openness);

    readonly GpuProgram program = new(content, "island", "island"), treeProgram = new(content, "tree", "tree");
    readonly GpuTexture trees1 = GpuTexture.Read(content, "books/trees-1", hasMips: true);
    readonly GpuTexture trees2 = GpuTexture.Read(content, "books/trees-2", hasMips: true);
    readonly Dictionary<Island, Ground> grounds = [];
    readonly List<(float Away, Part Part)> seen = [];
    Vector3 sunThen;

    public void Update(Scenery scenery, Vector3 sun)
    {
        // The loop below loads the islands again in this same call, so a sun that moves in every
        // frame would have them baked anew every time.
        if (sunThen != sun) Forget();
        sunThen = sun;
        foreach (var island in scenery.Islands)
            if (island.IsRunning && island.Terrain != null && !grounds.ContainsKey(island)) grounds[island] = Load(island, island.Terrain, sun);
        // Removing entries while going through a dictionary is allowed in current .NET; adding
        // some would end the loop with an exception.
        foreach (var (island, ground) in grounds)
        {
            if (!island.IsDestroyed) continue;
            ground.Dispose();
            grounds.Remove(island);
        }
    }

    public void Paint(View view)
    {
        var (lens, daylight) = (view.Lens, view.Daylight);
        seen.Clear();
        foreach (var (island, ground) in grounds)
        {
            if (!island.IsRunning) continue;
            foreach (var part in lens.IsMirrored || IsFar(island, lens.Eye) ? ground.Far : ground.Near)
                if (lens.Sees(part.Middle, part.Radius)) seen.Add((Vector3.Distance(part.Middle, lens.Eye) - part.Radius, part));
        }
        // The key is the distance to the near side of a part's ball. It is negative where the eye
        // is inside the ball, so such a part comes first.
        seen.Sort(static (a, b) => a.Away.CompareTo(b.Away));
        Layering.Solid(lens.Hidden);
        foreach (var (_, part) in seen)
        {
            daylight.Light(program, lens)
                .Set("isMirrored", lens.IsMirrored ? 1 : 0).Set("isFrozen", part.Island.IsFrozen ? 1 : 0).Set("island", Map(part.Island))
                .Show("grain", grain.Id).Show("ground", part.Ground.Surface.Id);
            part.Land.Draw();
        }
        // Between the waves nobody finds a tree.
        if (lens.IsMirrored || seen.Count == 0) return;
        Layering.Solid(Faces.None);
        daylight.Light(treeProgram, lens)
            .Set("right", lens.Right).Set("forward", lens.Forward).Show("trees1", trees1.Id).Show("trees2", trees2.Id);
        foreach (var (_, part) in seen) part.Trees?.Draw();
    }

    /// <summary>
    /// Measured from the shore, so that a large island turns fine as early as a small one: at size
    /// 200 the switch lies 190 from its middle.
    /// </summary>
    bool IsFar(Island island, Vector3 eye) => !isFine || Away(island, eye) > SimpleFrom;
    /// <summary>From its shore, or about there.</summary>
    static float Away(Island island, Vector3 eye) => Vector3.Distance(island.Transform.Position, eye) - island.Terrain!.Size / 2;

    /// <summary>The sea looks at the two islands nearest to the eye.</summary>
    public void Give(GpuProgram sea, Vector3 eye)
    {
        (Island? Island, float Away) first = (null, float.MaxValue), second = first;
        // With islands 300, 50 and 120 away, the 50 pushes the 300 into second place, and the 120
        // then replaces it there.
        foreach (var island in grounds.Keys)
        {
            if (!island.IsRunning) continue;
            var away = Away(island, eye);
            if (away < first.Away) (first, second) = ((island, away), first);
            else if (away < second.Away) second = (island, away);
        }
        // Both are set even when no island is left; otherwise the program would keep the places
        // from the frame before.
        sea.Set("island", Map(first.Island)).Set("otherIsland", Map(second.Island));
        if (first.Island != null) sea.Show("shore", grounds[first.Island].Shore.Id);
        if (second.Island != null) sea.Show("otherShore", grounds[second.Island].Shore.Id);
    }

    /// <summary>Its middle and 1 / its size, as the shaders read them; the last value says that there is one.</summary>
    static Vector4 Map(Island? island) =>
        island == null ? Vector4.Zero : new(island.Transform.Position.X, island.Transform.Position.Z, 1 / island.Terrain!.Size, 1);

    static Ground Load(Island island, Terrain terrain, Vector3 sun)
    {
        var cells = terrain.Cells;
        var (surface, shore) = (new Half[cells * cells * 4], new Half[cells * cells * 4]);
        // Rows can run side by side because each writes just its own stretch of the arrays. The
        // uploads wait until the loop is done: they need the calling thread with its graphics
        // context.
        Parallel.For(0, cells, row =>
        {
            for (var column = 0; column < cells; column++)
            {
                var at = row * cells + column;
                var (x, z) = (Place(terrain, column), Place(terrain, row));
                var (slopeX, slopeZ) = SlopeAt(terrain, column, row);
                var (lit, open) = (SunAt(terrain, x, z, sun), OpennessAt(terrain, x, z));
                Put(surface, at, slopeX, slopeZ, lit, open);
                Put(shore, at, terrain.Heights[at], terrain.Inland[at], lit, 1);
            }
        });
        var ground = new Ground(GpuTexture.OfHalves(cells, cells, surface), GpuTexture.OfHalves(cells, cells, shore));
        var side = cells / PartsAcross;
        for (var i = 0; i < PartsAcross * PartsAcross; i++)
            Add(ground.Near, i % PartsAcross * side, i / PartsAcross * side, side, FineStep, share: 1, treeSize: 1);
        Add(ground.Far, 0, 0, cells, SimpleStep, FarTrees, FarTreeSize);
        return ground;

        void Add(List<Part> parts, int column, int row, int side, int step, int share, float treeSize)
        {
            var (corners, triangles) = MakeLand(island, terrain, column, row, side, step);
            if (triangles.Count == 0) return;
            var land = GpuMesh.Of<Vector3>(corners, CollectionsMarshal.AsSpan(triangles), 3);
            var trees = MakeTrees(island, terrain, surface, column, row, side, share, treeSize);
            // The box starts at sea level, since corners on the deep ground count here even when
            // no triangle uses them, and would swell the ball.
            var (low, high) = (corners.Aggregate(Vector3.Min) with { Y = 0 }, corners.Aggregate(Vector3.Max));
            parts.Add(new(island, ground, land, trees, (low + high) / 2, Vector3.Distance(low, high) / 2));
        }

        static void Put(Half[] to, int at, float x, float y, float z, float w) =>
            (to[at * 4], to[at * 4 + 1], to[at * 4 + 2], to[at * 4 + 3]) = ((Half)x, (Half)y, (Half)z, (Half)w);
    }

    /// <summary>
    /// From a cell to its centre, measured from the island's middle. With 4 cells over a size of 8,
    /// cell 0 lies at -3 and cell 3 at 3.
    /// </summary>
    static float Place(Terrain terrain, int cell) => ((cell + 0.5f) / terrain.Cells - 0.5f) * terrain.Size;

    static (float X, float Z) SlopeAt(Terrain terrain, int column, int row)
    {
        var last = terrain.Cells - 1;
        float At(int c, int r) => terrain.Heights[Math.Clamp(r, 0, last) * terrain.Cells + Math.Clamp(c, 0, last)];
        // The two neighbours are two cells apart: with 4 cells over a size of 8, heights of 1 and
        // 3 give (3 - 1) / 4 = 0.5.
        var width = 2 * terrain.Size / terrain.Cells;
        return ((At(column + 1, row) - At(column - 1, row)) / width, (At(column, row + 1) - At(column, row - 1)) / width);
    }

    /// <summary>Soft shadows: the less room the way to the sun has, the darker.</summary>
    static float SunAt(Terrain terrain, float x, float z, Vector3 sun)
    {
        // The sun must be a unit vector, so this is its length along the ground. At a sun height
        // of 0.6 it is 0.8, and the ray climbs 0.75 for each 1 it goes.
        var flat = MathF.Sqrt(1 - sun.Y * sun.Y);
        var (rise, towardsX, towardsZ, cell) = (sun.Y / flat, sun.X / flat, sun.Z / flat, terrain.Size / terrain.Cells);
        // Ground under water is lit as if at the surface. The small lift and a first stride longer
        // than a cell keep the ground from shading itself.
        var (height, lit, way) = (MathF.Max(terrain.HeightAt(x, z), 0) + 0.12f, 1f, cell * 1.2f);
        for (var i = 0; i < 150 && lit > 0 && way < terrain.Size; i++)
        {
            var room = height + way * rise - terrain.HeightAt(x + towardsX * way, z + towardsZ * way);
            // The soft rim widens with the way. At 10 it is 0.62: room of 0.62 keeps full light,
            // none leaves half, and -0.62 is dark and ends the loop.
            lit = MathF.Min(lit, 0.5f + room / (way * 0.05f + 0.12f) * 0.5f);
            way = way * 1.045f + cell * 0.35f;
        }
        return Math.Clamp(lit, 0, 1);
    }

    /// <summary>
    /// Looks for the steepest climb in ten directions, less than 14 away. Each counts 1 minus the
    /// sine of that angle: flat ground gives 1, a slope of 1 gives 0.29.
    /// </summary>
    static float OpennessAt(Terrain terrain, float x, float z)
    {
        const int ways = 10;
        var (height, open) = (MathF.Max(terrain.HeightAt(x, z), 0) + 0.12f, 0f);
        for (var i = 0; i < ways; i++)
        {
            var (sin, cos) = MathF.SinCos(MathF.Tau * i / ways);
            var steepest = 0f;
            for (var way = terrain.Size / terrain.Cells * 1.5f; way < 14; way *= 1.6f)
                steepest = MathF.Max(steepest, (terrain.HeightAt(x + cos * way, z + sin * way) - height) / way);
            open += 1 - steepest / MathF.Sqrt(1 + steepest * steepest);
        }
        return open / ways;
    }

    /// <param name="step">Cells between two corners.</param>
    static (Vector3[] Corners, List<int> Triangles) MakeLand(Island island, Terrain terrain, int fromColumn, int fromRow, int cells, int step)
    {
        // One corner more than squares, so that a near part's last corners are its neighbour's
        // first and no gap opens. Past the terrain's end they are held at the last cell.
        var side = cells / step + 1;
        var middle = island.Transform.Position;
        var corners = new Vector3[side * side];
        for (var i = 0; i < corners.Length; i++)
        {
            var column = Math.Min(fromColumn + i % side * step, terrain.Cells - 1);
            var row = Math.Min(fromRow + i / side * step, terrain.Cells - 1);
            // Corners are in the world already, so drawing needs no matrix for the island.
            corners[i] = new(Place(terrain, column) + middle.X, terrain.Heights[row * terrain.Cells + column], Place(terrain, row) + middle.Z);
        }
        var triangles = new List<int>();
        for (var row = 0; row + 1 < side; row++)
            for (var column = 0; column + 1 < side; column++)
            {
                var a = row * side + column;
                // Both cuts below must wind the same way, or the hidden side would differ from
                // square to square.
                var (b, c, d) = (a + 1, a + side, a + side + 1);
                if (MathF.Max(MathF.Max(corners[a].Y, corners[b].Y), MathF.Max(corners[c].Y, corners[d].Y)) < -0.9f) continue;
                // Cut along the flatter way, so that ridges stay sharp.
                if (MathF.Abs(corners[a].Y - corners[d].Y) < MathF.Abs(corners[b].Y - corners[c].Y)) triangles.AddRange([a, c, d, a, d, b]);
                else triangles.AddRange([a, c, b, b, c, d]);
            }
        return (corners, triangles);
    }

    /// <param name="share">Only each so many-th tree, as large as the size says.</param>
    static GpuMesh? MakeTrees(Island island, Terrain terrain, Half[] surface, int fromColumn, int fromRow, int cells, int share, float size)
    {
        ReadOnlySpan<Vector2> quad = [new(-1, 0), new(1, 0), new(1, 1), new(-1, 1)];
        var (corners, triangles) = (new List<TreeCorner>(), new List<int>());
        for (var i = 0; i < island.Trees.Length; i += share)
        {
            var (place, kind) = island.Trees[i];
            // The reverse of Place. Clamping puts a tree on or past the border into the outermost
            // cell, so that it still falls into a part.
            var column = Math.Clamp((int)((place.X / terrain.Size + 0.5f) * terrain.Cells), 0, terrain.Cells - 1);
            var row = Math.Clamp((int)((place.Z / terrain.Size + 0.5f) * terrain.Cells), 0, terrain.Cells - 1);
            if (column < fromColumn || row < fromRow || column >= fromColumn + cells || row >= fromRow + cells) continue;
            // The ground's surface holds two slopes, then the sun and the openness there.
            var (ground, first) = ((row * terrain.Cells + column) * 4, corners.Count);
            var growth = new Growth(place.W * size, kind, (float)surface[ground + 2], (float)surface[ground + 3]);
            var foot = place.AsVector3() + island.Transform.Position;
            foreach (var corner in quad) corners.Add(new(foot, corner, growth));
            triangles.AddRange([first, first + 1, first + 2, first, first + 2, first + 3]);
        }
        return corners.Count == 0 ? null : GpuMesh.Of<TreeCorner>(CollectionsMarshal.AsSpan(corners), CollectionsMarshal.AsSpan(triangles), 3, 2, 4);
    }

    void Forget()
    {
        foreach (var ground in grounds.Values) ground.Dispose();
        grounds.Clear();
    }

    public void Dispose()
    {
        // The grain isn't freed here: ModelPainter owns it.
        Forget();
        program.Dispose();
        treeProgram.Dispose();
        trees1.Dispose();
        trees2.Dispose();
    }
}
