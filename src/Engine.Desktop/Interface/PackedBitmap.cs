using System.IO.Compression;
using SkiaSharp;

namespace Tessarn.Engine.Desktop.Interface;

/// <summary>Drawn pixels that wait for their next use: flat drawings shrink to a few hundredths and are back in milliseconds.</summary>
sealed class PackedBitmap
{
    readonly SKImageInfo info;
    readonly byte[] packed;

    public PackedBitmap(SKBitmap from)
    {
        info = from.Info;
        using var to = new MemoryStream();
        using (var packer = new ZLibStream(to, CompressionLevel.Fastest)) packer.Write(from.GetPixelSpan());
        packed = to.ToArray();
    }

    public SKBitmap Unpack()
    {
        var bitmap = new SKBitmap(info);
        using var from = new ZLibStream(new MemoryStream(packed), CompressionMode.Decompress);
        from.ReadExactly(bitmap.GetPixelSpan());
        return bitmap;
    }
}
