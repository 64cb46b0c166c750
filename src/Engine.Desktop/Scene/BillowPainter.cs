using System.Numerics;
using System.Runtime.InteropServices;
using Raylib_cs;
using Tessarn.Engine.Graphics;
using Tessarn.Engine.Resources;

namespace Tessarn.Engine.Desktop.Scene;

/// <summary>Draws fire, smoke and water in the air, farthest first.</summary>
sealed class BillowPainter(Content content) : IDisposable
{
    const int LongestList = 24000, Frames = 64, Columns = 8;
    /// <summary>The page is full: whoever films another cloud makes it larger.</summary>
    const int PageWidth = 2304, PageHeight = 2048;

    /// <summary>Where the frames of a book lie on the page that all share: a pixel that chose between pages would read each of them.</summary>
    readonly record struct Book(string Name, int Left, int Top, int FrameWidth, int FrameHeight);

    static readonly Dictionary<BillowBook, Book> books = new()
    {
        [BillowBook.Explosion] = new("explosion", 0, 0, 128, 128),
        [BillowBook.Blast] = new("blast", 0, 1024, 128, 128),
        [BillowBook.Water] = new("water", 1024, 0, 160, 240),
    };

    /// <summary>As <c>billow.vs</c> takes it.</summary>
    readonly record struct Corner(Vector3 Place, Vector4 Frames, Trait Trait, Vector4 Color, Vector3 Sunward);
    readonly record struct Trait(float Book, float ShareOfNextFrame, float Heat, float Softness);

    readonly GpuProgram program = new(content, "billow", "billow");
    readonly GpuMesh mesh = GpuMesh.Changing<Corner>(LongestList, 3, 4, 4, 4, 3);
    readonly GpuTexture page1 = ReadPage(content, 1), page2 = ReadPage(content, 2);
    readonly List<(float Depth, int Index)> order = [];
    readonly List<Corner> corners = [];

    static unsafe GpuTexture ReadPage(Content content, int part)
    {
        var page = new GpuTexture(PageWidth, PageHeight, PixelFormat.UncompressedR8G8B8A8);
        foreach (var book in books.Values)
        {
            using var picture = GpuTexture.ReadPixels(content, $"books/{book.Name}-{part}");
            page.Put(picture, book.Left, book.Top);
        }
        return page;
    }

    public void Paint(View view)
    {
        var billows = view.Billows.All;
        if (billows.Count == 0) return;
        var (lens, daylight, air) = (view.Lens, view.Daylight, view.Buffers.Air);
        order.Clear();
        for (var i = 0; i < billows.Count; i++)
        {
            var billow = billows[i];
            if (!lens.Sees(billow.Middle, billow.Across.Length() + billow.Up.Length())) continue;
            order.Add((Vector3.Dot(billow.Middle - lens.Eye, lens.Forward), i));
        }
        order.Sort(static (a, b) => b.Depth != a.Depth ? b.Depth.CompareTo(a.Depth) : a.Index.CompareTo(b.Index));
        corners.Clear();
        // Should there ever be too many, the farthest are missed least.
        var tooMany = Math.Max(0, order.Count - LongestList / 6);
        foreach (var (_, index) in CollectionsMarshal.AsSpan(order)[tooMany..]) Add(billows[index], lens, daylight.Sun);
        mesh.Change<Corner>(CollectionsMarshal.AsSpan(corners));

        Layering.Over();
        // They fade into what stands behind them.
        daylight.Light(program, lens)
            .Set("glare", daylight.Glare).Set("pixels", new Vector2(air.Width, air.Height)).Set("range", new Vector2(lens.Near, lens.Far))
            .Show("depth", view.Buffers.World.Depth).Show("page1", page1.Id).Show("page2", page2.Id);
        mesh.Draw();
    }

    void Add(in Billow billow, in Lens lens, Vector3 sun)
    {
        // What has no frames is drawn by its distance from the middle.
        Vector4 now = new(-1, -1, 1, 1), next = now;
        var shareOfNext = 0f;
        if (billow.Book > BillowBook.Streak)
        {
            var book = books[billow.Book];
            var frame = Math.Clamp(billow.Frame, 0, Frames - 1.02f);
            now = FrameAt(book, (int)frame, billow.IsFlipped);
            next = FrameAt(book, (int)frame + 1, billow.IsFlipped);
            shareOfNext = frame - (int)frame;
        }
        var (right, up) = (Vector3.Normalize(billow.Across), Vector3.Normalize(billow.Up));
        var near = Vector3.Normalize(Vector3.Cross(right, up));
        if (Vector3.Dot(near, lens.Forward) > 0) near = -near;
        var sunward = new Vector3(Vector3.Dot(sun, right) * (billow.IsFlipped ? -1 : 1), Vector3.Dot(sun, up), Vector3.Dot(sun, near));
        var trait = new Trait((float)billow.Book, shareOfNext, billow.Heat, MathF.Max(billow.Softness, 0.01f));
        var (middle, across, height, color) = (billow.Middle, billow.Across, billow.Up, billow.Color);
        Corner At(float x, float y)
        {
            var (u, v) = ((x + 1) / 2, (y + 1) / 2);
            var frames = new Vector4(
                float.Lerp(now.X, now.Z, u), float.Lerp(now.Y, now.W, v),
                float.Lerp(next.X, next.Z, u), float.Lerp(next.Y, next.W, v));
            return new(middle + across * x + height * y, frames, trait, color, sunward);
        }
        var (lowLeft, highRight) = (At(-1, -1), At(1, 1));
        corners.AddRange((ReadOnlySpan<Corner>)[lowLeft, At(1, -1), highRight, lowLeft, highRight, At(-1, 1)]);
    }

    /// <summary>Left, bottom, right and top of a frame, half a pixel inside so that neighbours don't shine in.</summary>
    static Vector4 FrameAt(in Book book, int frame, bool isFlipped)
    {
        var (x, y) = (book.Left + frame % Columns * book.FrameWidth, book.Top + frame / Columns * book.FrameHeight);
        var (left, right) = ((x + 0.5f) / PageWidth, (x + book.FrameWidth - 0.5f) / PageWidth);
        if (isFlipped) (left, right) = (right, left);
        return new(left, (y + book.FrameHeight - 0.5f) / PageHeight, right, (y + 0.5f) / PageHeight);
    }

    public void Dispose()
    {
        program.Dispose();
        mesh.Dispose();
        page1.Dispose();
        page2.Dispose();
    }
}
