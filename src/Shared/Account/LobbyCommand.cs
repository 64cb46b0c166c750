namespace Tessarn.Shared.Account;

public enum ValueKind { Text, Int, Long, Bool, Object, List }

/// <summary>One command of the lobby as it goes over the wire: its name, its parameters in order, its queue and what answers it.</summary>
public sealed class LobbyCommand
{
    /// <summary>The header by which a command that is sent again is known.</summary>
    public const string KeyHeader = "Request-Key";

    static readonly Dictionary<string, LobbyCommand> all = new LobbyCommand[]
    {
        Background<Player>(GameOrders.Login, "gameId:object loginType:int channel:int bundleId deviceType language needCreate:bool fps:int ctrMode:int region"),
        Main<Player>(GameOrders.GetPlayerInfo, "id"),
        Background(GameOrders.FindGameCenter, "gameId:object gc_display_name gc_game_player_id gc_team_player_id gc_player_id"),
        Background(GameOrders.BindGameCenter, "id bundleId gameId:object"),
        Main<Social>(GameOrders.FIND_SOCIAL, "id gameId:object loginType:int"),
        Main<SocialRes>(GameOrders.BIND_SOCIAL, "id gameId:object loginType:int clientTs:long"),
        Main(GameOrders.DELETE_ACCOUNT, "id"),
        Main<LinkRes>(GameOrders.CREATE_CODE, "id bundleId"),
        Main<LinkRes>(GameOrders.GET_LINK_DEVICE_PLAYER, "id link_code"),
        Main<LinkRes>(GameOrders.LINK_DEVICE, "id bundleId link_code"),
        Main(GameOrders.ClientLog, "id bundleId errorMsg"),
        Background<ChangeGuideRes>(GameOrders.ChangeGuide, "id gameNewGuide"),
        Main<ChangeNameRes>(GameOrders.Rename, "id name region"),
        Background<RechargeRes>(GameOrders.GetPlayerAccount, "id"),
        Background<GetNoticeContent>(GameOrders.GetNoticeContent, "id language noticeIds:list"),

        Background<JoinMatchRes>(GameOrders.JoinMatch, "id serverList:list matchRegion:int battleVersion"),
        Background<PollingMatchRes>(GameOrders.PollingMatch, "id"),
        Background<RefreshInfoRes>(GameOrders.GetBattleResult, "id"),
        Background<ListReplaysRes>(GameOrders.ListReplays, "id pageIdx:int"),
        Plain<ReplayContentRes>(GameOrders.GetReplayContent, "id battleId"),

        Main<SignChestRes>(GameOrders.SignChest, "id chestIdx:int"),
        Main<OpenChestRes>(GameOrders.OpenChest, "id chestIdx:int"),
        Main<UpgradeShipRes>(GameOrders.BuildShip, "id shipId:int"),
        Main<UpgradeShipRes>(GameOrders.UpgradeShip, "id shipId:int"),
        Main<UpgradeShipRes>(GameOrders.UpgradeModule, "id modules:list shipId:int"),
        Main<UpgradeShipRes>(GameOrders.SellModule, "id shipId:int"),
        Main<UpgradeShipRes>(GameOrders.ResetShip, "id shipId:int"),
        Main<CrewRenameRes>(GameOrders.RenameDeck, "id deckIdx:int name"),
        Background<CrewDeployRes>(GameOrders.DeployCrews, "id decks:list"),
        Main<CrewBuyRes>(GameOrders.BuyCrew, "id crewIdx:int"),
        Main<CrewDealRes>(GameOrders.CreateCrew, "id crewId"),
        Main<CrewDealRes>(GameOrders.DestroyCrew, "id crewIds:object decks:list"),

        Background<RefreshShopRes>(GameOrders.RefreshShop, "id channel:int bundleId deviceType language region"),
        Main<BuyModuleRes>(GameOrders.BuyModule, "id shopModuleIdx:int shopModuleCount:int"),
        Main<BuyModuleRes>(GameOrders.BuyShip2, "id shipId:int shopModuleIdx:int"),
        Main<BuyChestRes>(GameOrders.BuyChest, "id chestId"),
        Main<ExchangeRes>(GameOrders.Exchange, "id exchangeIdx:int"),
        Main<BuyTradeRes>(GameOrders.BuyTradeToken, "id tradeTokenIdx:int"),
        Main<AchievementRes>(GameOrders.Achievement, "id achType"),
        Background<TopPlayers>(GameOrders.ListTopPlayer, "id area pageIdx:int"),
        Background<TopClans>(GameOrders.ListTopClan, "id area pageIdx:int"),

        Main<GetRoadRewardRes>(GameOrders.GetRoadReward, "id"),
        Background<RefreshPassInfoRes>(GameOrders.GetPassInfo, "id"),
        Main<ClaimPassRewardRes>(GameOrders.ClaimPassReward, "id passIdx:int"),
        Background<ClaimVipRewardRes>(GameOrders.RefreshVipReward, "id"),
        Main<ClaimVipRewardRes>(GameOrders.ClaimVipReward, "id"),
        Main<GetCheckinRewardRes>(GameOrders.GetCheckinReward, "id"),
        Main<GetPlayerRewardRes>(GameOrders.GetPlayerReward, "id rewardIdx:int language"),
        Main<GiftCodeRes>(GameOrders.GiftCode, "id bundleId giftCode"),
        Main<DailyRes>(GameOrders.finishQuest, "id idx:int"),
        Main<QuestChestRes>(GameOrders.dailyReward, "id idx:int"),
        Main<QuestChestRes>(GameOrders.weeklyReward, "id idx:int"),
        Background<LeaguePlayers>(GameOrders.GetLeagueData, "id"),
        Background<LeagueClans>(GameOrders.GetClanLeagueData, "id"),
        Main<LeagueReward>(GameOrders.GetLeagueReward, "id leagueType:int"),

        Background<GetMailsRes>(GameOrders.GetMails, "id"),
        Background<GetMailsRes>(GameOrders.RemoveMails, "id mailIds:list"),
        Background<GetSpansRes>(GameOrders.ListSpans, "id"),
        Main<GetSpansRes>(GameOrders.RemoveSpan, "id targetId"),
        Main<ReportSpanRes>(GameOrders.ReportSpan, "id targetId"),
        Main<RechargeRes>(GameOrders.SendMail, "id targetId mailContent gem:int"),

        Background<ListRoomsRes>(GameOrders.ListRooms, "id pageIdx:int"),
        Main<RoomIdRes>(GameOrders.CreateRoom, "id password serverList:list"),
        Main<RoomIdRes>(GameOrders.JoinRoom, "id roomId password serverList:list"),
        Main<RoomIdRes>(GameOrders.LeaveRoom, "id roomId"),
        Background<GetRoomRes>(GameOrders.GetRoom, "id roomId"),
        Background<GetRoomRes>(GameOrders.ChangeRoomMember, "id roomId memberIdx:int operate:int"),
        Background<GetRoomNoticeRes>(GameOrders.ListRoomMsg, "id roomId chatIdx:int teamMode:int"),
        Background<GetRoomRes>(GameOrders.NewRoomMsg, "id roomId name chatMsg teamMode:int"),
        Main(GameOrders.RoomMatch, "roomId matchRegion:int battleVersion"),

        Main<MembershipRes>(GameOrders.CreateClan, "id name description region requirement:int afk:int publish:int"),
        Main<MembershipRes>(GameOrders.JoinClan, "id clanId"),
        Background(GameOrders.ConfirmClan, "id targetId clanId msgIdx:int clanConfirm:bool addBlacklist:bool"),
        Background<ClanList>(GameOrders.ListClan, "id score:int region"),
        Main<ClanInfo>(GameOrders.EditClan, "id clanName description clanRegion oldClanRegion oldClanName requirement:int afk:int publish:int"),
        Main<ClanList>(GameOrders.SearchClan, "clanName clanBegin:int clanEnd:int requirement:int region available:bool"),
        Background<ClanInfo>(GameOrders.FindClan, "id clanId"),
        Main<Player>(GameOrders.GetUserInfo, "id"),
        Main<Player>(GameOrders.PromoteMemberLeader, "id targetId"),
        Main<Player>(GameOrders.PromoteMember, "id targetId"),
        Main<Player>(GameOrders.DemoteMember, "id targetId"),
        Main<PlayerList>(GameOrders.ListMember, "id clanId"),
        Main<MembershipRes>(GameOrders.LeaveClan, "id"),
        Main(GameOrders.KickMember, "id targetId addBlacklist:bool"),
        Main<DailyRes>(GameOrders.RequestStuff, "id shipId:int moduleIdx:int"),
        Main<DailyRes>(GameOrders.TradeRequest, "id shipId:int moduleIdx:int"),
        Main<PartHelpRes>(GameOrders.donateStuff, "id shipId:int moduleIdx:int targetId donateCount:int"),
        Main<PartHelpRes>(GameOrders.Trade, "id targetId tradeCount:int shipId:int moduleIdx:int"),
        Background<PartProgressRes>(GameOrders.ListDonate, "id ids:list"),
        Main<PartProgressRes>(GameOrders.ListTradeRequest, "id ids:list"),
        Background(GameOrders.NewChatMsg, "id chatMsg"),
        Background<ChatLinesRes>(GameOrders.GetChatMsg, "clanId chatIdx:int"),
        Background<ClanBlacklistRes>(GameOrders.ListLegionBlacklist, "id clanId"),
        Main<ClanBlacklistRes>(GameOrders.RemoveFromLegionBlacklist, "id targetId"),

        Background<CreateTeamRes>(GameOrders.CreateTeamBattle, "id password deckIdx:int shipId:int serverList:list matchRegion:int"),
        Background<TeamBattleMsg>(GameOrders.joinTeamBattle, "id password shipId:int deckIdx:int teamId serverList:list msgIdx:int"),
        Background<TeamBattleMsg>(GameOrders.leaveTeamBattle, "id msgIdx:int teamId"),
        Main(GameOrders.TeamMatch, "teamId msgIdx:int matchRegion:int battleVersion"),
        Background<TeamBattleMsgList>(GameOrders.GetTeamsBattle, "id teamIds:list"),
        Background<TeamBattleMsg>(GameOrders.GetTeamBattle, "teamId"),

        Background<ChallengeRes>(GameOrders.ListChallenges, "id"),
        Main<ChallengeRes>(GameOrders.RequestChallenge, "id clanId"),
        Main<ChallengeRes>(GameOrders.ConfirmChallenge, "id clanId msgIdx:int clanConfirm:bool addBlacklist:bool"),
        Main<ChallengeRes>(GameOrders.RemoveChallenge, "id clanId"),
        Background<ListRoomsRes>(GameOrders.ListChallengeRooms, "id clanId"),
        Main<RoomIdRes>(GameOrders.CreateChallengeRoom, "id targetId serverList:list"),
        Main<RoomIdRes>(GameOrders.JoinChallengeRoom, "id roomId serverList:list"),
        Background<GetRoomRes>(GameOrders.GetChallengeRoom, "id roomId"),
        Main<RoomIdRes>(GameOrders.LeaveChallengeRoom, "id roomId"),
        Main(GameOrders.ChallengeRoomMatch, "roomId matchRegion:int battleVersion"),
        Background<ChallengeBlacklistRes>(GameOrders.ListChallengeBlacklist, "id clanId"),
        Main<ChallengeBlacklistRes>(GameOrders.RemoveFromChallengeBlacklist, "id targetId"),
    }.ToDictionary(static c => c.Name);

