using System.Numerics;
using Tessarn.Engine.Graphics;
using Tessarn.Engine.Ocean;
using Tessarn.Engine.Resources;

namespace Tessarn.Engine.Desktop.Scene;

/// <summary>Draws the water: a fan in front of the camera whose points the waves move.</summary>
sealed class SeaPainter : IDisposable
{
    const float First = 0.3f, Last = 9000;
    /// <summary>Farther away nobody sees how a hull lies, and each of them costs at every point of the fan.</summary>
    const float FarthestHull = 120;

    readonly GpuProgram program;
    readonly GpuMesh fan;
    readonly GpuTexture foam;
    readonly List<(float Away, Waterline Line)> hulls = [];
    WaveTextures? swell, chop, ripples;
    Waves? shown;

    /// <summary>The shapes of a tile and how light falls on it.</summary>
    sealed class WaveTextures(WaveTile tile) : IDisposable
    {
        public TileTexture Shifts { get; } = new(tile.Cells);
        public TileTexture Slopes { get; } = new(tile.Cells);

        public void Update()
        {
            Shifts.Update(tile.Shifts);
            Slopes.Update(tile.Slopes);
        }

        public void Dispose()
        {
            Shifts.Dispose();
            Slopes.Dispose();
        }
    }

    public SeaPainter(Content content, SceneBudget budget, GpuTexture foam)
    {
        this.foam = foam;
        program = budget.HasPlainSea ? new(content, "sea", "sea", "PLAIN") : new(content, "sea", "sea");
        fan = MakeFan(budget.SeaSpokes, budget.SeaCoarseness);
    }

    /// <summary>
    /// Rings lie as far apart as the eye lets them: it sees water ever flatter towards the horizon. Until swell fades, they follow it.
    /// More of them would cost much, since small triangles waste the work of the pixels around them.
    /// </summary>
    static GpuMesh MakeFan(int spokes, float coarseness)
    {
        const float closest = 0.3f, swell = 6, swellFades = 260;
        var rings = new List<(float Radius, float Step)>();
        for (var radius = First; radius < Last; radius += rings[^1].Step)
        {
            var step = MathF.Max(closest, MathF.Max(0.05f * radius, 0.001f * radius * radius)) * coarseness;
            rings.Add((radius, MathF.Min(step, radius < swellFades ? swell * coarseness : 0.3f * radius)));
        }
        var corners = new Vector3[rings.Count * (spokes + 1)];
        for (var i = 0; i < corners.Length; i++)
        {
            var (radius, step) = rings[i / (spokes + 1)];
            corners[i] = new(i % (spokes + 1) * 2f / spokes - 1, radius, step);
        }
        var triangles = new List<int>();
        for (var ring = 0; ring + 1 < rings.Count; ring++)
            for (var spoke = 0; spoke < spokes; spoke++)
            {
                var near = ring * (spokes + 1) + spoke;
                var far = near + spokes + 1;
                triangles.AddRange([near, far, near + 1, near + 1, far, far + 1]);
            }
        return GpuMesh.Of<Vector3>(corners, triangles.ToArray(), 3);
    }

    public void Update(Waves waves)
    {
        if (shown != waves)
        {
            DropWaves();
            (shown, swell, chop, ripples) = (waves, new(waves.Swell), new(waves.Chop), new(waves.Ripples));
            ripples.Update();
        }
        swell!.Update();
        chop!.Update();
    }

    /// <summary>Tells the water where the nearest hulls lie.</summary>
    void AddHulls(List<Waterline> all, Vector3 eye)
    {
        // As far as sea.vs holds the water beside a hull to its line, and a little more.
        const float besideHull = ShaderNumbers.FarthestRing + 3;
        hulls.Clear();
        foreach (var line in all)
        {
            if (!line.IsRunning || line.Afloat <= 0) continue;
            var away = Vector3.Distance(line.Transform.Position, eye);
            if (away < FarthestHull) hulls.Add((away, line));
        }
        hulls.Sort(static (a, b) => a.Away.CompareTo(b.Away));

        Span<Vector3> places = stackalloc Vector3[ShaderNumbers.Hulls], sizes = stackalloc Vector3[ShaderNumbers.Hulls];
        Span<Vector4> ways = stackalloc Vector4[ShaderNumbers.Hulls];
        var (count, reach) = (Math.Min(hulls.Count, ShaderNumbers.Hulls), 0f);
        for (var i = 0; i < count; i++)
        {
            var (away, line) = hulls[i];
            var (right, forward) = (line.Transform.Right, line.Transform.Forward);
            var heading = Vector2.Normalize(new(forward.X, forward.Z));
            var (riseToStarboard, riseAhead) = (right.Y, forward.Y);
            places[i] = line.Transform.Position;
            sizes[i] = new(line.Beam / 2, line.Length / 2, line.Afloat);
            ways[i] = new(heading, riseToStarboard, riseAhead);
            reach = MathF.Max(reach, away + line.Length / 2 + besideHull);
        }
        program.Set("hullCount", new Vector2(count, reach)).Set("hullPlaces", places).Set("hulls", sizes).Set("hullWays", ways);
    }

    public void Paint(View view, List<Waterline> waterlines, FoamMaps foamMaps, IslandPainter islands)
    {
        var (lens, daylight) = (view.Lens, view.Daylight);
        var flat = new Vector2(lens.Forward.X, lens.Forward.Z);
        var bearing = flat.LengthSquared() > 1e-6f ? Vector2.Normalize(flat) : Vector2.UnitY;
        // Looking down, the corners of the picture show water far to the sides.
        var steep = lens.Forward.Y < 0 ? MathF.Sqrt(1 - lens.Forward.Y * lens.Forward.Y) + lens.HalfHeight * lens.Forward.Y : 1;
        var halfAngle = MathF.Min(MathF.PI, MathF.Atan2(lens.HalfWidth, steep) * 1.12f + 0.05f);
        var (large, middle, small) = (shown!.Swell, shown.Chop, shown.Ripples);
        Layering.Solid(Faces.None);
        daylight.Light(program, lens)
            .Set("bearing", bearing).Set("halfAngle", halfAngle).Set("pixels", new Vector2(view.Buffers.Width, view.Buffers.Height))
            .Set("tiles", new Vector3(large.Size, middle.Size, small.Size))
            .Set("cells", new Vector2(large.Size / large.Cells, middle.Size / middle.Cells))
            .Set("glare", daylight.Glare).Set("deepWater", daylight.Weather.DeepWater).Set("crestLight", daylight.Weather.CrestLight)
            .Show("swellShifts", swell!.Shifts.Id).Show("swellSlopes", swell.Slopes.Id)
            .Show("chopShifts", chop!.Shifts.Id).Show("chopSlopes", chop.Slopes.Id)
            .Show("rippleSlopes", ripples!.Slopes.Id).Show("foam", foam.Id);
        AddHulls(waterlines, lens.Eye);
        view.AddLights(program);
        foamMaps.Give(program);
        islands.Give(program, lens.Eye);
        program.Set("hasMirror", view.Buffers.Mirror != null ? 1 : 0);
        if (view.Buffers.Mirror != null) program.Show("mirror", view.Buffers.Mirror.Color);
        fan.Draw();
    }

    void DropWaves()
    {
        swell?.Dispose();
        chop?.Dispose();
        ripples?.Dispose();
    }

    public void Dispose()
    {
        DropWaves();
        program.Dispose();
        fan.Dispose();
    }
}
