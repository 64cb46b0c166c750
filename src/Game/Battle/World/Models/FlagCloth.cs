using System.IO.Compression;

namespace Tessarn.Game.Battle.World.Models;

/// <summary>The flags of countries as cloths that hang from the top of a staff and stream aft, one unit long, each in a loop of waves.</summary>
public static class FlagCloth
{
    public const string File = "baked/flags.colors";
    public const int Columns = 24, Rows = 16;
    const int Waves = 8;

    static readonly Dictionary<(string Country, bool IsClose), Mesh[]> known = [];
    static Dictionary<string, byte[]>? pictures;

    /// <summary>The cloths of a country, or none where it has no flag.</summary>
    /// <param name="isClose">For the own ship, which the player always has before the eyes.</param>
    public static Mesh[] Of(string country, bool isClose)
    {
        if (known.TryGetValue((country, isClose), out var cloths)) return cloths;
        pictures ??= Read();
        return known[(country, isClose)] = pictures.TryGetValue(country, out var colors)
            ? [.. Enumerable.Range(0, Waves).Select(wave => Make(colors, (float)wave / Waves, isClose ? 1 : 2))] : [];
    }

    static Dictionary<string, byte[]> Read()
    {
        var read = new Dictionary<string, byte[]>();
        try
        {
            var packed = System.IO.File.OpenRead(Path.Combine(Stage.Current.Content.Folder, File));
            using var from = new BinaryReader(new BrotliStream(packed, CompressionMode.Decompress));
            for (var left = from.ReadInt32(); left > 0; left--) read[from.ReadString()] = from.ReadBytes(Columns * Rows * 3);
        }
        catch (Exception fault) when (fault is IOException or InvalidDataException or UnauthorizedAccessException)
        {
            Outlog.Warn($"Ships fly no flags: {fault.Message}");
        }
        return read;
    }

    /// <param name="phase">Where the wave stands, from 0 to 1.</param>
    /// <param name="step">How many cells of the picture lie between two points of the cloth.</param>
    static Mesh Make(byte[] colors, float phase, int step)
    {
        var (wide, high) = (Columns / step + 1, Rows / step + 1);
        var vertices = new MeshVertex[wide * high * 2];
        var corners = new List<int>();
        for (var i = 0; i < vertices.Length; i++)
        {
            var (column, row, side) = (i / 2 % wide, i / 2 / wide, 1 - i % 2 * 2);
            var along = (float)column / (wide - 1);
            vertices[i] = new()
            {
                Position = Place(along, (float)row / (high - 1), phase),
                Normal = Vector3.Normalize(Facing(along, phase) * side * 0.5f + Vector3.UnitY),
                Color = ColorAt(colors, column * step, row * step),
                Surface = Surface.Fitting,
                Openness = 1,
            };
            if (column == 0 || row == 0) continue;
            int before = i - 2, above = i - 2 * wide, both = above - 2;
            corners.AddRange(side < 0 ? [both, above, i, both, i, before] : [both, i, above, both, before, i]);
        }
        return new(vertices, [.. corners]);
    }

    /// <summary>How far aside a place along the cloth hangs, and how steeply the wave rises there.</summary>
    static (float Height, float Slope) Wave(float along, float phase)
    {
        const float curls = 7.5f;
        var (sin, cos) = MathF.SinCos(along * curls - phase * MathF.Tau);
        return (0.16f * along * sin, 0.16f * (sin + along * curls * cos));
    }

    // The wind comes a little from the side, or whoever follows a ship would only see the cloth's edge.
    static Vector3 Place(float along, float down, float phase) =>
        new(0.45f * along + Wave(along, phase).Height, -0.64f * down - 0.14f * along * along, -0.9f * along);

    static Vector3 Facing(float along, float phase) => Vector3.Normalize(new(0.9f, 0, 0.45f + Wave(along, phase).Slope));

    static Vector3 ColorAt(byte[] colors, int column, int row)
    {
        var at = (Math.Min(row, Rows - 1) * Columns + Math.Min(column, Columns - 1)) * 3;
        return Color.FromRgb((uint)(colors[at] << 16 | colors[at + 1] << 8 | colors[at + 2])).ToLinear();
    }
}
