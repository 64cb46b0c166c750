namespace Tessarn.Game.Battle.Marks;

/// <summary>
/// Keeps the plates of ships behind one another apart. They pile up over the first one, then stand beside it; who comes too late
/// finds no room. All lengths are those of the picture one unit before the eye.
/// </summary>
public sealed class PlatePile
{
    /// <summary>A plate further off than its own width would seem another ship's.</summary>
    const float Reach = 2.2f;
    const float SidewaysCost = 3, RestlessCost = 1.5f;

    readonly List<(Vector2 Middle, Vector2 Half)> taken = [];
    readonly List<float> columns = [], rows = [];

    /// <summary>What lies above belongs to the battle's score.</summary>
    public float Roof;

    public void Clear() => taken.Clear();

    /// <summary>Keeps a place free of plates.</summary>
    public void Keep(Vector2 middle, Vector2 half) => taken.Add((middle, half));

    /// <param name="home">The middle of the plate, just over its ship.</param>
    /// <param name="before">How far off it was: from two places as good as each other it keeps its own.</param>
    /// <returns>How far off it stands from now on; null if there is no room.</returns>
    public Vector2? Take(Vector2 home, Vector2 half, Vector2 before)
    {
        var start = home with { Y = MathF.Min(home.Y, Roof - half.Y) };
        if (Find(start, half, before + home - start) is not { } place) return null;
        taken.Add((place, half));
        return place - home;
    }

    Vector2? Find(Vector2 start, Vector2 half, Vector2 before)
    {
        if (IsFree(start, half)) return start;
        columns.Clear();
        rows.Clear();
        columns.Add(start.X);
        rows.Add(start.Y);
        foreach (var (middle, size) in taken)
        {
            var room = (half + size) * 1.001f;
            if (MathF.Abs(middle.X - room.X - start.X) <= half.X * Reach) columns.Add(middle.X - room.X);
            if (MathF.Abs(middle.X + room.X - start.X) <= half.X * Reach) columns.Add(middle.X + room.X);
            if (middle.Y + room.Y is var above && above > start.Y && above + half.Y <= Roof) rows.Add(above);
        }
        Vector2? best = null;
        var least = float.MaxValue;
        foreach (var x in columns)
            foreach (var y in rows)
            {
                var way = new Vector2(x, y) - start;
                var cost = MathF.Abs(way.X) * SidewaysCost + way.Y + Vector2.Distance(way, before) * RestlessCost;
                if (cost < least && IsFree(new(x, y), half)) (best, least) = (new(x, y), cost);
            }
        return best;
    }

    bool IsFree(Vector2 middle, Vector2 half)
    {
        foreach (var (other, size) in taken)
            if (MathF.Abs(middle.X - other.X) < half.X + size.X && MathF.Abs(middle.Y - other.Y) < half.Y + size.Y) return false;
        return true;
    }
}
