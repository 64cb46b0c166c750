/*
 * Bakes a weather's sky into two lossy WebP pictures. The public Save asks one SkyMaker for the
 * light in each pixel's direction, first for the dome and then for the band; the private Save
 * works the rows out in parallel, turns the light into bytes and encodes them.
 */
using System.Numerics;
using SkiaSharp;
using Tessarn.Engine.Ocean;

namespace Tessarn.Workbench.Bake;

/// <summary>A sky as two pictures: the half globe for reflections and haze, the band above the horizon for the eye.</summary>
static class SkyPictures
{
    public static string PlaceOf(Weather weather) => $"baked/skies/{weather.Name}";

    /// <param name="path">Where its pictures lie, without their endings.</param>
    public static void Save(Weather weather, string path)
    {
        var maker = new SkyMaker(weather);
        Save(path + "-dome.webp", SkyFormat.DomeSize, SkyFormat.DomeSize, (x, y) => maker.Look(SkyFormat.DomeDirection(x, y), Offset(x, y)));
        Save(path + "-band.webp", SkyFormat.BandWidth, SkyFormat.BandHeight, (x, y) => maker.Look(SkyFormat.BandDirection(x, y), Offset(x, y)));
        // Comes last, since a picture that can't be encoded throws above and this is then not
        // reached.
        BakeMark.Keep(path, SkyMaker.SourceOf(weather));
    }

    /// <summary>
    /// Pixels that touch never share an offset, as each block of 2 × 2 holds four different ones:
    /// pixel (3, 2) counts as (1, 0) and gets 0.6.
    /// </summary>
    static float Offset(int x, int y) => (x & 1, y & 1) switch { (0, 0) => 0.1f, (1, 0) => 0.6f, (0, _) => 0.35f, _ => 0.85f };

    static unsafe void Save(string file, int width, int height, Func<int, int, Vector3> look)
    {
        var pixels = new byte[width * height * 4];
        Parallel.For(0, height, y =>
        {
            for (var x = 0; x < width; x++)
            {
                var light = look(x, y);
                var at = (y * width + x) * 4;
                for (var i = 0; i < 3; i++) pixels[at + i] = SkyFormat.ToByte(light[i]);
                pixels[at + 3] = 255;
            }
        });
        // The pixmap only points at the array, which must stay pinned until Encode is done.
        fixed (byte* start = pixels)
        {
            using var picture = new SKPixmap(new(width, height, SKColorType.Rgba8888, SKAlphaType.Opaque), (nint)start);
            using var stream = File.Create(file);
            var isWritten = picture.Encode(stream, new SKWebpEncoderOptions(SKWebpEncoderCompression.Lossy, 95));
            if (!isWritten) throw new IOException($"{file} could not be written");
        }
    }
}
