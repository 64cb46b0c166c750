using System.Numerics;
using Raylib_cs;
using Tessarn.Engine.Graphics;
using Tessarn.Engine.Widgets;

namespace Tessarn.Engine.Desktop.Interface;

/// <summary>Draws the panels of a stage: the corners that changed go to the graphics card, the rest is there already.</summary>
public sealed unsafe class InterfacePainter : IPainter
{
    /// <summary>As many pictures as one drawing call can number.</summary>
    const int QuadsPerCall = 16384;
    /// <summary>How long a window must keep its size before everything is drawn anew for it.</summary>
    const double Settled = 0.3;

    readonly Stage stage;
    readonly RenderTargets targets;
    readonly SkiaPictures pictures;
    readonly InterfaceShader shader;
    readonly Dictionary<Panel, PanelBuffer> buffers = [];
    readonly uint indices;
    BlurredPicture? behind;
    int displayVersion;
    double resizedAt = double.NegativeInfinity;

    public InterfacePainter(Stage stage, RenderTargets targets)
    {
        this.stage = stage;
        this.targets = targets;
        shader = new(stage.Content);
        pictures = new(stage.Content, stage.Display.PixelsPerUnit);
        stage.Interface.Pictures = pictures;
        displayVersion = stage.Display.Version;
        indices = LoadIndices();
    }

    public void Prepare()
    {
        FollowDisplay();
        stage.Interface.Refresh();
        UploadPages();
        ForgetPanels();
        foreach (var panel in stage.Interface.Panels)
        {
            if (!buffers.TryGetValue(panel, out var buffer)) buffers[panel] = buffer = new(indices);
            buffer.Update(panel);
        }
    }

    public void Paint(Camera camera, GpuPicture target)
    {
        var toClip = ToClip(camera);
        var size = new Vector2(target.Width, target.Height);
        Begin(toClip, size);
        uint blurred = 0;
        foreach (var panel in stage.Interface.Panels)
        {
            if (panel.Count == 0 || !camera.Sees(panel.Object.Layer)) continue;
            if (panel.Blurs)
            {
                Rlgl.DisableScissorTest();
                blurred = (behind ??= new(stage.Content)).Take(target);
                target.Bind();
                Begin(toClip, size);
            }
            if (!Clip(panel, toClip, size)) continue;
            var (edges, fade) = Softness(panel, toClip, size);
            var buffer = buffers[panel];
            buffer.Bind();
            foreach (var run in panel.Runs)
            {
                if (run.Page == UiVertex.Behind) shader.ShowBehind(); else shader.Show(run.Grey, edges, fade);
                buffer.Draw(run, run.Page == UiVertex.Behind ? blurred : TextureFor(run.Page));
            }
        }
    }

    void Begin(in Matrix4x4 toClip, Vector2 size)
    {
        Layering.Over();
        shader.Begin(toClip, size);
    }

    void FollowDisplay()
    {
        if (displayVersion != stage.Display.Version)
        {
            displayVersion = stage.Display.Version;
            resizedAt = stage.Clock.RealTime;
        }
        if (stage.Clock.RealTime - resizedAt >= Settled) pictures.Fit(stage.Display.PixelsPerUnit);
    }

    uint TextureFor(int page) => pictures.TargetOf(page) is { } target ? targets[target].Texture.Id : pictures.Pages.All[page]!.Texture!.Id;

    void UploadPages()
    {
        DropTextures();
        var pages = pictures.Pages.All;
        for (var i = 0; i < pages.Count; i++)
        {
            if (pages[i] is not { } page) continue;
            page.Texture ??= new(page.Width, page.Height, PixelFormat.UncompressedR8G8B8A8);
            foreach (var change in page.Changes)
                fixed (byte* pixels = change.Pixels)
                    Rlgl.UpdateTexture(page.Texture.Id, change.X, change.Y, change.Width, change.Height, PixelFormat.UncompressedR8G8B8A8, pixels);
            page.Changes.Clear();
        }
    }

    void DropTextures()
    {
        foreach (var texture in pictures.Pages.Gone) texture.Dispose();
        pictures.Pages.Gone.Clear();
    }

    void ForgetPanels()
    {
        foreach (var (panel, buffer) in buffers)
        {
            if (!panel.IsDestroyed) continue;
            buffer.Dispose();
            buffers.Remove(panel);
        }
    }

    /// <summary>World to what the graphics card clips. Depth plays no part: what comes later lies on top.</summary>
    static Matrix4x4 ToClip(Camera camera)
    {
        var half = camera.HalfExtent(1);
        var lens = new Matrix4x4 { M11 = 1 / half.X, M22 = 1 / half.Y };
        if (camera.Orthographic) lens.M44 = 1; else lens.M34 = 1;
        return camera.View * lens;
    }

