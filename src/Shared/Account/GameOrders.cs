namespace Tessarn.Shared.Account;

/// <summary>The names of the lobby's commands and of the events that the client sends on the push channel.</summary>
public static class GameOrders
{
    public const string Login = "login", GetPlayerInfo = "getPlayerInfo", FindGameCenter = "findGameCenter", BindGameCenter = "bindGameCenter",
        FIND_SOCIAL = "findSocial", BIND_SOCIAL = "bindSocial", DELETE_ACCOUNT = "delAccount", CREATE_CODE = "createCode",
        GET_LINK_DEVICE_PLAYER = "getLinkDevicePlayer", LINK_DEVICE = "linkDevice", ClientLog = "clientLog", ChangeGuide = "changeGuide",
        Rename = "rename", GetPlayerAccount = "getPlayerAccount", GetNoticeContent = "getNoticeContent";

    public const string JoinMatch = "joinMatch", PollingMatch = "pollingMatch", GetBattleResult = "getBattleResult", ListReplays = "listReplays",
        GetReplayContent = "getReplayContent";

    public const string SignChest = "signChest", OpenChest = "openChest", BuildShip = "buildShip", UpgradeShip = "upgradeShip",
        UpgradeModule = "upgradeModule", SellModule = "sellModule", ResetShip = "resetShip", RenameDeck = "renameDeck", DeployCrews = "deployCrews",
        BuyCrew = "buyCrew", CreateCrew = "createCrew", DestroyCrew = "destroyCrew";

    public const string RefreshShop = "refreshShop", BuyModule = "buyModule", BuyShip2 = "buyShip2", BuyChest = "buyChest", Exchange = "exchange",
        BuyTradeToken = "buyTradeToken", Achievement = "achievement", ListTopPlayer = "listTopPlayer", ListTopClan = "listTopClan";

    public const string GetRoadReward = "getRoadRewards", GetPassInfo = "passportShow", ClaimPassReward = "passportClaim",
        RefreshVipReward = "refreshVipReward", ClaimVipReward = "claimVipReward", GetCheckinReward = "getCheckinReward",
        GetPlayerReward = "getPlayerReward", GiftCode = "giftCode", finishQuest = "finishQuest", dailyReward = "dailyReward",
        weeklyReward = "weeklyReward", GetLeagueData = "getLeagueData", GetClanLeagueData = "getClanLeagueData", GetLeagueReward = "getLeagueReward";

    public const string GetMails = "listMails", RemoveMails = "removeMails", ListSpans = "listSpans", RemoveSpan = "removeSpan",
        ReportSpan = "reportSpan", SendMail = "sendMail";

    public const string ListRooms = "listRooms", CreateRoom = "createRoom", JoinRoom = "joinRoom", LeaveRoom = "leaveRoom", GetRoom = "getRoom",
        ChangeRoomMember = "changeRoomMember", ListRoomMsg = "listRoomMsg", NewRoomMsg = "newRoomMsg", RoomMatch = "roomMatch";

    public const string CreateClan = "createClan", JoinClan = "joinClan", ConfirmClan = "confirmClan", ListClan = "listClan", EditClan = "editClan",
        SearchClan = "searchClan", FindClan = "findClan", GetUserInfo = "findPlayer", PromoteMemberLeader = "promoteToLeader",
        PromoteMember = "promoteMember", DemoteMember = "demoteMember", ListMember = "listMembers", LeaveClan = "leaveClan",
        KickMember = "kickMember", RequestStuff = "request", TradeRequest = "tradeRequest", donateStuff = "donate", Trade = "trade",
        ListDonate = "listDonate", ListTradeRequest = "listTradeRequest", NewChatMsg = "newChatMsg", GetChatMsg = "getChatMsg",
        ListLegionBlacklist = "listLegionBlacklist", RemoveFromLegionBlacklist = "removeFromLegionBlacklist";

    public const string CreateTeamBattle = "createTeam", joinTeamBattle = "joinTeam", leaveTeamBattle = "leaveTeam", TeamMatch = "teamMatch",
        GetTeamsBattle = "getTeams", GetTeamBattle = "getTeam";

    public const string ListChallenges = "listChallenges", RequestChallenge = "requestChallenge", ConfirmChallenge = "confirmChallenge",
        RemoveChallenge = "removeChallenge", ListChallengeRooms = "listChallengeRooms", CreateChallengeRoom = "createChallengeRoom",
        JoinChallengeRoom = "joinChallengeRoom", GetChallengeRoom = "getChallengeRoom", LeaveChallengeRoom = "leaveChallengeRoom",
        ChallengeRoomMatch = "challengeRoomMatch", ListChallengeBlacklist = "listChallengeBlacklist",
        RemoveFromChallengeBlacklist = "removeFromChallengeBlacklist";

    public const string Register = "REGISTER", CheckIn = "CHECK_IN", CheckOut = "CHECK_OUT", RoomCheckIn = "ROOM_CHECK_IN",
        RoomCheckOut = "ROOM_CHECK_OUT", LeagueCheckIn = "LEAGUE_CHECK_IN";
}

/// <summary>What the server says first, on the push channel.</summary>
public static class PushEvents
{
    public const string NEW_MSG = "NEW_MSG", NEW_TRADE = "NEW_TRADE", NEW_DONATE = "NEW_DONATE", NEW_TEAM = "NEW_TEAM", REFRESH_TEAM = "REFRESH_TEAM",
        ONLINE = "ONLINE", LEAGION_JOB = "CLAN_JOB", CLAN_CONFIRM = "CLAN_CONFIRM", NEW_MAIL = "NEW_MAIL", ROOM_REFRESH = "ROOM_REFRESH",
        CHALLENGE_REFRESH = "CHALLENGE_REFRESH", CHECK_IN = "CHECK_IN", LEAGUE_NEW_MSG = "LEAGUE_NEW_MSG", LEAGUE_CHECK_IN = "LEAGUE_CHECK_IN",
        DEVICE_LINKED = "DEVICE_LINKED", PARTS = "PARTS";
}
