using System.Numerics;
using Tessarn.Engine.Graphics;
using static Tessarn.Engine.Graphics.Noise;

namespace Tessarn.Workbench.Bake.Ships;

/// <summary>
/// A hull by its stations. t runs from 0 at the stern to 1 at the bow; the height is told by a level: −1 keel, 0 water line,
/// 1 deck, 2 forecastle deck.
/// </summary>
sealed record HullForm(float Length, float Beam, float Draught)
{
    /// <summary>Height of the deck above the water: astern, amidships and at the bow.</summary>
    public required Vector3 Deck { get; init; }
    /// <summary>Where a raised forecastle begins, and how high it is; none for 0.</summary>
    public float ForecastleFrom { get; init; }
    public float Forecastle { get; init; }
    /// <summary>How far the stem leans forward.</summary>
    public float Rake { get; init; } = 13;
    /// <summary>The stern's width as a share of the beam, at the water line and on deck.</summary>
    public float SternAtWater { get; init; } = 0.18f;
    public float SternOnDeck { get; init; } = 0.45f;
    /// <summary>Where the sides begin to draw in, and how late they do: the greater, the blunter.</summary>
    public float BowFrom { get; init; } = 0.56f;
    public float SternFrom { get; init; } = 0.34f;
    public float BowAtWater { get; init; } = 1.75f;
    public float BowOnDeck { get; init; } = 2.7f;
    public float SternRound { get; init; } = 2.2f;
    /// <summary>How late the side widens towards the deck.</summary>
    public float Flare { get; init; } = 1.7f;
    public float Counter { get; init; } = 0.09f;
    public float Bulwark { get; init; }
    public bool HasPlanks { get; init; }
    public Vector3 Side { get; init; }
    public Vector3 DeckColor { get; init; }

    float HalfAtWater(float t) => Half(t, BowAtWater, SternAtWater, SternRound);
    float HalfOnDeck(float t) => Half(t, BowOnDeck, SternOnDeck, SternRound + 0.4f);

    float Half(float t, float bow, float stern, float round)
    {
        if (t > BowFrom) return 1 - MathF.Pow((t - BowFrom) / (1 - BowFrom), bow);
        return t < SternFrom ? stern + (1 - stern) * (1 - MathF.Pow((SternFrom - t) / SternFrom, round)) : 1;
    }

    /// <summary>The main deck's height; it rises towards both ends.</summary>
    float DeckAt(float t)
    {
        var (ahead, astern) = (Math.Clamp((t - 0.45f) / 0.55f, 0, 1), Math.Clamp((0.45f - t) / 0.45f, 0, 1));
        return Deck.Y + (Deck.Z - Deck.Y) * ahead * ahead + (Deck.X - Deck.Y) * astern * astern;
    }

    float TopAt(float t) => DeckAt(t) + (IsForecastle(t) ? Forecastle : 0);
    bool IsForecastle(float t) => Forecastle > 0 && t >= ForecastleFrom - 1e-4f;

    float Stem(float height)
    {
        if (height < 0) return Length / 2 - Rake - Rake * 0.35f * MathF.Pow(Math.Clamp(-height / Draught, 0, 1), 1.6f);
        return Length / 2 - Rake * MathF.Pow(1 - MathF.Min(height / (Deck.Z + Forecastle), 1), 1.15f);
    }

    float Stern(float height) => height >= 0
        ? -Length / 2 + Counter * Length * 0.18f * (1 - Math.Clamp(height / Deck.X, 0, 1))
        : -Length / 2 + Counter * Length * (0.18f + 0.9f * MathF.Pow(Math.Clamp(-height / Draught, 0, 1), 0.8f));

    /// <summary>A point of the starboard side.</summary>
    public Vector3 At(float t, float level)
    {
        float height, half;
        if (level < 0)
        {
            height = Draught * float.Lerp(0.25f, 1, Step(0, 0.26f, t)) * level;
            // Boxy amidships, a V at the ends.
            var middle = Step(0, 0.3f, t) * (1 - Step(0.62f, 1, t));
            half = HalfAtWater(t) * MathF.Pow(MathF.Max(0, 1 - MathF.Pow(-level, float.Lerp(1.5f, 5.5f, middle))), float.Lerp(0.85f, 0.42f, middle));
        }
        else
        {
            var deck = DeckAt(t);
            height = level > 1 ? deck + Forecastle * (level - 1) : deck * level;
            half = float.Lerp(HalfAtWater(t), HalfOnDeck(t), MathF.Pow(Math.Clamp(height / (deck + Forecastle), 0, 1), Flare));
        }
        return new(half * Beam / 2, height, float.Lerp(Stern(height), Stem(height), t));
    }

    Vector3 NormalAt(float t, float level)
    {
        const float step = 0.004f;
        var along = At(MathF.Min(t + step, 1), level) - At(MathF.Max(t - step, 0), level);
        var up = At(t, level <= 1 && Forecastle <= 0 ? MathF.Min(level + 0.02f, 1) : level + 0.02f) - At(t, level - 0.02f);
        var normal = Vector3.Cross(up, along);
        return normal.LengthSquared() < 1e-12f ? Vector3.UnitX : Vector3.Normalize(normal);
    }

    /// <summary>The station at a place along the ship, measured on deck.</summary>
    public float StationAt(float z)
    {
        var t = (z + Length / 2) / Length;
        for (var i = 0; i < 6; i++)
        {
            var height = TopAt(t);
            t += (z - float.Lerp(Stern(height), Stem(height), t)) / Length;
        }
        return Math.Clamp(t, 0, 1);
    }

