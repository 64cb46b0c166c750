using Tessarn.Game.Platform;
using Tessarn.Shared.Protocol.Records;

namespace Tessarn.Game.Services;

/// <summary>The texts that the code shows, by screen in the order of the alphabet. Each is also the key of its translation.</summary>
public static class FontDB
{
    // Account
    public const string LINK_TESSARN = "TESSARN";
    public const string CHANGE_GAMECENTER = "CHANGE_GAMECENTER";
    public const string CHANGE_WARNING = "CHANGE_WARNING";
    public const string ALREADY_CONNECTED = "Already connected";
    public const string ALREADY_CONNECTED_HINT = "The current progress has already been connected to a social account. The connecting can be done only once.";
    public const string NEW_GAME_WARNING = "Your current progress is connected to another account. Are you sure you want to login and create a new game with this account?";
    public const string LOAD_TITLE = "Load Commander?";
    public const string CHANGE_TITLE = "Continue?";

    // Battle: its link
    public const string BAT_SERVER_FULL = "battle is full. please try again later.";
    public const string MATCH_FAILED = "MatchFailed";
    public const string BATTLE_IS_OVER = "BattleIsOver";
    public const string KICK_OFFLINE = BlockedInfo.Elsewhere;
    public const string EMPTY_PACKET = "EmptyPacket";
    public const string TCP_SYNC_ERROR = "TcpSyncError";
    public const string UDP_SYNC_ERROR = "UdpSyncError";
    public const string REPLAY_BROKEN = "REPLAY_BROKEN";

    // Battle: maps and aims
    public const string TeamdeathMode = "TEAMDEATHMODE_DESC";
    public const string CapturePointMode = "Capture point and keep control to take victory";
    public const string EscortModeAttack = "ESCORTMODEATTACK_DESC";
    public const string EscortModeDefence = "ESCORTMODEDEFENCE_DESC";
    public const string AssaultModeAttack = "ASSAULTMODEATTACK_DESC";
    public const string AssaultModeDefence = "ASSAULTMODEDEFENCE_DESC";
    public const string AirportMode = "AIRPORTMODE_DESC";
    public const string TEAMMATES_SAFE = "Teammates won't be damaged";

    // Chests, in notices of the system
    public const string CHEST = "Chest has been opened.";
    public const string FREE_CHEST = "Free chest is ready for you.";
    public const string CROWN_CHEST = "Start to challenge Quest Chest.";

    // Crew: its menu, as CrewMenu counts it
    public static readonly IReadOnlyList<string> CREW_MENU = ["Crew Allocate", "Crew Files", "Crew Recruit"];
    /// <summary>A crew's bonuses, in the order of <see cref="ArchivesProp"/>.</summary>
    public static readonly IReadOnlyList<string> CREW_PROPERTY =
        ["Gun Prepare:", "Subgun Prepare:", "Torpedo Prepare:", "Plane Prepare:", "Gun Defense:", "Subgun Defense:", "Torpedo Defense:", "Plane Defense:", "Repair:", "Speed:"];

    // Lobby's tabs and their menus, as HallMenu and ShipMenu count them
    public static readonly IReadOnlyList<string> BOTTOM_TITLE = ["SHOP", "LEGION", "HALL", "SHIP", "BATTLE"];
    public static readonly IReadOnlyList<string> HALL_MENU = ["My League", "Legion League", "Top Players", "Top Legions", "CUSTOM"];
    public static readonly IReadOnlyList<string> SHIP_MENU = ["SHIP", "CREW", "TRADE"];

    // Settings
    public const string SET_FRAME = "SETTINGS_FPS";
    public const string SET_FRAME_H = "HIGH";
    public const string SET_FRAME_M = "MEDIUM";
    public const string SET_CMP = "Tessarn. All rights reserved.";

    // Ships
    public static readonly IReadOnlyList<string> SHIP_QUALITY = ["ONE_STAR", "TWO_STAR", "THREE_STAR", "FOUR_STAR", "FIVE_STAR"];

    // Shop: its sections, as ShopMenu counts them
    public static readonly IReadOnlyList<string> SHOP_TITLE = ["Parts", "Special Offer", "Chests", "Diamonds", "Gold", "Free Gift", "TRADE_TOKENS"];

    // Sign-in gifts
    public static readonly IReadOnlyList<string> SIGN_DAYS = ["First day", "The next day", "Third Day", "Fourth day", "Fifth day", "Sixth day", "Seventh Day"];

    // Start, servers, updates
    public const string WARNING_TITLE = "Warning";
    public const string SERVER_BUSY = "Failed to connect to the game server, please try again.";
    public const string SYSTEM_MAINTENACE = "Server is currently undergoing maintenance. Please try again later.";
    public const string UPDATING = "updateF";
    public const string UPDATING_C = "updateC";
    public const string DATA_ERR = "DATA_ERR";
    public const string DIS_MODLE = "This function is closed!";
    public const string ASK_QUIT = "Are you sure you want to quit?";

    public static string GetGameModeHint(int mode, int team) => ModeTexts.Of((GAME_MODE)mode, (TEAM_TYPE)team).Aim;
    public static string GetGameModeTeamHint(int mode, int team) => ModeTexts.Of((GAME_MODE)mode, (TEAM_TYPE)team).Order;

    internal static string Edition => NativeMgr.Instance.GetBundleId().Split('.')[^1];

    public static string GetPrivacyURL() =>
        LaunchSettings.Current.pages + Edition switch { "meta" => "index/yinsi07", "mi" => "index2/yinsi", _ => "index2/yinsino" };
    public static string GetAgreementURL() => LaunchSettings.Current.pages + "index2/agreement";
}

/// <summary>The shop's sections, by the places of their titles. Other screens lead there, and take words from there.</summary>
public static class ShopMenu
{
    public const int Parts = 0, Offer = 1, Chests = 2, Diamonds = 3, Gold = 4, Free = 5, Tokens = 6;
}

/// <summary>The hall's pages, by the places of their titles.</summary>
public static class HallMenu
{
    public const int MyLeague = 0, LegionLeague = 1, TopPlayers = 2, TopLegions = 3, Rooms = 4;
}

/// <summary>The ship tab's pages, by the places of their titles.</summary>
public static class ShipMenu
{
    public const int Ships = 0, Crews = 1, Tokens = 2;
}

/// <summary>The pages of the crews, by the places of their titles.</summary>
public static class CrewMenu
{
    public const int Allocate = 0, Files = 1, Recruit = 2;
}
