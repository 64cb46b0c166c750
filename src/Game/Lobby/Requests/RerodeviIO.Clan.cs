namespace Tessarn.Game.Lobby.Requests;

/// <summary>The clan: members, chat, parts for one another, team battles, and challenges to other clans.</summary>
public static partial class RerodeviIO
{
    public static void CreateClanMsg(
        Action<MembershipRes>? callback, int afk, string id, string name, string description, string location, int req, int pub) =>
        Send(GameOrders.CreateClan, WhenSuccess(Decode(callback)), id, name, description, location, req, afk, pub);
    public static void JoinClanMsg(Action<MembershipRes>? callback, string id, string clan) =>
        Send(GameOrders.JoinClan, WhenSuccess(Decode(callback)), id, clan);
    public static void LeaveClanMsg(Action<MembershipRes>? callback, string id) => Send(GameOrders.LeaveClan, WhenSuccess(Decode(callback)), id);
    /// <summary>Answers a player who asked to join.</summary>
    /// <param name="msgIdx">The line of the chat in which the player asked.</param>
    public static void ConfirmClanMsg(
        Action<ResponsePackage>? callback, string id, string targetId, string clan, int msgIdx, bool confirm, bool addBlacklist) =>
        Send(GameOrders.ConfirmClan, WhenSuccess(callback), id, targetId, clan, msgIdx, confirm, addBlacklist);

    /// <summary>Clans that would take the player; no list when the answer was refused.</summary>
    public static void ListClanMsg(Action<List<ClanInfo>?>? callback, string id, int score, string region) =>
        Send(GameOrders.ListClan, Clans(callback), id, score, region);
    public static void SearchClanMsg(
        Action<List<ClanInfo>?>? callback, string id, string name, string location, int begin, int end, int req, bool ava) =>
        Send(GameOrders.SearchClan, Clans(callback), name, begin, end, req, location, ava);
    static Action<ResponsePackage> Clans(Action<List<ClanInfo>?>? callback) => DecodeOrNull<ClanList>(list => callback?.Invoke(list?.clans));

    public static void FindClanMsg(Action<ClanInfo>? callback, string id, string? clan)
    {
        if (string.IsNullOrEmpty(clan)) return;
        var found = WhenSuccess(Decode(callback));
        Send(GameOrders.FindClan, reply => { if ((reply["errorCode"]?.Make<int>() ?? 0) == 0) found(reply); }, id, clan);
    }

    public static void EditClanMsg(Action<ClanInfo>? callback, int afk, string id,
        string clan, string description, string location, int req, int pub, string oldClan, string oldLoc) =>
        Send(GameOrders.EditClan, WhenSuccess(Decode(callback)), id, clan, description, location, oldLoc, oldClan, req, afk, pub);

    /// <param name="id">The player to look at.</param>
    public static void GetUserInfo(Action<Player>? callback, string id) => Send(GameOrders.GetUserInfo, WhenSuccess(Decode(callback)), id);
    public static void ListMemberMsg(Action<List<PlayerMember>?>? callback, string id, string clan) =>
        Send(GameOrders.ListMember, WhenSuccess(Decode<PlayerList>(list => callback?.Invoke(list.players))), id, clan);
    public static void PromoteMemberLeaderMsg(Action<Player>? callback, string id, string target) =>
        Send(GameOrders.PromoteMemberLeader, WhenSuccess(Decode(callback)), id, target);
    public static void PromoteMemberMsg(Action<Player>? callback, string id, string target) =>
        Send(GameOrders.PromoteMember, WhenSuccess(Decode(callback)), id, target);
    public static void DemoteMemberMsg(Action<Player>? callback, string id, string target) =>
        Send(GameOrders.DemoteMember, WhenSuccess(Decode(callback)), id, target);
    public static void KickMemberMsg(Action? callback, string id, string target, bool addBlacklist) =>
        Send(GameOrders.KickMember, WhenSuccess(_ => callback?.Invoke()), id, target, addBlacklist);
    public static void GetClanBlacklistMsg(Action<ClanBlacklistRes>? callback, string id, string clanId) =>
        Send(GameOrders.ListLegionBlacklist, Decode(callback), id, clanId);
    public static void RemoveClanBlacklistMsg(Action<ClanBlacklistRes>? callback, string id, string target) =>
        Send(GameOrders.RemoveFromLegionBlacklist, Decode(callback), id, target);

    public static void SendChatMsg(string id, string msg) => Send(GameOrders.NewChatMsg, null, id, msg);
    /// <param name="callback">Hears the lines and the number of the last one; no list when they were refused.</param>
    /// <param name="Idx">The first line that is wanted.</param>
    public static void GetChatMsg(Action<List<string>?, int>? callback, string clanId, int Idx) =>
        Send(GameOrders.GetChatMsg, DecodeOrNull<ChatLinesRes>(reply =>
        {
            var lines = reply is { success: true } ? reply.messages ?? [] : null;
            callback?.Invoke(lines, reply?.idx ?? 0);
        }), clanId, Idx);

