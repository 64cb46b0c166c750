/*
 * Bakes soft shade into a solid by sending 96 rays from its corners and storing their mean as
 * Openness. Apply runs it all: the constructor packs the triangles into a Thicket, Refine splits
 * edges round by round, and Learn fills known through Look. At only reads known, so whatever it is
 * asked for has to pass through Learn first. The Thicket is built once from the unsplit triangles,
 * which stays right because new corners lie on the flat triangles they divide.
 */
using System.Numerics;
using Tessarn.Engine.Graphics;

namespace Tessarn.Workbench.Bake.Ships;

/// <summary>
/// Tells for every corner how much of the sky it sees. Triangles are split only where the shade bends, which takes half as many
/// as an even grid.
/// </summary>
sealed class Shade
{
    const int Rays = 96;

    readonly Thicket thicket;
    readonly float reach;
    readonly Vector3[] directions = new Vector3[Rays];
    readonly Dictionary<((int, int, int) Place, (int, int, int) Normal), float> known = [];

    Shade(Solid solid, Solid? others, float reach, bool hasGround)
    {
        this.reach = reach;
        var corners = solid.Corners.Concat(others?.Corners ?? []).Select(static corner => corner.Place).ToList();
        if (hasGround)
        {
            // Two triangles make a square 400 metres wide just below height 0. They enter the
            // thicket only, so the ground throws shade without becoming part of the solid.
            const float far = 200, below = -0.02f;
            corners.AddRange([new(-far, below, -far), new(far, below, -far), new(far, below, far)]);
            corners.AddRange([new(-far, below, -far), new(far, below, far), new(-far, below, far)]);
        }
        thicket = new([.. corners]);
        for (var i = 0; i < Rays; i++)
        {
            // Points spread evenly over a disc and lifted onto the half sphere crowd towards the
            // normal. That weights the rays by cosine, so Look can take a plain mean. Ray 0 rises
            // to 0.997 along the normal, ray 95 only to 0.07.
            var (radius, turn) = (MathF.Sqrt((i + 0.5f) / Rays), 2.399963f * i);
            directions[i] = new(radius * MathF.Cos(turn), MathF.Sqrt(1 - radius * radius), radius * MathF.Sin(turn));
        }
    }

    /// <param name="reach">Metres over which things darken each other.</param>
    /// <param name="shortest">Edges below this many metres are never split.</param>
    /// <param name="tolerance">How far the shade may bend within an edge.</param>
    /// <param name="rounds">How often an edge may be split.</param>
    /// <param name="others">Throw shade, too.</param>
    public static void Apply(Solid solid, float reach, float shortest, float tolerance, int rounds, bool hasGround = false, Solid? others = null)
    {
        var shade = new Shade(solid, others, reach, hasGround);
        for (var i = 0; i < rounds && shade.Refine(solid, shortest, tolerance); i++) { }
        // Does new work only when rounds is 0; after a Refine the corners are known already.
        shade.Learn(solid.Corners.Select(static corner => (corner.Place, corner.Normal)));
        for (var i = 0; i < solid.Corners.Count; i++) solid.Corners[i] = solid.Corners[i] with { Openness = shade.At(solid.Corners[i]) };
    }

    /// <summary>Corners that are so close and look the same way share what they see.</summary>
    static ((int, int, int) Place, (int, int, int) Normal) Key(Vector3 place, Vector3 normal)
    {
        // Cells of 2 centimetres, and steps of an eighth in the normal. The first point learned in
        // a cell answers for the later ones.
        return (Rounded(place * 50), Rounded(normal * 8));

        static (int, int, int) Rounded(Vector3 v) => ((int)MathF.Round(v.X), (int)MathF.Round(v.Y), (int)MathF.Round(v.Z));
    }

    float At(in Solid.Corner corner) => known[Key(corner.Place, corner.Normal)];

    void Learn(IEnumerable<(Vector3 Place, Vector3 Normal)> points)
    {
        // Doubles and known keys are dropped before the costly part. Threads write only to their
        // own slot of seen; known is filled afterwards on one thread, since a Dictionary can't
        // take parallel writes.
        var open = points.DistinctBy(static point => Key(point.Place, point.Normal))
            .Where(point => !known.ContainsKey(Key(point.Place, point.Normal))).ToArray();
        var seen = new float[open.Length];
        Parallel.For(0, open.Length, i => seen[i] = Look(open[i].Place, open[i].Normal));
        for (var i = 0; i < open.Length; i++) known[Key(open[i].Place, open[i].Normal)] = seen[i];
    }

