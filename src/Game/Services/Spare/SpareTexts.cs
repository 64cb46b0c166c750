namespace Tessarn.Game.Services.Spare;

/// <summary>Texts that no screen shows now, with their translations kept. Each is the key of its own, as in <see cref="FontDB"/>.</summary>
public static class SpareTexts
{
    // Battle: its link
    public const string BAT_SERVER_ERR = "Disconnected";

    // Battle: maps and aims
    public const string MAP_0 = "Skyline";
    public const string MAP_1 = "Dragon's Roar";
    public const string MAP_2 = "Polar Islands";
    public const string EscortMode = "Protect transport ship reach the target point";

    // League
    public static readonly string[] RankNames = ["Training", "Bronze League", "Silver League", "Gold League", "Platinum League", "Diamond League", "Master League", "Grand Master League"];

    // Legion
    public const string Recruit = "Recruit";
    public const string Regular = "Regular";
    public const string Veteran = "Veteran";
    public const string Co_leader = "Vice Commander";
    public const string Leader = "Commander";
    public const string LEGION_SCROLL_DOWN = "Scroll Down";

    // Settings
    public const string AGREEMENT_TITLE = "用户服务协议";
    public const string AGREEMENT_CONTENT = "用户服务协议全文见官方网站。";
    public const string PRIVACY_TITLE = "游戏隐私政策";
    public const string PRIVACY_CONTENT = "隐私政策全文见官方网站。";
    public const string PRIVACY_CONTENT_MI = PRIVACY_CONTENT;
    public const string PRIVACY_CONTENT_233 = PRIVACY_CONTENT;
    public const string PRIVACY_CONTENT_HONOR = PRIVACY_CONTENT;

    // Ships
    public const string SHIP_RESET_NAME = "TESSARN_RESET";
    public const string SHIP_RESET_DESC = "TESSARN_RESET_DESC";
    public const string SHIP_RESET_GET = "TESSARN_RESET_GET";
    public const string SHIP_RESET_WARN = "TESSARN_RESET_WARNING";

    // Start, servers, updates
    public const string VERSIONSERVERERROR = "Can't connect to server. Please try again later.";
    public const string NEED_DOWNLOAD = "Please download new content to continue.";
    public const string DOWNLOAD_TIMEOUT = "Resource download timeout.";
    public const string DOWNLOAD_SERVER_ERROR = "Resource download error.";
    public const string FILE_ERR = "File error!";
    public const string RES_SERVER_CONNECT_TIMEOUT = "Connetion with game resourse server timeout.";
    public const string TipUpdate = "Update is available!";
    public const string TipUpdateContent = "Good news! A new version of the game is available.";
    public const string TipBtn = "Update";
    public const string LOADING_TIP1 = "Welcome aboard Tessarn.";
    public const string LOGIN_ERR = "Login server error.";
    public const string LOGIN_TIMEOUT = "Login timeout.";
    public const string FUNCTION_HAS_CLOSE = "This function is closed!";
    public const string HasDiscon = "You have been disconnected due to inactivity.";
    public const string ReloadGame = "Reload game";

    public static string GetPrivacyContent() => FontDB.Edition switch
    {
        "meta" => PRIVACY_CONTENT_233,
        "mi" => PRIVACY_CONTENT_MI,
        "honor" => PRIVACY_CONTENT_HONOR,
        _ => PRIVACY_CONTENT,
    };
}
