/*
 * Plays games against servers that offer newer tables and texts, and checks what is downloaded,
 * stored and put to use. The constructor stocks a temporary folder, the shelf, and Servers hands
 * it to the harbour that the games connect to. The tests then start a game, lead it to the lobby
 * and compare the requests, the files in DataFolder and the loaded tables. Some spoil the stored
 * files or the servers' answers first.
 */
using Microsoft.AspNetCore.Http;
using Tessarn.Game.Services;
using Tessarn.Harbour;
using Tessarn.Shared.Base;
using Tessarn.Shared.Tables;
using Xunit;

namespace Tessarn.Tests.Play;

/// <summary>Servers that have newer tables and texts than the game.</summary>
public sealed class ContentTests : GameTest
{
    /// <summary>
    /// As a field initializer this runs before the base constructor, so Servers has its folder even
    /// if it is read from there.
    /// </summary>
    readonly string shelf = Directory.CreateTempSubdirectory("tessarn-shelf-").FullName;

    public ContentTests()
    {
        var table = JSON.Load(ResourceLoader.loadText("shipConfig/shipOutsideConfig")!).Members.ToDictionary(static m => m.Key, static m => (object)m.Value);
        table["promptInfo"] = new[] { "fresh" };
        // The table is dumped twice: configs maps a table's name to a string that is JSON itself.
        File.WriteAllText(Path.Combine(shelf, "configs"), JSON.Dump(new Dictionary<string, object> { ["shipOutsideConfig"] = JSON.Dump(table) }));
        foreach (var language in new[] { "en", "ar" }) Stock(language, "Ahoy");
    }

    /// <summary>
    /// For "en" and "Ahoy" this writes {"en":"[{\"Warning\":\"Ahoy\"}]"}, where the texts are again
    /// JSON within a string.
    /// </summary>
    void Stock(string language, string warning) =>
        File.WriteAllText(Path.Combine(shelf, language), $$"""{"{{language}}":"[{\"Warning\":\"{{warning}}\"}]"}""");

    public override async ValueTask DisposeAsync()
    {
        // The base class goes first, so that the shelf is deleted only after its clean-up.
        await base.DisposeAsync();
        Directory.Delete(shelf, recursive: true);
    }

    protected override HarbourOptions Servers => base.Servers with { ContentFolder = shelf };

    int Downloads(string name) => Requests.Count(r => r == "/content/and/" + name);

    [Fact]
    public async Task New_content_comes_once_and_serves_at_once()
    {
        var game = StartGame();
        game.ReachLobby();
        Assert.Equal((1, 1, 2), (Downloads("configs"), Downloads("en"), Downloads("fileList")));
        Assert.Equal(["fresh"], ShipOutsideDB.shipOutside!.promptInfo);
        Assert.Equal("Ahoy", TextTool.Instance.LanguageForUI("Warning"));

        // What was lost comes again, and what the servers have changed since.
        File.Delete(Path.Combine(DataFolder, "data", "ar"));
        // Now "ar" is missing from the game's data and "en" differs from the servers' copy, while
        // configs is unchanged. Just the first two may be fetched, and the counts below are those
        // of the reopened harbour alone.
        Stock("en", "All hands!");
        await Harbour.DisposeAsync();
        await OpenHarbour();
        game = StartGame();
        game.ReachLobby();
        Assert.Equal((0, 1, 1), (Downloads("configs"), Downloads("en"), Downloads("ar")));
        Assert.Equal(["fresh"], ShipOutsideDB.shipOutside!.promptInfo);
        Assert.Equal("All hands!", TextTool.Instance.LanguageForUI("Warning"));
    }

    [Fact]
    public async Task Servers_without_content_play_by_the_game_s_own()
    {
        var game = StartGame();
        game.ReachLobby();
        // These servers get no ContentFolder, while the first game has already stored the shelf's
        // content in DataFolder. The second game must not go on with that.
        await using var own = await HarbourServer.Start(new HarbourOptions { Neighbours = false });
        game = StartGame("--server", own.Address.ToString());
        game.ReachLobby();
        Assert.NotEqual(["fresh"], ShipOutsideDB.shipOutside!.promptInfo);
        Assert.NotEqual("Ahoy", TextTool.Instance.LanguageForUI("Warning"));
    }

    [Fact]
    public void A_faulty_table_gives_way_to_the_game_s_own_and_the_next_one_is_fetched()
    {
        var files = Path.Combine(DataFolder, "data");
        Directory.CreateDirectory(files);
        // One table has a number where a list is due, the other breaks off after its brace. The
        // game must still reach the lobby, with the servers' table in use by then.
        File.WriteAllText(Path.Combine(files, "configs"), """{"shipOutsideConfig":{"promptInfo":7},"game":"{"}""");
        File.WriteAllText(Path.Combine(files, "en"), """{"en":{"Warning":"Ahoy"}}""");
        SaveObject settings = new() { saveFile = { [TessarnFileMgr.MAIN_VER] = GameConfig.MAIN_VERSION } };
        File.WriteAllText(Path.Combine(DataFolder, TessarnFileMgr.ConstSavePath), JSON.Dump(settings));
        var game = StartGame();
        game.ReachLobby();
        Assert.Equal(["fresh"], ShipOutsideDB.shipOutside!.promptInfo);
        Assert.Equal("Ahoy", TextTool.Instance.LanguageForUI("Warning"));
    }

    [Theory]
    [InlineData("en", "wrong sum"), InlineData("fileList", "no list"), InlineData("fileList", """{"saveFile":{"../settings":"00"}}""")]
    public void A_wrong_file_asks_to_try_again_and_stores_nothing(string file, string answer)
    {
        var game = StartGame();
        // The lambda below reads this variable at each request, so clearing it later makes the
        // same servers answer properly when the player tries again.
        var isWrong = true;
        Interfere((context, next) => isWrong && context.Request.Path == "/content/and/" + file ? context.Response.WriteAsync(answer) : next());
        game.Reach(() => game.Question != null);
        // Neither file may be there, whichever of the two was answered wrongly.
        Assert.False(File.Exists(Path.Combine(DataFolder, "fileList")));
        Assert.False(File.Exists(Path.Combine(DataFolder, "data", "en")));
        isWrong = false;
        game.AnswerDialog();
        game.ReachLobby();
    }

    [Fact]
    public void Content_that_finds_no_room_is_asked_for_again()
    {
        Directory.CreateDirectory(DataFolder);
        // A file with the folder's name keeps the folder from being created, so storing fails
        // until it is deleted, which has to happen before the dialog is answered.
        var obstacle = Path.Combine(DataFolder, "data");
        File.WriteAllText(obstacle, "");
        var game = StartGame();
        game.Reach(() => game.Question != null);
        File.Delete(obstacle);
        game.AnswerDialog();
        game.ReachLobby();
    }
}
