using System.Globalization;
using System.Text.RegularExpressions;
using Tessarn.Engine.Graphics;
using Tessarn.Engine.Resources;
using Tessarn.Engine.Scenes;
using Tessarn.Engine.Timing;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Flow;
using Tessarn.Game.Platform;
using Tessarn.Game.Services;
using Tessarn.Game.Services.Spare;
using Tessarn.Game.Ui;
using Tessarn.Shared.Account;
using Tessarn.Shared.Base;
using Tessarn.Shared.Tables;
using Xunit;

namespace Tessarn.Tests.Play;

/// <summary>Services that need no server: texts, times, prices.</summary>
public sealed class ServiceTests : PlayTest, IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("tessarn-").FullName;
    readonly Stage stage;

    public ServiceTests()
    {
        LaunchSettings.Current = new() { data = folder };
        Floors.Register();
        stage = new Stage(Clock.Driven(), Content.Default());
    }

    public void Dispose() => Directory.Delete(folder, recursive: true);

    [Theory]
    [InlineData("zh-Hant-TW", "zhk"), InlineData("zh-TW", "zhk")]
    [InlineData("zh-Hans-CN", "zh"), InlineData("zh-CN", "zh"), InlineData("zh", "zh")]
    [InlineData("pt-BR", "pt"), InlineData("", "en")]
    public void The_machine_s_language_leads_to_one_of_the_game_s(string tag, string language) =>
        Assert.Equal(language, GameCore.LanguageOf(AndroidProxy.TagOf(CultureInfo.GetCultureInfo(tag))));

    [Fact]
    public void Labels_follow_the_language()
    {
        var texts = TextTool.Instance;
        texts.Init();
        texts.ChangeLanguage("zh", false);
        var label = new SceneObject("Label").Add<Label>();
        label.SetText("Tips:{0}", "!");
        var chinese = label.Text;
        texts.ChangeLanguage("xx", false);
        Assert.Equal(("en", "Tip: !"), (texts.currentLanguage, label.Text));
        Assert.NotEqual(chinese, label.Text);
        // A name that stands in its place by now is the same in every language.
        label.Text = "Wren";
        texts.ChangeLanguage("zh", false);
        Assert.Equal("Wren", label.Text);
        texts.ChangeLanguage("en", false);
        Assert.Equal("no such key", texts.LanguageForUI("no such key"));
        Assert.Equal(("Tip: 3", "{smile} {0}"), (texts.Text("Tips:{0}", 3), texts.Text("{smile} {0}", 3)));
        texts.ChangeLanguage("ar", false);
        Assert.Equal("5", texts.FormatLanguage("[FF0000]5[-]"));
    }

    [Theory]
    [InlineData("Well sHit done", "Well **** done", true)]
    [InlineData("Well done", "Well done", false)]
    [InlineData("fuckshit", "********", true)]
    [InlineData("  ", "", true)]
    [InlineData("[FF0000]red[-] \U0001F600", "red", false)]
    [InlineData("[FF00[u]00]red", "red", false)]
    public void Words_are_masked_for_everybody_after_the_login(string text, string shown, bool isMasked)
    {
        var texts = TextTool.Instance;
        texts.Init();
        if (shown.Contains('*')) Assert.Equal(text, texts.Filter(text, out _));
        texts.SetFilter(false);
        Assert.Equal((shown, isMasked), (texts.Filter(text, out var hasReplace), hasReplace));
    }

    static string Plain(string text) => Regex.Replace(text, @"\[.*?\]", "");

    [Fact]
    public void Times_are_told_in_their_two_largest_units()
    {
        GameDB.gameBase = new() { CHEST = new() { OPEN_TIME = [300, 3600, 10800] } };
        TextTool.Instance.ChangeLanguage("en", false);
        GameTime.SynTimes(1_000_000);
        var now = GameTime.getTime();
        Assert.Equal(1_000_000, now);
        Assert.Equal("1h 2m", Plain(RerodeviValue.TimeNextFormat(now + 3725)));
        Assert.Equal("59s", Plain(RerodeviValue.TimeNextFormat(now + 59)));
        Assert.Equal("", RerodeviValue.TimeNextFormat(now));
        Assert.Equal(("1d 1h 1min 1sec", "1min 0sec"), (GlobalValue.TimeLeft(90061, true), GlobalValue.TimeLeft(60, true)));
    }

    [Fact]
    public void A_chest_s_time_and_what_it_costs_to_skip_it_follow_the_table()
    {
        const int Iron = 0, Golden = 2;
        GameDB.gameBase = new() { CHEST = new() { OPEN_TIME = [300, 3600, 10800] } };
        TextTool.Instance.ChangeLanguage("en", false);
        GameTime.SynTimes(1_000_000);
        var now = GameTime.getTime();
        Assert.Equal(("3h", "5s"), (Plain(RerodeviValue.GetGoldChestTime(Golden, false)), Plain(RerodeviValue.GetGoldChestTime(Iron, true))));
        Assert.Equal("[F5732EFF]2[-]h [F5732EFF]0[-]m", RerodeviValue.TimeLeft(now - 3600, Golden, false));
        Assert.Equal("", RerodeviValue.TimeLeft(now - 300, Iron, false));
        var begun = now - 10800 + 1201;
        Assert.Equal(3, RerodeviValue.GetGoldenChestCost(begun, Golden, 0, false));
        Assert.Equal(21, RerodeviValue.GetGoldenChestCost(begun, Golden, 60, false));
        Assert.Equal(0, RerodeviValue.GetGoldenChestCost(now - 99999, Golden, 0, false));
    }

    [Theory]
    [InlineData("en", 30, "1m ago", "30s")]
    [InlineData("en", 59, "1m ago", "59s")]
    [InlineData("en", 60, "1m ago", "1m 0s")]
    [InlineData("en", 3599, "59m ago", "59m 59s")]
    [InlineData("en", 3600, "1h ago", "1h 0m")]
    [InlineData("en", 7210, "2h ago", "2h 0m")]
    [InlineData("en", 86399, "23h 59m ago", "23h 59m")]
    [InlineData("en", 86400, "1d ago", "1d 0h")]
    [InlineData("en", 183600, "2d 3h ago", "2d 3h")]
    [InlineData("zh", 4980, "1小时23分钟前", "1小时23分")]
    [InlineData("zh", 90061, "1天1小时前", "1天1小时")]
    [InlineData("ar", 4980, "قبل ساعة و23 دقيقة", "1 س و23 د")]
    [InlineData("ar", 183600, "قبل يومين و3 ساعات", "يومين و3 س")]
    [InlineData("ar", 950400, "قبل 11 يومًا", "11 يومًا و0 س")]
    public void Times_are_told_as_each_language_tells_them(string language, int seconds, string ago, string left)
    {
        TextTool.Instance.ChangeLanguage(language, false);
        GameTime.SynTimes(1_000_000);
        Assert.Equal((ago, left), (RerodeviValue.TimeFormat(GameTime.getTime() - seconds), RerodeviValue.Until(GameTime.getTime() + seconds)));
    }

    [Fact]
    public void A_moment_is_told_as_the_player_s_clock_showed_it_in_summer_as_in_winter()
    {
        var own = Environment.GetEnvironmentVariable("TZ");
        try
        {
            LiveIn("Europe/Berlin");
            foreach (var month in new[] { 1, 7 })
            {
                var noon = new DateTime(2026, month, 1, 12, 0, 0, DateTimeKind.Local);
                Assert.Equal(noon, RerodeviValue.GetDateTime(new DateTimeOffset(noon).ToUnixTimeSeconds()));
            }
        }
        finally { LiveIn(own); }

        static void LiveIn(string? zone)
        {
            Environment.SetEnvironmentVariable("TZ", zone);
            TimeZoneInfo.ClearCachedData();
        }
    }

    [Fact]
    public void Ships_are_told_by_the_parts_that_the_player_has()
    {
        var lobby = ShipOutsideDB.shipOutside!;
        var (build, next) = (GameDB.gameBase.UPGRADE[0][0].count, GameDB.gameBase.UPGRADE[0][1].count);
        Own(new() { modules = [0, 0, 0, 0], active = [false, false, false, false] },
            new() { modules = [build, build, build - 1, 0], active = [false, false, false, false] },
            new() { level = 1, modules = [next, next, 0, 999], active = [true, false, false, false] });
        Assert.Equal((0, 2, 6), (BasePanel.ShipStatus(0), BasePanel.ShipStatus(1), BasePanel.ShipStatus(2)));
        Assert.Equal([$"{next}", $"{next}/{next}", $"0/{next}"], Enumerable.Range(0, 3).Select(static part => BasePanel.ShipPropInfo(2, part)));
        Assert.Equal($"[00FFFFFF]0[-]/{next}", GameCore.Instance.DonateShipPropInfoNew(2, 2));
        var row = new ShipBasePro { PR = [0, 380, 471] };
        lobby.allSD[2] = [.. row.PR.Select((_, level) => new ShipData(row, level))];
        Assert.Equal(399, BasePanel.GetCurrentShipPower([true, false, false, false], 2, 1));
        // All that he has the parts for is done.
        Me.dock.ships[2].active = [true, true, false, true];
        Assert.Equal(5, BasePanel.ShipStatus(2));
    }

    static void Own(params List<Ship> ships) => GameCore.Instance.pd = new() { dock = new() { ships = ships } };

    /// <summary>Carriers and submarines are one class here.</summary>
    [Fact]
    public void A_figure_s_bar_is_full_at_the_best_of_its_ship_s_class()
    {
        var lobby = ShipOutsideDB.shipOutside!;
        foreach (var kind in Enumerable.Range(0, ShipDB.LobbyShips).GroupBy(ship => Math.Min(3, lobby.shipsBase[ship].category)))
        {
            var best = kind.Max(peer => lobby.allSD[peer][^1].armor);
            Assert.All(kind, ship => Assert.Equal(best, BasePanel.GetShipPropMax(ship, 0)));
        }
    }

    [Fact]
    public void A_part_is_left_over_when_no_level_takes_it_any_more()
    {
        var needed = GameDB.gameBase.UPGRADE[0].Skip(1).Sum(static step => step.count);
        foreach (var (held, over, hasAll) in new[] { (needed - 1, 0, false), (needed, 0, true), (needed + 1, 1, true) })
        {
            Own(new(), new(), new() { level = 1, modules = [0, 0, 0, held], active = [false, false, false, true] });
            Assert.Equal((held, over), (held, BasePanel.ShipPropOverNum(2)));
            Assert.Equal((hasAll, false), (BasePanel.ShipPropReachLimit(2, 3, isOpen: false), BasePanel.ShipPropReachLimit(2, 3, isOpen: true)));
        }
    }

    [Fact]
    public void A_chest_is_told_by_its_gold_and_its_chances()
    {
        var lobby = ShipOutsideDB.shipOutside!;
        lobby.chest[1][3] = new() { min = 96, max = 96, count = 21, quality = [0, 1, 0.13f, 0.013f, 0] };
        Assert.Equal("86-106", BasePanel.ChestGold(1, 3, false, 1));
        Assert.Equal("86[00EF5BFF](+86)[-] - 106[00EF5BFF](+106)", BasePanel.ChestGold(1, 3, true, 1));
        Assert.Equal("86%", BasePanel.ChestProbabilityLeft(1, 3, false, 1));
        Assert.Equal(["", "13%", "1%", ""], BasePanel.ChestProbability(1, 3, false, 1));
        // A bonus doubles all of it, and so may a festival.
        foreach (var (isMvp, plus) in new[] { (true, 1), (false, 2) })
        {
            Assert.Equal([2, 0, 0, 0], BasePanel.ChestLeast(1, 3, isMvp, plus));
            Assert.Equal(["", "26%", "2%", ""], BasePanel.ChestProbability(1, 3, isMvp, plus));
        }
    }

    [Fact]
    public void The_log_is_written_only_when_developers_want_it()
    {
        Outlog.StartOutLog();
        Outlog.Error("unheard");
        Assert.False(Directory.Exists(Path.Combine(folder, "prolog")));
        GameConfig.GAME_CONFIG_MODE = GameConfigMode.DEV;
        stage.Frame(0.5);
        Outlog.Finer("too fine");
        Outlog.Fine("fine", new SceneObject("Ship"));
        PrologManager.Instance.Logger.Repository!.Shutdown();
        var log = Path.Combine(folder, "prolog", "log.txt");
        Assert.Matches(@"^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d,\d{3} \[0.5\] \[FINE\] - \[Ship\] - fine$", File.ReadAllLines(log)[^1]);

        // As another game holds it that plays in the same folder.
        using var taken = File.Open(log, FileMode.Append, FileAccess.Write, FileShare.Read);
        PrologManager.Instance.ResetAppenders();
        Outlog.Fine("second game");
        PrologManager.Instance.Logger.Repository!.Shutdown();
        Assert.EndsWith("second game", File.ReadAllLines(Path.Combine(folder, "prolog", "2-log.txt"))[^1]);
    }

    [Fact]
    public void Music_keeps_to_its_switch_and_goes_on()
    {
        var audio = StartAudio();
        audio.CloseBgm();
        audio.PlayBgm("HomeBg");
        Assert.Equal((false, "close"), (Music.IsPlaying, TessarnFileMgr.Instance.LoadBgm()));
        audio.OpenBgm();
        Assert.Equal((true, "HomeBg", 0), (Music.IsPlaying, Music.Clip!.Name, Music.Volume));
        // It rises to where it stays.
        for (var time = 0; time < 9; time++) stage.Frame(0.3);
        Assert.Equal((true, stage.FindAny<AudioManager>()!.mBGMVolume), (Music.IsPlaying, Music.Volume));
        // After its end it begins anew.
        stage.Frame(Music.Clip.Length + 1);
        Assert.True(Music.IsPlaying);
    }

    static AudioTools StartAudio()
    {
        TessarnFileMgr.Instance.Init();
        AudioTools.Instance.Init();
        return AudioTools.Instance;
    }

    [Fact]
    public void A_sound_is_heard_from_where_its_ship_is()
    {
        var audio = StartAudio();
        new SceneObject("Eye").Add<Camera>();
        var ship = new SceneObject("Ship");
        ship.Transform.Position = new(0, 0, 900);
        Assert.Null(audio.PlaySE("Explosion1", ship));
        Assert.Null(audio.PlaySE("no such sound"));
        ship.Transform.Position = new(60, 0, 0);
        var shot = audio.PlaySE("SubGunFire", ship)!;
        Assert.Equal((1, 0.98f), (shot.Pan, MathF.Round(shot.Volume, 2)));
        // It goes with its ship.
        ship.Transform.Position = new(-300, 0, 0);
        stage.Frame(0.01);
        Assert.Equal((-1, true), (shot.Pan, shot.Volume < 0.98f));
        GameConfig.GAME_SETTING = GameConfig.HI_DEVICE;
        stage.Frame(0.1);
        Assert.Equal((1, ship.Transform.Position), (shot.SpatialBlend, shot.Transform.Position));
        stage.Frame(0.3);
        Assert.Same(shot, audio.PlaySE("SubGunFire"));
        stage.Frame(0.1);
        Assert.Equal(0, shot.SpatialBlend);
    }

    [Fact]
    public void What_a_ship_sounds_without_end_ends_with_her_and_a_blast_does_not()
    {
        var audio = StartAudio();
        var ship = new SceneObject("Ship");
        var shot = audio.PlaySE("SubGunFire", ship, isLoop: true)!;
        for (var time = 0; time < 30; time++) stage.Frame(0.3);
        Assert.True(shot.IsPlaying);
        ship.DestroyNow();
        stage.Frame(0.1);
        Assert.False(shot.IsPlaying);
        // What comes after it does so once.
        Assert.Same(shot, audio.PlaySE("SubGunFire"));
        for (var time = 0; time < 30; time++) stage.Frame(0.3);
        Assert.False(shot.IsPlaying);
        ship = new SceneObject("Ship");
        var blast = audio.PlaySE("Explosion1", ship)!;
        ship.DestroyNow();
        stage.Frame(0.1);
        Assert.True(blast.IsPlaying);
    }

    [Fact]
    public void Two_hits_at_once_make_one_sound_and_none_where_sounds_are_off()
    {
        var audio = StartAudio();
        var shot = audio.PlaySE("SubGunFire");
        Assert.Same(shot, audio.PlaySE("SubGunFire"));
        // The next one is heard beside it.
        stage.Frame(0.01);
        Assert.NotSame(shot, audio.PlaySE("SubGunFire"));
        audio.CloseSe();
        Assert.Null(audio.PlaySE("SubGunFire"));
    }

    [Fact]
    public void Big_pictures_are_drawn_one_by_one_before_they_are_shown()
    {
        TextureManager.Instance.Init();
        TextureManager.Instance.LoadAllTexture();
        var pictures = stage.FindAny<TextureLoader>()!.texDic.Values;
        Assert.DoesNotContain(pictures, static p => p.isLoaded);
        for (var count = 1; count <= pictures.Count; count++)
        {
            stage.Frame(0.1);
            Assert.Equal(count, pictures.Count(static p => p.isLoaded));
        }
    }

    Engine.Sound.SoundSource Music => stage.FindAny<AudioManager>()!.Object.Get<Engine.Sound.SoundSource>()!;
}
