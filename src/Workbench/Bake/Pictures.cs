using SkiaSharp;

namespace Tessarn.Workbench.Bake;

static class Pictures
{
    /// <summary>Keeps colours where nothing is opaque: the four values of a point have nothing to do with each other.</summary>
    public static unsafe void SavePng(string file, int width, int height, byte[] pixels)
    {
        fixed (byte* start = pixels)
        {
            using var picture = new SKPixmap(new(width, height, SKColorType.Rgba8888, SKAlphaType.Unpremul), (nint)start);
            using var stream = File.Create(file);
            var isWritten = picture.Encode(stream, new SKPngEncoderOptions(SKPngEncoderFilterFlags.AllFilters, 9));
            if (!isWritten) throw new IOException($"{file} could not be written");
        }
    }
}
