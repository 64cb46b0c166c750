using System.Numerics;
using Tessarn.Engine.Ocean;
using Tessarn.Engine.Resources;

namespace Tessarn.Engine.Desktop.Scene;

/// <summary>The sky of a weather and the light that it gives to everything below.</summary>
sealed class Daylight : IDisposable
{
    readonly GpuTexture dome, band;
    readonly Half[] light;
    readonly Vector3[] ambient = new Vector3[6];
    float? turn;
    Vector2 domeTurn;

    public Daylight(Content content, Weather weather)
    {
        Weather = weather;
        light = ReadDome(content, $"skies/{weather.Name}-dome");
        band = GpuTexture.Read(content, $"skies/{weather.Name}-band");
        band.Wrap(true, false);
        dome = GpuTexture.OfHalves(SkyFormat.DomeSize, SkyFormat.DomeSize, light, hasMips: true);
        SunLight = weather.SunLight;
        Turn(0);
    }

    public Weather Weather { get; }
    public Vector3 Sun { get; private set; }
    public Vector3 SunLight { get; }
    /// <summary>In seconds: by it clouds drift and water glitters.</summary>
    public float Time { get; set; }
    /// <summary>Light that looks equally bright in every weather is multiplied by this.</summary>
    public float Glare => 0.22f / Weather.Exposure;

    static Half[] ReadDome(Content content, string name)
    {
        using var picture = GpuTexture.ReadPixels(content, name);
        var scale = new Half[256];
        for (var i = 0; i < 256; i++) scale[i] = (Half)SkyFormat.ToLight((byte)i);
        var bytes = picture.GetPixelSpan();
        var light = new Half[bytes.Length];
        for (var i = 0; i < light.Length; i++) light[i] = scale[bytes[i]];
        return light;
    }

    /// <summary>Turns the sky with its sun, in degrees from +z towards +x.</summary>
    public void Turn(float degrees)
    {
        if (turn == degrees) return;
        turn = degrees;
        var (sin, cos) = MathF.SinCos(float.DegreesToRadians(degrees));
        domeTurn = new(sin, cos);
        var sun = Weather.SunDirection;
        Sun = new(sun.X * cos + sun.Z * sin, sun.Y, sun.Z * cos - sun.X * sin);
        Gather();
    }

    /// <summary>What a surface gets from the whole sky, for six ways that it can face; the sea is the lower half.</summary>
    void Gather()
    {
        const int rays = 4000;
        ReadOnlySpan<Vector3> ways = [Vector3.UnitX, -Vector3.UnitX, Vector3.UnitY, -Vector3.UnitY, Vector3.UnitZ, -Vector3.UnitZ];
        Span<float> weights = stackalloc float[6];
        Array.Clear(ambient);
        for (var i = 0; i < rays; i++)
        {
            var up = 1 - 2 * (i + 0.5f) / rays;
            var (sin, cos) = MathF.SinCos(2.399963f * i);
            var way = new Vector3(cos, 0, sin) * MathF.Sqrt(1 - up * up) + new Vector3(0, up, 0);
            var color = LightFrom(way with { Y = MathF.Abs(up) });
            if (up < 0) color = color * 0.16f + new Vector3(0.01f, 0.05f, 0.07f) * SunLight.Y * 0.12f;
            color = Vector3.Min(color, new(12));
            for (var k = 0; k < 6; k++)
            {
                var share = Vector3.Dot(way, ways[k]);
                if (share <= 0) continue;
                ambient[k] += color * share;
                weights[k] += share;
            }
        }
        for (var k = 0; k < 6; k++) ambient[k] /= weights[k];
    }

    Vector3 LightFrom(Vector3 way)
    {
        var turned = new Vector3(way.X * domeTurn.Y - way.Z * domeTurn.X, way.Y, way.X * domeTurn.X + way.Z * domeTurn.Y);
        var at = SkyFormat.DomePoint(turned) * SkyFormat.DomeSize;
        var pixel = ((int)at.Y * SkyFormat.DomeSize + (int)at.X) * 4;
        return new((float)light[pixel], (float)light[pixel + 1], (float)light[pixel + 2]);
    }

    /// <summary>Gives a shader what all things in the scene share.</summary>
    public GpuProgram Light(GpuProgram program, in Lens lens) => FillAir(program, lens).Set("toClip", lens.ToClip);

    /// <summary>What <c>air.glsl</c> asks for.</summary>
    GpuProgram FillAir(GpuProgram program, in Lens lens) => program.Use()
        .Set("eye", lens.Eye).Set("sun", Sun).Set("sunLight", SunLight).Set("ambient", ambient)
        .Set("domeTurn", domeTurn).Set("clarity", 1 / Weather.Sight).Set("time", Time).Show("dome", dome.Id);

    /// <summary>Draws the sky wherever nothing stands before it.</summary>
    public void Paint(GpuProgram program, in Lens lens, GpuMesh screen)
    {
        Layering.Behind();
        FillAir(program, lens)
            .Set("right", lens.Right * lens.HalfWidth).Set("up", lens.Up * lens.HalfHeight).Set("forward", lens.Forward)
            .Show("band", band.Id).Set("bandHeights", new Vector2(SkyFormat.BandLow, SkyFormat.BandHigh));
        screen.Draw();
    }

    public void Dispose()
    {
        dome.Dispose();
        band.Dispose();
    }
}
