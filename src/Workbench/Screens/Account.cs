/*
 * Puts the windows for accounts, settings, linking and sign-in on the screen, one method for one
 * state, so that they can be seen without playing up to them. Most go through Make, which gives
 * back the window, and then call its Show with sample values and callbacks that are null or do
 * nothing. Some go on to a menu or fill a field afterwards, and a few change the lobby's player
 * first. The methods that use lobby.player need a player who is signed in.
 */
using Tessarn.Game.Flow;
using Tessarn.Game.Lobby.Account;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Ui.Dialogs;
using Tessarn.Game.Ui.Popups;

namespace Tessarn.Workbench.Screens;

static partial class Open
{
    public static void AccountFound(MasterControl lobby) => GameCore.Instance.TipChangeGameCenter(lobby.player!);
    public static void AccountChange(MasterControl lobby)
    {
        // Starts from the state that AccountFound leaves, clears the tips, and only then asks for
        // the change.
        AccountFound(lobby);
        TipTools.Reset();
        GameCore.Instance.ChangeGameCenter();
    }
    public static void PlayTimeOver(MasterControl lobby) => AntiAddiction.ShowStop();
    public static void RealNameCertification(MasterControl lobby) => Make<CertificationUIScript>(lobby);
    /// <summary>
    /// The two document buttons keep the game's real handlers; only the last callback is empty.
    /// </summary>
    public static void PopPromptPage(MasterControl lobby) =>
        Make<PromptPagePop>(lobby).Show(GameMain.ShowAgreement, GameMain.ShowPrivacy, static () => { });
    public static void PopSelectRegion(MasterControl lobby) =>
        Make<SelectRegionPop>(lobby).Show(static (_, _) => { }, "Region", lobby.player!.region);
    /// <summary>
    /// Shares its window with the region choice. A method that shows another method's window in a
    /// different state hands Make that method's name, here PopSelectRegion.
    /// </summary>
    public static void PopSelectLanguage(MasterControl lobby) =>
        Make<SelectRegionPop>(lobby, "PopSelectRegion").Show(static (_, _) => { }, "Language", "en");

    public static void PopSet(MasterControl lobby) => Make<SetPop>(lobby).Show(lobby, null);
    public static void PopSetControls(MasterControl lobby) => Settings(lobby, SetPop.MENU_RUDDER);
    public static void PopSetServers(MasterControl lobby) => Settings(lobby, SetPop.MENU_SERVER);
    public static void PopSetAbout(MasterControl lobby) => Settings(lobby, SetPop.MENU_ABOUT);
    /// <summary>As editions with a social sign-in show it; the window itself finds out soon that this one has none.</summary>
    public static void PopSetSignIn(MasterControl lobby)
    {
        // Sixteen W's make a very wide name, which shows how the window copes with one. The name
        // stays on the player afterwards.
        lobby.player!.name = "WWWWWWWWWWWWWWWW";
        var settings = Make<SetPop>(lobby, "PopSet");
        settings.Show(lobby, null);
        settings.SetDefaultBtn();
    }

    /// <summary>
    /// Opens the settings on a given page. Show comes first because the page is chosen in a window
    /// that is already set up.
    /// </summary>
    static void Settings(MasterControl lobby, int page)
    {
        var settings = Make<SetPop>(lobby, "PopSet");
        settings.Show(lobby, null);
        settings.ShowSelectMenu(page);
    }

    public static void PopChangeName(MasterControl lobby) => Make<ChangeNamePop>(lobby).Show(lobby, null);
    /// <summary>
    /// Differs from PopChangeName only in the last argument: a callback that does nothing instead
    /// of null.
    /// </summary>
    public static void PopFirstName(MasterControl lobby) => Make<ChangeNamePop>(lobby, "PopChangeName").Show(lobby, static () => { });
    public static void PopSetDelConfirm(MasterControl lobby) =>
        Make<SetDelConfirmPop>(lobby).Show(lobby, "DELETE_ACCOUNT", "DELETE_ACCOUNT_DESC", null);
    public static void PopSetDelVerify(MasterControl lobby) =>
        Make<SetDelVerifyPop>(lobby).Show(lobby, "DELETE_ACCOUNT", "DELETE_ACCOUNT_DESC2", null);
    public static void PopLinkCode(MasterControl lobby) => Make<LinkCodePop>(lobby).Show(lobby, null);
    /// <summary>
    /// Goes to the input menu before the field is filled, so the code stands in the menu that is
    /// showing. PopLinkDetail and PopLinkConfirm use the same code, so the three read as steps of
    /// one link.
    /// </summary>
    public static void PopLinkEnter(MasterControl lobby)
    {
        var link = Make<LinkCodePop>(lobby, "PopLinkCode");
        link.Show(lobby, null);
        link.ShowMenu(LinkCodeMenu.Input);
        link.inputField.Value = "K7Q2VD";
    }

    public static void PopLinkRefused(MasterControl lobby) => LinkCodePop.ShowRefusal(lobby, 41);
    public static void PopLinkDetail(MasterControl lobby) =>
        Make<LinkDetailPop>(lobby).Show(lobby, new() { name = "Marlow", region = "SE", gem = 2350, score = 4215, max_ship_lvl = 7 }, "K7Q2VD");
    public static void PopLinkConfirm(MasterControl lobby) => Make<LinkConfirmPop>(lobby).Show(lobby, "K7Q2VD");
    public static void PopCredits(MasterControl lobby) => Make<CreditsPop>(lobby).Show();
    public static void PopLoginTP(MasterControl lobby)
    {
        // Show gets nothing but the lobby, so the notice must be on the player before the window
        // opens.
        lobby.player!.systemNotice = new() { title = "Warning", content = "CHANGE LANGUAGE", confirm = "OK" };
        Make<LoginThirdPartyPop>(lobby).Show(lobby);
    }

    public static void PopGC(MasterControl lobby) => Make<GCenterPop>(lobby).Show(lobby);
    public static void PopEvaluate(MasterControl lobby) => Make<EvaluatePop>(lobby).Show(lobby);
}
