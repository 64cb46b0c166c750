/*
 * Assembles the crate from plain boxes on waking, all gathered in two shared lists that become a
 * single mesh. Each object builds its own. The layers overlap, and each later one reaches slightly
 * further out, so that their faces never coincide and flicker.
 */
namespace Tessarn.Game.Battle.World.Models;

/// <summary>A crate afloat, far larger than life so that it is found, with a lamp on a mast. It hangs below its object, in the water.</summary>
public sealed class RepairCrate : Component
{
    static readonly Vector3 Wood = new(0.30f, 0.13f, 0.035f), Iron = new(0.03f, 0.04f, 0.05f);
    static readonly Vector3 White = new(0.75f, 0.72f, 0.62f), Light = new(0.1f, 0.9f, 0.75f);

    protected override void Wake()
    {
        var (vertices, corners) = (new List<MeshVertex>(), new List<int>());
        // The wood reaches 1.1 to each side, the iron bands 1.14 and the white crosses 1.16.
        Box(new(0, -1.6f, 0), new(2.2f, 1.7f, 2.2f), Wood);
        foreach (var side in (ReadOnlySpan<float>)[-0.8f, 0.8f])
        {
            Box(new(side, -1.6f, 0), new(0.22f, 1.78f, 2.28f), Iron);
            Box(new(0, -1.6f, side), new(2.28f, 1.78f, 0.22f), Iron);
        }
        // A cross on the lid and on each wall.
        Box(new(0, -1.45f, 0), new(2.32f, 1.0f, 0.34f), White);
        Box(new(0, -1.45f, 0), new(0.34f, 1.0f, 2.32f), White);
        Box(new(0, -1.45f, 0), new(2.32f, 0.34f, 1.0f), White);
        Box(new(0, -1.45f, 0), new(1.0f, 0.34f, 2.32f), White);
        // The lid's cross spans heights -0.74 to -0.66 and so tops the bands, which end at -0.71.
        Box(new(0, -0.7f, 0), new(1.2f, 0.08f, 0.36f), White);
        Box(new(0, -0.7f, 0), new(0.36f, 0.08f, 1.2f), White);
        // The mast stands on the wood at -0.75 and ends at 1.15, a little inside the lamp, which
        // begins at 1.1.
        Box(new(0, 0.2f, 0), new(0.1f, 1.9f, 0.1f), Iron);
        Box(new(0, 1.3f, 0), new(0.4f, 0.4f, 0.4f), Light, Surface.Lamp);
        Object.GetOrAdd<Model>().Mesh = new([.. vertices], [.. corners]);

        void Box(Vector3 middle, Vector3 size, Vector3 color, Surface surface = Surface.Fitting)
        {
            foreach (var axis in (ReadOnlySpan<Vector3>)[Vector3.UnitX, Vector3.UnitY, Vector3.UnitZ, -Vector3.UnitX, -Vector3.UnitY, -Vector3.UnitZ])
            {
                // Shifting the axis's parts gives a direction at right angles to it, and along, up
                // and axis keep the same handedness for all six faces, so one corner order turns
                // each outwards. For +x, along is +y and up is +z.
                var along = new Vector3(axis.Z, axis.X, axis.Y);
                var up = Vector3.Cross(axis, along);
                // Faces share no vertices, since each needs its own normal for hard edges: 24 to a
                // box.
                var first = vertices.Count;
                foreach (var (a, b) in (ReadOnlySpan<(int, int)>)[(-1, -1), (1, -1), (1, 1), (-1, 1)])
                {
                    var place = middle + (axis + along * a + up * b) * size / 2;
                    vertices.Add(new() { Position = place, Normal = axis, Surface = surface, Color = color, Openness = 1 });
                }
                corners.AddRange([first, first + 1, first + 2, first, first + 2, first + 3]);
            }
        }
    }
}
