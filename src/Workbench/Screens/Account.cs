using Tessarn.Game.Flow;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Ui.Popups;

namespace Tessarn.Workbench.Screens;

static partial class Open
{
    public static void AccountFound(MasterControl lobby) => GameCore.Instance.TipChangeGameCenter(lobby.player!);
    public static void AccountChange(MasterControl lobby)
    {
        AccountFound(lobby);
        GameCore.Instance.ChangeGameCenter();
    }
    public static void PopSelectRegion(MasterControl lobby) => Make<SelectRegionPop>(lobby).Show(static (_, _) => { }, "Region", lobby.player!.region);
    public static void PopSelectLanguage(MasterControl lobby) => Make<SelectRegionPop>(lobby, "PopSelectRegion").Show(static (_, _) => { }, "Language", "en");
}
