/*
 * Reads a map's packed land file once, on waking, and hangs one child object with an Island under
 * this one for each record. The file is a plain sequence without names or offsets, so the reads
 * must keep the writer's exact order. Map has to be set before waking, and an empty one raises no
 * land.
 */
using System.IO.Compression;

namespace Tessarn.Game.Battle.World;

/// <summary>The land of a map, raised from the very outlines that ships run aground on.</summary>
public sealed class MapIslands : Component
{
    /// <summary>The name of the map's drawing.</summary>
    public string Map = "";

    public static string FileOf(string map) => $"baked/land/{map}.land";

    protected override void Wake()
    {
        if (Map == "") return;
        try
        {
            using var stream = new BrotliStream(File.OpenRead(Path.Combine(Stage.Content.Folder, FileOf(Map))), CompressionMode.Decompress);
            using var from = new BinaryReader(stream);
            var isFrozen = from.ReadBoolean();
            for (var left = from.ReadInt32(); left > 0; left--) Read(from, isFrozen);
        }
        catch (Exception fault) when (fault is IOException or InvalidDataException or UnauthorizedAccessException)
        {
            // Islands finished before the fault stay in the scene.
            Outlog.Warn($"The land of {Map} can't be shown: {fault.Message}");
        }
    }

    void Read(BinaryReader from, bool isFrozen)
    {
        var island = new SceneObject("Island", Transform);
        island.Transform.LocalPosition = new(from.ReadSingle(), 0, from.ReadSingle());
        // The tuple below is evaluated from left to right, so the terrain is read before the count
        // of trees.
        var land = island.Add<Island>();
        (land.IsFrozen, land.Terrain, land.Trees) = (isFrozen, Terrain.Read(from), new (Vector4, int)[from.ReadInt32()]);
        for (var i = 0; i < land.Trees.Length; i++) land.Trees[i] = (new(Half(), Half(), Half(), Half()), from.ReadByte());

        float Half() => (float)from.ReadHalf();
    }
}
