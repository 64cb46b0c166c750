namespace Tessarn.Engine.Sound;

/// <summary>Adds up all that sounds. The device asks for it on a thread of its own, which never waits for the game.</summary>
public sealed class Mixer
{
    public const int Rate = 44100;
    /// <summary>Above this the sum is rounded off, so that it is never torn.</summary>
    const float Untouched = 0.8f;

    readonly List<Voice> voices = [];
    readonly List<Speech> speeches = [];
    readonly Crowd crowd = new();

    /// <summary>A device plays what is mixed. Without one no clip needs its samples.</summary>
    public bool IsHeard { get; set; }

    internal void Add(Voice voice)
    {
        lock (voices)
        {
            // Nobody else clears up when no device asks for samples.
            if (!IsHeard) voices.RemoveAll(static v => v.IsEnding);
            voices.Add(voice);
        }
    }

    public void Add(Speech speech) { lock (voices) speeches.Add(speech); }
    public void Remove(Speech speech) { lock (voices) speeches.Remove(speech); }

    /// <summary>Fills the buffer with the next pairs of left and right samples.</summary>
    public void Mix(Span<float> output)
    {
        output.Clear();
        lock (voices)
        {
            foreach (var voice in voices) if (!voice.IsCrowd) voice.AddTo(output);
            crowd.AddTo(output, voices);
            voices.RemoveAll(static v => v.IsOver);
            foreach (var speech in speeches) speech.AddTo(output);
        }
        foreach (ref var sample in output)
        {
            var over = MathF.Abs(sample) - Untouched;
            if (over > 0) sample = MathF.CopySign(Untouched + (1 - Untouched) * MathF.Tanh(over / (1 - Untouched)), sample);
        }
    }
}
