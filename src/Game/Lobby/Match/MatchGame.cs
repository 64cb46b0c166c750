using System.Globalization;
using Tessarn.Game.Flow;
using Tessarn.Game.Lobby.Requests;

namespace Tessarn.Game.Lobby.Match;

/// <summary>Asks the lobby for a battle until it names a server or gives up. One object serves one search.</summary>
public sealed class MatchGame(string id, Action<string, int>? matchCallback)
{
    public const string MatchResult_End = "END", MatchResult_Wait = "WAIT";
    const float PollTime = 2;

    readonly int run = GameCore.Instance.Run;

    /// <summary>A search does not outlive its player's visit: a late answer must not start a battle from the login scene.</summary>
    bool IsOver => run != GameCore.Instance.Run || GameCore.Instance.pd?.id != id;

    /// <summary>Reads a battle server's address, host and port parted by a colon.</summary>
    public static bool TryRead(string? answer, out string host, out int port)
    {
        (host, port) = ("", 0);
        if (answer?.Split(':') is not [{ Length: > 0 } name, var number, ..]) return false;
        if (!int.TryParse(number, NumberStyles.None, CultureInfo.InvariantCulture, out port)) return false;
        host = name;
        return true;
    }

    public void StartMatch() => RerodeviIO.JoinMatchMsg(JoinMatch, id);

    public void StartPolling()
    {
        if (!IsOver) RerodeviIO.PollingMatchMsg(PollingMatch, id);
    }

    public void JoinMatch(JoinMatchRes? reply)
    {
        if (reply is not { success: true } || reply.serverUrl == MatchResult_End) matchCallback?.Invoke(MatchResult_End, 0);
        else StartPolling();
    }

    public void PollingMatch(PollingMatchRes? reply)
    {
        if (IsOver) return;
        // Whoever is refused finds no battle either: the caller waits for an end.
        var (answer, remain) = reply is { success: true } ? (reply.serverUrl ?? "", reply.remain) : (MatchResult_End, 0);
        if (answer == MatchResult_End) { matchCallback?.Invoke(answer, remain); return; }
        if (answer == MatchResult_Wait)
        {
            matchCallback?.Invoke(answer, remain);
            MainMono.Instance!.DelayInvoke(StartPolling, PollTime);
            return;
        }
        if (!TryRead(answer, out var host, out var port))
        {
            Outlog.Error("[MatchGame] no battle server: " + answer);
            matchCallback?.Invoke(MatchResult_End, remain);
            return;
        }
        matchCallback?.Invoke(answer, remain);
        (GameConfig.SERVER, GameConfig.BAT_PORT) = (host, port);
        GameCore.Instance.ToBattle();
    }
}
