/*
 * Checks the loudness of the game's sounds against targets and, when no names are given, records a
 * fight and checks that too. Run prepares each clip, measures it with Loudness and keeps its
 * samples by name; TellFight needs those samples to set the music and the warnings against the
 * fight that Record has mixed. Every missed target adds to one count, which decides the exit code.
 * The recording is made frame by frame from the game's own mixer, not from a sound device.
 */
using Tessarn.Engine.Resources;
using Tessarn.Engine.Sound;
using Tessarn.Game.Services;

namespace Tessarn.Workbench.Measure;

/// <summary>Every sound beside what its family is meant to be, and two minutes of a fight as they are heard.</summary>
static class SoundMeasure
{
    /// <summary>The loudest 400 ms at volume 1; a family's members may lie one off.</summary>
    static readonly Family[] families =
    [
        new("main gun", -12, -12, "Ship_Fire1"),
        new("light gun", -24, -24, "SubGunFire"),
        new("torpedo leaves", -16, -16, "TorpedoLaunch"),
        new("hit", -13, -13, "Explosion1"),
        new("splash", -23, -23, "CannonHitWater"),
        new("far", -13, -13, "Ship_Fire1Far", "Explosion1Far"),
        new("goes down", -14, -14, "sank"),
        new("torpedoes come", -14, -14, "warning"),
        new("torpedoes here", -13, -13, "warningNear"),
        new("aircraft come", -13, -13, "skywarning"),
        new("reloaded", -22, -22, "Ship_Reload"),
        new("overheated", -17, -17, "overHeat"),
        new("refused", -19, -19, "TouchWarn"),
        new("streak", -17, -13, "kill_0", "kill_2", "kill_3", "kill_4", "kill_5", "kill_6", "kill_7", "kill_8", "kill_9", "kill_10"),
        new("turn of the evening", -14, -14, "BattleStart", "MatchBattle", "ShowTime", "EndScore", "RewardWin", "RewardLose"),
        new("result", -13, -12, "MatchVictory", "MatchDefeat", "MatchDraw"),
        new("white card", -22, -22, "card_whilt"),
        new("blue card", -20, -20, "card_blue"),
        new("purple card", -18, -18, "card_purple"),
        new("orange card", -16, -16, "card_orange"),
        new("red card", -13, -13, "card_red"),
        new("button", -30, -30, "ClickBtn", "SwitchPage"),
        new("music", -11, -9, "HomeBg", "GuideSea"),
    ];
    /// <summary>Rewards, crew, dives, lessons: what comes alone and needn't be heard over a fight.</summary>
    static readonly Family others = new("", -24, -15);

    /// <summary>
    /// From and To are the ends of the target in LUFS; Run allows 1 more on either side. With -12
    /// and -12 a sound passes between -13 and -11, both excluded.
    /// </summary>
    sealed record Family(string Name, float From, float To, params string[] Sounds);

    /// <summary>What must be heard over a fight: in how many third octaves by how many decibels.</summary>
    static readonly (string Sound, int Thirds, float Over)[] warnings =
        [("warning", 3, 6), ("warningNear", 3, 6), ("skywarning", 3, 6), ("Ship_Reload", 1, 5), ("overHeat", 1, 6), ("TouchWarn", 1, 7)];
    /// <summary>
    /// Frames a second of the recorded game. Record cuts the mixed sound into pieces of this
    /// length, so game and sound advance together.
    /// </summary>
    const int Fps = 60;
    /// <summary>
    /// Seconds. Beginning is played before recording starts and isn't heard; Fight is what is
    /// recorded.
    /// </summary>
    const float Beginning = 15, Fight = 120;
    /// <summary>A sample that the mixer has bent by more than 1 dB lies above this.</summary>
    const float Torn = 0.97f;

    /// <summary>All sounds and a fight, or just the sounds that are named. 1 when one misses its target.</summary>
    public static int Run(string[] some)
    {
        var misses = 0;
        var shelf = new SoundShelf(Content.Default());
        Dictionary<string, float[]> sounds = [];
        var all = AllOf(shelf).ToList();
        // Names are checked before anything is measured, so a wrong one stops the run without half
        // a table.
        if (some.Except(all.Select(static sound => sound.Name)).FirstOrDefault() is { } stranger)
            throw new ArgumentException($"No sound is called {stranger}");
        foreach (var (name, clip) in all.Where(sound => some.Length == 0 || some.Contains(sound.Name)))
        {
            // Result blocks until the clip is ready. The samples are also kept for TellFight.
            var sound = sounds[name] = clip.Prepare().Result;
            // A sound that no family lists is held to the wide range of others: it passes between
            // -25 and -14.
            var family = Array.Find(families, family => family.Sounds.Contains(name)) ?? others;
            var loudness = Loudness.Loudest(sound);
            var holds = loudness > family.From - 1 && loudness < family.To + 1;
            if (!holds) misses++;
            // Peak and depth are only told; they never make a miss.
            var (peak, deep) = (Decibels(sound.Max(MathF.Abs)), Loudness.ShareBelow(sound, 120) * 100);
            Console.WriteLine($"{name,-24} {clip.Length,5:0.0} s {loudness,6:0.0} LUFS  {family.From,3} to {family.To,3} {family.Name,-20} "
                + $"peak {peak,5:0.0} dB  deep {deep,3:0} %{(holds ? "" : "  MISSED")}");
        }
        // The fight needs the music and the warnings from sounds, which holds them all only when
        // no names were given.
        if (some.Length == 0) misses += TellFight(sounds);
        return misses > 0 ? 1 : 0;
    }

