using Tessarn.Engine.Scenes;
using Tessarn.Game.Lobby.Chat;
using Tessarn.Harbour.Lobby;
using Tessarn.Shared.Account;

namespace Tessarn.Tests.Play.Lobby;

/// <summary>The legion's tab, played by pressing its buttons. The legion has members who ask for parts and gather for battle.</summary>
public abstract class LegionTest : LobbyTest
{
    protected N_ChatPanelView View => game.Stage.FindAny<N_ChatPanelView>()!;
    protected List<T> Boxes<T>() where T : Component => [.. View.table.Transform.Children.Select(static box => box.Object.Get<T>()).OfType<T>()];

    protected void OpenLegion(Action<Player>? change = null)
    {
        OpenTab("rich", "BtnLegion", change);
        game.ReachLive(() => View.OrNull()?.sendBtn.Object.Active == true);
        game.Play(2);
    }

    protected void Do(Action<World, Account> change) => Harbour.Change(() => change(World, World.Accounts.Open(Me.id)!));

    protected void SendAway() => Do(static (world, me) =>
    {
        ClanMembers.Remove(world, me);
        world.Push(me.player.id, PushEvents.LEAGION_JOB, -1);
    });
}
