using System.Globalization;
using static Tessarn.Engine.Resources.Values;

namespace Tessarn.Engine.Sound;

/// <summary>
/// A sound in words. Each line is a voice: how it sounds, a bar, what it plays.
/// <code>
/// # seconds of a beat, 1 without it; beats after which the sound begins again; loudness of it all;
/// # how much comes back from a room, and for how long; a crowd is turned down together with all others
/// beat 0.8
/// loop 64
/// level 1.2
/// room 0.3 2
/// crowd
/// saw spread=12 cut=900 attack=1 release=2 level=.1 | A2+E3+C4:8 F2+C3+A3:8 -:4
/// noise cut=4000>200 level=.5 | *:0.4
/// sine release=.2 | 120>45:1
/// </code>
/// A note is a pitch (name or hertz, "a>b" slides), several with "+" a chord, "*" an unpitched one, "-" a rest; ":" its beats,
/// "@" its strength. "at=" delays a voice, "times=" repeats its line. A line that begins with "#" is a remark.
/// </summary>
sealed class Recipe
{
    readonly List<Tone> tones = [];
    float beat = 1, loop, level = 1, room, roomTime = 1.5f;

    /// <summary>Seconds.</summary>
    public float Length { get; private set; }
    /// <summary>Guns, hits and splashes: many at once are one noise, which leaves room for what the player must hear.</summary>
    public bool IsCrowd { get; private set; }

    /// <exception cref="FormatException">A line can't be read.</exception>
    public static Recipe Parse(string text)
    {
        var recipe = new Recipe();
        var number = 0;
        foreach (var line in text.Split('\n'))
        {
            number++;
            var words = line.Split([' ', '\t', '\r'], StringSplitOptions.RemoveEmptyEntries);
            if (words.Length == 0 || words[0][0] == '#') continue;
            try { recipe.Read(words); }
            catch (Exception fault) when (fault is FormatException or IndexOutOfRangeException or ArgumentException)
            {
                throw new FormatException($"line {number}: {fault.Message}");
            }
        }
        recipe.Length = recipe.Measure();
        return recipe;
    }

    float Measure()
    {
        if (loop > 0) return loop * beat;
        if (tones.Count == 0) return 0;
        return tones.Max(static tone => tone.End) + (room > 0 ? roomTime : 0);
    }

    void Read(string[] words)
    {
        switch (words[0])
        {
            case "beat": beat = Number(words[1]); break;
            case "loop": loop = Number(words[1]); break;
            case "level": level = Number(words[1]); break;
            case "crowd": IsCrowd = true; break;
            case "room":
                room = Number(words[1]);
                if (words.Length > 2) roomTime = Number(words[2]);
                break;
            default: ReadVoice(words); break;
        }
    }

    void ReadVoice(string[] words)
    {
        var bar = Array.IndexOf(words, "|");
        if (bar < 0) throw new FormatException("there is no bar");
        var voice = new Timbre { Wave = Enum.Parse<Wave>(words[0], ignoreCase: true) };
        var (at, times) = (0f, 1);
        foreach (var word in words[1..bar])
        {
            if (word.Split('=') is not [var key, var value]) throw new FormatException($"'{word}' says nothing");
            switch (key)
            {
                case "at": at = Number(value); break;
                case "times": times = int.Parse(value, CultureInfo.InvariantCulture); break;
                default: voice.Set(key, value); break;
            }
        }
        for (var beats = 1f; times > 0; times--)
            foreach (var note in words[(bar + 1)..])
            {
                var parts = note.Split(':');
                if (parts.Length > 1) beats = Number(parts[1]);
                var played = parts[0].Split('@');
                if (played[0] != "-")
                    foreach (var pitch in played[0].Split('+'))
                        tones.Add(new(voice, Slide(pitch), at * beat, beats * beat, played.Length > 1 ? Number(played[1]) : 1));
                at += beats;
            }
    }

    /// <summary>"a>b", or one value for both.</summary>
    internal static (float From, float To) Slide(string text)
    {
        var ends = text.Split('>');
        return (Pitch(ends[0]), Pitch(ends[^1]));
    }

    static float Pitch(string text)
    {
        if (text == "*") return 0;
        if (char.IsDigit(text[0]) || text[0] == '.') return Number(text);
        var step = "C D EF G A B".IndexOf(text[0]);
        if (step < 0 || text[0] == ' ') throw new FormatException($"'{text}' is no pitch");
        if (text[1] == '#') step++;
        if (text[1] == 'b') step--;
        return 440 * MathF.Pow(2, (step - 9) / 12f + (text[^1] - '4'));
    }

    /// <summary>Left and right in turn.</summary>
    public float[] Render()
    {
        var count = Math.Max(1, (int)(Length * Mixer.Rate));
        var sound = new float[count * 2];
        // The two sides never touch the same sample.
        Parallel.For(0, 2, side => { foreach (var tone in tones) tone.AddTo(sound, side, wraps: loop > 0); });
        if (room > 0) Room.AddTo(sound, room, roomTime, wraps: loop > 0);
        if (level != 1) foreach (ref var sample in sound.AsSpan()) sample *= level;
        return sound;
    }
}
