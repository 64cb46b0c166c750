using System.Collections.Concurrent;
using Tessarn.Engine.Resources;

namespace Tessarn.Engine.Sound;

/// <summary>All sounds by their resource names, each made once.</summary>
public sealed class SoundShelf(Content content)
{
    readonly ConcurrentDictionary<string, SoundClip?> clips = new();

    /// <summary>Null for a sound that does not exist or whose recipe can't be read.</summary>
    public SoundClip? Find(string name) => clips.GetOrAdd(name, Read);

    SoundClip? Read(string name)
    {
        if (content.FileOf(name, ".sound") is not { } file)
        {
            content.Report(new(name, 0, "there is no such sound"));
            return null;
        }
        try { return new(name[(name.LastIndexOf('/') + 1)..], Recipe.Parse(File.ReadAllText(file))); }
        catch (FormatException fault)
        {
            content.Report(new(content.PathOf(file), 0, fault.Message));
            return null;
        }
    }
}
