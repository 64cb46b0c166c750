using Tessarn.Game.Flow;
using Tessarn.Game.Platform;
using Tessarn.Shared.Protocol.Records;

namespace Tessarn.Game.Services;

/// <summary>The texts that several places of the code show. Each is also the key of its translation.</summary>
public static class FontDB
{
    public const string WARNING_TITLE = "Warning", SERVER_BUSY = "Failed to connect to the game server, please try again.",
        VERSIONSERVERERROR = "Can't connect to server. Please try again later.", SYSTEM_MAINTENACE = "Server is currently undergoing maintenance. Please try again later.",
        NEED_DOWNLOAD = "Please download new content to continue.", DOWNLOAD_TIMEOUT = "Resource download timeout.", DOWNLOAD_SERVER_ERROR = "Resource download error.",
        FILE_ERR = "File error!", RES_SERVER_CONNECT_TIMEOUT = "Connetion with game resourse server timeout.", LOGIN_ERR = "Login server error.",
        LOGIN_TIMEOUT = "Login timeout.", DIS_MODLE = "This function is closed!", FUNCTION_HAS_CLOSE = "This function is closed!", DATA_ERR = "DATA_ERR",
        KICK_OFFLINE = "Account Logged In Elsewhere", BAT_SERVER_ERR = "Disconnected", BAT_SERVER_FULL = "battle is full. please try again later.",
        MATCH_FAILED = "MatchFailed", BATTLE_IS_OVER = "BattleIsOver", EMPTY_PACKET = "EmptyPacket", TCP_SYNC_ERROR = "TcpSyncError", UDP_SYNC_ERROR = "UdpSyncError", REPLAY_BROKEN = "REPLAY_BROKEN",
        HasDiscon = "You have been disconnected due to inactivity.", ReloadGame = "Reload game", TipUpdate = "Update is available!",
        TipUpdateContent = "Good news! A new version of the game is available.", TipBtn = "Update", UPDATING = "updateF", UPDATING_C = "updateC";

    public const string Recruit = "Recruit", Veteran = "Veteran", Leader = "Commander", Co_leader = "Vice Commander", Regular = "Regular";

    public const string MAP_0 = "Skyline", MAP_1 = "Dragon's Roar", MAP_2 = "Polar Islands", CapturePointMode = "Capture point and keep control to take victory",
        EscortMode = "Protect transport ship reach the target point", TeamdeathMode = "TEAMDEATHMODE_DESC", EscortModeAttack = "ESCORTMODEATTACK_DESC",
        EscortModeDefence = "ESCORTMODEDEFENCE_DESC", AssaultModeAttack = "ASSAULTMODEATTACK_DESC", AssaultModeDefence = "ASSAULTMODEDEFENCE_DESC", AirportMode = "AIRPORTMODE_DESC";

    public const string SET_FRAME = "SETTINGS_FPS", SET_FRAME_H = "HIGH", SET_FRAME_M = "MEDIUM", SHIP_RESET_NAME = "TESSARN_RESET", SHIP_RESET_DESC = "TESSARN_RESET_DESC",
        SHIP_RESET_GET = "TESSARN_RESET_GET", SHIP_RESET_WARN = "TESSARN_RESET_WARNING", LINK_TESSARN = "TESSARN", CHANGE_GAMECENTER = "CHANGE_GAMECENTER",
        CHANGE_WARNING = "CHANGE_WARNING", LOAD_TITLE = "Load Commander?", CHANGE_TITLE = "Continue?";

    public const string LOADING_TIP1 = "Welcome aboard Tessarn.", SET_CMP = "Tessarn. All rights reserved.", AGREEMENT_TITLE = "用户服务协议", PRIVACY_TITLE = "游戏隐私政策",
        AGREEMENT_CONTENT = "用户服务协议全文见官方网站。", PRIVACY_CONTENT = "隐私政策全文见官方网站。", PRIVACY_CONTENT_MI = PRIVACY_CONTENT,
        PRIVACY_CONTENT_233 = PRIVACY_CONTENT, PRIVACY_CONTENT_HONOR = PRIVACY_CONTENT;

