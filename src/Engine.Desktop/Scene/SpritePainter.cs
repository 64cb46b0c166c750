using System.Numerics;
using System.Runtime.InteropServices;
using Raylib_cs;
using Tessarn.Engine.Graphics;
using Tessarn.Engine.Resources;

namespace Tessarn.Engine.Desktop.Scene;

/// <summary>Draws fire, smoke and water in the air, farthest first.</summary>
sealed class SpritePainter(Content content) : IDisposable
{
    const int LongestList = 24000, Frames = 64, Columns = 8;

    readonly record struct Corner(Vector3 Place, Vector4 Frames, Vector4 Mark, Vector4 Color, Vector3 Sunward);

    readonly GpuProgram program = new(content, "sprite", "sprite");
    readonly GpuMesh mesh = GpuMesh.Changing<Corner>(LongestList, 3, 4, 4, 4, 3);
    readonly (string Name, GpuTexture Texture)[] books =
        [.. from name in new[] { "explosion", "blast", "water" } from part in new[] { 1, 2 } select (name + part, GpuTexture.Read(content, $"books/{name}-{part}"))];
    readonly List<(float Depth, int Index)> order = [];
    readonly List<Corner> corners = [];

    /// <param name="depth">How far the things behind are: sprites fade into them.</param>
    public void Paint(in Lens lens, Daylight daylight, float time, BillowList billows, uint depth, Vector2 pixels)
    {
        if (billows.All.Count == 0) return;
        order.Clear();
        for (var i = 0; i < billows.All.Count; i++)
        {
            var billow = billows.All[i];
            if (lens.Sees(billow.Middle, billow.Across.Length() + billow.Up.Length())) order.Add((Vector3.Dot(billow.Middle - lens.Eye, lens.Forward), i));
        }
        order.Sort(static (a, b) => b.Depth != a.Depth ? b.Depth.CompareTo(a.Depth) : a.Index.CompareTo(b.Index));
        corners.Clear();
        // Should there ever be too many, the farthest are missed least.
        foreach (var (_, index) in CollectionsMarshal.AsSpan(order)[Math.Max(0, order.Count - LongestList / 6)..]) Add(billows.All[index], lens, daylight.Sun);
        mesh.Change<Corner>(CollectionsMarshal.AsSpan(corners));

        Rlgl.DisableBackfaceCulling();
        Blending.Over();
        daylight.Light(program, lens, time).Set("glare", daylight.Glare).Set("pixels", pixels).Set("range", new Vector2(lens.Near, lens.Far)).Show("depth", depth);
        foreach (var (name, texture) in books) program.Show(name, texture.Id);
        mesh.Draw();
        Blending.Off();
    }

    void Add(in Billow billow, in Lens lens, Vector3 sun)
    {
        var (now, next, share) = (new Vector4(-1, -1, 1, 1), new Vector4(-1, -1, 1, 1), 0f);
        if (billow.Book < SpriteBook.Glow)
        {
            var frame = Math.Clamp(billow.Frame, 0, Frames - 1.02f);
            var size = billow.Book == SpriteBook.Water ? new Vector2(160, 240) : new Vector2(128, 128);
            (now, next, share) = (FrameAt((int)frame, size, billow.IsFlipped), FrameAt((int)frame + 1, size, billow.IsFlipped), frame - (int)frame);
        }
        var (right, up) = (Vector3.Normalize(billow.Across), Vector3.Normalize(billow.Up));
        var near = Vector3.Normalize(Vector3.Cross(right, up));
        if (Vector3.Dot(near, lens.Forward) > 0) near = -near;
        var sunward = new Vector3(Vector3.Dot(sun, right) * (billow.IsFlipped ? -1 : 1), Vector3.Dot(sun, up), Vector3.Dot(sun, near));
        var mark = new Vector4((float)billow.Book, share, billow.Heat, MathF.Max(billow.Softness, 0.01f));
        var (middle, across, height, color) = (billow.Middle, billow.Across, billow.Up, billow.Color);
        Corner At(float x, float y)
        {
            var (u, v) = ((x + 1) / 2, (y + 1) / 2);
            var frames = new Vector4(float.Lerp(now.X, now.Z, u), float.Lerp(now.Y, now.W, v), float.Lerp(next.X, next.Z, u), float.Lerp(next.Y, next.W, v));
            return new(middle + across * x + height * y, frames, mark, color, sunward);
        }
        var (lowLeft, highRight) = (At(-1, -1), At(1, 1));
        corners.AddRange((ReadOnlySpan<Corner>)[lowLeft, At(1, -1), highRight, lowLeft, highRight, At(-1, 1)]);
    }

    /// <summary>Left, bottom, right and top of a frame, half a pixel inside so that neighbours don't shine in.</summary>
    static Vector4 FrameAt(int frame, Vector2 size, bool isFlipped)
    {
        var (x, y, edge) = (frame % Columns, frame / Columns, new Vector2(0.5f) / size);
        var (left, right) = ((x + edge.X) / Columns, (x + 1 - edge.X) / Columns);
        if (isFlipped) (left, right) = (right, left);
        return new(left, (y + 1 - edge.Y) / Columns, right, (y + edge.Y) / Columns);
    }

    public void Dispose()
    {
        program.Dispose();
        mesh.Dispose();
        foreach (var (_, texture) in books) texture.Dispose();
    }
}
