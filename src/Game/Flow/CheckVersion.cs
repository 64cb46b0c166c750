using Tessarn.Game.Services;
using Tessarn.Game.Ui.Dialogs;

namespace Tessarn.Game.Flow;

/// <summary>Stands before each login: shows how the update goes, offers to try again, and learns where the lobby is.</summary>
public sealed class CheckVersion
{
    readonly AssertBundleManager lab;
    readonly Action checkOver;
    bool isUPdate;

    public CheckVersion(Action callback)
    {
        checkOver = callback;
        lab = ResourceLoader.CreateAndInitObject("TL-Prefabs/LoadAssert", null)!.Get<AssertBundleManager>()!;
        lab.Init(AssertChangeState, GameConfig.CHECK_VERSION_URL);
        lab.CheckVersion();
    }

    public void StartCheck() { if (lab.IsAlive()) lab.CheckVersion(); }

    public void AssertChangeState(AssertBundleState st)
    {
        switch (st)
        {
            case AssertBundleState.DOWNLOAD_NEW_VERSION: ShowNotice(lab.Notice!); break;
            case AssertBundleState.UPDATE_FIEL:
                isUPdate = true;
                ShowTip(FontDB.UPDATING);
                break;
            case AssertBundleState.SUCCEED: Succeed(); break;
            case AssertBundleState.SYSTEM_UPDATE:
                TipTools.Tell(FontDB.WARNING_TITLE, FontDB.SYSTEM_MAINTENACE, GameCore.Instance.ReStart);
                break;
            case AssertBundleState.CHECK_FILE: break;
            default: OfferToTryAgain(); break;
        }
    }

    void OfferToTryAgain()
    {
        const string nobodyThere = "Nobody answers at {0}: is the address right, and are the servers open?";
        // Somebody has typed this address.
        if (!lab.HasFoundServers && LaunchSettings.Current.server is { Length: > 0 } address)
            TipTools.Tell(FontDB.WARNING_TITLE, nobodyThere, StartCheck, values: address);
        else TipTools.Tell(FontDB.WARNING_TITLE, FontDB.SERVER_BUSY, StartCheck);
    }

    static void ShowTip(string tip) => Stage.Current.FindAny<LoadScene>()?.SetTip(tip);

    void Succeed()
    {
        if (isUPdate)
        {
            ShowTip(FontDB.UPDATING_C);
            // These were read before the new ones came.
            ShipOutsideDB.Init();
            TextTool.Instance.Refresh();
        }
        GameConfig.HTTP_URL = lab.http_server_url;
        GameConfig.CHAT_URL = lab.chat_server_url + "socket.io/";
        AntiAddiction.Instance.activity = lab.antiAddiction;
        checkOver();
    }

    void ShowNotice(ServerNotice notice)
    {
        if (TipTools.CreatDailog() is not { } dialog) return;
        dialog.SetTitle(notice.Title, false);
        dialog.SetDescription(notice.Content, false);
        dialog.SetConfirmBtn(DownloadNewPackage, notice.Confirm);
        dialog.Show();
    }

    public void DownloadNewPackage()
    {
        if (lab.Notice is { Url.Length: > 0 } notice) Stage.Current.Platform.OpenAddress(notice.Url);
        else GameCore.Instance.ReStart();
    }
}
