using System.Globalization;
using Tessarn.Harbour;
using Tessarn.Harbour.Battle;

// Harbour [--data FOLDER] [--port N] [--content FOLDER] [--play-time-rules] [--end-with-games]
Culture.Set();
string? Option(string name) => Array.IndexOf(args, name) is >= 0 and var at && at + 1 < args.Length ? args[at + 1] : null;

var data = Option("--data") ?? Moorings.DefaultFolder;
using var berth = Moorings.Take(data);
if (berth == null)
{
    Console.Error.WriteLine($"Another Harbour already works in {data}");
    return 1;
}
using var errors = new ErrorLog(data);
Outlog.Errors = errors.Write;
var content = Option("--content");
// The servers count with the same tables as the games that have downloaded them.
if (content != null) ResourceLoader.Newer = (table, bundle) => ResourceLoader.ReadTable(Path.Combine(content, bundle), table);
using var battles = new BattleServer();
await using var server = await HarbourServer.Start(new HarbourOptions
{
    DataFolder = data,
    Port = Option("--port") is { } port ? int.Parse(port, CultureInfo.InvariantCulture) : Moorings.LastPort(data),
    ContentFolder = content,
    Battles = battles,
    Errors = errors,
    PlayTimeRules = args.Contains("--play-time-rules"),
    EndWithoutGames = args.Contains("--end-with-games") ? TimeSpan.FromSeconds(10) : null,
});
Moorings.Announce(data, server.Address);
if (!args.Contains("--end-with-games")) Console.WriteLine($"Harbour is open at {server.Address}");
await server.Ended;
return 0;
