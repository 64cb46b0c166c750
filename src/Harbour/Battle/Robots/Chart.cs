using System.Collections.Concurrent;
using System.Numerics;
using Tessarn.Shared.Sim;

namespace Tessarn.Harbour.Battle.Robots;

/// <summary>A map as a pilot reads it: which squares a ship can sail, and the way between two places. Made once for each map.</summary>
sealed class Chart
{
    const float Cell = 12, Room = 13;
    const int Side = 84;
    /// <summary>The largest sea that pilots know.</summary>
    public const float Width = Cell * Side;

    static readonly ConcurrentDictionary<string, Chart> charts = new();
    readonly bool[] isLand = new bool[Side * Side];
    /// <summary>Squares beside land cost more, so that ships keep off it where they can.</summary>
    readonly byte[] cost = new byte[Side * Side];

    [ThreadStatic] static Search? search;

    public static Chart Of(MapInfo map) => charts.GetOrAdd(map.svg, _ => new(ParseSVG.Of(map)));

    Chart(ParseSVG outline)
    {
        var walls = outline.svgShapes.Where(static s => s.shapes.Count > 0).Select(static s => s.shapes[0].Vertices).ToList();
        for (var i = 0; i < isLand.Length; i++)
        {
            var nearest = walls.Select(w => Distance(w, Middle(i))).DefaultIfEmpty(float.MaxValue).Min();
            isLand[i] = nearest < Room;
            cost[i] = (byte)(nearest < Room + 10 ? 4 : nearest < Room + 25 ? 2 : 1);
        }
    }

    static Vector2 Middle(int square) => new((square % Side - Side / 2 + 0.5f) * Cell, (square / Side - Side / 2 + 0.5f) * Cell);
    static int Square(Vector2 at)
    {
        return Line(at.X) + Line(at.Y) * Side;

        static int Line(float place) => Math.Clamp((int)(place / Cell + Side / 2f), 0, Side - 1);
    }

    public bool IsFree(Vector2 at) => !isLand[Square(at)];

    /// <summary>Whether a ship can sail straight from one place to another.</summary>
    public bool IsClear(Vector2 from, Vector2 to)
    {
        var way = to - from;
        var steps = (int)(way.Length() / (Cell / 2)) + 1;
        for (var i = 1; i <= steps; i++) if (isLand[Square(from + way * ((float)i / steps))]) return false;
        return true;
    }

    /// <summary>The places to steer for one after the other, without those that can be left out. Empty when there is no way.</summary>
    public void FindWay(Vector2 from, Vector2 to, List<Vector2> way)
    {
        way.Clear();
        if (IsClear(from, to)) { way.Add(to); return; }
        var (start, goal) = (NearestFree(Square(from)), NearestFree(Square(to)));
        var found = (search ??= new()).Run(this, start, goal);
        if (!found) return;
        for (var at = goal; at != start; at = search.CameFrom[at]) way.Add(Middle(at));
        way.Reverse();
        if (IsFree(to)) way.Add(to);
        // Whatever can be seen from here needs no stop on the way.
        for (var i = 0; i + 2 < way.Count;)
            if (IsClear(way[i], way[i + 2])) way.RemoveAt(i + 1);
            else i++;
    }

    int NearestFree(int square)
    {
        if (!isLand[square]) return square;
        var (x, y) = (square % Side, square / Side);
        // One ring of squares after the other.
        for (var reach = 1; reach < Side; reach++)
            for (var row = Math.Max(0, y - reach); row <= Math.Min(Side - 1, y + reach); row++)
                for (var column = Math.Max(0, x - reach); column <= Math.Min(Side - 1, x + reach); column++)
                {
                    var isOnRing = Math.Max(Math.Abs(column - x), Math.Abs(row - y)) == reach;
                    if (isOnRing && !isLand[column + row * Side]) return column + row * Side;
                }
        return square;
    }

    static float Distance(IReadOnlyList<Vector2> outline, Vector2 at)
    {
        var (nearest, isInside) = (float.MaxValue, false);
        for (var i = 0; i < outline.Count; i++)
        {
            var (a, b) = (outline[i], outline[(i + 1) % outline.Count]);
            var side = b - a;
            var along = side.LengthSquared() > 0 ? Math.Clamp(Vector2.Dot(at - a, side) / side.LengthSquared(), 0, 1) : 0;
            nearest = Math.Min(nearest, Vector2.DistanceSquared(at, a + side * along));
            if (a.Y > at.Y != b.Y > at.Y && at.X < (b.X - a.X) * (at.Y - a.Y) / (b.Y - a.Y) + a.X) isInside = !isInside;
        }
        return isInside ? 0 : MathF.Sqrt(nearest);
    }

    /// <summary>The working space of a search, kept by each thread.</summary>
    sealed class Search
    {
        static readonly (int X, int Y)[] steps = [(1, 0), (-1, 0), (0, 1), (0, -1), (1, 1), (-1, 1), (1, -1), (-1, -1)];

        public readonly int[] CameFrom = new int[Side * Side];
        readonly float[] spent = new float[Side * Side];
        readonly PriorityQueue<int, float> open = new();

        public bool Run(Chart chart, int start, int goal)
        {
            Array.Fill(spent, float.MaxValue);
            open.Clear();
            spent[start] = 0;
            open.Enqueue(start, 0);
            while (open.TryDequeue(out var at, out _))
            {
                if (at == goal) return true;
                foreach (var (dx, dy) in steps)
                {
                    var (x, y) = (at % Side + dx, at / Side + dy);
                    if (x is < 0 or >= Side || y is < 0 or >= Side) continue;
                    var next = x + y * Side;
                    var cost = spent[at] + (dx == 0 || dy == 0 ? 1 : 1.414f) * chart.cost[next];
                    if (chart.isLand[next] || cost >= spent[next]) continue;
                    spent[next] = cost;
                    CameFrom[next] = at;
                    open.Enqueue(next, cost + Vector2.Distance(new(x, y), new(goal % Side, goal / Side)));
                }
            }
            return false;
        }
    }
}
