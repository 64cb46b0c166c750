namespace Tessarn.Engine.Desktop.Interface;

/// <summary>A texture that many pictures share, and what has been put on it since it was last brought to the graphics card.</summary>
sealed class TexturePage(int width, int height)
{
    public readonly record struct Change(int X, int Y, int Width, int Height, byte[] Pixels);

    /// <summary>The outline of what is taken, from left to right: each step begins at X and is filled up to Top.</summary>
    readonly List<(int X, int Top)> steps = [(0, 0)];

    public int Width => width;
    public int Height => height;
    /// <summary>Null until it is on the graphics card.</summary>
    public GpuTexture? Texture;
    public List<Change> Changes { get; } = [];

    /// <summary>Finds the lowest place that is wide enough.</summary>
    public bool TryTake(int wide, int high, out int x, out int y)
    {
        (x, y) = (0, int.MaxValue);
        var first = -1;
        for (var i = 0; i < steps.Count && steps[i].X + wide <= width; i++)
        {
            var top = 0;
            for (var k = i; k < steps.Count && steps[k].X < steps[i].X + wide; k++) top = Math.Max(top, steps[k].Top);
            if (top + high > height || top >= y) continue;
            (x, y, first) = (steps[i].X, top, i);
        }
        if (first < 0) return false;
        var last = first;
        while (last + 1 < steps.Count && steps[last + 1].X < x + wide) last++;
        var end = last + 1 < steps.Count ? steps[last + 1].X : width;
        var rest = steps[last].Top;
        steps.RemoveRange(first, last - first + 1);
        steps.Insert(first, (x, y + high));
        if (end > x + wide) steps.Insert(first + 1, (x + wide, rest));
        return true;
    }
}
