using Raylib_cs;
using SkiaSharp;
using Tessarn.Engine.Resources;

namespace Tessarn.Engine.Desktop.Drawing;

/// <summary>A picture on the graphics card for shaders to read.</summary>
sealed unsafe class GpuTexture : IDisposable
{
    readonly PixelFormat format;
    readonly bool hasMips;

    public GpuTexture(int width, int height, PixelFormat format, void* pixels = null, bool repeats = false, bool hasMips = false)
    {
        (Width, Height, this.format, this.hasMips) = (width, height, format, hasMips);
        Id = Rlgl.LoadTexture(pixels, width, height, format, 1);
        Rlgl.TextureParameters(Id, Rlgl.TEXTURE_MAG_FILTER, Rlgl.TEXTURE_FILTER_LINEAR);
        Rlgl.TextureParameters(Id, Rlgl.TEXTURE_MIN_FILTER, hasMips ? Rlgl.TEXTURE_FILTER_MIP_LINEAR : Rlgl.TEXTURE_FILTER_LINEAR);
        Wrap(repeats, repeats);
        MakeMips();
    }

    public uint Id { get; }
    public int Width { get; }
    public int Height { get; }

    public static GpuTexture OfHalves(int width, int height, ReadOnlySpan<Half> pixels, bool repeats = false, bool hasMips = false)
    {
        fixed (Half* start = pixels) return new(width, height, PixelFormat.UncompressedR16G16B16A16, start, repeats, hasMips);
    }

    /// <summary>Four values a point that have nothing to do with each other.</summary>
    public static GpuTexture Read(Content content, string name, bool repeats = false, bool hasMips = false)
    {
        using var picture = ReadPixels(content, name);
        return new(picture.Width, picture.Height, PixelFormat.UncompressedR8G8B8A8, (void*)picture.GetPixels(), repeats, hasMips);
    }

    public static SKBitmap ReadPixels(Content content, string name)
    {
        var file = content.FileOf("baked/" + name, ".png", ".webp") ?? throw new FileNotFoundException($"Nothing is baked as {name}");
        using var codec = SKCodec.Create(file);
        return SKBitmap.Decode(codec, new(codec.Info.Width, codec.Info.Height, SKColorType.Rgba8888, SKAlphaType.Unpremul))
            ?? throw new InvalidDataException($"{file} can't be read");
    }

    public void Wrap(bool acrossRepeats, bool upRepeats)
    {
        Rlgl.TextureParameters(Id, Rlgl.TEXTURE_WRAP_S, acrossRepeats ? Rlgl.TEXTURE_WRAP_REPEAT : Rlgl.TEXTURE_WRAP_CLAMP);
        Rlgl.TextureParameters(Id, Rlgl.TEXTURE_WRAP_T, upRepeats ? Rlgl.TEXTURE_WRAP_REPEAT : Rlgl.TEXTURE_WRAP_CLAMP);
    }

    /// <summary>Lays a picture over a part of this one. One that lies across the edge the graphics card would pass over without a word.</summary>
    public void Put(SKBitmap picture, int left, int top)
    {
        if (left + picture.Width > Width || top + picture.Height > Height)
            throw new ArgumentException($"{picture.Width} x {picture.Height} pixels at {left}, {top} don't fit into {Width} x {Height}");
        Rlgl.UpdateTexture(Id, left, top, picture.Width, picture.Height, format, (void*)picture.GetPixels());
    }

    /// <summary>They don't follow the picture by themselves.</summary>
    public void MakeMips()
    {
        var count = 1;
        if (hasMips) Rlgl.GenTextureMipmaps(Id, Width, Height, format, &count);
    }

    public void Dispose() => Rlgl.UnloadTexture(Id);
}
