namespace Tessarn.Engine.Ocean;

/// <summary>The heights of a square of land and sea bed.</summary>
/// <param name="Cells">Cells on a side.</param>
/// <param name="Size">Length of a side in units.</param>
/// <param name="Heights">Row by row from the corner with the smallest x and z, above the water in units.</param>
/// <param name="Inland">How far each cell lies from the shore, negative in the water.</param>
public sealed record Terrain(int Cells, float Size, float[] Heights, float[] Inland)
{
    /// <summary>The sea bed away from all land.</summary>
    public const float Deep = -9;

    /// <summary>Above a point, counted from the middle; deep water outside.</summary>
    public float HeightAt(float x, float z)
    {
        var (u, v) = ((x / Size + 0.5f) * Cells - 0.5f, (z / Size + 0.5f) * Cells - 0.5f);
        if (u < 0 || v < 0 || u >= Cells - 1 || v >= Cells - 1) return Deep;
        var (column, row) = ((int)u, (int)v);
        (u, v) = (u - column, v - row);
        var at = row * Cells + column;
        return float.Lerp(float.Lerp(Heights[at], Heights[at + 1], u), float.Lerp(Heights[at + Cells], Heights[at + Cells + 1], u), v);
    }

    const float HeightStep = 1 / 200f, InlandStep = 0.1f;

    public void Write(BinaryWriter to)
    {
        to.Write(Cells);
        to.Write(Size);
        short before = 0;
        foreach (var height in Heights)
        {
            var value = (short)MathF.Round(height / HeightStep);
            to.Write((short)(value - before));
            before = value;
        }
        foreach (var inland in Inland) to.Write((sbyte)Math.Clamp(MathF.Round(inland / InlandStep), sbyte.MinValue, sbyte.MaxValue));
    }

    public static Terrain Read(BinaryReader from)
    {
        var (cells, size) = (from.ReadInt32(), from.ReadSingle());
        var (heights, inland) = (new float[cells * cells], new float[cells * cells]);
        short height = 0;
        for (var i = 0; i < heights.Length; i++) heights[i] = (height += from.ReadInt16()) * HeightStep;
        for (var i = 0; i < inland.Length; i++) inland[i] = from.ReadSByte() * InlandStep;
        return new(cells, size, heights, inland);
    }
}
