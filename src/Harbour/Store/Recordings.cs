using System.Collections.Concurrent;

namespace Tessarn.Harbour.Store;

/// <summary>Recorded battles, a file each: in the store such great texts would hold up every command while they are written.</summary>
/// <param name="folder">Null keeps them in memory.</param>
public sealed class Recordings(string? folder)
{
    readonly ConcurrentDictionary<string, byte[]> kept = new();

    string FileOf(string account, string battle) => Path.Combine(folder!, $"{account}-{battle}");

    public void Keep(string account, string battle, byte[] frames)
    {
        if (folder == null)
        {
            kept[account + battle] = frames;
            return;
        }
        OwnFolder.Make(folder);
        File.WriteAllBytes(FileOf(account, battle), frames);
    }

    /// <summary>Both ids must be known to be true: they make up a file's name.</summary>
    public byte[]? Find(string account, string battle) =>
        folder == null ? kept.GetValueOrDefault(account + battle)
        : File.Exists(FileOf(account, battle)) ? File.ReadAllBytes(FileOf(account, battle)) : null;

    public void Forget(string account, string battle)
    {
        if (folder == null) kept.TryRemove(account + battle, out _);
        else
            try { File.Delete(FileOf(account, battle)); }
            // It takes up room, and nobody asks for it any more.
            catch (Exception fault) when (fault is IOException or UnauthorizedAccessException) { }
    }
}