    /// <summary>Limits drawing to what the panel and those around it let through. False when nothing is left.</summary>
    static bool Clip(Panel panel, in Matrix4x4 toClip, Vector2 size)
    {
        var (min, max) = (Vector2.Zero, size);
        var isClipped = false;
        for (var at = panel; at != null; at = at.Outer)
        {
            if (!at.Clips) continue;
            isClipped = true;
            var (low, high) = BoxOf(at, toClip, size);
            (min, max) = (Vector2.Max(min, low), Vector2.Min(max, high));
        }
        if (!isClipped) { Rlgl.DisableScissorTest(); return true; }
        var (left, bottom) = ((int)MathF.Round(min.X), (int)MathF.Round(min.Y));
        var (right, top) = ((int)MathF.Round(max.X), (int)MathF.Round(max.Y));
        if (right <= left || top <= bottom) return false;
        Rlgl.EnableScissorTest();
        Rlgl.Scissor(left, bottom, right - left, top - bottom);
        return true;
    }

    /// <summary>Where a panel fades towards the edges of what it lets through, in pixels.</summary>
    static (Vector4 Edges, Vector2 Over) Softness(Panel panel, in Matrix4x4 toClip, Vector2 size)
    {
        if (!panel.Clips || panel.ClipSoftness == default) return default;
        var (min, max) = BoxOf(panel, toClip, size);
        return (new(min, max.X, max.Y), panel.ClipSoftness * (max - min) / (panel.ClipMax - panel.ClipMin));
    }

    /// <summary>The pixels that a panel's clip region covers.</summary>
    static (Vector2 Min, Vector2 Max) BoxOf(Panel panel, in Matrix4x4 toClip, Vector2 size)
    {
        var all = panel.Transform.LocalToWorld * toClip;
        var (a, b) = (ToPixels(panel.ClipMin, all), ToPixels(panel.ClipMax, all));
        return (Vector2.Min(a, b), Vector2.Max(a, b));

        Vector2 ToPixels(Vector2 point, in Matrix4x4 all)
        {
            var at = Vector4.Transform(new Vector4(point, 0, 1), all);
            return (new Vector2(at.X, at.Y) / at.W + Vector2.One) / 2 * size;
        }
    }

    static uint LoadIndices()
    {
        var numbers = new ushort[QuadsPerCall * 6];
        for (var i = 0; i < QuadsPerCall; i++)
        {
            ReadOnlySpan<int> quad = [0, 1, 2, 0, 2, 3];
            for (var k = 0; k < 6; k++) numbers[i * 6 + k] = (ushort)(i * 4 + quad[k]);
        }
        // Numbers can only be loaded while some array is bound.
        var array = Rlgl.LoadVertexArray();
        Rlgl.EnableVertexArray(array);
        uint loaded;
        fixed (ushort* data = numbers) loaded = Rlgl.LoadVertexBufferElement(data, numbers.Length * sizeof(ushort), false);
        Rlgl.DisableVertexArray();
        Rlgl.UnloadVertexArray(array);
        return loaded;
    }

    public void Dispose()
    {
        foreach (var buffer in buffers.Values) buffer.Dispose();
        pictures.Pages.Clear();
        DropTextures();
        Rlgl.UnloadVertexBuffer(indices);
        shader.Dispose();
        behind?.Dispose();
    }

    /// <summary>A panel's corners on the graphics card.</summary>
    sealed class PanelBuffer(uint indices) : IDisposable
    {
        readonly uint array = Rlgl.LoadVertexArray();
        uint corners;
        int room, version, boundFrom;

        public void Update(Panel panel)
        {
            if (version == panel.Version) return;
            version = panel.Version;
            fixed (UiVertex* data = panel.Vertices)
            {
                if (panel.Count <= room)
                {
                    if (panel.Count > 0) Rlgl.UpdateVertexBuffer(corners, data, panel.Count * sizeof(UiVertex), 0);
                    return;
                }
                if (corners != 0) Rlgl.UnloadVertexBuffer(corners);
                room = Math.Max(256, panel.Count * 3 / 2);
                Rlgl.EnableVertexArray(array);
                corners = Rlgl.LoadVertexBuffer(null, room * sizeof(UiVertex), true);
                Rlgl.UpdateVertexBuffer(corners, data, panel.Count * sizeof(UiVertex), 0);
                Rlgl.EnableVertexBufferElement(indices);
                Point(0);
                Rlgl.DisableVertexArray();
            }
        }

        public void Bind() => Rlgl.EnableVertexArray(array);

        public void Draw(PageRun run, uint texture)
        {
            Rlgl.EnableTexture(texture);
            for (var done = 0; done < run.Count;)
            {
                var start = run.Start + done;
                var from = start - start % (QuadsPerCall * 4);
                if (from != boundFrom) Point(from);
                var count = Math.Min(run.Count - done, from + QuadsPerCall * 4 - start);
                DrawCount.Add(count / 4 * 6);
                Rlgl.DrawVertexArrayElements((start - from) / 4 * 6, count / 4 * 6, null);
                done += count;
            }
        }

        /// <summary>Numbers are short: corners beyond their reach are counted from further on.</summary>
        void Point(int from)
        {
            boundFrom = from;
            Rlgl.EnableVertexBuffer(corners);
            InterfaceShader.Describe(from * sizeof(UiVertex));
        }

        public void Dispose()
        {
            Rlgl.UnloadVertexArray(array);
            if (corners != 0) Rlgl.UnloadVertexBuffer(corners);
        }
    }
}
