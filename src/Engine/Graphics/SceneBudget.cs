namespace Tessarn.Engine.Graphics;

/// <summary>What goes into a picture of the world. Each lower detail names what it spares.</summary>
public sealed record SceneBudget
{
    static readonly SceneBudget full = new();

    static readonly SceneBudget middle = full with { AirPart = 2, MirrorPart = 3, GlowPart = 4, GlowLayers = 5 };

    static readonly SceneBudget low = middle with
    {
        HasPlainSea = true, SeaSpokes = 80, SeaCoarseness = 1.6f, WaveCells = 64,
        FoamMapSide = 512, ShadowSide = 1024, MirrorPart = 0,
        FineModelsTo = 0, HasFineLand = false, HasSmoothEdges = false,
    };

    public static SceneBudget Of(SceneDetail detail) => detail switch { SceneDetail.Low => low, SceneDetail.Middle => middle, _ => full };

    /// <summary>Without ripples and shallows, and without what ships and gun flashes throw on the water.</summary>
    public bool HasPlainSea { get; private init; }
    /// <summary>The water is a fan of triangles: how many go across, and how much longer than usual they are.</summary>
    public int SeaSpokes { get; private init; } = 110;
    public float SeaCoarseness { get; private init; } = 1;
    /// <summary>Of a tile of waves, on a side.</summary>
    public int WaveCells { get; private init; } = 128;
    /// <summary>In pixels, as is that of the shadows.</summary>
    public int FoamMapSide { get; private init; } = 1024;
    public int ShadowSide { get; private init; } = 2048;

    /// <summary>What the water mirrors is drawn at this part of the picture's width and height: 2 is half. 0 for no mirror.</summary>
    public int MirrorPart { get; private init; } = 2;
    /// <summary>The same for fire, smoke and spray. At half the size, smoke rubs out the rigging before it.</summary>
    public int AirPart { get; private init; } = 1;
    /// <summary>The same for the light around bright things, and how many times it is halved from there.</summary>
    public int GlowPart { get; private init; } = 2;
    public int GlowLayers { get; private init; } = 6;

    /// <summary>Up to this distance models show their finer form. Beyond it the eye finds no difference.</summary>
    public float FineModelsTo { get; private init; } = 50;
    /// <summary>Near land has all its triangles and trees.</summary>
    public bool HasFineLand { get; private init; } = true;
    /// <summary>A picture that is smaller than its window has them at any detail.</summary>
    public bool HasSmoothEdges { get; private init; } = true;
}
