/*
 * Builds a round body by turning an outline about the z axis, and gives it to the object's Model.
 * Bodies with equal length, radius and paint share one mesh through a static table. The three
 * fields must therefore be set before waking, as later changes no longer reach the mesh.
 */
namespace Tessarn.Game.Battle.World.Models;

/// <summary>The body of a torpedo, a bomb or a depth charge, lying along its object's way.</summary>
public sealed class Missile : Component
{
    const int Sides = 10;
    static readonly Dictionary<(float, float, Vector3), Mesh> known = [];

    public float Length = 1, Radius = 0.07f;
    public Vector3 Paint = new(0.10f, 0.11f, 0.12f);

    protected override void Wake()
    {
        var look = (Length, Radius, Paint);
        if (!known.TryGetValue(look, out var mesh)) known[look] = mesh = Make();
        Object.GetOrAdd<Model>().Mesh = mesh;
    }

    Mesh Make()
    {
        // Its outline from tail to nose: place along the body and share of the radius.
        ReadOnlySpan<Vector2> rings = [new(-0.5f, 0.15f), new(-0.3f, 0.85f), new(-0.1f, 1), new(0.32f, 1), new(0.44f, 0.75f), new(0.5f, 0)];
        var vertices = new List<MeshVertex>();
        var corners = new List<int>();
        for (var r = 0; r < rings.Length; r++)
            for (var side = 0; side < Sides; side++)
            {
                // Ring r begins at vertex r * Sides, an order the corner numbers below rely on.
                var (sin, cos) = MathF.SinCos(side * MathF.Tau / Sides);
                var place = new Vector3(cos * Radius * rings[r].Y, sin * Radius * rings[r].Y, rings[r].X * Length);
                // The normal leans back at the tail and forward at the nose: z is -0.48 at -0.5
                // and 0.32 at 0.5, before normalizing.
                var normal = Vector3.Normalize(new(cos, sin, (rings[r].X - 0.1f) * 0.8f));
                vertices.Add(new() { Position = place, Normal = normal, Surface = Surface.Fitting, Color = Paint, Openness = 1 });
                if (r == 0) continue;
                // The remainder closes the ring: after side 9 comes side 0 again.
                var (a, b) = ((r - 1) * Sides + side, (r - 1) * Sides + (side + 1) % Sides);
                corners.AddRange([a, b, b + Sides, a, b + Sides, a + Sides]);
            }
        return new([.. vertices], [.. corners]);
    }
}
