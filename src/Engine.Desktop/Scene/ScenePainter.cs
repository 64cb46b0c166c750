using System.Numerics;
using Tessarn.Engine.Graphics;
using Tessarn.Engine.Ocean;
using Tessarn.Engine.Resources;

namespace Tessarn.Engine.Desktop.Scene;

/// <summary>
/// Draws the world for every camera that looks at it in perspective. One with a sky gets the whole scene; any other gets the
/// models alone, cut out, as for a ship on a page of the interface.
/// </summary>
public sealed class ScenePainter(Stage stage) : IPainter
{
    /// <summary>A battle draws one size; a page with a ship in it two.</summary>
    const int KeptSizes = 3;

    readonly Scenery scenery = stage.Scenery;
    readonly BillowList billows = new();
    readonly List<SceneBuffers> allBuffers = [];
    SceneDetail detail = stage.Scenery.Detail;
    Tools? tools;
    Daylight? daylight;
    /// <summary>Without a shader or a texture there is no world; to try again in each frame would only cost memory.</summary>
    bool isBroken;
    string sceneThen = "";

    /// <summary>Made when the first world comes into sight: most screens never need them.</summary>
    sealed class Tools : IDisposable
    {
        readonly List<IDisposable> parts = [];

        public Tools(Content content, Scenery scenery)
        {
            try
            {
                Foam = Keep(GpuTexture.Read(content, "textures/foam", repeats: true, hasMips: true));
                Models = Keep(new ModelPainter(content, scenery));
                Sea = Keep(new SeaPainter(content, scenery.Budget, Foam));
                FoamMaps = Keep(new FoamMaps(content, Foam, scenery.Budget.FoamMapSide));
                Islands = Keep(new IslandPainter(content, Models.Grain, scenery.Budget.HasFineLand));
                Billows = Keep(new BillowPainter(content));
                Screen = Keep(GpuMesh.WholeScreen());
                Sky = Keep(new GpuProgram(content, "screen", "sky"));
                Finish = Keep(new Finish(content, Screen));
                Shadow = Keep(new DrawTarget(scenery.Budget.ShadowSide, scenery.Budget.ShadowSide, hasDepth: true, isBright: false));
            }
            catch
            {
                Dispose();
                throw;
            }
        }

        public GpuTexture Foam { get; }
        public ModelPainter Models { get; }
        public SeaPainter Sea { get; }
        public FoamMaps FoamMaps { get; }
        public IslandPainter Islands { get; }
        public BillowPainter Billows { get; }
        public GpuMesh Screen { get; }
        public GpuProgram Sky { get; }
        public Finish Finish { get; }
        public DrawTarget Shadow { get; }

        T Keep<T>(T part) where T : IDisposable
        {
            parts.Add(part);
            return part;
        }

        public void Dispose() { foreach (var part in parts) part.Dispose(); }
    }

    public void Prepare()
    {
        if (detail != scenery.Detail)
        {
            detail = scenery.Detail;
            isBroken = false;
            Drop();
        }
        if (sceneThen == stage.SceneName) return;
        sceneThen = stage.SceneName;
        tools?.Models.Clean();
    }

    public void Paint(Camera camera, GpuPicture target)
    {
        if (camera.Orthographic || isBroken) return;
        var hasSea = camera.Clear == ClearMode.Sky && scenery.Sea != null;
        if (!hasSea && scenery.Models.Count == 0) return;
        if (tools == null)
        {
            isBroken = true;
            tools = new(stage.Content, scenery);
            isBroken = false;
        }
        if (!hasSea && !tools.Models.HasAny(camera)) return;
        var view = ViewOf(camera, hasSea);
        Gather(camera);
        if (hasSea) MoveSea(view);
        PaintShadows(view);
        if (hasSea) PaintMirror(view);
        PaintWorld(view);
        PaintAir(view, target);
    }

    View ViewOf(Camera camera, bool hasSea)
    {
        var lens = Lens.Of(camera);
        var share = hasSea ? scenery.Resolution : 1;
        var (width, height) = (MathF.Ceiling(camera.PixelSize.X * share), MathF.Ceiling(camera.PixelSize.Y * share));
        var buffers = BuffersFor((int)width, (int)height, isEnlarged: share < 1);
        var daylight = DaylightFor(scenery.Sea);
        return new(camera, lens, buffers, daylight, ShadeFor(lens, daylight.Sun), tools!.Shadow, billows, hasSea);
    }

