using Tessarn.Game.Battle.Net;
using Tessarn.Game.Core;
using Tessarn.Harbour;
using Tessarn.Harbour.Battle;

namespace Tessarn.Workbench;

/// <summary>A game with servers of its own and a ready-made player, all of which leave nothing behind.</summary>
sealed class SampleGame : IDisposable
{
    readonly DirectoryInfo data = Directory.CreateTempSubdirectory("tessarn");
    readonly BattleServer battles = new(network: Network.Default = new MemoryNetwork(1));
    readonly HarbourServer harbour;

    public SampleGame(string account, string battle = "")
    {
        harbour = HarbourServer.Start(new HarbourOptions { Battles = battles }).Result;
        Game = new(new LaunchSettings { server = harbour.Address.ToString(), data = data.FullName, account = account, battle = battle });
    }

    public DrivenGame Game { get; }

    /// <summary>Plays from the start until the player is in the lobby or in battle. False when the way is blocked.</summary>
    public bool Arrive() => Game.PlayUntil(() => Game.Stage.SceneName == "NewOutside" || GameCore.Instance.battle != null);

    public void Dispose()
    {
        harbour.DisposeAsync().AsTask().Wait();
        battles.Dispose();
        Network.Default = Network.Machine;
        data.Delete(recursive: true);
    }
}
