/*
 * Starts a battle server and a harbour server in this process, then drives a windowless game
 * against them until it stands in the lobby or a battle is set. With --play a Helmsman also steers
 * through the battle to the lobby. Requests and scene changes are printed as they happen, and the
 * exit code tells whether the walk arrived without faults.
 */
using System.Diagnostics;
using Tessarn.Game.Flow;
using Tessarn.Game.Services;
using Tessarn.Harbour;
using Tessarn.Harbour.Battle;
using Tessarn.Shared.Protocol.Links;

namespace Tessarn.Workbench;

/// <summary>
/// Walks from the entry scene to the lobby against real servers, without a window, and tells each step; on the way it plays the battle, if asked to.
/// </summary>
static class RoadCommand
{
    public const string Use = "[--account PRESET] [--battle MODE] [--data FOLDER] [--play]  walks from the start to the lobby without a window, "
        + "through the battle if one waits";
    const float LongestBattle = 1200;

    public static int Run(string[] args)
    {
        var plays = args.Contains("--play");
        // The flag --play belongs to this command alone, so it is taken out before LaunchSettings
        // reads the rest.
        var settings = LaunchSettings.Read(Engine.Resources.Content.Default(), [.. args.Where(static arg => arg != "--play")]);
        if (settings.data.Length == 0) settings.data = Path.Combine(settings.DataFolder, "road");
        var watch = Stopwatch.StartNew();
        // The assignment inside the argument gives the battle server the very network that becomes
        // Network.Default, so both ends meet in memory.
        using var battles = new BattleServer(network: Network.Default = new MemoryNetwork(1));
        var harbour = HarbourServer.Start(new HarbourOptions { DataFolder = Path.Combine(settings.data, "harbour"), Battles = battles }).Result;
        try
        {
            settings.server = harbour.Address.ToString();
            var game = new DrivenGame(settings);
            // Request lines and scene lines may come from different threads, hence the lock. The
            // time is the game's clock, not the stopwatch of the last line.
            void Tell(string line) { lock (watch) Console.WriteLine($"{game.Stage.Clock.Time,6:0.0} s  {line}"); }
            harbour.Interfere = (context, next) =>
            {
                Tell($"{context.Request.Method} {context.Request.Path.Value}");
                return next();
            };
            game.Stage.SceneChanged += () => Tell("scene " + game.Stage.SceneName);
            var arrived = game.PlayUntil(() => game.Stage.SceneName == "NewOutside" || GameCore.Instance.battle != null);
            if (arrived && plays && GameCore.Instance.battle != null)
            {
                var helmsman = new Helmsman(game);
                // The helmsman acts whenever the condition is asked, before the scene is looked
                // at.
                arrived = game.PlayUntil(() => { helmsman.Play(); return game.Stage.SceneName == "NewOutside"; }, LongestBattle);
            }
            // Played before the faults are read, so those of this last stretch count too.
            game.Play(1);
            foreach (var fault in game.Faults) Console.Error.WriteLine(fault);
            if (arrived && GameCore.Instance.pd is { } player)
            {
                var (fame, place) = (player.isRookie ? "new" : "known", GameCore.Instance.battle != null ? "battle" : "the lobby");
                Console.WriteLine($"road: {player.name} ({player.id}, {fame}) is in {place} after {watch.Elapsed.TotalSeconds:0.0} s");
            }
            else Console.WriteLine($"road: stopped in {game.Stage.SceneName}");
            return arrived && game.Faults.Count == 0 ? 0 : 1;
        }
        finally
        {
            // Waits for the harbour to close while the battle server it was given still exists;
            // that one is disposed when the method returns.
            harbour.DisposeAsync().AsTask().Wait();
        }
    }
}
