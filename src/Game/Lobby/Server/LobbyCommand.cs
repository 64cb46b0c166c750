namespace Tessarn.Game.Lobby.Server;

public enum ValueKind { Text, Int, Long, Bool, Object, List }

/// <summary>One command of the lobby as it goes over the wire: its name and its parameters in order.</summary>
public sealed class LobbyCommand
{
    static readonly Dictionary<string, LobbyCommand> all = new LobbyCommand[]
    {
        new(GameOrders.Login, "gameId:object loginType:int channel:int bundleId deviceType language needCreate:bool fps:int ctrMode:int region"),
        new(GameOrders.GetPlayerInfo, "id"),
        new(GameOrders.FindGameCenter, "gameId:object gc_display_name gc_game_player_id gc_team_player_id gc_player_id"),
        new(GameOrders.BindGameCenter, "id bundleId gameId:object"),
        new(GameOrders.FIND_SOCIAL, "id gameId:object loginType:int"),
        new(GameOrders.BIND_SOCIAL, "id gameId:object loginType:int clientTs:long"),
        new(GameOrders.DELETE_ACCOUNT, "id"),
        new(GameOrders.CREATE_CODE, "id bundleId"),
        new(GameOrders.GET_LINK_DEVICE_PLAYER, "id link_code"),
        new(GameOrders.LINK_DEVICE, "id bundleId link_code"),
        new(GameOrders.ClientLog, "id bundleId errorMsg"),
        new(GameOrders.ChangeGuide, "id gameNewGuide"),
        new(GameOrders.Rename, "id name region"),
        new(GameOrders.GetPlayerAccount, "id"),
        new(GameOrders.GetNoticeContent, "id language noticeIds:list"),

        new(GameOrders.JoinMatch, "id serverList:list matchRegion:int battleVersion"),
        new(GameOrders.PollingMatch, "id"),
        new(GameOrders.GetBattleResult, "id"),
        new(GameOrders.ListReplays, "id pageIdx:int"),
        new(GameOrders.GetReplayContent, "id battleId") { IsPlain = true },

        new(GameOrders.SignChest, "id chestIdx:int"),
        new(GameOrders.OpenChest, "id chestIdx:int"),
        new(GameOrders.BuildShip, "id shipId:int"),
        new(GameOrders.UpgradeShip, "id shipId:int"),
        new(GameOrders.UpgradeModule, "id modules:list shipId:int"),
        new(GameOrders.SellModule, "id shipId:int"),
        new(GameOrders.ResetShip, "id shipId:int"),
        new(GameOrders.RenameDeck, "id deckIdx:int name"),
        new(GameOrders.DeployCrews, "id decks:list"),
        new(GameOrders.BuyCrew, "id crewIdx:int"),
        new(GameOrders.CreateCrew, "id crewId"),
        new(GameOrders.DestroyCrew, "id crewIds:object decks:list"),

        new(GameOrders.RefreshShop, "id channel:int bundleId deviceType language region"),
        new(GameOrders.BuyModule, "id shopModuleIdx:int shopModuleCount:int"),
        new(GameOrders.BuyShip2, "id shipId:int shopModuleIdx:int"),
        new(GameOrders.BuyChest, "id chestId"),
        new(GameOrders.Exchange, "id exchangeIdx:int"),
        new(GameOrders.BuyTradeToken, "id tradeTokenIdx:int"),
        new(GameOrders.Achievement, "id achType"),
        new(GameOrders.ListTopPlayer, "id area pageIdx:int"),
        new(GameOrders.ListTopClan, "id area pageIdx:int"),

        new(GameOrders.GetRoadReward, "id"),
        new(GameOrders.GetPassInfo, "id"),
        new(GameOrders.ClaimPassReward, "id passIdx:int"),
        new(GameOrders.RefreshVipReward, "id"),
        new(GameOrders.ClaimVipReward, "id"),
        new(GameOrders.GetCheckinReward, "id"),
        new(GameOrders.GetPlayerReward, "id rewardIdx:int language"),
        new(GameOrders.GiftCode, "id bundleId giftCode"),
        new(GameOrders.finishQuest, "id idx:int"),
        new(GameOrders.dailyReward, "id idx:int"),
        new(GameOrders.weeklyReward, "id idx:int"),
        new(GameOrders.GetLeagueData, "id"),
        new(GameOrders.GetClanLeagueData, "id"),
        new(GameOrders.GetLeagueReward, "id leagueType:int"),

        new(GameOrders.GetMails, "id"),
        new(GameOrders.RemoveMails, "id mailIds:list"),
        new(GameOrders.ListSpans, "id"),
        new(GameOrders.RemoveSpan, "id targetId"),
        new(GameOrders.ReportSpan, "id targetId"),
        new(GameOrders.SendMail, "id targetId mailContent gem:int"),

        new(GameOrders.ListRooms, "id pageIdx:int"),
        new(GameOrders.CreateRoom, "id password serverList:list"),
        new(GameOrders.JoinRoom, "id roomId password serverList:list"),
        new(GameOrders.LeaveRoom, "id roomId"),
        new(GameOrders.GetRoom, "id roomId"),
        new(GameOrders.ChangeRoomMember, "id roomId memberIdx:int operate:int"),
        new(GameOrders.ListRoomMsg, "id roomId chatIdx:int teamMode:int"),
        new(GameOrders.NewRoomMsg, "id roomId name chatMsg teamMode:int"),
        new(GameOrders.RoomMatch, "roomId matchRegion:int battleVersion"),

        new(GameOrders.CreateClan, "id name description region requirement:int afk:int publish:int"),
        new(GameOrders.JoinClan, "id clanId"),
        new(GameOrders.ConfirmClan, "id targetId clanId msgIdx:int clanConfirm:bool addBlacklist:bool"),
        new(GameOrders.ListClan, "id score:int region"),
        new(GameOrders.EditClan, "id clanName description clanRegion oldClanRegion oldClanName requirement:int afk:int publish:int"),
        new(GameOrders.SearchClan, "clanName clanBegin:int clanEnd:int requirement:int region available:bool"),
        new(GameOrders.FindClan, "id clanId"),
        new(GameOrders.GetUserInfo, "id"),
        new(GameOrders.PromoteMemberLeader, "id targetId"),
        new(GameOrders.PromoteMember, "id targetId"),
        new(GameOrders.DemoteMember, "id targetId"),
        new(GameOrders.ListMember, "id clanId"),
        new(GameOrders.LeaveClan, "id"),
        new(GameOrders.KickMember, "id targetId addBlacklist:bool"),
        new(GameOrders.RequestStuff, "id shipId:int moduleIdx:int"),
        new(GameOrders.TradeRequest, "id shipId:int moduleIdx:int"),
        new(GameOrders.donateStuff, "id shipId:int moduleIdx:int targetId donateCount:int"),
        new(GameOrders.Trade, "id targetId tradeCount:int shipId:int moduleIdx:int"),
        new(GameOrders.ListDonate, "id ids:list"),
        new(GameOrders.ListTradeRequest, "id ids:list"),
        new(GameOrders.NewChatMsg, "id chatMsg"),
        new(GameOrders.GetChatMsg, "clanId chatIdx:int"),
        new(GameOrders.ListLegionBlacklist, "id clanId"),
        new(GameOrders.RemoveFromLegionBlacklist, "id targetId"),

        new(GameOrders.CreateTeamBattle, "id password deckIdx:int shipId:int serverList:list matchRegion:int"),
        new(GameOrders.joinTeamBattle, "id password shipId:int deckIdx:int teamId serverList:list msgIdx:int"),
        new(GameOrders.leaveTeamBattle, "id msgIdx:int teamId"),
        new(GameOrders.TeamMatch, "teamId msgIdx:int matchRegion:int battleVersion"),
        new(GameOrders.GetTeamsBattle, "id teamIds:list"),
        new(GameOrders.GetTeamBattle, "teamId"),

        new(GameOrders.ListChallenges, "id"),
        new(GameOrders.RequestChallenge, "id clanId"),
        new(GameOrders.ConfirmChallenge, "id clanId msgIdx:int clanConfirm:bool addBlacklist:bool"),
        new(GameOrders.RemoveChallenge, "id clanId"),
        new(GameOrders.ListChallengeRooms, "id clanId"),
        new(GameOrders.CreateChallengeRoom, "id targetId serverList:list"),
        new(GameOrders.JoinChallengeRoom, "id roomId serverList:list"),
        new(GameOrders.GetChallengeRoom, "id roomId"),
        new(GameOrders.LeaveChallengeRoom, "id roomId"),
        new(GameOrders.ChallengeRoomMatch, "roomId matchRegion:int battleVersion"),
        new(GameOrders.ListChallengeBlacklist, "id clanId"),
        new(GameOrders.RemoveFromChallengeBlacklist, "id targetId"),
    }.ToDictionary(static c => c.Name);

    LobbyCommand(string name, string keys)
    {
        Name = name;
        Keys = [.. keys.Split(' ').Select(static key => key.Split(':') is [var k, var kind] ? (k, Enum.Parse<ValueKind>(kind, ignoreCase: true)) : (key, ValueKind.Text))];
    }

    public static IReadOnlyCollection<LobbyCommand> All => all.Values;
    public static LobbyCommand? Find(string name) => all.GetValueOrDefault(name);

    public string Name { get; }
    public IReadOnlyList<(string Name, ValueKind Kind)> Keys { get; }
    /// <summary>The reply comes as plain JSON instead of packed.</summary>
    public bool IsPlain { get; private init; }
}
