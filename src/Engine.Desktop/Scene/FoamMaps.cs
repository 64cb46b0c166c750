using System.Numerics;
using System.Runtime.InteropServices;
using Tessarn.Engine.Graphics;
using Tessarn.Engine.Ocean;
using Tessarn.Engine.Resources;

namespace Tessarn.Engine.Desktop.Scene;

/// <summary>What makes foam; <c>foam.fs</c> draws each in its own way.</summary>
enum FoamKind { Wake, Splash, Trail, Rim }

/// <summary>
/// Foam, milky water and slopes that ships and shells leave, seen from above in a near and a far map. The sea reads them, so
/// that nothing floats above the waves or drowns in them. The lights on the water, of marks and trails, have two maps of their own.
/// </summary>
sealed class FoamMaps(Content content, GpuTexture foam, int mapSize) : IDisposable
{
    const float NearReach = 150, FarReach = 800;
    const int MostCorners = 60000;

    /// <summary>As <c>foam.vs</c> takes it.</summary>
    readonly record struct Corner(Vector2 Place, Vector2 Inside, Trait Trait, Vector2 Aft);
    /// <summary>Wakes and rims have the beam and the length of their ship, a splash has its age from 0 to 1.</summary>
    readonly record struct Trait(float Kind, float Strength, float BeamOrAge, float Length)
    {
        public Trait(FoamKind kind, float strength = 0, float beamOrAge = 0, float length = 0) : this((float)kind, strength, beamOrAge, length) { }
    }
    readonly record struct LightCorner(Vector2 Place, Vector4 Color);

    readonly GpuProgram program = new(content, "foam", "foam");
    readonly GpuTexture shipWaves = GpuTexture.Read(content, "textures/ship-waves");
    readonly DrawTarget near = new(mapSize, mapSize), far = new(mapSize, mapSize);
    readonly GpuMesh mesh = GpuMesh.Changing<Corner>(MostCorners, 2, 2, 4, 2);
    readonly List<Corner> corners = [];
    readonly GpuProgram lightProgram = new(content, "mark", "mark");
    readonly DrawTarget nearLight = new(mapSize, mapSize, isBright: false), farLight = new(mapSize, mapSize, isBright: false);
    readonly GpuMesh lightMesh = GpuMesh.Changing<LightCorner>(MostCorners, 2, 4);
    readonly List<LightCorner> lights = [];
    Vector4 nearMap, farMap;
    Vector2 eye;
    Lens lens;

    public void Update(Scenery scenery, in Lens lens, BillowList billows)
    {
        (this.lens, eye) = (lens, new(lens.Eye.X, lens.Eye.Z));
        corners.Clear();
        foreach (var wash in scenery.Washes) if (wash.IsRunning && wash.Strength > 0.02f) AddWake(wash);
        foreach (var line in scenery.Waterlines) if (line.IsRunning && line.Afloat > 0) AddRim(line);
        foreach (var trail in scenery.Trails) if (trail.IsRunning) AddTrail(trail);
        foreach (var (middle, radius, age) in billows.Rings) AddSplash(middle, radius, age);
        mesh.Change<Corner>(CollectionsMarshal.AsSpan(corners));

        var ahead = new Vector2(lens.Forward.X, lens.Forward.Z);
        ahead = ahead.LengthSquared() > 1e-4f ? Vector2.Normalize(ahead) : default;
        nearMap = Map(eye + ahead * NearReach * 0.42f, NearReach);
        farMap = Map(eye + ahead * FarReach * 0.3f, FarReach);
        DrawFoam(near, nearMap);
        DrawFoam(far, farMap);
        UpdateLights(scenery);
    }

