using Tessarn.Game.Flow;
using Tessarn.Game.Lobby.Root;

namespace Tessarn.Workbench.Screens;

static partial class Open
{
    public static void AccountFound(MasterControl lobby) => GameCore.Instance.TipChangeGameCenter(lobby.player!);
    public static void AccountChange(MasterControl lobby)
    {
        AccountFound(lobby);
        GameCore.Instance.ChangeGameCenter();
    }
}
