using System.Numerics;
using System.Runtime.InteropServices;
using Raylib_cs;

namespace Tessarn.Engine.Desktop.Drawing;

/// <summary>Triangles on the graphics card. Their corners are structs of floats, told apart by the sizes of their parts.</summary>
sealed unsafe class GpuMesh : IDisposable
{
    /// <summary>Corner numbers have 16 bits there.</summary>
    const int LongestPart = 65500;

    readonly record struct Part(uint Arrays, uint Corners, uint Numbers, int Count);

    readonly List<Part> parts = [];
    /// <summary>How many corners a changing mesh has room for.</summary>
    int room;

    /// <summary>For what goes over the whole picture.</summary>
    public static GpuMesh WholeScreen() => Of<Vector2>([new(-1, -1), new(1, -1), new(1, 1), new(-1, -1), new(1, 1), new(-1, 1)], 2);

    /// <summary>Corners that are drawn as they come, three for a triangle.</summary>
    public static GpuMesh Of<T>(ReadOnlySpan<T> corners, params ReadOnlySpan<int> sizes) where T : unmanaged
    {
        var mesh = new GpuMesh();
        mesh.parts.Add(Load(corners, [], sizes, corners.Length));
        return mesh;
    }

    /// <summary>Triangles that share their corners, cut into parts that the card can number.</summary>
    public static GpuMesh Of<T>(ReadOnlySpan<T> corners, ReadOnlySpan<int> triangles, params ReadOnlySpan<int> sizes) where T : unmanaged
    {
        var mesh = new GpuMesh();
        var (places, own, numbers) = (new Dictionary<int, ushort>(), new List<T>(), new List<ushort>());
        for (var i = 0; i < triangles.Length; i += 3)
        {
            for (var k = i; k < i + 3; k++)
            {
                if (!places.TryGetValue(triangles[k], out var place))
                {
                    places[triangles[k]] = place = (ushort)own.Count;
                    own.Add(corners[triangles[k]]);
                }
                numbers.Add(place);
            }
            if (own.Count < LongestPart && i + 3 < triangles.Length) continue;
            mesh.parts.Add(Load<T>(CollectionsMarshal.AsSpan(own), CollectionsMarshal.AsSpan(numbers), sizes, numbers.Count));
            places.Clear();
            own.Clear();
            numbers.Clear();
        }
        return mesh;
    }

    /// <summary>Room for corners that change with every frame.</summary>
    public static GpuMesh Changing<T>(int room, params ReadOnlySpan<int> sizes) where T : unmanaged
    {
        var mesh = new GpuMesh { room = room };
        mesh.parts.Add(Load<T>(new T[room], [], sizes, 0, true));
        return mesh;
    }

    static Part Load<T>(ReadOnlySpan<T> corners, ReadOnlySpan<ushort> numbers, ReadOnlySpan<int> sizes, int count, bool changes = false)
        where T : unmanaged
    {
        var arrays = Rlgl.LoadVertexArray();
        Rlgl.EnableVertexArray(arrays);
        uint buffer, numberBuffer = 0;
        fixed (T* start = corners) buffer = Rlgl.LoadVertexBuffer(start, corners.Length * sizeof(T), changes);
        var from = 0;
        for (var i = 0; i < sizes.Length; i++)
        {
            Rlgl.SetVertexAttribute((uint)i, sizes[i], Rlgl.FLOAT, false, sizeof(T), from);
            Rlgl.EnableVertexAttribute((uint)i);
            from += sizes[i] * sizeof(float);
        }
        if (from != sizeof(T)) throw new ArgumentException($"The sizes take {from} bytes of a {typeof(T).Name}, which has {sizeof(T)}");
        if (numbers.Length > 0)
            fixed (ushort* start = numbers) numberBuffer = Rlgl.LoadVertexBufferElement(start, numbers.Length * sizeof(ushort), false);
        Rlgl.DisableVertexArray();
        return new(arrays, buffer, numberBuffer, count);
    }

    /// <summary>Takes the place of all corners that were there. Those for which there is no room are left out.</summary>
    public void Change<T>(ReadOnlySpan<T> corners) where T : unmanaged
    {
        corners = corners[..Math.Min(corners.Length, room)];
        fixed (T* start = corners) Rlgl.UpdateVertexBuffer(parts[0].Corners, start, corners.Length * sizeof(T), 0);
        parts[0] = parts[0] with { Count = corners.Length };
    }

    public void Draw()
    {
        foreach (var part in parts)
        {
            if (part.Count == 0) continue;
            DrawCount.Add(part.Count);
            Rlgl.EnableVertexArray(part.Arrays);
            if (part.Numbers != 0) Rlgl.DrawVertexArrayElements(0, part.Count, null);
            else Rlgl.DrawVertexArray(0, part.Count);
        }
        Rlgl.DisableVertexArray();
    }

    public void Dispose()
    {
        foreach (var part in parts)
        {
            Rlgl.UnloadVertexArray(part.Arrays);
            Rlgl.UnloadVertexBuffer(part.Corners);
            if (part.Numbers != 0) Rlgl.UnloadVertexBuffer(part.Numbers);
        }
    }
}
