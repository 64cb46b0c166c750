using Tessarn.Game.Lobby.Chat;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Notes;
using Tessarn.Game.Platform;
using Tessarn.Game.Platform.SignIn;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;
using Tessarn.Game.Ui.Dialogs;

namespace Tessarn.Game.Flow;

/// <summary>The road from the entry scene to the lobby. Each step calls the next, many after an answer from outside.</summary>
public sealed partial class GameCore
{
    public bool agreement;
    GameCenter? gcenter;

    public void Init()
    {
        ShipOutsideDB.Init();
        FirstStart();
    }

    public void FirstStart()
    {
        if (GameConfig.CHOOSE_SERVER) Stage.Current.LoadScene("ChooseServer");
        else if (!GameConfig.DisplayPrivacy() || agreement) SetStart();
        else ToLoginChoose();
    }

    public void ToLoginChoose() => Stage.Current.LoadScene("LoginChoose");

    /// <summary>The sign-in service of the edition goes first.</summary>
    public void SetStart() => NativeMgr.Instance.SetCallback(ToStart, ReStart);

    /// <summary>Finds out who plays. Editions with a saved sign-in ask again after a logout; the others sign in by the device each time.</summary>
    public void ToStart()
    {
        Run++;
        // A sign-in service may begin anew by itself, out of a battle too.
        ResetGameBattle();
        AntiAddiction.Instance.End();
        Btn.globalSwitch = true;
        Outlog.Debug("login game channel = " + GameConfig.GetChannelName());
        if (GameConfig.GAME_CHANNEL is GameChannel.APPSTORE or GameChannel.GOOGLEPLAY)
        {
            loginInfo = LoginInfo.Load() ?? LoginInfo.CreateAccount(LoginInfo.GUSET);
            if (loginInfo.logout)
            {
                ToLoginChoose();
                return;
            }
        }
        else if (GameConfig.GAME_CHANNEL == GameChannel.TEST) loginInfo = LoginInfo.CreateAccount(LoginInfo.GUSET);
        else if (NativeMgr.Instance.GetUUID().Count > 0) loginInfo = LoginInfo.CreateAccount(LoginInfo.GAME_CENTER);
        else
        {
            // The game began anew before the service had told who sits here.
            FirstStart();
            return;
        }
        ToNewLoading();
    }

    public void ToNewLoading()
    {
        GameConfig.CreateCheckURL();
        LoadScene.OpenForLogin(CheckVersion);
    }

    public void CheckVersion()
    {
        state = CoreState.CHECK_VERSION;
        _ = new CheckVersion(LoginStart);
    }

    public void LoginStart() => Login(StartAntiAddiction, loginInfo!);

    public void Login(Action<Player?> callback, LoginInfo info) => RerodeviIO.LoginMsg(callback, info);

    public void StartAntiAddiction(Player? player)
    {
        if (player == null)
        {
            Console.Error.WriteLine("No Player...");
            ToLoginChoose();
            return;
        }
        pd = player;
        News.Begin();
        AntiAddiction.Instance.Init(player, LoginFinish);
    }

    public void LoginFinish()
    {
        var player = pd!;
        InitDB();
        player.CheckClearCache();
        TessarnFileMgr.Instance.SetPlayerData(player);
        GameStatistics.Init();
        loginInfo!.needCreate = false;
        LoginInfo.Save(loginInfo);
        if (GameConfig.GAME_CONFIG_MODE == GameConfigMode.REVIEW) player.region = "BC";
        News.Bars.goldAddByTask = GetFinishQuestsByDiff(player.finishedQuest);
        News.Home.isLogin = true;
        player.CheckResetGameNewGuid();
        player.AutoSaveCrewDecks(false, true);
        InitSpSystem();
        LoginGameCenter();
        GameConfig.SetFilter(player.wordsFilter, player.flagFilter);
        if (GameConfig.GAME_CHANNEL != GameChannel.TEST) BugReport.Instance.LoginTrack();
        state = CoreState.MAINUI;
    }

