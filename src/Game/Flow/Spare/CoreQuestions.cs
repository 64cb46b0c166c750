using Tessarn.Game.Platform;
using Tessarn.Game.Platform.Spare;
using Tessarn.Game.Ui;
using Tessarn.Game.Ui.Popups;

namespace Tessarn.Game.Flow.Spare;

/// <summary>What the running game could be asked and told besides.</summary>
public static class CoreQuestions
{
    static ShipOutside Tables => ShipOutsideDB.shipOutside!;

    extension(GameCore core)
    {
        public void ToMainMenu() => core.state = CoreState.MAINUI;
        public bool NeedDrawScreenShoot() => core.ScreenShootTexture != null;
        public LoadScene? lods => Stage.Current.FindAny<LoadScene>();
        public LoadScene? GetLoadScene() => core.lods;
        public bool AgreementPrivacyPolicy() => core.agreement;
        public int GetSosialType() => core.pd!.social!.socialType;

        public int GetCurrentShipId() => core.pd!.dock.current;
        public int ShipQuality(int index) => Tables.shipsBase[index].quality;
        public int ShipLv(int index) => core.pd!.dock.ships[index].level;
        public ShipCategory GetSHipCatgory(int shipId) => Tables.shipsCategory[Tables.shipsBase[shipId].category];
        public string ShipPropImg(int index, int p_index) => BasePanel.ShipPropImg(index, p_index);
        public float GetCaptainCrewAddition(int level) => level is >= 2 and <= 5 ? 1 + (level - 1) * 0.05f : 1;
        public float GetCaptainShipAddition(int level) => core.GetCaptainCrewAddition(level);

        /// <summary>Begins the reports of a visit anew.</summary>
        public void ResetTd()
        {
            var report = TalkingDataReport.Instance;
            BugReport.Instance.Start(core.pd!.id, core.pd.arena, report.ChangeChannelName() ?? "");
            report.PlayerLoginRecord(core.pd);
        }
    }

    extension(LoadScene)
    {
        public static int bgIndex => LoadScene.TakesItsTime ? 0 : 1;
        public static string id => LoadScene.IsSignedIn ? GameCore.Instance.pd?.id ?? "" : "";
    }

    extension(GameMain entry)
    {
        public void CloseBtn() { if (entry.loginBg.IsAlive()) entry.loginBg.Active = false; }

        /// <summary>Asks for consent before anything of the game has started.</summary>
        public void ShowPrompt()
        {
            var popup = ResourceLoader.CreateAndInitObject(ResourceLoader.UI_PATH + "PopPromptPage", UISys.SelectRoot(true)!.Transform);
            popup?.Get<PromptPagePop>()?.Show(GameMain.ShowAgreement, GameMain.ShowPrivacy, entry.InitGameSystem);
        }
    }

    extension(MainMono main)
    {
        /// <summary>Draws the world at two thirds of the window's size.</summary>
        public void SetResolution() => Stage.Current.Scenery.Resolution = 2 / 3f;
    }

    extension(CheckVersion check)
    {
        public void CancelDownLoad() => Stage.Current.Platform.Quit();
    }
}
