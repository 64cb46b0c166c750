using Tessarn.Game.Flow;

namespace Tessarn.Game.Lobby.Requests;

/// <summary>Matches and rooms, results and replays, achievements, leagues and leaderboards.</summary>
public static partial class RerodeviIO
{
    static List<NetTestResult> ServerList => RegionServerTestMgr.Instance.GetTestList();
    static int MatchRegion => GameCore.Instance.pd!.GetMatchRegion();

    public static void JoinMatchMsg(Action<JoinMatchRes?>? callback, string id) =>
        Send(GameOrders.JoinMatch, DecodeOrNull(callback), id, ServerList, MatchRegion, GameConfig.BATTLE_VERSION);
    public static void PollingMatchMsg(Action<PollingMatchRes?>? callback, string id) => Send(GameOrders.PollingMatch, DecodeOrNull(callback), id);

    public static void GetBattleResultMsg(Action<RefreshInfoRes>? callback, string id, bool isLoad) =>
        Send(isLoad, GameOrders.GetBattleResult, Decode(callback), id);
    public static void GetListReplaysMsg(Action<ListReplaysRes>? callback, string id, int index) =>
        Send(GameOrders.ListReplays, Decode(callback), id, index);
    public static void GetReplayContentMsg(Action<ReplayContentRes>? callback, string id, string battleId) =>
        Send(GameOrders.GetReplayContent, Decode(callback), id, battleId);

    /// <param name="index">The row that was pressed; the server knows the achievement by its type.</param>
    public static void AchievementMsg(Action<AchievementRes>? callback, string id, int index, string achType) =>
        Send(GameOrders.Achievement, Decode(callback), id, achType);

    /// <param name="area">"LOCAL" or "GLOBAL".</param>
    public static void ListTopPlayerMsg(Action<TopPlayers>? callback, string id, string area, int pageIndex) =>
        Send(GameOrders.ListTopPlayer, Decode(callback), id, area, pageIndex);
    public static void ListTopClanMsg(Action<TopClans>? callback, string id, string area, int pageIndex) =>
        Send(GameOrders.ListTopClan, Decode(callback), id, area, pageIndex);

    public static void GetLeagueData(Action<LeaguePlayers>? callback, string id) => Send(GameOrders.GetLeagueData, Decode(callback), id);
    public static void GetClanLeagueData(Action<LeagueClans>? callback, string id) => Send(GameOrders.GetClanLeagueData, Decode(callback), id);
    /// <param name="leagueType">A <see cref="LeagueType"/>.</param>
    public static void GetLeagueReward(Action<LeagueReward>? callback, string id, int leagueType) =>
        Send(GameOrders.GetLeagueReward, Decode(callback), id, leagueType);

    public static void GetListRoomsMsg(Action<ListRoomsRes>? callback, string id, int index) =>
        Send(GameOrders.ListRooms, Decode(callback), id, index);
    public static void CreateRoomMsg(Action<RoomIdRes>? callback, string id, string password) =>
        Send(GameOrders.CreateRoom, Decode(callback), id, password, ServerList);
    public static void JoinRoomMsg(Action<RoomIdRes>? callback, string id, string roomId, string password) =>
        Send(GameOrders.JoinRoom, Decode(callback), id, roomId, password, ServerList);
    public static void LeaveRoomMsg(Action<RoomIdRes>? callback, string id, string roomId) =>
        Send(GameOrders.LeaveRoom, Decode(callback), id, roomId);
    public static void GetRoomMsg(Action<GetRoomRes>? callback, string id, string roomId, bool needLoading) =>
        Send(needLoading, GameOrders.GetRoom, Decode(callback), id, roomId);
    /// <param name="operate">A <see cref="RoomHostOperate"/>.</param>
    public static void ChangeRoomMemberMsg(Action<GetRoomRes>? callback, string id, string roomId, int memberIdx, int operate) =>
        Send(GameOrders.ChangeRoomMember, Decode(callback), id, roomId, memberIdx, operate);
    /// <param name="chatIdx">How many notices the caller has.</param>
    public static void GetRoomNoticeMsg(Action<GetRoomNoticeRes>? callback, string id, string roomId, int chatIdx, int teamMode) =>
        Send(GameOrders.ListRoomMsg, Decode(callback), id, roomId, chatIdx, teamMode);
    public static void SendRoomChatMsg(Action<GetRoomRes>? callback, string id, string roomId, string name, string chatMsg, int teamMode) =>
        Send(GameOrders.NewRoomMsg, Decode(callback), id, roomId, name, chatMsg, teamMode);
    public static void RoomMatchMsg(Action<bool>? cb, string roomId) =>
        Send(GameOrders.RoomMatch, Success(cb), roomId, MatchRegion, GameConfig.BATTLE_VERSION);
}
