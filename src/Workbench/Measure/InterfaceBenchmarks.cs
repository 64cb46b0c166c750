/*
 * Times the drawing of a crowded interface, once with some labels changing and once at rest,
 * against plain textured quads at the same places. Crowd builds the widgets, the painter turns
 * them into panel vertices, and BareQuads reads those vertices back as rectangles for the bare
 * calls. Window, target, stage and painter live as long as the iterator in All is suspended, so
 * each benchmark must run before the next is fetched.
 */
using System.Numerics;
using Raylib_cs;
using Tessarn.Engine.Desktop;
using Tessarn.Engine.Desktop.Drawing;
using Tessarn.Engine.Desktop.Interface;
using Tessarn.Engine.Resources;
using Tessarn.Engine.Scenes;
using Tessarn.Engine.Timing;
using Tessarn.Engine.Widgets;
using Camera = Tessarn.Engine.Graphics.Camera;

namespace Tessarn.Workbench.Measure;

/// <summary>A crowded interface against the window library's own calls for the same pictures, both until they stand in the target.</summary>
static class InterfaceBenchmarks
{
    const int Width = 1280, Height = 720, Frames = 20, Sprites = 1000, Labels = 300, Changing = 30;

    public static IEnumerable<Benchmark> All()
    {
        // Comes first, because textures and targets need the graphics context that a window
        // brings.
        GameWindow.InitHidden();
        using var target = new GpuPicture(Width, Height);
        using var targets = new RenderTargets();
        var stage = new Stage(Clock.Driven(), Content.Default());
        stage.Display.Resize(Width, Height);
        var (camera, labels) = Crowd();
        using (var painter = new InterfacePainter(stage, targets))
        {
            // BareQuads reads the panel's vertices, so the panel has to be filled before.
            painter.Prepare();
            var (quads, page) = BareQuads(stage.Interface.Panels[0]);
            var number = 0;

            double Bare() => Each(target, () => { foreach (var (from, to, tint) in quads) Raylib.DrawTexturePro(page, from, to, default, 0, tint); });

            yield return new($"{Sprites} sprites and {Labels} labels, {Changing} with a new text", "bare calls for the same pictures", 1.5,
                () => Each(target, () =>
                {
                    // The number runs on over frames and rounds, so a label never gets the text it
                    // already has. A round of 20 frames uses up 600 numbers.
                    for (var i = 0; i < Changing; i++) labels[i].Text = $"{number++:n0}";
                    painter.Prepare();
                    painter.Paint(camera, target);
                }), Bare);

            yield return new("the same without a change", "bare calls for the same pictures", 1.2,
                () =>
                {
                    // This benchmark also guards memory: 20 still frames together must stay under
                    // 1024 bytes on this thread, or the run ends with an exception instead of a
                    // time.
                    var before = GC.GetAllocatedBytesForCurrentThread();
                    var seconds = Each(target, () => { painter.Prepare(); painter.Paint(camera, target); });
                    var allocated = GC.GetAllocatedBytesForCurrentThread() - before;
                    // The watch and the jobs themselves take a few hundred bytes in all.
                    return allocated < 1024 ? seconds : throw new InvalidOperationException($"{Frames} still frames allocated {allocated} bytes");
                }, Bare);
            // Reached when the caller asks for more after the second benchmark; until then the
            // bare calls still draw from this page.
            Raylib.UnloadTexture(page);
        }
    }

    static (Camera, Label[]) Crowd()
    {
        var camera = new SceneObject("Camera").Add<Camera>();
        camera.Object.Add<CanvasCamera>();
        var root = new SceneObject("UI Root");
        root.Add<UiRoot>();
        root.Add<Panel>();
        for (var i = 0; i < Sprites; i++) Make<Sprite>(i, 40, 46).SpriteName = i % 2 == 0 ? "gold_icon" : "well";
        var labels = Enumerable.Range(0, Labels).Select(i => Make<Label>(i, 15, 120)).ToArray();
        for (var i = 0; i < Labels; i++) labels[i].Text = $"Label {i}";
        return (camera, labels);

        T Make<T>(int index, int across, float step) where T : Widget, new()
        {
            var it = new SceneObject("Widget", root.Transform);
            // Fills rows from left to right and downwards. Sprite 41, with 40 across and a step of
            // 46, is column 1 of row 1, at (-854, 460).
            it.Transform.LocalPosition = new(-900 + index % across * step, 500 - index / across * 40, 0);
            var widget = it.Add<T>();
            if (widget is Sprite) widget.Size = new(44, 44);
            return widget;
        }
    }

    static ((Rectangle, Rectangle, Color)[] Quads, Texture2D Page) BareQuads(Panel panel)
    {
        // One plain page serves all bare quads, so they draw without changing texture. It is
        // partly transparent.
        var image = Raylib.GenImageColor(4096, 4096, new Color(200, 200, 200, 200));
        var page = Raylib.LoadTextureFromImage(image);
        Raylib.UnloadImage(image);
        Raylib.SetTextureFilter(page, TextureFilter.Bilinear);
        // Four vertices make a quad, and the first and third are opposite corners, enough to give
        // the rectangle.
        var quads = new (Rectangle, Rectangle, Color)[panel.Count / 4];
        for (var i = 0; i < quads.Length; i++)
        {
            var (low, high) = (panel.Vertices[i * 4], panel.Vertices[i * 4 + 2]);
            var (min, max) = (ToPixels(low.Position), ToPixels(high.Position));
            // Texture v and pixel y both run against the panel's y here, so the high corner gives
            // the top edge and the heights are low minus high.
            quads[i] = (new(high.Uv.X * 4096, high.Uv.Y * 4096, (high.Uv.X - low.Uv.X) * 4096, (low.Uv.Y - high.Uv.Y) * 4096),
                new(min.X, max.Y, max.X - min.X, min.Y - max.Y), Color.White);
        }
        return (quads, page);

        // Both axes scale by half the height, which keeps the proportions: (0, 0) lands at (640,
        // 360), and y = 1 at pixel row 0.
        static Vector2 ToPixels(Vector3 point) => new(Width / 2f + point.X * Height / 2, Height / 2f - point.Y * Height / 2);
    }

    static double Each(GpuPicture target, Action draw) => Benchmark.Each(Frames, () =>
    {
        // Binding, clearing and finishing are timed on both sides alike, so the ratio also
        // contains this shared cost.
        target.Bind();
        Raylib.ClearBackground(Color.Black);
        draw();
        GpuPicture.Unbind();
        target.Finish();
    });
}
