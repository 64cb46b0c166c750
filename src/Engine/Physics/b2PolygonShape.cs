using nkast.Aether.Physics2D.Collision.Shapes;
using nkast.Aether.Physics2D.Common;
using nkast.Aether.Physics2D.Common.Decomposition;
using Vector2 = System.Numerics.Vector2;

namespace Tessarn.Engine.Physics;

/// <summary>A solid outline of any form. The library only knows convex ones of a few corners, so it is cut into those.</summary>
public sealed class b2PolygonShape
{
    public const float Density = 1;

    /// <summary>The outline as it was drawn.</summary>
    public IReadOnlyList<Vector2> Vertices { get; }
    internal IReadOnlyList<PolygonShape> Pieces { get; }

    public b2PolygonShape(IReadOnlyList<Vector2> vertices)
    {
        Vertices = vertices;
        Pieces = [.. Cut(vertices).Select(static piece => new PolygonShape(piece, Density))];
    }

    public static b2PolygonShape Box(float halfWidth, float halfHeight)
        => new([new(-halfWidth, -halfHeight), new(halfWidth, -halfHeight), new(halfWidth, halfHeight), new(-halfWidth, halfHeight)]);

    static IEnumerable<Vertices> Cut(IReadOnlyList<Vector2> outline)
    {
        var corners = new Vertices();
        foreach (var corner in outline)
            if (corners.Count == 0 || corners[^1].ToNumerics() != corner) corners.Add(corner.ToAether());
        while (corners.Count > 1 && corners[^1] == corners[0]) corners.RemoveAt(corners.Count - 1);
        if (corners.Count < 3 || corners.GetArea() < 1e-4f) return [];
        corners.ForceCounterClockWise();
        // Bayazit's cut needs the fewest pieces, but can't do with an outline that crosses itself.
        return Triangulate.ConvexPartition(corners, corners.IsSimple() ? TriangulationAlgorithm.Bayazit : TriangulationAlgorithm.Earclip);
    }
}
