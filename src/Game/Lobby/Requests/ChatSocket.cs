using System.Globalization;
using Tessarn.Engine.Http;

namespace Tessarn.Game.Lobby.Requests;

/// <summary>One event that the server pushed.</summary>
public sealed class BatAction(string order, Variant? data)
{
    public readonly string currentOrder = order;
    public readonly Variant? data = data;

    public string GetCurrentOrder() => currentOrder;
    public Variant? GetPackage() => data;
    /// <summary>The payload as a record. Here alone the server may write numbers as texts.</summary>
    public T? Read<T>() where T : class => GetPackage()?.Make<T>(digitTexts: true);
    public string GetId() => data?.ToString() ?? "";
    public int GetIndex() => int.Parse(GetId(), CultureInfo.InvariantCulture);
}

/// <summary>The channel on which the server speaks first: clans, rooms, mail. It reconnects by itself.</summary>
public sealed class ChatSocket : KVSingleton<ChatSocket>
{
    const int MostKept = 1000;

    readonly Queue<BatAction> package = new();
    readonly List<Action<BatAction>> addMsgAction = [];
    readonly List<Action<bool>> checkState = [];
    BestSocket? bs;
    string session = "";

    /// <summary>Opens the channel. The server knows it by the session of the last login, so a new login opens it anew.</summary>
    public void Init(string url)
    {
        if (!Uri.TryCreate(url, UriKind.Absolute, out var address))
        {
            Outlog.Error("bestScoekt init exception " + url);
            return;
        }
        var present = url + HttpRequest.CookiesFor(address);
        if (bs != null && session == present) return;
        Close();
        session = present;
        bs = new BestSocket(address);
        bs.ConnectServer(Connected, Fail, Receive);
    }

    void Connected()
    {
        Tell(true);
        Outlog.Debug("chat server connect is succesed.");
    }

    void Receive(BatAction action)
    {
        Outlog.Debug("rev = " + action.currentOrder + " " + action.data);
        // They are only taken while the clan's panel is open.
        if (package.Count == MostKept) package.Dequeue();
        package.Enqueue(action);
        foreach (var listener in addMsgAction.ToArray()) listener(action);
    }

    void Fail()
    {
        Outlog.Debug("chat socket err");
        Tell(false);
    }

    void Tell(bool isOpen) { foreach (var listener in checkState.ToArray()) listener(isOpen); }

    public void AddStateListenner(Action<bool> action) => Replace(checkState, action);
    public void AddNewMsgListenner(Action<BatAction> action) => Replace(addMsgAction, action);

    /// <summary>
    /// A listener takes the place of the one whose method has the same name, so a screen that opens again that of its earlier self:
    /// nobody has to leave. Each kind of listener needs a name of its own.
    /// </summary>
    static void Replace<T>(List<T> listeners, T action) where T : Delegate
    {
        var (name, screen) = (action.Method.Name, action.Method.DeclaringType);
        if (listeners.Find(known => known.Method.Name == name && known.Method.DeclaringType != screen) is { } silenced)
            Outlog.Error($"{screen}.{name} takes the place of {silenced.Method.DeclaringType}.{name}: it needs another name");
        listeners.RemoveAll(known => known.Method.Name == name);
        listeners.Add(action);
    }

    public bool IsOpen() => bs != null && bs.IsOpen();

    public void SendMsg(string order, object s)
    {
        Outlog.Debug("Chat socket send msg: " + order);
        if (IsOpen()) bs!.SendMsg(order, s);
    }

    public BatAction? GetAction() => package.TryDequeue(out var next) ? next : null;
    public void ClearAction() => package.Clear();

    public void Close()
    {
        bs?.Close();
        bs = null;
    }
}