    /// <summary>The height of the uppermost deck at a place along the ship.</summary>
    public float DeckHeight(float z) => TopAt(StationAt(z));
    public float HalfWidth(float z) => At(StationAt(z), IsForecastle(StationAt(z)) ? 2 : 1).X;

    /// <summary>The level of a height above the water at a station.</summary>
    public float LevelAt(float t, float height)
    {
        var deck = DeckAt(t);
        return height <= deck ? height / deck : 1 + (height - deck) / MathF.Max(Forecastle, 0.01f);
    }

    public void Build(Solid to)
    {
        var stations = Stations(to.IsSimple ? 20 : 42);
        float[] levels = to.IsSimple ? [-1, -0.7f, 0, 0.5f, 1] : [-1, -0.92f, -0.72f, -0.4f, 0, 0.25f, 0.5f, 0.75f, 1];
        to.Paint(Side, Surface.HullSide);
        for (var i = 0; i + 1 < stations.Count; i++)
        {
            for (var k = 0; k + 1 < levels.Length; k++) Plate(to, stations[i], stations[i + 1], levels[k], levels[k + 1]);
            if (!IsForecastle(stations[i])) continue;
            Plate(to, stations[i], stations[i + 1], 1, 1.5f);
            Plate(to, stations[i], stations[i + 1], 1.5f, 2);
        }
        for (var k = 0; k + 1 < levels.Length; k++) Transom(to, levels[k], levels[k + 1]);
        if (Forecastle > 0)
        {
            var (low, high) = (At(ForecastleFrom, 1), At(ForecastleFrom, 2));
            to.Paint(Side).Quad(Port(low), Port(high) with { Z = low.Z }, high with { Z = low.Z }, low);
        }
        for (var i = 0; i + 1 < stations.Count; i++) BuildDeck(to, stations[i], stations[i + 1]);
    }

    /// <summary>Closer together towards the ends.</summary>
    List<float> Stations(int count)
    {
        var stations = new List<float>();
        for (var i = 0; i <= count; i++) stations.Add((float)i / count - 0.03f * MathF.Sin(MathF.Tau * i / count));
        if (Forecastle <= 0) return stations;
        stations.RemoveAll(t => MathF.Abs(t - ForecastleFrom) < 0.012f);
        stations.Add(ForecastleFrom);
        stations.Sort();
        return stations;
    }

    static Vector3 Port(Vector3 starboard) => starboard with { X = -starboard.X };

    /// <summary>Dirt and portholes follow the deck's edge.</summary>
    Vector2 Grain(Vector3 place, float t) => new(place.Z, place.Y - TopAt(t));

    void Plate(Solid to, float aft, float fore, float low, float high)
    {
        Vector3 a = At(aft, low), b = At(fore, low), c = At(fore, high), d = At(aft, high);
        Vector3 na = NormalAt(aft, low), nb = NormalAt(fore, low), nc = NormalAt(fore, high), nd = NormalAt(aft, high);
        Vector2 ga = Grain(a, aft), gb = Grain(b, fore), gc = Grain(c, fore), gd = Grain(d, aft);
        to.Smooth(a, c, b, na, nc, nb, ga, gc, gb);
        to.Smooth(a, d, c, na, nd, nc, ga, gd, gc);
        to.Smooth(Port(a), Port(b), Port(c), Port(na), Port(nb), Port(nc), ga, gb, gc);
        to.Smooth(Port(a), Port(c), Port(d), Port(na), Port(nc), Port(nd), ga, gc, gd);
    }

    void Transom(Solid to, float low, float high)
    {
        var normal = Vector3.Normalize(new(0, -0.15f, -1));
        Vector3 a = At(0, low), b = At(0, high);
        Vector2 ga = Grain(a, 0), gb = Grain(b, 0);
        to.Paint(Side, Surface.HullSide).Smooth(Port(a), Port(b), b, normal, normal, normal, ga, gb, gb);
        to.Smooth(Port(a), b, a, normal, normal, normal, ga, gb, ga);
    }

    void BuildDeck(Solid to, float aft, float fore)
    {
        var isRaised = IsForecastle(aft);
        Vector3 a = At(aft, isRaised ? 2 : 1), b = At(fore, isRaised ? 2 : 1);
        var lanes = to.IsSimple ? 2 : 4;
        for (var i = -lanes; i < lanes; i++)
        {
            var isEdge = i == -lanes || i == lanes - 1;
            if (HasPlanks && !isEdge) to.Paint(Paints.Planks, Surface.Planks);
            else to.Paint(DeckColor * (isEdge ? 0.8f : 1), Surface.SteelDeck);
            var (from, till) = ((float)i / lanes, (float)(i + 1) / lanes);
            to.Quad(a with { X = a.X * from }, b with { X = b.X * from }, b with { X = b.X * till }, a with { X = a.X * till });
        }
        if (Bulwark <= 0 || aft <= 0.8f) return;
        to.Paint(Side);
        foreach (var side in Solid.Sides)
        {
            Vector3 Edge(Vector3 p) => p with { X = p.X * side };
            Vector3 Raised(Vector3 p, float t) => Edge(p) + new Vector3(side * 0.15f, Bulwark * Step(0.80f, 0.86f, t), 0.2f);
            to.Sheet(Edge(a), Edge(b), Raised(b, fore), Raised(a, aft));
        }
    }
}