    float Look(Vector3 place, Vector3 normal)
    {
        // The helper axis must not run along the normal, or the cross product would vanish; near
        // the vertical, X takes over from Y.
        var side = Vector3.Normalize(Vector3.Cross(normal, MathF.Abs(normal.Y) > 0.9f ? Vector3.UnitX : Vector3.UnitY));
        var across = Vector3.Cross(side, normal);
        var (sin, cos) = MathF.SinCos(Noise.Cell((int)(place.X * 50), (int)(place.Y * 50), (int)(place.Z * 50)) * MathF.Tau);
        // Starts a little off the surface, so that rays don't hit the triangle they leave.
        var (from, sum) = (place + normal * 0.06f, 0f);
        foreach (var way in directions)
        {
            var hit = thicket.Hit(from, side * (way.X * cos - way.Z * sin) + normal * way.Y + across * (way.X * sin + way.Z * cos), reach);
            // With a reach of 14, a hit at 7 metres counts 0.62, one at 1.4 metres 0.2, and a miss
            // 1.
            sum += hit is { } distance ? MathF.Pow(distance / reach, 0.7f) : 1;
        }
        return sum / Rays;
    }

    /// <summary>
    /// Whatever isn't averaged, such as the surface, comes from a. The tiny vector keeps Normalize
    /// from NaN when the two normals cancel out.
    /// </summary>
    static Solid.Corner Middle(in Solid.Corner a, in Solid.Corner b) => a with
    {
        Place = (a.Place + b.Place) / 2, Normal = Vector3.Normalize(a.Normal + b.Normal + new Vector3(1e-9f)),
        Grain = (a.Grain + b.Grain) / 2, Color = (a.Color + b.Color) / 2,
    };

    /// <summary>
    /// Answers whether an edge was split, which lets Apply stop early. Learning comes in one batch
    /// before the decisions, because it runs in parallel and Bends only looks up.
    /// </summary>
    bool Refine(Solid solid, float shortest, float tolerance)
    {
        var corners = solid.Corners;
        static bool IsCoarse(in Solid.Corner corner) => !corner.IsFine && corner.Surface != Surface.Fitting;
        bool IsLong(in Solid.Corner a, in Solid.Corner b) => Vector3.DistanceSquared(a.Place, b.Place) > shortest * shortest;
        var wanted = new List<(Vector3, Vector3)>();
        for (var i = 0; i < corners.Count; i++)
        {
            var (a, b) = (corners[i], corners[i % 3 == 2 ? i - 2 : i + 1]);
            wanted.Add((a.Place, a.Normal));
            // Asked of each corner here, but of the first alone below: the corners of a triangle
            // have to agree on IsFine and Surface, or Bends may look up a middle that was not
            // learned.
            if (!IsCoarse(a) || !IsLong(a, b)) continue;
            var middle = Middle(a, b);
            wanted.Add((middle.Place, middle.Normal));
        }
        Learn(wanted);
        var finer = new List<Solid.Corner>(corners.Count * 2);
        for (var i = 0; i < corners.Count; i += 3)
        {
            var (a, b, c) = (corners[i], corners[i + 1], corners[i + 2]);
            // With a tolerance of 0.11, an edge whose ends see 0.9 and 0.5 splits if its middle
            // sees 0.55 instead of 0.7.
            if (IsCoarse(a)) Split(finer, a, b, c, Bends(a, b), Bends(b, c), Bends(c, a));
            else finer.AddRange([a, b, c]);
        }
        solid.Corners = finer;
        return finer.Count > corners.Count;

        // Both neighbours of an edge decide alike, so that no gap opens.
        bool Bends(in Solid.Corner a, in Solid.Corner b) => IsLong(a, b) && MathF.Abs(At(Middle(a, b)) - (At(a) + At(b)) / 2) > tolerance;
    }

    /// <summary>
    /// Puts one to four triangles in place of one and keeps the winding. When only ca is split, two
    /// turns bring that edge to the front, and the triangle is halved from b.
    /// </summary>
    static void Split(List<Solid.Corner> to, Solid.Corner a, Solid.Corner b, Solid.Corner c, bool ab, bool bc, bool ca)
    {
        var count = (ab ? 1 : 0) + (bc ? 1 : 0) + (ca ? 1 : 0);
        // Turned so that one split edge is a–b, and the whole one of two is c–a.
        if (count == 1 && !ab || count == 2 && ca) { Split(to, b, c, a, bc, ca, ab); return; }
        var (middle, second) = (Middle(a, b), Middle(b, c));
        if (count == 0) to.AddRange([a, b, c]);
        else if (count == 1) to.AddRange([a, middle, c, middle, b, c]);
        else if (count == 2) to.AddRange([middle, b, second, a, middle, second, a, second, c]);
        else
        {
            var third = Middle(c, a);
            to.AddRange([a, middle, third, middle, b, second, third, second, c, middle, second, third]);
        }
    }

