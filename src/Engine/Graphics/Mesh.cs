using System.Numerics;
using System.Runtime.InteropServices;

namespace Tessarn.Engine.Graphics;

/// <summary>
/// What a surface is made of: <c>model.fs</c> gives each its own light, dirt and soot. Baked models keep its number, so a new one comes last.
/// </summary>
public enum Surface
{
    /// <summary>Painted steel, in the grey that tells own ships from enemies.</summary>
    Paint,
    Planks,
    SteelDeck,
    /// <summary>A row of panes; the texture point runs along the row in metres and from 0 to 1 up.</summary>
    Windows,
    /// <summary>Small things in one colour.</summary>
    Fitting,
    /// <summary>The side of a hull; the texture point is metres along and metres above the deck's edge.</summary>
    HullSide,
    /// <summary>Shows the side's colour, whatever its own.</summary>
    SideColor,
    FlightDeck,
    /// <summary>Shines by itself.</summary>
    Lamp,
    /// <summary>A round wire. From afar it is drawn a pixel wide, or it would break into dots.</summary>
    Wire,
}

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