    LobbyCommand(string name, string keys, bool isMain, Type reply)
    {
        (Name, IsMain, Reply) = (name, isMain, reply);
        Keys = [.. keys.Split(' ').Select(static key
            => key.Split(':') is [var k, var kind] ? (k, Enum.Parse<ValueKind>(kind, ignoreCase: true)) : (key, ValueKind.Text))];
    }

    static LobbyCommand Main(string name, string keys) => Main<BaseRes>(name, keys);
    static LobbyCommand Main<T>(string name, string keys) => new(name, keys, isMain: true, typeof(T));
    static LobbyCommand Background(string name, string keys) => Background<BaseRes>(name, keys);
    static LobbyCommand Background<T>(string name, string keys) => new(name, keys, isMain: false, typeof(T));
    static LobbyCommand Plain<T>(string name, string keys) => new(name, keys, isMain: false, typeof(T)) { IsPlain = true };

    public static IReadOnlyCollection<LobbyCommand> All => all.Values;
    public static LobbyCommand? Find(string name) => all.GetValueOrDefault(name);

    public string Name { get; }
    public IReadOnlyList<(string Name, ValueKind Kind)> Keys { get; }
    /// <summary>The player waits for the answer behind a mask. Some commands are sent either way, as their caller needs it.</summary>
    public bool IsMain { get; }
    /// <summary>The record that the reply must fit.</summary>
    public Type Reply { get; }
    /// <summary>The reply comes as plain JSON instead of packed.</summary>
    public bool IsPlain { get; private init; }
}
