namespace Tessarn.Game.Services.Spare;

/// <summary>Names of the older clan windows and their events, and plain English times.</summary>
public static class GlobalValue
{
    public static readonly IReadOnlyList<string> shopChestName = ["Silver Chest", "Golden Chest", "Magical Chest"], shopGoldName = ["Pouch of Gold", "Bucket of Gold", "Wagon of Gold"];
    public static readonly Color GoldColor = new(1, 1, 0.2f), GemColor = new(0.2f, 1, 0), BlueColor = new(0, 0.35f, 1);
    public const string goldSpriteName = "gold_small", gemSpriteName = "Diamond_small", cardSpriteName = "card_small";

    public const int MinTrophiesReq = 0, MaxTrophiesReq = 5000, MinMemLimit = 1, MaxMemLimit = 100, MinPointsLimit = 0,
        MaxPointsLimit = 50000, CardRequestLimit = 2;
    public const string msg_ScrollDown = "Scroll Down", msg_NewMessage = "New Message", locSearch_Type_Any = "Any",
        locSearch_Type_Int = "International", SwitchOn = "On", SwitchOff = "Off", ClanTypeOpen = "Open", ClanTypeInvite = "Invite Only",
        ClanTypeClose = "Closed";

    public const string Drag_Update = "dragUpdate", CR_ChatBtn = "crChat", CR_SearchBtn = "crSearch", CR_ClansBtn = "crClans",
        CR_CreateBtn = "crCreate", CR_ScrollDownBtn = "crScrollDown", CR_ClanInfoBtn = "clanInfoMsg", CR_ReqeustStuffBtn = "requestStuff",
        CR_SearchClanBtn = "searchClan", CR_MinMemRedBtn = "minMemRed", CR_MinMemPlusBtn = "minMemPlus", CR_MaxMemRedBtn = "maxMemRed",
        CR_MaxMemPlusBtn = "MaxMemPlus", CR_PointReqRedBtn = "pointReqRed", CR_PointReqPlusBtn = "pointReqPlus",
        CR_SwitchPubOpen = "switchPubOpen", CR_CloseAdSearch = "closeAdSearch", CR_OpenAdSearch = "openAdSearch",
        CR_CreateClaBtn = "createClan", CR_trophiesReqRed = "create_trophiesReqRed", CR_trohpiesReqPlus = "create_trophiesReqPlus",
        CR_clanPubRed = "create_clanPubRed", CR_clanPubPlus = "create_clanPubPlus";
    public const string WP_CloseWindowBtn = "closeWindow", WP_BackWindowBtn = "backWindow", WP_OpenSetting = "openSettingWindow",
        WP_trophiesReqRed = "setting_trophiesReqRed", WP_trophiesReqPlus = "setting_trophiesReqPlus", WP_clanPubRed = "setting_clanPubRed",
        WP_clanPubPlus = "setting_clanPubPlus", WP_clanCheckBtn = "clanCheck", WP_saveClanBtn = "editClanBtn",
        WP_leaveClanBtn = "leaveClanBtn", WP_joinClanBtn = "joinClanBtn", WP_promotePlayer = "promotePlayer",
        WP_demotePlayer = "demotePlayer", WP_kickPlayer = "kickPlayer", WP_MoveToExchange = "moveToExchange",
        CP_SwitchBattleArea = "switchBattleArea", CP_SwitchCol = "switchColllection", MR_OpenSlot = "OpenSlot", Navi_Select = "naviSelect";

    public static string TimeFormat(long timestamp)
    {
        var text = Parts(GameTime.getTime() - timestamp);
        return text.Length > 0 ? text + "ago" : "";
    }

    public static string TimeLeft(long timestamp, bool secInclude) => Parts(timestamp) + (secInclude ? timestamp % 60 + "sec" : "");

    public static string NextDay() => Parts(86400 - GameTime.getTime() % 86400);

    static string Parts(long seconds)
    {
        var span = new RerodeviValue.Span(seconds);
        return (span.Days != 0 ? span.Days + "d " : "") + (span.Hours != 0 ? span.Hours + "h " : "") + (span.Minutes != 0 ? span.Minutes + "min " : "");
    }
}
