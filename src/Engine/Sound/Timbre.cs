using Tessarn.Engine.Resources;

namespace Tessarn.Engine.Sound;

enum Wave { Sine, Triangle, Saw, Square, Noise }

/// <summary>How a voice sounds. Times are seconds, "cut" and "high" hertz; "a>b" slides over the note.</summary>
sealed class Timbre
{
    public Wave Wave;
    public float Level = 0.3f, Attack = 0.003f, Decay, Release = 0.03f, Pan, Spread, Drive, Vibrato, High;
    public (float From, float To) Cut = (20000, 20000);

    public void Set(string key, string value)
    {
        if (key == "cut") { Cut = Recipe.Slide(value); return; }
        var number = Values.Number(value);
        switch (key)
        {
            case "level": Level = number; break;
            case "attack": Attack = number; break;
            // The time in which the note sinks to a third.
            case "decay": Decay = number; break;
            case "release": Release = number; break;
            case "pan": Pan = number; break;
            // Hundredths of a half-tone between the left and the right copy.
            case "spread": Spread = number; break;
            case "drive": Drive = number; break;
            case "vibrato": Vibrato = number; break;
            case "high": High = number; break;
            default: throw new FormatException($"a voice has no '{key}'");
        }
    }
}
