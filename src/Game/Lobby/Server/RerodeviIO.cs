using Tessarn.Game.Battle.Net;
using Tessarn.Game.Core;
using Tessarn.Game.Lobby.Clan;
using Tessarn.Game.Platform;
using Tessarn.Game.Ui;

namespace Tessarn.Game.Lobby.Server;

/// <summary>The lobby's commands, one function each. What the server refuses is told to the player here, for all of them.</summary>
public static partial class RerodeviIO
{
    public const string ID = "id", GAME_ID = "gameId", LOGIN_TYPE = "loginType", CHANNEL = "channel", BUNDLE_ID = "bundleId", DEVICE_TYPE = "deviceType",
        LANGUAGE = "language", NEED_CREATE = "needCreate", FPS = "fps", CONTROL_MODE = "ctrMode", REGION = "region", GC_DISPLAY_NAME = "gc_display_name",
        GC_GAME_PLAYER_ID = "gc_game_player_id", GC_TEAM_PLAYER_ID = "gc_team_player_id", GC_PLAYER_ID = "gc_player_id";

    const int BlockedCode = 47;

    public static EncoderPack Pack(string name, object? obj) => new(name, obj);

    /// <param name="showLoading">The player waits behind a mask; otherwise nobody notices.</param>
    public static void SendMsg(string Order, Action<ResponsePackage>? callback, bool showLoading, params EncoderPack[] packs) => SendMsg(true, Order, callback, showLoading, packs);

    public static void SendMsg(bool useLzma, string Order, Action<ResponsePackage>? callback, bool showLoading, params EncoderPack[] packs) =>
        HttpConnection.Instance.Request(useLzma, Order, reply =>
        {
            if (reply["errorCode"] is { } code)
            {
                HandleErrorCode(code.Make<int>());
                ShowBlock(reply);
            }
            callback?.Invoke(reply);
        }, showLoading, null, packs);

    /// <summary>Hands the whole reply on as a record, whatever its success; a reply that does not fit is dropped.</summary>
    static Action<ResponsePackage> Decode<T>(Action<T>? callback) => reply =>
    {
        if (reply.ParseData<T>(out var record)) callback?.Invoke(record);
    };

    /// <summary>While a clan window is open it shows why a command was refused.</summary>
    public static void HandleErrorCode(int errorCode)
    {
        if (ClanWindowMag.inst is not { } window) return;
        Outlog.Debug("errocdoe = " + errorCode);
        if (errorCode == 11) window.ShowHint("Player failed to kick out, up to {0} players per day.", "10");
        else if (errorTexts.TryGetValue(errorCode, out var text)) window.ShowHint(text);
    }

    // Some of these keys have blanks that do not break.
    static readonly Dictionary<int, string> errorTexts = new()
    {
        [1] = "This player is no longer in the legion",
        [2] = "Team\u00A0no\u00A0longer\u00A0exists!",
        [3] = "Team\u00A0is\u00A0already\u00A0full!",
        [4] = "Request\u00A0has been\u00A0sent",
        [5] = "You are banned from the legion for 8 hours after you have been rejected",
        [6] = "The\u00A0request\u00A0has\u00A0been\u00A0processed",
        [7] = "Legion is full",
        [8] = "You can't join this legion",
        [9] = "LEGION_NOT_EXISTS",
        [10] = "Kicking out is failed, this player is in a team",
        [12] = "ROOM_PASSWORD_ERROR",
        [13] = "Operation failed",
        [20] = "ROOM_MATCH_ERROR",
        [21] = "ROOM_FULL",
        [22] = "ROOM_NOT_EXISTS",
        [23] = "ROOM_NOT_ENOUGH",
        [30] = "GIFT_CODE_INVALID",
        [31] = "GIFT_HAD_USED",
        [32] = "GIFT_HAD_RECEIVED",
        [36] = "MAIL_HAS_BEEN_BLOCK",
        [37] = "NEED_LEAVE_LEGION",
        [38] = "NEED_LEAVE_TEAM",
        [46] = "GIFT_CODE_REQ_LIMIT",
    };

    public static void ShowBlock(ResponsePackage res)
    {
        if (res["errorCode"]?.Make<int>() != BlockedCode) return;
        TipTools.ShowDailog(FontDB.WARNING_TITLE, res["blocked"]!.Make<BlockedInfo>().message, true, null, null, GameCore.Instance.ReStart);
    }

    /// <summary>Signs in; null when the server does not let the player in.</summary>
    public static void LoginMsg(Action<Player?> callback, LoginInfo infos)
    {
        var native = NativeMgr.Instance;
        var files = TessarnFileMgr.Instance;
        SendMsg(GameOrders.Login, reply =>
        {
            if (!reply["success"]!.Make<bool>()) callback(null);
            else if (reply.ParseData<Player>(out var player))
            {
                GameTime.SynTimes(reply.GetServerTime());
                callback(player);
            }
        }, false,
            Pack(GAME_ID, infos.gameId), Pack(LOGIN_TYPE, infos.loginType), Pack(CHANNEL, (int)GameConfig.GAME_CHANNEL), Pack(BUNDLE_ID, native.GetBundleId()),
            Pack(DEVICE_TYPE, native.GetDeviceType()), Pack(LANGUAGE, TextTool.Instance.currentLanguage), Pack(NEED_CREATE, infos.needCreate),
            Pack(FPS, files.LoadAvgFps()), Pack(CONTROL_MODE, files.LoadRudder()), Pack(REGION, native.GetCountry()));
    }

    /// <summary>Who owns an identity of the game service; empty when nobody does.</summary>
    public static void FindGameCenter(Action<string?> callback, string gcid, string displayName, string gamePlayerId, string teamPlayerId, string playerId) =>
        SendMsg(GameOrders.FindGameCenter, Decode<BaseRes>(owner => callback(owner.id)), false, Pack(GAME_ID, new GameId { gcId = gcid }),
            Pack(GC_DISPLAY_NAME, displayName), Pack(GC_GAME_PLAYER_ID, gamePlayerId), Pack(GC_TEAM_PLAYER_ID, teamPlayerId), Pack(GC_PLAYER_ID, playerId));

    public static void GetPlayerInfo(Action<Player> callback, string id) => SendMsg(GameOrders.GetPlayerInfo, Decode(callback), true, Pack(ID, id));

    public static void BindGameCenter(string id, string gcId, Action<string> callback) =>
        SendMsg(GameOrders.BindGameCenter, _ => callback(gcId), false, Pack(ID, id), Pack(BUNDLE_ID, NativeMgr.Instance.GetBundleId()), Pack(GAME_ID, new GameId { gcId = gcId }));

    public static void JoinMatchMsg(Action<JoinMatchRes> callback, string id) =>
        SendMsg(GameOrders.JoinMatch, Decode(callback), false, Pack(ID, id), Pack("serverList", RegionServerTestMgr.Instance.GetTestList()),
            Pack("matchRegion", GameCore.Instance.pd!.GetMatchRegion()), Pack("battleVersion", GameConfig.BATTLE_VERSION));

    public static void PollingMatchMsg(Action<PollingMatchRes> callback, string id) => SendMsg(GameOrders.PollingMatch, Decode(callback), false, Pack(ID, id));

    public static void SendChatMsg(string id, string msg) => SendMsg(GameOrders.NewChatMsg, null, false, Pack(ID, id), Pack("chatMsg", msg));

    public static void DeployCrewMsg(Action<CrewDeployRes> callback, string id, List<Deck> decks, bool needLoading) =>
        SendMsg(GameOrders.DeployCrews, Decode(callback), needLoading, Pack(ID, id), Pack("decks", decks));
}