    public static void ReqeustStuffMsg(Action<Daily>? cb, string id, int shipId, int index) =>
        Send(GameOrders.RequestStuff, Day(cb), id, shipId, index);
    public static void TradeRequest(Action<Daily>? cb, int shipId, int mId) =>
        Send(GameOrders.TradeRequest, Day(cb), OwnId, shipId, mId);
    public static void DonateStuffMsg(Action<PartHelpRes>? cb, string id, string target, int shipId, int index, int count) =>
        Send(GameOrders.donateStuff, WhenSuccess(Decode(cb)), id, shipId, index, target, count);
    public static void Trade(Action<PartHelpRes>? cb, string targetId, int shipId, int mId, int tradeCount) =>
        Send(GameOrders.Trade, WhenSuccess(Decode(cb)), OwnId, targetId, tradeCount, shipId, mId);
    public static void N_ListDonateMsg(Action<List<DonateReceive>?, long>? cb, string id, List<RequestMsg> partList) =>
        Send(GameOrders.ListDonate, Progress(cb), id, partList);
    public static void ListTradeRequest(Action<List<DonateReceive>?, long>? cb, List<RequestMsg> partList) =>
        Send(GameOrders.ListTradeRequest, Progress(cb), OwnId, partList);

    /// <summary>How far the requests have got, and when that was; no list when the answer was refused.</summary>
    static Action<ResponsePackage> Progress(Action<List<DonateReceive>?, long>? callback) =>
        DecodeOrNull<PartProgressRes>(reply =>
        {
            var received = reply is { success: true } ? reply.donates ?? reply.tradeRequests : null;
            callback?.Invoke(received, reply?.ts ?? 0);
        });

    public static void N_CreateTeamMsg(Action<CreateTeamRes?>? cb, string id, int shipId, int deckIdx, string pwd) =>
        Send(GameOrders.CreateTeamBattle, DecodeOrNull(cb), id, pwd, deckIdx, shipId, ServerList, MatchRegion);
    public static void N_JoinTeamMsg(Action<TeamBattleMsg?>? cb, string id, int shipId, string teamId, int msgIdx, int deckIdx, string pwd) =>
        Send(GameOrders.joinTeamBattle, DecodeOrNull(cb), id, pwd, shipId, deckIdx, teamId, ServerList, msgIdx);
    public static void N_LeaveTeamMsg(Action<TeamBattleMsg?>? cb, string id, int msgIdx, string teamId) =>
        Send(GameOrders.leaveTeamBattle, DecodeOrNull(cb), id, msgIdx, teamId);
    public static void TeamMatchMsg(Action<bool>? cb, string teamId, int msgIdx) =>
        Send(GameOrders.TeamMatch, Success(cb), teamId, msgIdx, MatchRegion, GameConfig.BATTLE_VERSION);
    public static void N_GetTeamsMsg(Action<TeamBattleMsgList?>? cb, string id, List<string> teamIds) =>
        Send(GameOrders.GetTeamsBattle, DecodeOrNull(cb), id, teamIds);
    public static void N_GetTeamMsg(Action<TeamBattleMsg?>? cb, string teamId) => Send(GameOrders.GetTeamBattle, DecodeOrNull(cb), teamId);

    public static void ListChallengesMsg(Action<ChallengeRes>? callback, string id) => Send(GameOrders.ListChallenges, Decode(callback), id);
    public static void RequestChallengeMsg(Action<ChallengeRes>? callback, string id, string clanId) =>
        Send(GameOrders.RequestChallenge, Decode(callback), id, clanId);
    public static void ConfirmChallengeMsg(Action<ChallengeRes>? callback, string id, string clan, int msgIdx, bool confirm, bool addBlacklist) =>
        Send(GameOrders.ConfirmChallenge, Decode(callback), id, clan, msgIdx, confirm, addBlacklist);
    public static void RemoveChallengeMsg(Action<ChallengeRes>? callback, string id, string clanId) =>
        Send(GameOrders.RemoveChallenge, Decode(callback), id, clanId);
    public static void GetListChallengeRoomsMsg(Action<ListRoomsRes>? callback, string id, string clanId) =>
        Send(GameOrders.ListChallengeRooms, Decode(callback), id, clanId);
    public static void CreateChallengeRoomMsg(Action<RoomIdRes>? callback, string id, string targetId) =>
        Send(GameOrders.CreateChallengeRoom, Decode(callback), id, targetId, ServerList);
    public static void JoinChallengeRoomMsg(Action<RoomIdRes>? callback, string id, string roomId) =>
        Send(GameOrders.JoinChallengeRoom, Decode(callback), id, roomId, ServerList);
    public static void GetChallengeRoomMsg(Action<GetRoomRes>? callback, string id, string roomId, bool needLoading) =>
        Send(needLoading, GameOrders.GetChallengeRoom, Decode(callback), id, roomId);
    public static void LeaveChallengeRoomMsg(Action<RoomIdRes>? callback, string id, string roomId) =>
        Send(GameOrders.LeaveChallengeRoom, Decode(callback), id, roomId);
    public static void ChallengeRoomMatchMsg(Action<bool>? cb, string roomId) =>
        Send(GameOrders.ChallengeRoomMatch, Success(cb), roomId, MatchRegion, GameConfig.BATTLE_VERSION);
    public static void GetChallengeBlacklistMsg(Action<ChallengeBlacklistRes>? callback, string id, string clanId) =>
        Send(GameOrders.ListChallengeBlacklist, Decode(callback), id, clanId);
    public static void RemoveChallengeBlacklistMsg(Action<ChallengeBlacklistRes>? callback, string id, string target) =>
        Send(GameOrders.RemoveFromChallengeBlacklist, Decode(callback), id, target);
}
