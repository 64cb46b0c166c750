using System.Numerics;
using System.Runtime.InteropServices;

namespace Tessarn.Engine.Graphics;

/// <summary>A corner of a triangle, laid out as the graphics card reads it.</summary>
[StructLayout(LayoutKind.Sequential)]
public record struct MeshVertex
{
    public Vector3 Position;
    public Vector3 Normal;
    /// <summary>Where the grain of the surface is read, in metres.</summary>
    public Vector2 Grain;
    float surface;
    /// <summary>Linear light, not the values of a picture file.</summary>
    public Vector3 Color;
    /// <summary>How much of the sky reaches it: 0 in a corner, 1 in the open.</summary>
    public float Openness;

    public Surface Surface { readonly get => (Surface)surface; set => surface = (float)value; }
}

/// <summary>Triangles in units of the world. For corners a, b, c the product (b − a) × (c − a) points outwards.</summary>
public sealed class Mesh(MeshVertex[] vertices, int[] corners)
{
    public MeshVertex[] Vertices => vertices;
    /// <summary>Three vertex numbers for each triangle.</summary>
    public int[] Corners => corners;

    /// <summary>The lowest and the highest values of its places.</summary>
    public (Vector3 Low, Vector3 High) Box
    {
        get
        {
            var (low, high) = (new Vector3(float.MaxValue), new Vector3(float.MinValue));
            foreach (ref readonly var vertex in vertices.AsSpan())
            {
                low = Vector3.Min(low, vertex.Position);
                high = Vector3.Max(high, vertex.Position);
            }
            return (low, high);
        }
    }
}