    public static readonly string[] RankNames =
        ["Training", "Bronze League", "Silver League", "Gold League", "Platinum League", "Diamond League", "Master League", "Grand Master League"];
    /// <summary>The lobby's tabs.</summary>
    public static readonly IReadOnlyList<string> BOTTOM_TITLE = ["SHOP", "LEGION", "HALL", "SHIP", "BATTLE"];
    public const string LEGION_SCROLL_DOWN = "Scroll Down";
    /// <summary>The shop's sections.</summary>
    public static readonly IReadOnlyList<string> SHOP_TITLE = ["Parts", "Special Offer", "Chests", "Diamonds", "Gold", "Free Gift", "TRADE_TOKENS"];
    public static readonly IReadOnlyList<string> CREW_MENU = ["Crew Allocate", "Crew Files", "Crew Recruit"];
    /// <summary>A crew's bonuses, in the order of <see cref="ArchivesProp"/>.</summary>
    public static readonly IReadOnlyList<string> CREW_PROPERTY =
        ["Gun Prepare:", "Subgun Prepare:", "Torpedo Prepare:", "Plane Prepare:", "Gun Defense:", "Subgun Defense:", "Torpedo Defense:", "Plane Defense:", "Repair:", "Speed:"];
    public const string CHEST = "Chest has been opened.", FREE_CHEST = "Free chest is ready for you.", CROWN_CHEST = "Start to challenge Quest Chest.",
        ASK_QUIT = "Are you sure you want to quit?";
    public static readonly IReadOnlyList<string> HALL_MENU = ["My League", "Legion League", "Top Players", "Top Legions", "CUSTOM"];
    public static readonly IReadOnlyList<string> SHIP_MENU = ["SHIP", "CREW", "TRADE"];
    public static readonly IReadOnlyList<string> SHIP_QUALITY = ["ONE_STAR", "TWO_STAR", "THREE_STAR", "FOUR_STAR", "FIVE_STAR"];
    public static readonly IReadOnlyList<string> SIGN_DAYS = ["First day", "The next day", "Third Day", "Fourth day", "Fifth day", "Sixth day", "Seventh Day"];

    const int Attackers = 1;

    public static string GetGameModeHint(int mode, int team) => (GAME_MODE)mode switch
    {
        GAME_MODE.GM_Teamdeath => TeamdeathMode,
        GAME_MODE.GM_CapturePoint or GAME_MODE.GM_Guide => CapturePointMode,
        GAME_MODE.GM_Escort => team == Attackers ? EscortModeAttack : EscortModeDefence,
        GAME_MODE.GM_Assault => team == Attackers ? AssaultModeAttack : AssaultModeDefence,
        GAME_MODE.GM_Airport => AirportMode,
        _ => "",
    };

    public static string GetGameModeTeamHint(int mode, int team) => (GAME_MODE)mode switch
    {
        GAME_MODE.GM_Escort => team == Attackers ? "ESCORT THE PAYLOAD" : "STOP THE PAYLOAD",
        GAME_MODE.GM_Assault => team == Attackers ? "ATTACK" : "DEFEND",
        _ => "",
    };

    static string Edition => NativeMgr.Instance.GetBundleId().Split('.')[^1];

    public static string GetPrivacyContent() => Edition switch
    {
        "meta" => PRIVACY_CONTENT_233,
        "mi" => PRIVACY_CONTENT_MI,
        "honor" => PRIVACY_CONTENT_HONOR,
        _ => PRIVACY_CONTENT,
    };

    public static string GetPrivacyURL() => LaunchSettings.Current.pages + Edition switch { "meta" => "index/yinsi07", "mi" => "index2/yinsi", _ => "index2/yinsino" };
    public static string GetAgreementURL() => LaunchSettings.Current.pages + "index2/agreement";
}
