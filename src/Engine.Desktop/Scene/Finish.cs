using System.Numerics;
using Tessarn.Engine.Resources;

namespace Tessarn.Engine.Desktop.Scene;

/// <summary>Turns light into a picture: bright things shine into their surroundings, then film and grade.</summary>
sealed class Finish(Content content, GpuMesh screen) : IDisposable
{
    readonly GpuProgram
        join = new(content, "screen", "shrink", "AIR"),
        shrink = new(content, "screen", "shrink"),
        grow = new(content, "screen", "grow"),
        film = new(content, "screen", "finish"),
        smooth = new(content, "screen", "smooth"),
        enlarge = new(content, "screen", "enlarge");

    public void Paint(View view, GpuPicture target)
    {
        var (frame, camera, weather) = (view.Frame, view.Camera, view.Daylight.Weather);
        // Without a sea only the models show, over what is there.
        var isCutOut = !view.HasSea;
        PaintGlow(frame);

        // The way leads from the film over the smooth picture to the target, or ends there earlier.
        if (frame.Film != null) frame.Film.Bind(); else target.Bind();
        if (isCutOut && frame.Film == null) Layering.Over(); else Layering.Replace();
        film.Use().Set("exposure", weather.Exposure).Set("gain", weather.Gain).Set("lift", weather.Lift)
            .Set("isCutOut", isCutOut ? 1 : 0).Set("effects", new Vector3(camera.Blur, camera.Grey, camera.Darkness))
            .Set("glowShare", isCutOut ? 0 : weather.Glow * (1 + 9 * camera.Shine)).Set("layers", frame.Glow.Length)
            .Show("picture", frame.World.Color).Show("billows", frame.Air.Color).Show("glow", frame.Glow[0].Color);
        screen.Draw();
        if (frame.Film == null) return;

        // Between the pixels of a smaller frame its edges can't be told: it is enlarged when they are smooth.
        if (frame.Smooth != null) frame.Smooth.Bind(false); else target.Bind();
        if (isCutOut) Layering.Over(); else Layering.Replace();
        smooth.Use().Set("pixel", PixelOf(frame.Film)).Show("picture", frame.Film.Color);
        screen.Draw();
        if (frame.Smooth == null) return;

        target.Bind();
        enlarge.Use().Set("pixel", PixelOf(frame.Smooth)).Show("picture", frame.Smooth.Color);
        screen.Draw();
    }

    /// <summary>The picture in ever smaller forms, which then are added up: what is bright spreads.</summary>
    void PaintGlow(Frame frame)
    {
        Layering.Replace();
        var source = frame.World;
        foreach (var smaller in frame.Glow)
        {
            smaller.Bind(false);
            // Fire shines into its surroundings as the world does, and blurs with it.
            var program = source == frame.World ? join : shrink;
            program.Use().Set("pixel", PixelOf(source)).Show("picture", source.Color).Show("billows", frame.Air.Color);
            screen.Draw();
            source = smaller;
        }
        Layering.Add();
        for (var i = frame.Glow.Length - 1; i > 0; i--)
        {
            frame.Glow[i - 1].Bind(false);
            grow.Use().Set("pixel", PixelOf(frame.Glow[i])).Show("picture", frame.Glow[i].Color);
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