    /// <summary>Brings up what needs to know who plays.</summary>
    public void InitSpSystem()
    {
        var player = pd!;
        NotificationSystem.Instance.Init(player);
        ChatSocket.Instance.AddStateListenner(SocketConnected);
        PushMsgData.Instance.Init();
        ChatSocket.Instance.AddNewMsgListenner(PushMsgData.Instance.AddNewMsg);
        ChatSocket.Instance.Init(GameConfig.CHAT_URL);
        ChatMsgData.Instance.Init(player, player.HasLegion());
        RegionServerTestMgr.Instance.Init(player.serverList ?? [], player.id);
        gcenter = new GameCenter(CheckGameCenterID);
        NativeMgr.Instance.StartServices(CheckGameCenterID, ReadyToMainMenu);
        AgoraSystem.Instance.Init();
    }

    /// <summary>The loading scene goes on from here.</summary>
    public void ReadyToMainMenu() => LoadScene.SignedIn();

    public void InitLanguage()
    {
        // What was asked for holds until the player chooses.
        if (LaunchSettings.Current.language is { Length: > 0 } asked) TextTool.Instance.ChangeLanguage(asked, false);
        else if (TessarnFileMgr.Instance.LoadLanguage() is { } stored) TextTool.Instance.ChangeLanguage(stored, false);
        else TextTool.Instance.ChangeLanguage(LanguageOf(NativeMgr.Instance.GetLanguage()), true);
    }

    /// <summary>The game's code for a language tag: "pt" for pt-BR, and one of its own for traditional Chinese.</summary>
    public static string LanguageOf(string tag) => tag.Split('-') switch
    {
        ["zh", not "Hans", ..] => "zhk",
        [{ Length: > 0 } language, ..] => language,
        _ => "en",
    };

    public void InitDB()
    {
        GameDB.Init();
        ShipDB.Init();
        ShipOutsideDB.shipOutside!.InitSpecialData();
        CrewDB.Init();
        PassDB.Init();
    }

    string sdkId = "";
    /// <summary>The other account while the player is asked whether to change to it.</summary>
    Player? tempPd;
    Action? change;

    /// <summary>The phone's game service tells who is signed in there.</summary>
    public void CheckGameCenterID(string gcid, string displayName, string gameId, string teamId, string legacyId)
    {
        sdkId = gcid;
        if (gcid == null || pd == null || pd.gcId == gcid) return;
        RerodeviIO.FindGameCenter(CheckGcId, gcid, displayName, gameId, teamId, legacyId);
    }

    public void CheckGcId(string? id)
    {
        if (pd == null) return;
        if (string.IsNullOrEmpty(id))
        {
            if (pd.gcId == null && sdkId.Length > 0) RerodeviIO.BindGameCenter(pd.id, sdkId, BindGameCenterSuccess);
        }
        else if (id != pd.id && NeeedTipChangeAccount()) RerodeviIO.GetPlayerInfo(TipChangeGameCenter, id);
    }

    public void BindGameCenterSuccess(string id)
    {
        loginInfo!.loginType = LoginInfo.GAME_CENTER;
        loginInfo.SetGcId(id);
        LoginInfo.Save(loginInfo);
        pd!.statistic.gameCenter = 1;
        pd.gcId = id;
        pd.accountBindingWarning = false;
    }

    public void TipChangeGameCenter(Player op) => OfferAccount(op, ReBindId);

    /// <summary>Two questions stand before the change to another account.</summary>
    public void OfferAccount(Player op, Action yes)
    {
        (tempPd, change) = (op, yes);
        var arena = TextTool.Instance.LanguageForUI(ShipOutsideDB.shipOutside!.arenaInfo[op.arena].name);
        TipTools.Ask(FontDB.LOAD_TITLE, FontDB.CHANGE_GAMECENTER, ChangeGameCenter, op.name, arena);
    }

    public void ChangeGameCenter() => TipTools.Ask(FontDB.CHANGE_TITLE, FontDB.CHANGE_WARNING, change!, tempPd!.name);

    public void ReBindId()
    {
        BindGameCenterSuccess(sdkId);
        ChangeAccount();
    }

    public bool NeeedTipChangeAccount() => loginInfo!.loginType < LoginInfo.WECHAT;
    public void LoginGameCenter() => gcenter?.Login();
}
