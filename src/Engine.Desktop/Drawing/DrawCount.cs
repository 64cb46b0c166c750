namespace Tessarn.Engine.Desktop.Drawing;

/// <summary>How much the graphics card was given to do, for whoever measures.</summary>
public static class DrawCount
{
    public static int Calls { get; private set; }
    public static long Triangles { get; private set; }

    public static void Reset() => (Calls, Triangles) = (0, 0);

    internal static void Add(int corners)
    {
        Calls++;
        Triangles += corners / 3;
    }
}
