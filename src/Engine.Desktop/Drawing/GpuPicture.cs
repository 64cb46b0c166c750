using Raylib_cs;

namespace Tessarn.Engine.Desktop.Drawing;

/// <summary>A finished picture on the graphics card: the window's own, or what a camera draws into a <see cref="Graphics.RenderTarget"/>.</summary>
public sealed class GpuPicture(int width, int height) : IDisposable
{
    readonly RenderTexture2D target = Load(width, height);

    public int Width => width;
    public int Height => height;
    /// <summary>Its rows run upwards: the first one is the lowest of the picture.</summary>
    public Texture2D Texture => target.Texture;

    static RenderTexture2D Load(int width, int height)
    {
        var target = Raylib.LoadRenderTexture(width, height);
        Raylib.SetTextureFilter(target.Texture, TextureFilter.Bilinear);
        return target;
    }

    /// <summary>What is drawn from now on goes here, until another target is bound.</summary>
    public void Bind() => Raylib.BeginTextureMode(target);
    public static void Unbind()
    {
        Layering.Reset();
        Raylib.EndTextureMode();
    }

    /// <summary>Fills a rectangle of whatever is bound, with nothing shining through.</summary>
    public void DrawTo(float toWidth, float toHeight)
    {
        Rlgl.DisableColorBlend();
        Raylib.DrawTexturePro(Texture, new(0, 0, width, -height), new(0, 0, toWidth, toHeight), default, 0, Color.White);
        Rlgl.DrawRenderBatchActive();
        Rlgl.EnableColorBlend();
    }

    /// <summary>Fills the other picture with this one, whatever its size.</summary>
    public void CopyTo(GpuPicture other)
    {
        other.Bind();
        DrawTo(other.Width, other.Height);
        Unbind();
    }

    /// <summary>Waits until all that was asked for is drawn: for whoever measures.</summary>
    public unsafe void Finish()
    {
        Bind();
        Raylib.MemFree(Rlgl.ReadScreenPixels(1, 1));
        Unbind();
    }

    public void Save(string file)
    {
        var image = Raylib.LoadImageFromTexture(Texture);
        Raylib.ImageFlipVertical(ref image);
        // Blending leaves holes in the alpha of the kept picture; a player sees none.
        Raylib.ImageFormat(ref image, PixelFormat.UncompressedR8G8B8);
        var saved = Raylib.ExportImage(image, file);
        Raylib.UnloadImage(image);
        if (!saved) throw new IOException($"{file} could not be written");
    }

    public void Dispose() => Raylib.UnloadRenderTexture(target);
}
