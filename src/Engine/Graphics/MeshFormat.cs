using System.Numerics;

namespace Tessarn.Engine.Graphics;

/// <summary>
/// Meshes in a file, small: places are 16 bits a side of the mesh's box, ways and colours a byte a part, and like stands with
/// like, so that a packer finds much to save.
/// </summary>
public static class MeshFormat
{
    const float GrainStep = 1 / 100f;

    public static void Write(BinaryWriter to, Mesh mesh)
    {
        var (low, high) = mesh.Box;
        var size = Vector3.Max(high - low, new(1e-6f));
        to.Write(mesh.Vertices.Length);
        for (var i = 0; i < 3; i++) to.Write(low[i]);
        for (var i = 0; i < 3; i++) to.Write(size[i]);
        for (var axis = 0; axis < 3; axis++) Row(vertex => (ushort)MathF.Round((vertex.Position[axis] - low[axis]) / size[axis] * ushort.MaxValue));
        for (var axis = 0; axis < 3; axis++) Bytes(vertex => (byte)(sbyte)MathF.Round(vertex.Normal[axis] * 127));
        for (var axis = 0; axis < 2; axis++)
            Row(vertex => (ushort)(short)Math.Clamp(MathF.Round(vertex.Grain[axis] / GrainStep), short.MinValue, short.MaxValue));
        Bytes(static vertex => (byte)vertex.Surface);
        for (var axis = 0; axis < 3; axis++) Bytes(vertex => (byte)MathF.Round(MathF.Sqrt(Math.Clamp(vertex.Color[axis], 0, 1)) * 255));
        Bytes(static vertex => (byte)MathF.Round(Math.Clamp(vertex.Openness, 0, 1) * 255));

        to.Write(mesh.Corners.Length);
        var last = 0;
        foreach (var corner in mesh.Corners)
        {
            to.Write7BitEncodedInt((corner - last) << 1 ^ (corner - last) >> 31);
            last = corner;
        }

        // Neighbours differ little.
        void Row(Func<MeshVertex, ushort> part)
        {
            ushort before = 0;
            foreach (var vertex in mesh.Vertices)
            {
                var value = part(vertex);
                to.Write((ushort)(value - before));
                before = value;
            }
        }
        void Bytes(Func<MeshVertex, byte> part) { foreach (var vertex in mesh.Vertices) to.Write(part(vertex)); }
    }

    public static Mesh Read(BinaryReader from)
    {
        var vertices = new MeshVertex[from.ReadInt32()];
        var low = new Vector3(from.ReadSingle(), from.ReadSingle(), from.ReadSingle());
        var size = new Vector3(from.ReadSingle(), from.ReadSingle(), from.ReadSingle());
        for (var axis = 0; axis < 3; axis++)
        {
            ushort value = 0;
            for (var i = 0; i < vertices.Length; i++)
            {
                value += from.ReadUInt16();
                vertices[i].Position[axis] = low[axis] + value * size[axis] / ushort.MaxValue;
            }
        }
        for (var axis = 0; axis < 3; axis++) for (var i = 0; i < vertices.Length; i++) vertices[i].Normal[axis] = (sbyte)from.ReadByte() / 127f;
        for (var axis = 0; axis < 2; axis++)
        {
            ushort value = 0;
            for (var i = 0; i < vertices.Length; i++)
            {
                value += from.ReadUInt16();
                vertices[i].Grain[axis] = (short)value * GrainStep;
            }
        }
        for (var i = 0; i < vertices.Length; i++) vertices[i].Surface = (Surface)from.ReadByte();
        for (var axis = 0; axis < 3; axis++)
            for (var i = 0; i < vertices.Length; i++)
            {
                var root = from.ReadByte() / 255f;
                vertices[i].Color[axis] = root * root;
            }
        for (var i = 0; i < vertices.Length; i++) vertices[i].Openness = from.ReadByte() / 255f;

        var corners = new int[from.ReadInt32()];
        var last = 0;
        for (var i = 0; i < corners.Length; i++)
        {
            var step = from.Read7BitEncodedInt();
            corners[i] = last += (int)((uint)step >> 1) ^ -(step & 1);
        }
        return new(vertices, corners);
    }
}
