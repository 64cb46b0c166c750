/*
 * Checks sounds by their samples: clips made from recipes, the mixing of many sources, loudness by
 * volume and place, and live speech. Samples are stereo, left and right in turn, so Mixer.Rate
 * floats last half a second. Nothing is played aloud: a test calls Mixer.Mix to move the sound on
 * and Stage.Frame to move the scene on, and the two clocks are independent. Clips are awaited with
 * Prepare before mixing, and the Stage is made before the objects, which join it without being
 * told.
 */
using Tessarn.Engine.Graphics;
using Tessarn.Engine.Resources;
using Tessarn.Engine.Scenes;
using Tessarn.Engine.Sound;
using Tessarn.Engine.Timing;
using Xunit;

namespace Tessarn.Tests.Rooms.Engine;

public sealed class SoundTests
{
    /// <summary>
    /// Shared by the tests. One that has to catch problems or read another folder makes a Content
    /// of its own.
    /// </summary>
    static readonly Content content = Content.Default();

    [Fact]
    public async Task Every_recipe_makes_a_clean_sound()
    {
        var problems = new List<string>();
        var shelf = new SoundShelf(new Content(content.Folder) { OnProblem = p => problems.Add(p.ToString()) });
        // All at once: they are made side by side.
        var files = content.Files.Where(static file => file.EndsWith(".sound"));
        // ToList starts every Prepare before the first is awaited; without it they would run one
        // after another. The cut of 6 takes off ".sound".
        foreach (var (file, made) in files.Select(file => (file, shelf.Find(file[..^6])?.Prepare())).ToList())
        {
            if (made == null) continue;
            var samples = await made;
            // Nothing silent, torn, or cut off at its end.
            if (samples.Max(MathF.Abs) is < 0.1f or > 1.5f) problems.Add($"{file} peaks at {samples.Max(MathF.Abs)}");
            // Compares the last left sample with the first left one. A jump between them would be
            // heard as a click when the sound ends or starts over.
            if (MathF.Abs(samples[^2] - samples[0]) > 0.1f) problems.Add($"{file} clicks at its end");
        }
        Assert.Empty(problems);
    }

    // What is heard in each half of a second.
    [Theory]
    [InlineData("", "", "##--####")]
    [InlineData("beat .5", "", "#-##")]
    [InlineData("beat 1.5", "", "###---######")]
    [InlineData("beat .5", "at=2", "--#-##")]
    [InlineData("beat .5", "times=2", "#-###-##")]
    [InlineData("beat .5\nloop 6", "", "#-##--")]
    public async Task A_tune_lasts_as_long_as_its_notes(string tempo, string voice, string heard)
    {
        var folder = Directory.CreateTempSubdirectory().FullName;
        // A note of one beat, a rest of one and a note of two. A beat lasts a second unless told
        // otherwise, so four beats fill eight halves. "at=2" puts two beats of silence first,
        // "times=2" plays it all twice, and "loop 6" extends it to six beats.
        await File.WriteAllTextAsync(Path.Combine(folder, "Tune.sound"), $"{tempo}\nsine release=.01 {voice} | A4:1 - C5:2");
        var clip = new SoundShelf(new Content(folder)).Find("Tune")!;
        // Deleted before Prepare, so Find must have read all it needs, the length included.
        Directory.Delete(folder, recursive: true);
        Assert.Equal(heard.Length / 2f, clip.Length, 0.02f);
        var samples = await clip.Prepare();
        // A half second holds Mixer.Rate samples. Loudness skips the first quarter of them and
        // takes the next two, so that the ends of notes don't blur the result.
        Assert.Equal(heard, string.Concat(heard.Select((_, second) => Loudness(second) > 0.01f ? '#' : '-')));

        // In its middle half.
        float Loudness(int second) => samples.Skip((4 * second + 1) * Mixer.Rate / 4).Take(Mixer.Rate / 2).Max(MathF.Abs);
    }

