/*
 * Draws the scene's meshes in three ways: lit into a picture, as glowing rims, and as bare depth
 * for shadows. Paint and PaintEdges ask IsSeen, which tests layer, distance and view and picks the
 * fine or the simple mesh; PaintDepth chooses by distance from the shaded place instead. They
 * fetch meshes through Load, which uploads one on first use and keeps it until Clean or Dispose.
 * PaintEdges comes after Paint, whose depth covers the inside of the rims.
 */
using System.Diagnostics.CodeAnalysis;
using System.Numerics;
using Tessarn.Engine.Graphics;
using Tessarn.Engine.Resources;

namespace Tessarn.Engine.Desktop.Scene;

/// <summary>Draws ships, guns and whatever else is made of meshes.</summary>
sealed class ModelPainter(Content content, Scenery scenery) : IDisposable
{
    /// <summary>Beyond it waves break up what the sea mirrors.</summary>
    const float MirroredTo = 120;

    /// <summary>
    /// Middle and radius are in the mesh's own space; callers move them into the world before a
    /// test.
    /// </summary>
    sealed record Loaded(GpuMesh Triangles, Vector3 Middle, float Radius);

    readonly GpuProgram program = new(content, "model", "model");
    readonly GpuProgram depthProgram = new(content, "depth", "depth");
    readonly GpuProgram edgeProgram = new(content, "edge", "edge");
    readonly Dictionary<Mesh, Loaded> meshes = [];

    /// <summary>
    /// Owned here and lent to IslandPainter as well, so it must live as long as that draws.
    /// </summary>
    public GpuTexture Grain { get; } = GpuTexture.Read(content, "textures/grain", repeats: true, hasMips: true);

    /// <summary>Whether a camera has anything to show here.</summary>
    public bool HasAny(Camera camera)
    {
        foreach (var model in scenery.Models) if (IsShown(model) && camera.Sees(model.Object.Layer)) return true;
        return false;
    }

    static bool IsShown(Model model) => model.IsRunning && model.Mesh != null && model.Presence > 0;

    public void Paint(View view, DrawTarget target)
    {
        var lens = view.Lens;
        Layering.Solid(lens.Hidden);
        // The pixel value is the height of one point at distance 1: a half height of 0.5 over 1000
        // rows gives 0.001. It follows the target, since a mirror may have fewer rows.
        view.Daylight.Light(program, lens)
            .Set("isMirrored", lens.IsMirrored ? 1 : 0).Set("pixel", 2 * lens.HalfHeight / target.Height).Show("grain", Grain.Id);
        view.AddLights(program);
        foreach (var model in scenery.Models)
        {
            if (!IsSeen(model, view, out var world, out var loaded)) continue;
            program.Set("toWorld", world).Set("presence", model.Presence)
                .Set("sideColor", model.SideColor.ToLinear()).Set("tint", model.Paint).Set("soot", model.Soot).Set("darkBand", model.DarkBand)
                .Set("firstShard", model.FirstShard).Set("secondShard", model.SecondShard);
            loaded.Triangles.Draw();
        }
    }

    /// <summary>
    /// The results are to be used only on true. Layer and mirror distance are tested before Load,
    /// which spares an upload for models they rule out.
    /// </summary>
    bool IsSeen(Model model, View view, out Matrix4x4 world, [NotNullWhen(true)] out Loaded? loaded)
    {
        var lens = view.Lens;
        (world, loaded) = (model.Transform.LocalToWorld, null);
        if (!IsShown(model) || !view.Camera.Sees(model.Object.Layer)) return false;
        var away = Vector3.Distance(world.Translation, lens.Eye);
        if (lens.IsMirrored && away > MirroredTo) return false;
        var isFine = !lens.IsMirrored && away <= scenery.Budget.FineModelsTo;
        loaded = Load(isFine ? model.Mesh! : model.Simple ?? model.Mesh!);
        // Takes the X scale for the whole model, so the ball fits only under even scaling.
        return lens.Sees(Vector3.Transform(loaded.Middle, world), loaded.Radius * model.Transform.WorldScale.X);
    }

    /// <summary>Lines of light round models, equally bright in every weather: a little larger and turned inside out, only their rims show.</summary>
    public void PaintEdges(View view, DrawTarget target)
    {
        var lens = view.Lens;
        // The opposite of what Paint hides in the unmirrored view, so the far walls of the swollen
        // shape are drawn.
        Layering.Solid(Faces.Back);
        edgeProgram.Use().Set("toClip", lens.ToClip).Set("eye", lens.Eye).Set("pixel", 2 * lens.HalfHeight / target.Height);
        foreach (var model in scenery.Models)
        {
            if (model.Edge <= 0 || !IsSeen(model, view, out var world, out var loaded)) continue;
            var color = Vector3.Lerp(model.SideColor.ToLinear(), Vector3.One, 0.4f);
            edgeProgram.Set("toWorld", world).Set("light", color * view.Daylight.Glare * 3 * model.Edge);
            loaded.Triangles.Draw();
        }
    }

    /// <summary>How far from the sun all lies that throws shadows.</summary>
    public void PaintDepth(Camera camera, Shade shade)
    {
        Layering.Solid(Faces.None);
        depthProgram.Use().Set("toClip", shade.ToShadows);
        foreach (var model in scenery.Models)
        {
            // There is no test against the view: a model behind the eye can still throw its shadow
            // into sight.
            if (!IsShown(model) || !camera.Sees(model.Object.Layer)) continue;
            var loaded = Load(model.Simple ?? model.Mesh!);
            var world = model.Transform.LocalToWorld;
            var away = Vector3.Distance(Vector3.Transform(loaded.Middle, world), shade.Middle);
            // With a reach of 20, a model of radius 5 at scale 1 counts up to 37 away.
            if (away > shade.Reach * 1.6f + loaded.Radius * model.Transform.WorldScale.X) continue;
            depthProgram.Set("toWorld", world);
            loaded.Triangles.Draw();
        }
    }

    Loaded Load(Mesh mesh)
    {
        if (meshes.TryGetValue(mesh, out var loaded)) return loaded;
        var (low, high) = mesh.Box;
        // position, normal, grain, surface, colour, openness
        var triangles = GpuMesh.Of<MeshVertex>(mesh.Vertices, mesh.Corners, 3, 3, 2, 1, 3, 1);
        return meshes[mesh] = new(triangles, (low + high) / 2, Vector3.Distance(low, high) / 2);
    }

    /// <summary>Lets go of meshes that nothing shows any more.</summary>
    public void Clean()
    {
        var used = scenery.Models.SelectMany(static model => new[] { model.Mesh, model.Simple }).ToHashSet();
        foreach (var (mesh, loaded) in meshes)
        {
            // A mesh counts as used even while its model isn't running. One dropped here and shown
            // again later is uploaded anew by Load.
            if (used.Contains(mesh)) continue;
            loaded.Triangles.Dispose();
            meshes.Remove(mesh);
        }
    }

    public void Dispose()
    {
        foreach (var loaded in meshes.Values) loaded.Triangles.Dispose();
        program.Dispose();
        depthProgram.Dispose();
        edgeProgram.Dispose();
        Grain.Dispose();
    }
}