    void MoveSea(View view)
    {
        tools!.Islands.Update(scenery, view.Daylight.Sun);
        tools.Sea.Update(scenery.Sea!.Waves);
        tools.FoamMaps.Update(scenery, view.Lens, view.Billows);
    }

    void PaintShadows(View view)
    {
        view.Shadows.Bind();
        tools!.Models.PaintDepth(view.Camera, view.Shade);
    }

    /// <summary>Ships and land upside down, for the water to show.</summary>
    void PaintMirror(View view)
    {
        if (view.Buffers.Mirror is not { } mirror) return;
        var mirrored = view with { Lens = view.Lens.Mirrored };
        mirror.Bind();
        tools!.Models.Paint(mirrored, mirror);
        tools.Islands.Paint(mirrored);
        mirror.MakeMips();
    }

    void PaintWorld(View view)
    {
        var world = view.Buffers.World;
        world.Bind();
        tools!.Models.Paint(view, world);
        tools.Models.PaintEdges(view, world);
        if (!view.HasSea) return;
        tools.Islands.Paint(view);
        tools.Sea.Paint(view, scenery.Waterlines, tools.FoamMaps, tools.Islands);
        view.Daylight.Paint(tools.Sky, view.Lens, tools.Screen);
    }

    /// <summary>Fire, smoke and spray, and the last touch on the whole picture.</summary>
    void PaintAir(View view, GpuPicture target)
    {
        view.Buffers.Air.Bind();
        tools!.Billows.Paint(view);
        tools.Finish.Paint(view, target);
    }

    /// <summary>All that burns, smokes and sprays in sight of the camera.</summary>
    void Gather(Camera camera)
    {
        billows.Begin(camera);
        foreach (var source in scenery.Billows) if (source.IsRunning && camera.Sees(source.Object.Layer)) source.Fill(billows);
        // The brightest win when there are more than the shaders take.
        if (billows.Flashes.Count > ShaderNumbers.Flashes) billows.Flashes.Sort((a, b) => Weight(b).CompareTo(Weight(a)));

        float Weight(Flash flash) => flash.Color.X * flash.Reach * flash.Reach / (100 + Vector3.DistanceSquared(flash.Place, billows.Eye));
    }

    /// <summary>Shadows fall where the eye rests, or else some way ahead.</summary>
    Shade ShadeFor(in Lens lens, Vector3 sun)
    {
        var (middle, reach) = scenery.Sea is { Focus: { } focus } sea && focus.IsAlive()
            ? (focus.Position, sea.FocusReach) : (lens.Eye + lens.Forward * 25, 20);
        return Shade.Around(middle, reach, sun, tools!.Shadow.Width);
    }

    Daylight DaylightFor(Sea? sea)
    {
        var weather = sea?.Weather ?? Weather.All["midday"];
        if (daylight?.Weather.Name != weather.Name)
        {
            var next = new Daylight(stage.Content, weather);
            daylight?.Dispose();
            daylight = next;
        }
        daylight.Turn(sea?.Transform.EulerAngles.Y ?? 0);
        // Shaders would lose the fractions of a long time.
        daylight.Time = (float)(stage.Clock.Time % 3600);
        return daylight;
    }

    SceneBuffers BuffersFor(int width, int height, bool isEnlarged)
    {
        var place = allBuffers.FindIndex(buffers => buffers.Width == width && buffers.Height == height && buffers.Smooth != null == isEnlarged);
        var found = place >= 0 ? allBuffers[place] : new SceneBuffers(width, height, scenery.Budget, isEnlarged);
        if (place >= 0) allBuffers.RemoveAt(place);
        allBuffers.Insert(0, found);
        if (allBuffers.Count > KeptSizes)
        {
            allBuffers[^1].Dispose();
            allBuffers.RemoveAt(allBuffers.Count - 1);
        }
        return found;
    }

    void Drop()
    {
        tools?.Dispose();
        tools = null;
        foreach (var buffers in allBuffers) buffers.Dispose();
        allBuffers.Clear();
    }

    public void Dispose()
    {
        Drop();
        daylight?.Dispose();
    }
}