    void UpdateLights(Scenery scenery)
    {
        var hadLights = lights.Count > 0;
        lights.Clear();
        foreach (var mark in scenery.Marks) if (mark.IsRunning && mark.Shape != null) AddMark(mark, mark.Shape);
        foreach (var trail in scenery.Trails) if (trail.IsRunning) AddGlow(trail);
        if (lights.Count == 0 && !hadLights) return;
        lightMesh.Change<LightCorner>(CollectionsMarshal.AsSpan(lights));
        DrawLights(nearLight, nearMap);
        DrawLights(farLight, farMap);
    }

    void DrawLights(DrawTarget target, Vector4 map)
    {
        target.Bind();
        Layering.Over();
        lightProgram.Use().Set("map", map);
        lightMesh.Draw();
    }

    void AddMark(SeaMark mark, MarkShape shape)
    {
        var world = mark.Transform.LocalToWorld;
        var color = mark.Color.ToLinear();
        foreach (var corner in shape.Corners)
        {
            var place = Vector3.Transform(new Vector3(corner.X, 0, corner.Y), world);
            var cover = corner.Z * mark.Color.A;
            lights.Add(new(new(place.X, place.Z), new(color * cover, cover)));
        }
    }

    /// <summary>A map's middle and 1 / its size, as the shaders read them. It moves in whole pixels, or its pattern would crawl.</summary>
    Vector4 Map(Vector2 middle, float reach)
    {
        var pixel = reach / mapSize;
        return new(MathF.Round(middle.X / pixel) * pixel, MathF.Round(middle.Y / pixel) * pixel, 1 / reach, 0);
    }

    void DrawFoam(DrawTarget target, Vector4 map)
    {
        target.Bind();
        Layering.Add();
        program.Use().Set("map", map).Show("foam", foam.Id).Show("shipWaves", shipWaves.Id);
        mesh.Draw();
    }

    public void Give(GpuProgram sea) => sea
        .Set("nearMap", nearMap).Show("nearFoam", near.Color).Show("nearLight", nearLight.Color)
        .Set("farMap", farMap).Show("farFoam", far.Color).Show("farLight", farLight.Color);

    /// <summary>A ribbon along the path that a ship has run, from a little ahead of its stem.</summary>
    void AddWake(Wash wash)
    {
        var (length, beam) = (wash.Length, wash.Beam);
        var trait = new Trait(FoamKind.Wake, wash.Strength, beam, length);
        var aft = -wash.Heading;
        Corner left = default, right = default;
        var (place, behind) = (wash.Here - aft * length * 0.56f, -0.06f * length);
        for (; behind < length / 2; behind += length * 0.08f)
        {
            Cross(place, behind, aft, 0);
            place += aft * length * 0.08f;
        }
        behind = length / 2 + (wash.Path.Count > 0 ? Vector2.Distance(wash.Here, wash.Path[0]) : 0);
        for (var i = 0; i + 1 < wash.Path.Count; i++)
        {
            var way = wash.Path[i + 1] - wash.Path[i];
            var step = way.Length();
            if (step < 1e-3f) continue;
            way /= step;
            Cross(wash.Path[i], behind, way, MathF.Acos(Math.Clamp(Vector2.Dot(way, aft), -1, 1)) / step);
            (aft, behind) = (way, behind + step);
        }

        void Cross(Vector2 middle, float back, Vector2 aft, float curve)
        {
            var width = MathF.Min(MathF.Max(back, 0) * 0.46f + beam * 1.2f, 3.1f * length);
            // On the inside of a turn the ribbon must not fold over itself.
            if (curve > 0.001f) width = MathF.Min(width, 0.95f / curve);
            var across = new Vector2(-aft.Y, aft.X) * width;
            var nextLeft = new Corner(middle - across, new(-width, back), trait, aft);
            var nextRight = new Corner(middle + across, new(width, back), trait, aft);
            if (left != default) Quad(left, right, nextRight, nextLeft);
            (left, right) = (nextLeft, nextRight);
        }
    }