    [Fact]
    public async Task Many_guns_leave_room_for_a_warning()
    {
        var shelf = new SoundShelf(content);
        var (gun, warning) = (shelf.Find("sounds/Ship_Fire1")!, shelf.Find("sounds/warning")!);
        await gun.Prepare();
        var alone = (await warning.Prepare()).Take(Mixer.Rate / 10).Max(MathF.Abs);
        var stage = new Stage(Clock.Driven(), content);
        var heard = new float[Mixer.Rate];
        var before = Shot();
        for (var i = 0; i < 12; i++) Play(gun);
        stage.Mixer.Mix(heard);
        // Twelve guns at once are held to half of full loudness. That leaves room for the warning,
        // which must lift the peak above what it reaches alone.
        Assert.InRange(heard.Max(MathF.Abs), 0.4f, 0.501f);

        Play(warning);
        stage.Mixer.Mix(heard);
        Assert.True(heard.Max(MathF.Abs) > alone);
        // Ten buffers of half a second let everything die away before the next shot is measured.
        for (var i = 0; i < 10; i++) stage.Mixer.Mix(heard);
        // The guns are turned down for that salvo alone.
        Assert.Equal(before, Shot(), 0.01f);

        float Shot()
        {
            Play(gun);
            stage.Mixer.Mix(heard);
            var peak = heard.Max(MathF.Abs);
            for (var i = 0; i < 10; i++) stage.Mixer.Mix(heard);
            return peak;
        }
        static void Play(SoundClip clip)
        {
            var source = new SceneObject("Source").Add<SoundSource>();
            source.Clip = clip;
            source.Play();
        }
    }

    [Fact]
    public async Task A_loop_goes_on_until_it_is_stopped_or_its_object_has_gone()
    {
        var clip = new SoundShelf(content).Find("sounds/SubGunFire")!;
        await clip.Prepare();
        var stage = new Stage(Clock.Driven(), content);
        var ends = new Dictionary<string, Action<SoundSource>>
        {
            ["stopped"] = static source => source.Stop(),
            ["another clip"] = static source => { source.Clip = null; source.Play(); },
            ["hidden"] = static source => source.Object.Active = false,
            ["switched off"] = static source => source.Enabled = false,
            ["taken away"] = static source => source.Remove(),
            ["object destroyed"] = static source => source.Object.Destroy(),
            ["scene left"] = static source => source.Stage.LoadScene(""),
        };
        foreach (var (name, end) in ends)
        {
            var source = new SceneObject("Engine").Add<SoundSource>();
            (source.Clip, source.Loop) = (clip, true);
            source.Play();
            // The first pass uses up the clip's own length, so whatever is heard in the second can
            // only come from looping.
            Loudest(clip.Length);
            Assert.True(Loudest(clip.Length) > 0.1f, name + ": ended by itself");
            end(source);
            stage.Frame(0.1);
            // It fades within a moment: one that breaks off clicks.
            Loudest(0.05f);
            // Exactly zero over a whole length of the clip, so that a quiet passage in it can't
            // pass for silence.
            Assert.True(Loudest(clip.Length) == 0, name + ": is still heard");
        }

        float Loudest(float seconds)
        {
            var heard = new float[(int)(seconds * Mixer.Rate) * 2];
            stage.Mixer.Mix(heard);
            return heard.Max(MathF.Abs);
        }
    }

    // Of a hum at full loudness in the middle.
    [Theory]
    [InlineData(1, 0, 1)]
    [InlineData(0.5f, 0, 0.5)]
    [InlineData(0, 0, 0)]
    [InlineData(1, 10, 1)]
    [InlineData(1, 255, 0.25)]
    [InlineData(1, 600, 0)]
    public async Task What_sounds_follows_its_volume_and_its_place(float volume, float distance, double expected)
    {
        var clip = new SoundShelf(content).Find("sounds/warning")!;
        await clip.Prepare();
        var stage = new Stage(Clock.Driven(), content);
        // A camera that is switched off, far away and made first: if it were taken for the ear,
        // nothing would be heard at the expected loudness.
        var before = new SceneObject("View that is switched off");
        before.Add<Camera>();
        (before.Transform.Position, before.Active) = (new(9999), false);
        new SceneObject("Ear").Add<Camera>();
        var source = new SceneObject("Engine").Add<SoundSource>();
        (source.Clip, source.Loop, source.SpatialBlend) = (clip, true, 1);
        source.Play();
        // This pass, like the one after the change, is thrown away, so that a gradual passage to
        // the new loudness doesn't count. A pass lasts one whole loop, which makes the peaks
        // comparable.
        Loudness();
        var whole = Loudness();
        source.Volume = volume;
        source.Transform.Position = new(0, 0, distance);
        stage.Frame(0.1);
        Loudness();
        Assert.Equal(expected, Loudness() / whole, 0.02);

        float Loudness()
        {
            var heard = new float[(int)(clip.Length * Mixer.Rate) * 2];
            stage.Mixer.Mix(heard);
            return heard.Max(MathF.Abs);
        }
    }

