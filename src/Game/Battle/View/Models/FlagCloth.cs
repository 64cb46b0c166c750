using System.IO.Compression;
using Tessarn.Game.Core;

namespace Tessarn.Game.Battle.View.Models;

/// <summary>The flags of countries as cloths that hang from the top of a staff and stream aft, one unit long, each in a loop of waves.</summary>
public static class FlagCloth
{
    public const string File = "baked/flags.colors";
    public const int Columns = 24, Rows = 16;
    const int Waves = 12, Coarse = 4;

    static readonly Dictionary<string, (Mesh Near, Mesh Far)[]> known = [];
    static Dictionary<string, byte[]>? pictures;

    /// <summary>The cloths of a country, or none where it has no flag.</summary>
    public static (Mesh Near, Mesh Far)[] Of(string country)
    {
        if (known.TryGetValue(country, out var cloths)) return cloths;
        pictures ??= Read();
        return known[country] = pictures.TryGetValue(country, out var colors)
            ? [.. Enumerable.Range(0, Waves).Select(wave => (Make(colors, (float)wave / Waves, 1), Make(colors, (float)wave / Waves, Coarse)))] : [];
    }

    static Dictionary<string, byte[]> Read()
    {
        var read = new Dictionary<string, byte[]>();
        try
        {
            using var from = new BinaryReader(new BrotliStream(System.IO.File.OpenRead(Path.Combine(Stage.Current.Content.Folder, File)), CompressionMode.Decompress));
            for (var left = from.ReadInt32(); left > 0; left--) read[from.ReadString()] = from.ReadBytes(Columns * Rows * 3);
        }
        catch (Exception fault) when (fault is IOException or InvalidDataException or UnauthorizedAccessException)
        {
            Outlog.Warn($"Ships fly no flags: {fault.Message}");
        }
        return read;
    }

    /// <param name="phase">Where the wave stands, from 0 to 1.</param>
    /// <param name="step">How many cells of the picture one of the cloth's squares covers.</param>
    static Mesh Make(byte[] colors, float phase, int step)
    {
        var vertices = new List<MeshVertex>();
        var corners = new List<int>();
        for (var row = 0; row < Rows; row += step)
            for (var column = 0; column < Columns; column += step)
            {
                var color = ColorAt(colors, column + step / 2, row + step / 2);
                foreach (var side in new[] { 1, -1 })
                {
                    var first = vertices.Count;
                    foreach (var (right, down) in new[] { (0, 0), (step, 0), (step, step), (0, step) })
                    {
                        var along = (float)(column + right) / Columns;
                        vertices.Add(new() { Position = Place(along, (float)(row + down) / Rows, phase), Normal = Facing(along, phase) * side, Surface = Surface.Fitting, Color = color, Openness = 1 });
                    }
                    corners.AddRange(side > 0 ? [first, first + 1, first + 2, first, first + 2, first + 3] : [first, first + 2, first + 1, first, first + 3, first + 2]);
                }
            }
        return new([.. vertices], [.. corners]);
    }

    static float Bend(float along, float phase) => MathF.Sin(along * 7.5f - phase * MathF.Tau);
    // The wind comes a little from the side, or whoever follows a ship would only see the cloth's edge.
    static Vector3 Place(float along, float down, float phase) => new(0.45f * along + 0.16f * along * Bend(along, phase), -0.64f * down - 0.14f * along * along, -0.9f * along);
    static Vector3 Facing(float along, float phase) => Vector3.Normalize(new(0.9f, 0, 0.45f + 0.16f * (Bend(along, phase) + along * 7.5f * MathF.Cos(along * 7.5f - phase * MathF.Tau))));
    static Vector3 ColorAt(byte[] colors, int column, int row)
    {
        var at = (row * Columns + column) * 3;
        return Color.FromRgb((uint)(colors[at] << 16 | colors[at + 1] << 8 | colors[at + 2])).ToLinear();
    }
}
