using Tessarn.Game.Flow;
using Tessarn.Game.Ui.Windows;

namespace Tessarn.Game.Lobby.Requests;

/// <summary>
/// The lobby's commands, one function each. What the server refuses is told to the player here, for all of them.
/// An id is always the player's own, save for <see cref="GetPlayerInfo"/> and <see cref="GetUserInfo"/>. A new function does without it,
/// and sends <see cref="OwnId"/>.
/// </summary>
public static partial class RerodeviIO
{
    public static EncoderPack Pack(string name, object? obj) => new(name, obj);

    /// <param name="showLoading">The player waits behind a mask; otherwise nobody notices.</param>
    public static void SendMsg(string Order, Action<ResponsePackage>? callback, bool showLoading, params EncoderPack[] packs) =>
        SendMsg(true, Order, callback, showLoading, packs);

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

    /// <summary>Sends a command with its arguments in the order of the command table, on the table's queue.</summary>
    static void Send(string order, Action<ResponsePackage>? handler, params ReadOnlySpan<object?> arguments) =>
        Send(LobbyCommand.Find(order)!.IsMain, order, handler, arguments);

    static void Send(bool showLoading, string order, Action<ResponsePackage>? handler, params ReadOnlySpan<object?> arguments)
    {
        var command = LobbyCommand.Find(order)!;
        if (arguments.Length != command.Keys.Count) throw new ArgumentException($"{order} takes {command.Keys.Count} arguments");
        var packs = new EncoderPack[arguments.Length];
        for (var i = 0; i < packs.Length; i++) packs[i] = Pack(command.Keys[i].Name, arguments[i]);
        SendMsg(!command.IsPlain, order, handler, showLoading, packs);
    }

    static string OwnId => GameCore.Instance.pd!.id;

    /// <summary>Hands the whole reply on as a record, whatever its success; a reply that does not fit is dropped.</summary>
    static Action<ResponsePackage> Decode<T>(Action<T>? callback) => reply =>
    {
        if (reply.ParseData<T>(out var record)) callback?.Invoke(record);
    };

    /// <summary>The same for callers who wait for an answer in any case.</summary>
    static Action<ResponsePackage> DecodeOrNull<T>(Action<T?>? callback) where T : class => reply =>
    {
        reply.ParseData<T>(out var record);
        callback?.Invoke(record);
    };

    static Action<ResponsePackage> WhenSuccess(Action<ResponsePackage>? handler) => reply =>
    {
        if (IsSuccess(reply)) handler?.Invoke(reply);
    };

    static Action<ResponsePackage> Success(Action<bool>? callback) => reply => callback?.Invoke(IsSuccess(reply));

    static bool IsSuccess(ResponsePackage reply) => reply["success"]?.Make<bool>() ?? false;

    /// <summary>For commands that change nothing of the account but its day.</summary>
    static Action<ResponsePackage> Day(Action<Daily>? callback) => WhenSuccess(Decode<DailyRes>(reply =>
    {
        if (reply.daily != null) callback?.Invoke(reply.daily);
    }));

    static Action<ResponsePackage> Either<T>(Action<T>? success, Action<int>? error) => reply =>
    {
        if (reply["errorCode"] is { } code) error?.Invoke(code.Make<int>());
        else Decode(success)(reply);
    };

    /// <summary>While the lobby is open, it tells the player why a command was refused.</summary>
    public static void HandleErrorCode(int errorCode)
    {
        if (ClanWindowMag.inst is not { } window) return;
        Outlog.Debug("errocdoe = " + errorCode);
        if (errorCode == Refusal.KickLimit) window.ShowHint("Player failed to kick out, up to {0} players per day.", $"{Rules.KicksPerDay}");
        else if (errorTexts.TryGetValue(errorCode, out var text)) window.ShowHint(text);
    }

    // Some of these keys have blanks that do not break.
    static readonly Dictionary<int, string> errorTexts = new()
    {
        [Refusal.NotInClan] = "This player is no longer in the legion",
        [Refusal.TeamGone] = "Team\u00A0no\u00A0longer\u00A0exists!",
        [Refusal.TeamFull] = "Team\u00A0is\u00A0already\u00A0full!",
        [Refusal.AlreadyAsked] = "Request\u00A0has been\u00A0sent",
        [Refusal.RefusedLately] = "You are banned from the legion for 8 hours after you have been rejected",
        [Refusal.AskAnswered] = "The\u00A0request\u00A0has\u00A0been\u00A0processed",
        [Refusal.ClanFull] = "Legion is full",
        [Refusal.ClanClosed] = "You can't join this legion",
        [Refusal.ClanGone] = "LEGION_NOT_EXISTS",
        [Refusal.KickInTeam] = "Kicking out is failed, this player is in a team",
        [Refusal.WrongPassword] = "ROOM_PASSWORD_ERROR",
        [Refusal.Failed] = "Operation failed",
        [Refusal.InRoomOrTeam] = "ROOM_MATCH_ERROR",
        [Refusal.RoomFull] = "ROOM_FULL",
        [Refusal.RoomGone] = "ROOM_NOT_EXISTS",
        [Refusal.SideEmpty] = "ROOM_NOT_ENOUGH",
        [Refusal.GiftUnknown] = "GIFT_CODE_INVALID",
        [Refusal.GiftUsedUp] = "GIFT_HAD_USED",
        [Refusal.GiftTaken] = "GIFT_HAD_RECEIVED",
        [Refusal.MailBlocked] = "MAIL_HAS_BEEN_BLOCK",
        [Refusal.LeaveClanFirst] = "NEED_LEAVE_LEGION",
        [Refusal.LeaveTeamFirst] = "NEED_LEAVE_TEAM",
        [Refusal.TooManyTries] = "GIFT_CODE_REQ_LIMIT",
    };

    public static void ShowBlock(ResponsePackage res)
    {
        if (res["errorCode"]?.Make<int>() == Refusal.Blocked) GameCore.Instance.ConnectError(res["blocked"]!.Make<BlockedInfo>().message);
    }
}
