using Tessarn.Game.Flow;
using Tessarn.Game.Lobby.Match;
using Tessarn.Game.Services;
using Tessarn.Game.Ui.Dialogs;

namespace Tessarn.Game.Lobby.Root;

public static class BottomMenu
{
    /// <summary>The answer to a match that was asked for with a ship chosen.</summary>
    public static void IsChangeShipSuccess(JoinMatchRes? res)
    {
        if (res is not { success: true }) return;
        if (res.serverUrl != MatchGame.MatchResult_End) GameCore.Instance.ReadyToBattle();
        else TipTools.ShowDailog(FontDB.WARNING_TITLE, FontDB.BAT_SERVER_FULL, true, null, null, static () => { });
    }
}
