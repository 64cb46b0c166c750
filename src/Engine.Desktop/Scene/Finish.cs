using System.Numerics;
using Tessarn.Engine.Resources;

namespace Tessarn.Engine.Desktop.Scene;

/// <summary>
/// Turns light into a picture: bright things shine into their surroundings (bloom), then film and grade (tone mapping),
/// and edges are smoothed (anti-aliasing).
/// </summary>
sealed class Finish(Content content, GpuMesh screen) : IDisposable
{
    readonly GpuProgram
        join = new(content, "screen", "shrink", "AIR"),
        shrink = new(content, "screen", "shrink"),
        grow = new(content, "screen", "grow"),
        film = new(content, "screen", "finish"),
        smooth = new(content, "screen", "smooth"),
        enlarge = new(content, "screen", "enlarge");

    public void Paint(View view, GpuPicture result)
    {
        var (buffers, camera, weather) = (view.Buffers, view.Camera, view.Daylight.Weather);
        // Without a sea only the models show, over what is there.
        var isCutOut = !view.HasSea;
        PaintGlow(buffers);

        // The way leads from the film over the smooth picture to the result, or ends there earlier.
        if (buffers.Film != null) buffers.Film.Bind(); else result.Bind();
        if (isCutOut && buffers.Film == null) Layering.Over(); else Layering.Replace();
        film.Use().Set("exposure", weather.Exposure).Set("gain", weather.Gain).Set("lift", weather.Lift)
            .Set("isCutOut", isCutOut ? 1 : 0).Set("effects", new Vector3(camera.Blur, camera.Grey, camera.Darkness))
            .Set("glowShare", isCutOut ? 0 : weather.Glow * (1 + 9 * camera.Shine)).Set("layers", buffers.Glow.Length)
            .Show("picture", buffers.World.Color).Show("billows", buffers.Air.Color).Show("glow", buffers.Glow[0].Color);
        screen.Draw();
        if (buffers.Film == null) return;

        // Between the pixels of a smaller picture its edges can't be told: it is enlarged when they are smooth.
        if (buffers.Smooth != null) buffers.Smooth.Bind(false); else result.Bind();
        if (isCutOut) Layering.Over(); else Layering.Replace();
        smooth.Use().Set("pixel", PixelOf(buffers.Film)).Show("picture", buffers.Film.Color);
        screen.Draw();
        if (buffers.Smooth == null) return;

        result.Bind();
        enlarge.Use().Set("pixel", PixelOf(buffers.Smooth)).Show("picture", buffers.Smooth.Color);
        screen.Draw();
    }

    /// <summary>The picture in ever smaller forms, which then are added up: what is bright spreads.</summary>
    void PaintGlow(SceneBuffers buffers)
    {
        Layering.Replace();
        var source = buffers.World;
        foreach (var smaller in buffers.Glow)
        {
            smaller.Bind(false);
            // Fire shines into its surroundings as the world does, and blurs with it.
            var program = source == buffers.World ? join : shrink;
            program.Use().Set("pixel", PixelOf(source)).Show("picture", source.Color).Show("billows", buffers.Air.Color);
            screen.Draw();
            source = smaller;
        }
        Layering.Add();
        for (var i = buffers.Glow.Length - 1; i > 0; i--)
        {
            buffers.Glow[i - 1].Bind(false);
            grow.Use().Set("pixel", PixelOf(buffers.Glow[i])).Show("picture", buffers.Glow[i].Color);
            screen.Draw();
        }
    }

    /// <summary>The size of one, as a share of the whole.</summary>
    static Vector2 PixelOf(DrawTarget picture) => new(1f / picture.Width, 1f / picture.Height);

    public void Dispose()
    {
        join.Dispose();
        shrink.Dispose();
        grow.Dispose();
        film.Dispose();
        smooth.Dispose();
        enlarge.Dispose();
    }
}
