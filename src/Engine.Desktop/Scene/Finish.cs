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
        var (targets, camera, weather) = (view.Targets, view.Camera, view.Daylight.Weather);
        // Without a sea only the models show, over what is there.
        var isCutOut = !view.HasSea;
        PaintGlow(targets);

        // The way leads from the film over the smooth picture to the result, or ends there earlier.
        if (targets.Film != null) targets.Film.Bind(); else result.Bind();
        if (isCutOut && targets.Film == null) Layering.Over(); else Layering.Replace();
        film.Use().Set("exposure", weather.Exposure).Set("gain", weather.Gain).Set("lift", weather.Lift)
            .Set("isCutOut", isCutOut ? 1 : 0).Set("effects", new Vector3(camera.Blur, camera.Grey, camera.Darkness))
            .Set("glowShare", isCutOut ? 0 : weather.Glow * (1 + 9 * camera.Shine)).Set("layers", targets.Glow.Length)
            .Show("picture", targets.World.Color).Show("billows", targets.Air.Color).Show("glow", targets.Glow[0].Color);
        screen.Draw();
        if (targets.Film == null) return;

        // Between the pixels of a smaller picture its edges can't be told: it is enlarged when they are smooth.
        if (targets.Smooth != null) targets.Smooth.Bind(false); else result.Bind();
        if (isCutOut) Layering.Over(); else Layering.Replace();
        smooth.Use().Set("pixel", PixelOf(targets.Film)).Show("picture", targets.Film.Color);
        screen.Draw();
        if (targets.Smooth == null) return;

        result.Bind();
        enlarge.Use().Set("pixel", PixelOf(targets.Smooth)).Show("picture", targets.Smooth.Color);
        screen.Draw();
    }

    /// <summary>The picture in ever smaller forms, which then are added up: what is bright spreads.</summary>
    void PaintGlow(Targets targets)
    {
        Layering.Replace();
        var source = targets.World;
        foreach (var smaller in targets.Glow)
        {
            smaller.Bind(false);
            // Fire shines into its surroundings as the world does, and blurs with it.
            var program = source == targets.World ? join : shrink;
            program.Use().Set("pixel", PixelOf(source)).Show("picture", source.Color).Show("billows", targets.Air.Color);
            screen.Draw();
            source = smaller;
        }
        Layering.Add();
        for (var i = targets.Glow.Length - 1; i > 0; i--)
        {
            targets.Glow[i - 1].Bind(false);
            grow.Use().Set("pixel", PixelOf(targets.Glow[i])).Show("picture", targets.Glow[i].Color);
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
