using Tessarn.Game.Flow;
using Tessarn.Game.Platform;
using Tessarn.Game.Platform.Spare;
using Tessarn.Game.Services;
using Tessarn.Shared.Base;
using Tessarn.Workbench;
using Xunit;

namespace Tessarn.Tests.Play;

public sealed class ReportTests : GameTest
{
    string Reports => Path.Combine(DataFolder, "reports.jsonl");

    DrivenGame StartReporting(string edition, bool reports = true)
    {
        var game = StartGame("--account", "regular");
        (LaunchSettings.Current.reports, LaunchSettings.Current.bundleId) = (reports, edition);
        return game;
    }


    [Fact]
    public void A_shop_s_edition_tells_of_its_start_and_its_faults()
    {
        var game = StartReporting("com.marnoxgame.tessarn.play");
        GameStatistics.LogException(new InvalidOperationException("too early"));
        game.ReachLobby();
        GameStatistics.LogCustom("a line\nbefore");
        GameStatistics.LogException(new InvalidOperationException("torn sail"));
        FirebaseService.Instance.LogEvent("a:b", new IntParameter("value", 3), new DoubleParameter("part", 0.5));
        GameCore.Instance.OnPuase(true);

        var lines = File.ReadAllLines(Reports).Select(JSON.Load).ToList();
        Assert.Equal(["EAppLaunch", "a_b"], lines.Where(static l => l["event"] != null).Select(static l => l["event"]!.ToString()));
        Assert.Equal("0.5", lines.Single(static l => l["part"] != null)["part"]!.ToString());
        var crash = Assert.Single(lines, static l => l["kind"]!.ToString() == "crash");
        Assert.Equal(("torn sail", "a line\nbefore"), (crash["message"]!.ToString(), crash["log"]!.Items.Single().ToString()));
        Assert.Contains(lines, static l => l["kind"]!.ToString() == "player_offline_status");
    }

    [Theory]
    [InlineData("com.marnoxgame.tessarn.play", false), InlineData(PackageName.Test, true)]
    public void Others_tell_no_service(string edition, bool reports)
    {
        var game = StartReporting(edition, reports);
        game.ReachLobby();
        GameStatistics.LogException(new InvalidOperationException("torn sail"));
        GameCore.Instance.OnPuase(true);
        Assert.Equal(reports, File.Exists(Reports));
        if (reports) Assert.DoesNotContain("torn sail", File.ReadAllText(Reports));
    }

    [Fact]
    public void A_report_that_can_t_be_written_harms_nothing()
    {
        var game = StartReporting("com.marnoxgame.tessarn.play");
        Directory.CreateDirectory(Reports);
        game.ReachLobby();
        GameStatistics.LogException(new InvalidOperationException("torn sail"));
    }

    [Fact]
    public void Years_of_reports_fill_no_disk()
    {
        StartReporting(PackageName.Test);
        for (var i = 0; i < 40; i++) ReportFile.Instance.Write("long", [new("text", new string('x', 100_000))]);
        Assert.InRange(new DirectoryInfo(DataFolder).EnumerateFiles("reports*").Sum(static file => file.Length), 1_000_000, 2_400_000);
    }

    [Fact]
    public void A_game_that_is_gone_leaves_a_folder_that_was_deleted_alone()
    {
        Report();
        Directory.Delete(DataFolder, recursive: true);
        ClassWide.Reset();
        GC.Collect();
        GC.WaitForPendingFinalizers();
        Assert.False(Directory.Exists(DataFolder));

        void Report()
        {
            StartReporting(PackageName.Test);
            ReportFile.Instance.Write("test", []);
            Assert.True(File.Exists(Reports));
        }
    }

    [Theory]
    [InlineData("?a=1&b=2;a=3", "a:1,3 b:2"), InlineData("x=y=z", "x:y=z"), InlineData("k", "k:"), InlineData("=&", ""), InlineData("", "")]
    public void A_link_s_values_are_read(string query, string values) =>
        Assert.Equal(values, string.Join(' ', FirebaseService.DecodeQueryParameters(query).Select(static p => p.Key + ":" + p.Value)));
}
