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
