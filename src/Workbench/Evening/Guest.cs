using System.Diagnostics;
using Tessarn.Engine.Resources;
using Tessarn.Game.Flow;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Shared.Account;
using Tessarn.Shared.Base;

namespace Tessarn.Workbench.Evening;

/// <summary>A player in the lobby without a window, who asks for things as the screens do.</summary>
class Guest
{
    /// <summary>Stands between a line of chat and the moment in which it was written: all processes of a machine share that clock.</summary>
    const string Stamp = " @";

    int nextLine = 1;

    public Guest(LaunchSettings settings)
    {
        Game = new(settings);
        if (!Game.PlayUntil(() => Game.Stage.SceneName == "NewOutside")) throw new InvalidOperationException("The road ended in " + Game.Stage.SceneName);
        Await(ChatSocket.Instance.IsOpen, "The push channel stays closed");
    }

    public DrivenGame Game { get; }
    public static Player Me => GameCore.Instance.pd!;
    public static string Id => Me.id;

    public static LaunchSettings Settings(string data, Uri server, string account) =>
        LaunchSettings.Read(Content.Default(), "--data", data, "--server", server.ToString(), "--account", account);

    /// <summary>Asks for something that must not be refused.</summary>
    public T Get<T>(Action<Action<T>> request) where T : class
    {
        var reply = Game.Ask(request);
        return reply is null or BaseRes { success: false } ? throw new InvalidOperationException($"No {typeof(T).Name} came") : reply;
    }

    /// <summary>Waits for what other players do.</summary>
    protected void Await(Func<bool> condition, string otherwise)
    {
        if (!Game.Await(condition, 30)) throw new InvalidOperationException(otherwise);
    }

    /// <summary>Takes the player's seat in the clan's channel. Whoever is not there yet misses what is told.</summary>
    protected void EnterClan()
    {
        GameCore.Instance.JoinRoom();
        Await(static () => PushMsgData.Instance.GetOnLine() != null, "The clan's channel stays silent");
    }

    protected static void EnterRoom(RoomIdRes room)
    {
        (Me.roomId, Me.teamMode) = (room.roomId, room.teamMode);
        GameCore.Instance.JoinRoom();
    }

    public static void Say(string text) => RerodeviIO.SendChatMsg(Id, text + Stamp + Stopwatch.GetTimestamp());

    /// <summary>Waits for a line that another player writes.</summary>
    /// <returns>What it says after that beginning, who said it, and when.</returns>
    public (string Text, string From, long At) Hear(string beginning)
    {
        (string, string, long)? heard = null;
        Await(() => (heard ??= Read(beginning)) != null, $"Nobody says \"{beginning}\"");
        return heard!.Value;
    }

    (string, string, long)? Read(string beginning)
    {
        while (ChatSocket.Instance.GetAction() is { } action)
        {
            if (action.currentOrder != PushEvents.NEW_MSG) continue;
            List<string>? lines = null;
            RerodeviIO.GetChatMsg((messages, last) => (lines, nextLine) = (messages, last + 1), Me.clan, nextLine);
            Game.PlayUntil(() => lines != null);
            foreach (var line in lines ?? [])
            {
                var said = JSON.Load(line);
                if (said["msgType"]!.ToString() != "0" || said["id"]!.ToString() == Id || said["msg"]!.ToString().Split(Stamp) is not [var text, var stamp]) continue;
                if (text.StartsWith(beginning, StringComparison.Ordinal)) return (text[beginning.Length..], said["id"]!.ToString(), long.Parse(stamp));
            }
        }
        return null;
    }
}
