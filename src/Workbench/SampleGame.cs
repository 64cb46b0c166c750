using Tessarn.Engine.Resources;
using Tessarn.Game.Flow;
using Tessarn.Game.Services;
using Tessarn.Harbour;
using Tessarn.Harbour.Battle;
using Tessarn.Shared.Protocol.Links;

namespace Tessarn.Workbench;

/// <summary>A game with servers of its own and a ready-made player, all of which leave nothing behind.</summary>
sealed class SampleGame : IDisposable
{
    readonly ScratchFolder data = new();
    readonly BattleServer battles;

    /// <param name="delay">Milliseconds that everything takes on its way in battle.</param>
    /// <param name="seed">The same battle again, for whoever wants to see it twice.</param>
    public SampleGame(
        string account, string battle = "", int fps = 30, double delay = 0, string language = "", int? seed = null, Content? content = null)
    {
        Network.Default = new MemoryNetwork(1) { Delay = Math.Max(1, delay), Jitter = delay / 4 };
        battles = new(network: Network.Default, seed: seed);
        Harbour = HarbourServer.Start(new HarbourOptions { Battles = battles, Seed = seed }).Result;
        var settings = new LaunchSettings
        {
            server = Harbour.Address.ToString(), data = data.Path, account = account, battle = battle, language = language,
        };
        Game = new(settings, fps: fps, content: content);
        // The game's clock runs faster than the machine's: it stands still while the servers save how a battle has ended.
        Game.Stage.Input += () => Harbour.Lobby.HandedOver.Wait();
    }

    public DrivenGame Game { get; }
    public HarbourServer Harbour { get; }
    /// <summary>The battle as the server has it.</summary>
    public Fight Fight => battles.Latest!.Fight;

    /// <summary>Plays from the start until the player is in the lobby or in battle. False when the way is blocked.</summary>
    public bool Arrive()
    {
        var hasArrived = Game.PlayUntil(() => Game.Stage.SceneName == "NewOutside" || GameCore.Instance.battle != null);
        Game.SkipNotices();
        return hasArrived;
    }

    public void Dispose()
    {
        Harbour.DisposeAsync().AsTask().Wait();
        battles.Dispose();
        Network.Default = Network.Machine;
        data.Dispose();
    }
}

/// <summary>A place for a game's files that is gone afterwards: nothing here touches the developer's own.</summary>
sealed class ScratchFolder : IDisposable
{
    readonly DirectoryInfo folder = Directory.CreateTempSubdirectory("tessarn");

    public string Path => folder.FullName;
    public void Dispose() => folder.Delete(recursive: true);
}
