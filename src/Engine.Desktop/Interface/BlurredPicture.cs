using System.Numerics;
using Tessarn.Engine.Resources;

namespace Tessarn.Engine.Desktop.Interface;

/// <summary>What has been drawn so far, out of focus: popups stand before it.</summary>
sealed class BlurredPicture(Content content) : IDisposable
{
    /// <summary>Halved down to so few rows, a picture is as soft in every window.</summary>
    const int Rows = 180;

    readonly GpuProgram shrink = new(content, "screen", "shrink"), grow = new(content, "screen", "grow");
    readonly GpuMesh screen = GpuMesh.WholeScreen();
    readonly List<DrawTarget> halves = [];
    GpuPicture? source;

    /// <summary>Binds other targets: whoever draws binds the own one again.</summary>
    /// <returns>The texture that holds the picture.</returns>
    public uint Take(GpuPicture picture)
    {
        if (source != picture) Fit(picture);
        Layering.Replace();
        var (from, width, height) = (picture.Texture.Id, picture.Width, picture.Height);
        foreach (var half in halves)
        {
            half.Bind(false);
            shrink.Use().Set("pixel", new Vector2(1f / width, 1f / height)).Show("picture", from);
            screen.Draw();
            (from, width, height) = (half.Color, half.Width, half.Height);
        }
        if (halves.Count < 2) return from;
        // One step up again, or the large pixels would show.
        var last = halves[^2];
        last.Bind(false);
        grow.Use().Set("pixel", new Vector2(1f / width, 1f / height)).Show("picture", from);
        screen.Draw();
        return last.Color;
    }

    void Fit(GpuPicture picture)
    {
        Drop();
        source = picture;
        var (width, height) = (picture.Width, picture.Height);
        while (height > Rows)
        {
            (width, height) = (width / 2, height / 2);
            halves.Add(new(width, height));
        }
    }

    void Drop()
    {
        foreach (var half in halves) half.Dispose();
        halves.Clear();
    }

    public void Dispose()
    {
        Drop();
        screen.Dispose();
        shrink.Dispose();
        grow.Dispose();
    }
}
