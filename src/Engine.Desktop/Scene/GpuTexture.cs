/*
 * Wraps textures and framebuffers on the graphics card in objects that own their handles and free
 * them on Dispose. GpuTexture uploads pixels from baked pictures or spans of numbers, then sets
 * filtering, wrapping and mips; the factory methods pin managed memory just for the upload.
 * DrawTarget builds on it: its colour is a GpuTexture of half floats, its depth a bare handle. A
 * pass calls Bind, draws, then MakeMips where smaller levels will be read. The calls need the
 * thread that holds the graphics context.
 */
using System.Runtime.InteropServices;
using Raylib_cs;
using SkiaSharp;
using Tessarn.Engine.Resources;

namespace Tessarn.Engine.Desktop.Scene;

/// <summary>A picture on the graphics card for shaders to read.</summary>
sealed unsafe class GpuTexture : IDisposable
{
    readonly PixelFormat format;
    readonly bool hasMips;

    /// <summary>
    /// With null pixels the card only reserves room, which is how DrawTarget makes its colour.
    /// Otherwise the pointer must lead to width × height points in the given format, since no
    /// length comes with it.
    /// </summary>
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

    public static GpuTexture OfFloats(int width, int height, ReadOnlySpan<float> pixels, bool repeats = false, bool hasMips = false)
    {
        fixed (float* start = pixels) return new(width, height, PixelFormat.UncompressedR32G32B32A32, start, repeats, hasMips);
    }

    /// <summary>Four values a point that have nothing to do with each other.</summary>
    public static GpuTexture Read(Content content, string name, bool repeats = false, bool hasMips = false)
    {
        using var picture = ReadPixels(content, name);
        return new(picture.Width, picture.Height, PixelFormat.UncompressedR8G8B8A8, (void*)picture.GetPixels(), repeats, hasMips);
    }

    /// <summary>
    /// The caller owns the bitmap and must dispose it. Alpha stays unmultiplied because it is a
    /// value of its own here: multiplied, a point with 0 there would lose its other three.
    /// </summary>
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

    /// <summary>
    /// Replaces the whole picture in the format it was made with, so the span must fit that format:
    /// a 64 × 64 texture from OfFloats takes 64 × 64 × 4 = 16384 floats.
    /// </summary>
    public void Update(ReadOnlySpan<float> pixels)
    {
        fixed (float* start = pixels) Rlgl.UpdateTexture(Id, 0, 0, Width, Height, format, start);
        MakeMips();
    }

    /// <summary>They don't follow the picture by themselves.</summary>
    public void MakeMips()
    {
        // The call writes the number of levels here; nothing reads it.
        var count = 1;
        if (hasMips) Rlgl.GenTextureMipmaps(Id, Width, Height, format, &count);
    }

    public void Dispose() => Rlgl.UnloadTexture(Id);
}

/// <summary>Something to draw into on the way to the picture, with brightness beyond white.</summary>
sealed unsafe class DrawTarget : IDisposable
{
    readonly uint id = Rlgl.LoadFramebuffer();
    readonly GpuTexture? color;

    /// <summary>
    /// Sides are at least 1, since callers divide: a quarter of a width of 3 would be 0. Throws
    /// when the card refuses the attachments.
    /// </summary>
    public DrawTarget(int width, int height, bool hasColor = true, bool hasDepth = false, bool hasMips = false)
    {
        (Width, Height) = (Math.Max(width, 1), Math.Max(height, 1));
        Rlgl.EnableFramebuffer(id);
        if (hasColor)
        {
            color = new(Width, Height, PixelFormat.UncompressedR16G16B16A16, hasMips: hasMips);
            Rlgl.FramebufferAttach(id, color.Id, FramebufferAttachType.ColorChannel0, FramebufferAttachTextureType.Texture2D, 0);
        }
        if (hasDepth)
        {
            Depth = Rlgl.LoadTextureDepth(Width, Height, false);
            // Depths of neighbouring points mustn't be blended: between a near and a far surface
            // the mean is a depth where nothing stands.
            Rlgl.TextureParameters(Depth, Rlgl.TEXTURE_MAG_FILTER, Rlgl.TEXTURE_FILTER_NEAREST);
            Rlgl.TextureParameters(Depth, Rlgl.TEXTURE_MIN_FILTER, Rlgl.TEXTURE_FILTER_NEAREST);
            Rlgl.FramebufferAttach(id, Depth, FramebufferAttachType.Depth, FramebufferAttachTextureType.Texture2D, 0);
        }
        if (!Rlgl.FramebufferComplete(id)) throw new InvalidOperationException($"This graphics card can't draw into a target of {Width} × {Height}");
        Rlgl.DisableFramebuffer();
    }

    public int Width { get; }
    public int Height { get; }
    public uint Color => color!.Id;
    /// <summary>
    /// 0 without a depth texture, which Dispose relies on.
    /// </summary>
    public uint Depth { get; }

    /// <summary>
    /// Leaves this target bound, with the viewport over all of it. Without clearing, a pass adds to
    /// what is already there.
    /// </summary>
    public void Bind(bool clears = true)
    {
        Rlgl.EnableFramebuffer(id);
        Rlgl.Viewport(0, 0, Width, Height);
        if (!clears) return;
        Rlgl.ClearColor(0, 0, 0, 0);
        Rlgl.ClearScreenBuffers();
    }

    public void MakeMips() => color!.MakeMips();

    public void Dispose()
    {
        color?.Dispose();
        if (Depth != 0) Rlgl.UnloadTexture(Depth);
        Rlgl.UnloadFramebuffer(id);
    }
}