    // She lies in the east, and the view goes to the north and to the south.
    [Theory]
    [InlineData(0, "right")]
    [InlineData(180, "left")]
    public async Task A_ship_is_heard_on_the_side_where_she_is_seen(float view, string side)
    {
        var clip = new SoundShelf(content).Find("sounds/SubGunFire")!;
        await clip.Prepare();
        var stage = new Stage(Clock.Driven(), content);
        new SceneObject("Ear").Add<Camera>().Transform.LocalEulerAngles = new(0, view, 0);
        var source = new SceneObject("Gun").Add<SoundSource>();
        (source.Clip, source.SpatialBlend, source.Transform.Position) = (clip, 1, new(100, 0, 0));
        source.Play();
        var heard = new float[Mixer.Rate];
        stage.Mixer.Mix(heard);
        Assert.Equal(side, Loudness(0) > Loudness(1) ? "left" : "right");

        float Loudness(int ear) => heard.Where((_, i) => i % 2 == ear).Max();
    }

    /// <summary>He speaks louder and louder: how loud he is heard tells when he said it.</summary>
    [Fact]
    public void After_a_line_that_stood_still_a_mate_is_heard_as_he_speaks_now_and_says_nothing_twice()
    {
        // Bit is the length of a piece in seconds, and piece n has the level n * Step. A peak
        // divided by Step thus tells which piece is heard: if 26 were said and 0.048 is heard,
        // that is piece 24, and he is 2 * 0.02 = 0.04 seconds late.
        const float Bit = 0.02f, Step = 0.002f;
        var (mixer, speech, said) = (new Mixer(), new Speech(), 0);
        mixer.Add(speech);
        for (var i = 0; i < 25; i++) { Say(1); Hear(); }
        Assert.InRange(Late(), 0, 0.1);
        for (var i = 0; i < 50; i++) Hear();
        // A second of speech arrives at once after a second of silence. Played in full it would
        // leave him a second behind; he must be within 0.3 seconds again after half a second.
        Say(50);
        for (var i = 0; i < 25; i++) { Hear(); Say(1); }
        Assert.InRange(Late(), 0, 0.3);
        for (var i = 0; i < 15; i++) Hear();
        Assert.Equal(0, Hear() + speech.Loudness);
        // One who is turned down, and one who has left.
        Say(10);
        speech.Volume = 0;
        Assert.Equal(0, Hear());
        speech.Volume = 1;
        Assert.True(Hear() > 0);
        mixer.Remove(speech);
        Assert.Equal(0, Hear());

        double Late() { Say(1); return (said - Hear() / Step) * Bit; }
        void Say(int bits) { for (; bits > 0; bits--) speech.Add(Enumerable.Repeat(++said * Step, (int)(Speech.Rate * Bit)).ToArray()); }
        float Hear()
        {
            var heard = new float[(int)(Mixer.Rate * Bit) * 2];
            mixer.Mix(heard);
            return heard.Max();
        }
    }

    [Fact]
    public async Task A_source_plays_for_its_length_at_its_side()
    {
        var clip = new SoundShelf(content).Find("sounds/SubGunFire")!;
        await clip.Prepare();
        var stage = new Stage(Clock.Driven(), content);
        var source = new SceneObject("Gun").Add<SoundSource>();
        source.Clip = clip;
        source.Pan = 1;
        source.Play(delay: 0.1f);
        var heard = new float[2 * Mixer.Rate / 2];
        stage.Mixer.Mix(heard);
        // 2 * Rate / 11 samples last about 0.09 seconds, just short of the delay of 0.1.
        Assert.All(heard.Take(2 * Mixer.Rate / 11), static s => Assert.Equal(0, s));
        Assert.True(heard.Where(static (_, i) => i % 2 == 1).Max() > 0.2f);
        Assert.True(heard.Where(static (_, i) => i % 2 == 0).Max() < 0.01f);
        stage.Frame(0.2);
        // Playing is counted in frames, not in what was mixed: half a second has been mixed, yet
        // at 0.2 the source still plays. At 0.4 the delay and the clip are both over.
        Assert.True(source.IsPlaying);
        stage.Frame(0.2);
        Assert.False(source.IsPlaying);
        Assert.Null(stage.Sounds.Find("sounds/none"));
    }
}
