using System.Collections.Concurrent;
using Tessarn.Engine.Resources;

namespace Tessarn.Engine.Sound;

/// <summary>A sound by its name. Its length is known at once; its samples are made when they are first needed, beside the game.</summary>
public sealed class SoundClip
{
    readonly Recipe recipe;
    readonly Lazy<Task<float[]>> samples;

    internal SoundClip(string name, Recipe recipe)
    {
        Name = name;
        this.recipe = recipe;
        samples = new(() => Task.Run(recipe.Render));
    }

    public string Name { get; }
    /// <summary>Seconds.</summary>
    public float Length => recipe.Length;
    public bool IsCrowd => recipe.IsCrowd;

    /// <summary>Left and right in turn, <see cref="Mixer.Rate"/> pairs a second; null while they are being made.</summary>
    public float[]? Samples => samples.Value is { IsCompletedSuccessfully: true } ready ? ready.Result : null;

    /// <summary>Has the samples made now, so that the first play does not wait for them.</summary>
    public Task<float[]> Prepare() => samples.Value;
}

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
