using Tessarn.Game.Services;
using Tessarn.Game.Ui.Dialogs;

namespace Tessarn.Game.Flow;

/// <summary>Stands before each login: shows how the update goes, offers to try again, and learns where the lobby is.</summary>
public sealed class CheckVersion
{
    readonly AssertBundleManager lab;
    readonly Action checkOver;
    string newPackageUrl = "";
    bool isUPdate;

    public CheckVersion(Action callback)
    {
        checkOver = callback;
        lab = ResourceLoader.CreateAndInitObject("TL-Prefabs/LoadAssert", null)!.Get<AssertBundleManager>()!;
        lab.Init(AssertChangeState, GameConfig.CHECK_VERSION_URL);
        lab.CheckVersion();
    }

    public void StartCheck() { if (lab.IsAlive()) lab.CheckVersion(); }

    public void AssertChangeState(AssertBundleState st, object[] args)
    {
        switch (st)
        {
            case AssertBundleState.DOWNLOAD_NEW_VERSION: ShowNotice((string)args[0], (string)args[1], (string)args[2], (string)args[3]); break;
            case AssertBundleState.UPDATE_FIEL:
                isUPdate = true;
                GameCore.Instance.lods.OrNull()?.SetTip(FontDB.UPDATING);
                break;
            case AssertBundleState.SUCCEED: Succeed((string)args[0], (string)args[1], (bool)args[2]); break;
            case AssertBundleState.SYSTEM_UPDATE:
                TipTools.ShowDailog(FontDB.WARNING_TITLE, FontDB.SYSTEM_MAINTENACE, true, null, null, GameCore.Instance.ReStart);
                break;
            case AssertBundleState.CHECK_FILE: break;
            default: OfferToTryAgain(); break;
        }
    }

    void OfferToTryAgain()
    {
        // Somebody has typed this address.
        if (!lab.HasFoundServers && LaunchSettings.Current.server is { Length: > 0 } address)
            TipTools.ShowDailog(FontDB.WARNING_TITLE, "Nobody answers at {0}: is the address right, and are the servers open?", true, null, null, StartCheck, otx: address);
        else TipTools.ShowDailog(FontDB.WARNING_TITLE, FontDB.SERVER_BUSY, true, null, null, StartCheck);
    }

    void Succeed(string lobby, string chat, bool antiAddiction)
    {
        if (isUPdate)
        {
            GameCore.Instance.lods.OrNull()?.SetTip(FontDB.UPDATING_C);
            // These were read before the new ones came.
            ShipOutsideDB.Init();
            TextTool.Instance.Refresh();
        }
        GameConfig.HTTP_URL = lobby;
        GameConfig.CHAT_URL = chat + "socket.io/";
        AntiAddiction.Instance.activity = antiAddiction;
        GameCore.Instance.ClearLods();
        checkOver();
    }

    void ShowNotice(string title, string content, string url, string confirm)
    {
        newPackageUrl = url;
        if (TipTools.CreatDailog() is not { } dialog) return;
        dialog.SetTitle(title, false);
        dialog.SetDescription(content, false);
        dialog.SetConfirmBtn(DownloadNewPackage, confirm);
        dialog.Show();
    }

    public void DownloadNewPackage()
    {
        if (newPackageUrl.Length == 0) GameCore.Instance.ReStart();
        else Stage.Current.Platform.OpenAddress(newPackageUrl);
    }
}
