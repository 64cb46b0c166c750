using Tessarn.Engine.Scenes;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Flow;
using Tessarn.Game.Lobby.Root;
using Tessarn.Shared.Account;
using Tessarn.Workbench;

namespace Tessarn.Tests.Play.Lobby;

/// <summary>Screens of the lobby, played by pressing buttons.</summary>
public abstract class LobbyTest : GameTest
{
    protected DrivenGame game = null!;

    protected static Player Me => GameCore.Instance.pd!;
    protected MasterControl Root => game.Stage.FindAny<MasterControl>()!;
    protected int Asked(string command) { lock (Requests) return Requests.Count(path => path.EndsWith('/' + command)); }

    /// <summary>Opens a tab; what must be otherwise on the account is so before.</summary>
    protected void OpenTab(string account, string tab, Action<Player>? change = null)
    {
        game = StartInLobby("--account", account);
        game.Play(2);
        if (change != null) Both(change);
        Tap(tab);
    }

    /// <summary>Changes the account here and on the server.</summary>
    protected void Both(Action<Player> change)
    {
        change(Me);
        OnServer(change);
    }

    protected void OnServer(Action<Player> change) => Harbour.Lobby.Do(() => change(Harbour.World.Accounts.Open(Me.id)!.player));

    protected void Tap(string path, float after = 1)
    {
        game.Hand.Tap(path);
        game.Play(after);
    }

    protected SceneObject? Find(string name) => game.Stage.Find(name);
    protected string Text(string path) => game.Hand.Find(path).Get<Label>()!.PlainText;
}
