using System.Diagnostics;
using Tessarn.Harbour;
using Tessarn.Shared.Base;
using Tessarn.Shared.Tables;
using Xunit;

namespace Tessarn.Tests.Rooms.Harbour;

public sealed class KillTests : IDisposable
{
    const int Kills = 4;

    readonly string folder = Directory.CreateTempSubdirectory("harbour-").FullName;

    public void Dispose() => Directory.Delete(folder, recursive: true);

    /// <summary>The servers as a process of their own, as a player has them.</summary>
    Process Open(out Uri address, params string[] options)
    {
        var server = Process.Start(new ProcessStartInfo(Path.Combine(AppContext.BaseDirectory, "Tessarn.Harbour"), ["--data", folder, .. options]) { RedirectStandardOutput = true })!;
        address = new(server.StandardOutput.ReadLine()!.Split(' ')[^1]);
        return server;
    }

    [Fact]
    public async Task A_killed_server_has_kept_what_it_answered_and_makes_the_purchase_under_way_once()
    {
        Tables.Load();
        var offers = GameDB.gameBase.SHOP.EXCHANGE;
        int? gems = null;
        var next = 0;
        for (var kill = 0; kill <= Kills; kill++)
        {
            using var server = Open(out var address);
            try
            {
                using var captain = new Captain(address, "a+rich");
                var found = (await captain.Login()).Number("gem");
                // Two offers in turn: a repeated request is known by its body.
                Dictionary<string, object?> Purchase() => new() { ["id"] = captain.Id, ["exchangeIdx"] = next % 2 };
                if (gems is { } answered)
                {
                    var paid = answered - offers[next % 2].gem;
                    Assert.Contains(found, new[] { answered, paid });
                    Assert.Equal(paid, (await captain.Send("exchange", new(Purchase()) { ["retry"] = true })).Number("gem"));
                    next++;
                }
                for (var made = 0; ; made++, next++)
                {
                    if (made == 3) _ = Task.Delay(Random.Shared.Next(30)).ContinueWith(_ => server.Kill());
                    gems = (await captain.Send("exchange", Purchase())).Number("gem");
                }
            }
            catch (HttpRequestException) { }
            finally
            {
                server.Kill();
                await server.WaitForExitAsync();
            }
        }
    }

    [Fact]
    public async Task A_server_counts_with_the_tables_that_it_hands_out()
    {
        var shelf = Directory.CreateDirectory(Path.Combine(folder, "shelf")).FullName;
        var dearer = ResourceLoader.loadText("shipConfig/game")!.Replace("\"gem\": 60, \"name\": \"Pouch", "\"gem\": 61, \"name\": \"Pouch");
        await File.WriteAllTextAsync(Path.Combine(shelf, "configs"), JSON.Dump(new Dictionary<string, object> { ["game"] = dearer }));
        using var server = Open(out var address, "--content", shelf);
        try
        {
            using var captain = new Captain(address, "a");
            await captain.Login();
            Assert.Equal(139, (await captain.Do("exchange", 0)).Number("gem"));
        }
        finally
        {
            server.Kill();
            await server.WaitForExitAsync();
        }
    }
}
