using System.Diagnostics.CodeAnalysis;

namespace Tessarn.Shared.Account;

/// <summary>A command that the servers don't carry out: whatever it changed is put back. The game learns the reason by its code.</summary>
public sealed class Refusal(int code = Refusal.Failed, BlockedInfo? blocked = null) : Exception($"Refused with code {code}")
{
    public const int NotInClan = 1, TeamGone = 2, TeamFull = 3, AlreadyAsked = 4, RefusedLately = 5, AskAnswered = 6, ClanFull = 7, ClanClosed = 8,
        ClanGone = 9, KickInTeam = 10, KickLimit = 11, WrongPassword = 12, Failed = 13, InRoomOrTeam = 20, RoomFull = 21, RoomGone = 22, SideEmpty = 23,
        GiftUnknown = 30, GiftUsedUp = 31, GiftTaken = 32, MailBlocked = 36, LeaveClanFirst = 37, LeaveTeamFirst = 38, LinkUnknown = 39, LinkSameAccount = 40,
        LinkSamePlatform = 41, TooManyTries = 46, Blocked = 47, OutsideAccount = 48;

    public int Code { get; } = code;
    /// <summary>Why the account is locked, where that is the reason.</summary>
    public BlockedInfo? Lock { get; } = blocked;

    /// <summary>Refuses the command unless the condition holds.</summary>
    public static void Unless([DoesNotReturnIf(false)] bool condition, int code = Failed)
    {
        if (!condition) throw new Refusal(code);
    }
}