    void AddRim(Waterline line)
    {
        const float room = 1;
        var trait = new Trait(FoamKind.Rim, line.Afloat, line.Beam, line.Length);
        var (place, forward) = (line.Transform.Position, line.Transform.Forward);
        var (middle, ahead) = (new Vector2(place.X, place.Z), Vector2.Normalize(new(forward.X, forward.Z)));
        var right = new Vector2(ahead.Y, -ahead.X);
        var (wide, far) = (line.Beam / 2 + room, line.Length / 2 + room);
        Corner At(float x, float y) => new(middle + right * x + ahead * y, new(x, y), trait, -ahead);
        Quad(At(-wide, -far), At(wide, -far), At(wide, far), At(-wide, far));
    }

    void AddTrail(Trail trail)
    {
        if (!IsSeen(trail, out var head, out var tail, out var across)) return;
        var (trait, aft) = (new Trait(FoamKind.Trail), Vector2.Normalize(tail - head));
        var (atHead, atTail) = (across * TrailWidth(head), across * TrailWidth(tail));
        Quad(
            new(head - atHead, new(-1, 0), trait, aft), new(head + atHead, new(1, 0), trait, aft),
            new(tail + atTail, new(1, 1), trait, aft), new(tail - atTail, new(-1, 1), trait, aft));
    }

    void AddGlow(Trail trail)
    {
        const float cover = 0.5f;
        if (!IsSeen(trail, out var head, out var tail, out var across)) return;
        // Brightest along its middle and at its head, and gone before the bubbles are.
        tail = Vector2.Lerp(head, tail, 0.7f);
        LightCorner middle = new(head, new(trail.Color.ToLinear() * cover, cover)), end = new(tail, default);
        var (atHead, atTail) = (across * TrailWidth(head), across * TrailWidth(tail));
        LightCorner left = new(head - atHead, default), right = new(head + atHead, default);
        LightCorner endLeft = new(tail - atTail, default), endRight = new(tail + atTail, default);
        lights.AddRange((ReadOnlySpan<LightCorner>)[left, middle, end, left, end, endLeft, middle, right, endRight, middle, endRight, end]);
    }

    static bool IsSeen(Trail trail, out Vector2 head, out Vector2 tail, out Vector2 across)
    {
        (head, tail) = trail.Ends;
        var (way, length) = (tail - head, Vector2.Distance(head, tail));
        across = new Vector2(-way.Y, way.X) / MathF.Max(length, 1e-3f);
        return length > 0.01f;
    }

    /// <summary>Half of it. Seen from a low bridge, a true one would vanish long before a captain can still turn away.</summary>
    float TrailWidth(Vector2 place) => 0.15f + 0.0055f * Vector2.Distance(eye, place);

    void AddSplash(Vector2 middle, float radius, float age)
    {
        var trait = new Trait(FoamKind.Splash, 1.15f, Math.Clamp(age, 0, 1));
        Corner At(float x, float y) => new(middle + new Vector2(x, y) * radius, new(x, y), trait, Vector2.UnitY);
        Quad(At(-1, -1), At(1, -1), At(1, 1), At(-1, 1));
    }

    /// <summary>Most of a wake lies behind the camera, and its pixels are dear.</summary>
    void Quad(Corner a, Corner b, Corner c, Corner d)
    {
        const float waves = 2;
        var middle = (a.Place + c.Place) / 2;
        var radius = MathF.Max(Away(a), MathF.Max(Away(b), Away(d)));
        if (lens.Sees(new(middle.X, 0, middle.Y), radius + waves)) corners.AddRange((ReadOnlySpan<Corner>)[a, b, c, a, c, d]);

        float Away(Corner corner) => Vector2.Distance(middle, corner.Place);
    }

    public void Dispose()
    {
        program.Dispose();
        shipWaves.Dispose();
        near.Dispose();
        far.Dispose();
        mesh.Dispose();
        lightProgram.Dispose();
        nearLight.Dispose();
        farLight.Dispose();
        lightMesh.Dispose();
    }
}
