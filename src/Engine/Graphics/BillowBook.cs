namespace Tessarn.Engine.Graphics;

/// <summary>What is seen in the air.</summary>
public enum BillowBook
{
    /// <summary>Drawn by <c>billow.fs</c> out of nothing.</summary>
    Glow,
    Streak,
    /// <summary>From here on filmed clouds, kept as frames that know how light falls on them from each side.</summary>
    Explosion,
    Blast,
    Water,
}