    /// <summary>
    /// The name is the bare file name, but the shelf is asked for the path without its ending:
    /// ".sound" has 6 characters. Being lazy, it fails on an unreadable file only when the loop
    /// gets there, which ToList in Run makes happen before any measuring.
    /// </summary>
    static IEnumerable<(string Name, SoundClip Clip)> AllOf(SoundShelf shelf) =>
        Content.Default().Files.Where(static file => file.EndsWith(".sound")).Order()
            .Select(file => (Path.GetFileNameWithoutExtension(file), shelf.Find(file[..^6]) ?? throw new ArgumentException($"{file} can't be read")));

    /// <summary>
    /// Returns the number of misses: at most one for the fight as a whole, and one for each warning
    /// that doesn't stand out.
    /// </summary>
    static int TellFight(Dictionary<string, float[]> sounds)
    {
        var (fight, musicVolume) = Record();
        var whole = Loudness.Whole(fight);
        var torn = fight.Count(static s => MathF.Abs(s) > Torn);
        Console.WriteLine($"a fight of {Fight} s: {whole:0.0} LUFS (-20 to -16), {torn} samples torn (0), "
            + $"music {whole - Music("GuideSea"):0.0} dB below it (8), in the lobby at {Music("HomeBg"):0.0} LUFS (-26)");
        // A volume is a factor, so in decibels it is added: a track of -10 LUFS at volume 0.5 is
        // heard at about -16.
        double Music(string track) => Loudness.Whole(sounds[track]) + Decibels(musicVolume);
        // Loudness and torn samples share one miss. The music's distances are printed beside their
        // aims but not checked.
        var misses = whole is > -20 and < -16 && torn == 0 ? 0 : 1;

        var spectra = Loudness.Spectra(fight);
        var thirds = Enumerable.Range(0, Loudness.Thirds.Length).ToArray();
        // The middle is the median over time, taken for each third octave by itself, so a few loud
        // shots hardly move it. Of 7 values in order it takes the fourth, of 8 the fifth.
        var middle = Array.ConvertAll(thirds, third => spectra.Select(s => s[third]).Order().ElementAt(spectra.Count / 2));
        foreach (var (name, wanted, enough) in warnings)
        {
            var warning = Loudness.Spectra(sounds[name]);
            // The warning counts with its strongest stretch in each third octave. If that is -20
            // dB and the fight's middle there is -27, it stands 7 over, enough where 6 is asked.
            var over = Array.ConvertAll(thirds, third => warning.Max(s => s[third]) - middle[third]);
            var clear = over.Count(third => third >= enough);
            var most = over.Max();
            Console.WriteLine($"{name,-12} stands {enough} dB over the fight's middle in {clear} third octaves ({wanted} or more), "
                + $"at most by {most:0} dB at {Loudness.Thirds[Array.IndexOf(over, most)]:0} Hz");
            if (clear < wanted) misses++;
        }
        return misses;
    }

    /// <summary>What the player of a battle of ten hears, left and right in turn.</summary>
    static (float[] Heard, float MusicVolume) Record()
    {
        // The fixed seed and frame rate keep one recording comparable with the next.
        using var sample = new SampleGame("regular", "capture", Fps, seed: 7);
        var game = sample.Game;
        // Waits for all clips, so that preparing them doesn't fall into the recorded time.
        Task.WaitAll(AllOf(game.Stage.Sounds).Select(static sound => sound.Clip.Prepare()));
        game.Stage.Mixer.IsHeard = true;
        sample.Arrive();
        var helmsman = new Helmsman(game);
        helmsman.Play(Beginning);
        var heard = new List<float>();
        // Two floats for each moment, left and right. At a rate of 48,000, for example, a frame
        // would hold 800 moments and 1,600 floats.
        var frame = new float[Mixer.Rate / Fps * 2];
        // Hooked on only after the beginning, so the recording starts with the fight. One buffer
        // serves all frames, because AddRange copies it before the next Mix.
        game.Stage.Present += () =>
        {
            game.Stage.Mixer.Mix(frame);
            heard.AddRange(frame);
        };
        helmsman.Play(Fight);
        return ([.. heard], game.Stage.FindAny<AudioManager>()!.mBGMVolume);
    }

    /// <summary>
    /// For a level of amplitude, where half is about -6 dB. Silence gives minus infinity.
    /// </summary>
    static double Decibels(float level) => 20 * Math.Log10(level);
}