    /// <summary>Triangles sorted into boxes within boxes, so that a ray meets few of them.</summary>
    sealed class Thicket
    {
        /// <summary>
        /// An inner node has Count 0 and its children in Left and Right; a leaf owns Count entries
        /// of order from Start on.
        /// </summary>
        struct Node { public Vector3 Low, High; public int Left, Right, Start, Count; }

        const int LeafSize = 4;
        readonly Vector3[] corners;
        readonly int[] order;
        readonly Node[] nodes;

        public Thicket(Vector3[] corners)
        {
            this.corners = corners;
            order = [.. Enumerable.Range(0, corners.Length / 3)];
            var middles = order.Select(i => (corners[i * 3] + corners[i * 3 + 1] + corners[i * 3 + 2]) / 3).ToArray();
            var made = new List<Node>();
            Build(made, middles, 0, order.Length);
            nodes = [.. made];
        }

        int Build(List<Node> made, Vector3[] middles, int start, int end)
        {
            Vector3 low = new(float.MaxValue), high = new(float.MinValue), lowMiddle = low, highMiddle = high;
            for (var i = start; i < end; i++)
            {
                for (var k = 0; k < 3; k++) (low, high) = (Vector3.Min(low, corners[order[i] * 3 + k]), Vector3.Max(high, corners[order[i] * 3 + k]));
                (lowMiddle, highMiddle) = (Vector3.Min(lowMiddle, middles[order[i]]), Vector3.Max(highMiddle, middles[order[i]]));
            }
            var own = made.Count;
            // Added before the children, so that the root is node 0, where Hit starts. The list
            // holds a copy, so the entry is written again once the children's numbers are known.
            made.Add(new() { Low = low, High = high, Start = start, Count = end - start });
            if (end - start <= LeafSize) return own;
            var size = highMiddle - lowMiddle;
            var axis = size.X > size.Y && size.X > size.Z ? 0 : size.Y > size.Z ? 1 : 2;
            Array.Sort(order, start, end - start, Comparer<int>.Create((a, b) => middles[a][axis].CompareTo(middles[b][axis])));
            // Halving by number, not by space, bounds the depth: 100,000 triangles need 15 levels,
            // so the 64 places in Hit are plenty.
            var half = (start + end) / 2;
            var (left, right) = (Build(made, middles, start, half), Build(made, middles, half, end));
            made[own] = made[own] with { Left = left, Right = right, Count = 0 };
            return own;
        }

        /// <summary>How far away the nearest triangle is, if there is one within reach.</summary>
        public float? Hit(Vector3 from, Vector3 way, float reach)
        {
            static float Inverse(float value) => 1 / (MathF.Abs(value) < 1e-7f ? 1e-7f : value);
            var inverse = new Vector3(Inverse(way.X), Inverse(way.Y), Inverse(way.Z));
            float? nearest = null;
            Span<int> open = stackalloc int[64];
            var count = 0;
            open[count++] = 0;
            while (count > 0)
            {
                ref readonly var node = ref nodes[open[--count]];
                var (a, b) = ((node.Low - from) * inverse, (node.High - from) * inverse);
                var (enter, leave) = (Vector3.Min(a, b), Vector3.Max(a, b));
                var (into, outOf) = (MathF.Max(enter.X, MathF.Max(enter.Y, enter.Z)), MathF.Min(leave.X, MathF.Min(leave.Y, leave.Z)));
                if (into > outOf || outOf < 0 || into > (nearest ?? reach)) continue;
                if (node.Count == 0)
                {
                    open[count++] = node.Left;
                    open[count++] = node.Right;
                    continue;
                }
                for (var i = node.Start; i < node.Start + node.Count; i++)
                    if (Distance(order[i] * 3, from, way) is { } distance && distance < (nearest ?? reach)) nearest = distance;
            }
            return nearest;
        }

        float? Distance(int first, Vector3 from, Vector3 way)
        {
            // Solves for the hit as shares u and v of the two edges and a distance in lengths of
            // way. The sign of volume isn't asked, so both faces of a triangle stop a ray.
            var (one, two) = (corners[first + 1] - corners[first], corners[first + 2] - corners[first]);
            var across = Vector3.Cross(way, two);
            var volume = Vector3.Dot(one, across);
            if (MathF.Abs(volume) < 1e-9f) return null;
            var to = from - corners[first];
            var u = Vector3.Dot(to, across) / volume;
            if (u is < 0 or > 1) return null;
            var up = Vector3.Cross(to, one);
            var v = Vector3.Dot(way, up) / volume;
            if (v < 0 || u + v > 1) return null;
            var distance = Vector3.Dot(two, up) / volume;
            return distance > 1e-4f ? distance : null;
        }
    }
}
