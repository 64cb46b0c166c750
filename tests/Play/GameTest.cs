using System.Collections.Concurrent;
using System.Text;
using Microsoft.AspNetCore.Http;
using Tessarn.Engine.Resources;
using Tessarn.Engine.Scenes;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Services;
using Tessarn.Harbour;
using Tessarn.Shared.Account;
using Tessarn.Shared.Base;
using Tessarn.Workbench;
using Xunit;
using Xunit.Sdk;
using Xunit.v3;

[assembly: Parallelization(Mode = ParallelMode.None)]

namespace Tessarn.Tests.Play;

/// <summary>A test that plays the game, from a clean start, on servers and a data folder of its own.</summary>
public abstract class GameTest : PlayTest, IAsyncLifetime
{
    readonly List<DrivenGame> games = [];
    readonly List<ChatSocket> lines = [];
    readonly string folder = Directory.CreateTempSubdirectory("tessarn-").FullName;
    /// <summary>On the servers each test begins at noon: midnight brings something new.</summary>
    readonly long toNoon = 43200 - DateTimeOffset.UtcNow.ToUnixTimeSeconds() % 86400;

    protected HarbourServer Harbour { get; private set; } = null!;
    /// <summary>What the servers were asked, in order.</summary>
    protected ConcurrentQueue<string> Requests { get; } = [];
    protected int Asked(string command) => Requests.Count(PathOf(command).Equals);

    /// <summary>One that the lobby doesn't know would never be asked for, and a test of that would always pass.</summary>
    static string PathOf(string command) =>
        "/lobby/" + (LobbyCommand.Find(command) ?? throw new ArgumentException($"The lobby has no command '{command}'")).Name;

    /// <summary>When the next game starts; null for now.</summary>
    protected DateTime? StartsAt { get; set; }
    /// <summary>What the next game speaks, whatever the machine does; empty for what the player has chosen.</summary>
    protected string Language { get; set; } = "en";
    protected string DataFolder => Path.Combine(folder, "game");

    protected virtual HarbourOptions Servers => new() { DataFolder = Path.Combine(folder, "harbour"), Neighbours = false, Seed = 1 };

    /// <summary>Hears what the game tells outside its window, and which pages it opens.</summary>
    protected sealed class Recorder : Platform
    {
        public readonly List<string> Told = [];
        public override void Notify(string text) => Told.Add(text);
        public override void OpenAddress(string address) => Told.Add(address);
    }

    public async ValueTask InitializeAsync() => await OpenHarbour();

    protected async Task OpenHarbour(int port = 0)
    {
        Harbour = await HarbourServer.Start(Servers with { Port = port });
        Harbour.World.ClockOffset = toNoon;
        Interfere(static (_, next) => next());
    }

    /// <summary>From now on this answers what the servers are asked, or leaves it to them.</summary>
    protected void Interfere(Func<HttpContext, Func<Task>, Task> with) => Harbour.Interfere = (context, next) =>
    {
        Requests.Enqueue(context.Request.Path.Value!);
        return with(context, next);
    };

    /// <summary>From now on this answers one command of the lobby, and the servers all else.</summary>
    protected void Interfere(string command, Func<HttpContext, Task> answer)
    {
        var path = PathOf(command);
        Interfere((context, next) => context.Request.Path == path ? answer(context) : next());
    }

    /// <summary>From now on the lobby refuses these commands, and no others.</summary>
    protected void Refuse(params IEnumerable<string> commands)
    {
        var paths = commands.Select(PathOf).ToList();
        Interfere((context, next) => paths.Contains(context.Request.Path.Value!) ? Answer(context, Refused) : next());
    }

    /// <summary>An answer of the lobby.</summary>
    protected const string Refused = """{"success":false,"ts":1}""";

    /// <summary>Answers as the lobby does.</summary>
    protected static Task Answer(HttpContext context, string json) =>
        context.Response.Body.WriteAsync(SecureTools.CompressLZMA(Encoding.UTF8.GetBytes(json))).AsTask();

    /// <summary>Answers as for a function that the servers have closed.</summary>
    protected static Task Close(HttpContext context)
    {
        context.Response.StatusCode = StatusCodes.Status404NotFound;
        return Task.CompletedTask;
    }

    /// <summary>Starts the game as a player would; the last one is simply gone.</summary>
    protected DrivenGame StartGame(params string[] options)
    {
        ClassWide.Reset();
        Requests.Clear();
        var settings = LaunchSettings.Read(Content.Default(), ["--data", DataFolder, "--server", Harbour.Address.ToString(), .. options]);
        if (settings.language == "") settings.language = Language;
        games.Add(new(settings, start: StartsAt));
        lines.Add(ChatSocket.Instance);
        return games[^1];
    }

    protected DrivenGame StartInLobby(params string[] options)
    {
        var game = StartGame(options);
        game.ReachLobby();
        game.SkipNotices();
        return game;
    }

    /// <summary>Plays until the game has heard all that was pushed to it so far.</summary>
    protected void HearAll(DrivenGame game)
    {
        const string Last = "LAST";
        var isHeard = false;
        ChatSocket.Instance.AddNewMsgListenner(Hear);
        Harbour.Change(() => Harbour.World.Push(Me.id, Last));
        game.ReachLive(() => isHeard);

        void Hear(BatAction news) => isHeard |= news.currentOrder == Last;
    }

    public virtual async ValueTask DisposeAsync()
    {
        // A game whose line is cut calls again, and servers that close would wait for it.
        foreach (var line in lines) line.Close();
        await Harbour.DisposeAsync();
        Directory.Delete(folder, recursive: true);
        HaveNoFaults(games);
    }
}
