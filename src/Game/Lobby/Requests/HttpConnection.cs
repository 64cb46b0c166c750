using Tessarn.Game.Flow;
using Tessarn.Game.Platform;
using Tessarn.Game.Services;
using Tessarn.Game.Ui.Dialogs;

namespace Tessarn.Game.Lobby.Requests;

/// <summary>
/// The lobby's two queues, with one command of each on its way at a time. For the main one the player waits behind a mask;
/// the background one is silent until it gives up.
/// </summary>
public sealed class HttpConnection : KVSingleton<HttpConnection>
{
    readonly Queue<HttpProxy> mainQueue = new(), backgroundQueue = new();
    HttpProxy? currentMain, currentBack;
    int reConnect;
    /// <summary>The player is asked whether to send the main command again.</summary>
    bool isAsked;
    readonly HashSet<string> closed = [];

    /// <summary>
    /// Names each command that is over, however it ended, right before its reply is handled. Not every end calls the sender back:
    /// what a screen shows while it waits is taken back here.
    /// </summary>
    public event Action<string>? RequestFinished;

    /// <summary>The servers had closed this command's function when it was last asked for: what asks by the clock lets it rest.</summary>
    public bool IsClosed(string order) => closed.Contains(order);

    List<HttpProxy?> All => [currentMain, currentBack, .. mainQueue, .. backgroundQueue];
    /// <summary>It waits to be sent, or for its answer. Once that is handled, it is over.</summary>
    public bool IsOnItsWay(string order) => All.Exists(proxy => proxy?.preOrder == order);

    /// <summary>Forgets all commands, those on their way too.</summary>
    public void Init()
    {
        var forgotten = All;
        mainQueue.Clear();
        backgroundQueue.Clear();
        currentMain = currentBack = null;
        reConnect = 0;
        isAsked = false;
        closed.Clear();
        foreach (var proxy in forgotten)
        {
            if (proxy == null) continue;
            proxy.Forget();
            RequestFinished?.Invoke(proxy.preOrder);
        }
        TipTools.DisLoading();
    }

    public void Request(bool useLzma, string order, Action<ResponsePackage>? callback, bool showLoading, Action? errCallback, EncoderPack[] arg)
    {
        closed.Remove(order);
        var pack = AddProperty(arg, "version", GameConfig.MAIN_VERSION);
        var (body, again) = (JSON.Dump(pack), JSON.Dump(AddProperty(pack, "retry", true)));
        var command = new HttpProxy(useLzma, GameConfig.HTTP_URL, order, body, again, callback, ChangeState, showLoading, errCallback);
        Enqueue(showLoading ? mainQueue : backgroundQueue, command);
    }

    public static EncoderPack[] AddProperty(EncoderPack[] arg, string name, object value) => [.. arg, new(name, value)];

    /// <summary>
    /// A command that already waits is not asked for twice. Behind the mask that goes by its name, and the first sender alone is
    /// answered: two answers would show one chest twice. In the background only the very same command counts; all its senders hear
    /// the answer, and it goes out last, so that it knows of what was sent in between. Of the guide's progress the newest text goes
    /// out: it holds the older ones.
    /// </summary>
    public static void Enqueue(Queue<HttpProxy> qu, HttpProxy hp)
    {
        var isGuide = hp.preOrder == GameOrders.ChangeGuide;
        var isLine = hp.preOrder is GameOrders.NewChatMsg or GameOrders.NewRoomMsg;
        var older = isLine ? null : qu.FirstOrDefault(IsSame);
        if (older != null)
        {
            if (hp.isMain && !isGuide) return;
            for (var left = qu.Count; left > 0; left--)
                if (qu.Dequeue() is var next && next != older) qu.Enqueue(next);
            hp.AnswerAlso(older);
        }
        qu.Enqueue(hp);

        bool IsSame(HttpProxy waiting) => waiting.preOrder == hp.preOrder && (hp.isMain || isGuide || waiting.preHsp == hp.preHsp);
    }

    /// <summary>Once a frame.</summary>
    public void Update()
    {
        // A battle that begins closes all dialogs, this question too.
        if (isAsked && !TipTools.HasDailog()) ReSend();
        if (currentMain == null)
        {
            if (mainQueue.TryDequeue(out currentMain))
            {
                TipTools.ShowLoading();
                currentMain.Request(currentMain.preOrder, currentMain.preHsp);
            }
            else TipTools.DisLoading();
        }
        if (currentBack == null && backgroundQueue.TryDequeue(out currentBack))
        {
            reConnect = 0;
            currentBack.Request(currentBack.preOrder, currentBack.preHsp);
        }
    }

    public void ChangeState(HttpProxyState st, bool isMain)
    {
        if (isMain) ProcMainHttp(st);
        else ProcBackGroundHttp(st);
    }

    public void ProcMainHttp(HttpProxyState st)
    {
        switch (st)
        {
            case HttpProxyState.COMPLATE: Free(ref currentMain); break;
            case HttpProxyState.TIMEOUT:
                isAsked = true;
                TipTools.Tell(FontDB.WARNING_TITLE, FontDB.SERVER_BUSY, ReSend);
                break;
            case HttpProxyState.STOP: Close(ref currentMain); break;
            // The queue stays busy until the game has restarted.
            case HttpProxyState.ERROR: ShowRestart(ReportError(currentMain!), FontDB.DATA_ERR); break;
        }
    }

    public void ProcBackGroundHttp(HttpProxyState st)
    {
        switch (st)
        {
            case HttpProxyState.COMPLATE: Free(ref currentBack); break;
            case HttpProxyState.TIMEOUT:
                var proxy = currentBack!;
                proxy.errorCallback?.Invoke();
                Outlog.Debug("reconnect = " + ++reConnect);
                if (reConnect < 2)
                {
                    Outlog.Warn("backThread " + proxy.preOrder + " is Timeout!");
                    proxy.Request(proxy.preOrder, proxy.reHsp);
                    break;
                }
                ShowRestart("backThread " + proxy.preOrder + " is timeout", FontDB.SERVER_BUSY);
                Free(ref currentBack);
                break;
            case HttpProxyState.STOP: Close(ref currentBack); break;
            case HttpProxyState.ERROR:
                ShowRestart(ReportError(currentBack!), FontDB.DATA_ERR);
                Free(ref currentBack);
                break;
        }
    }

    void Free(ref HttpProxy? slot)
    {
        var done = slot!;
        slot = null;
        RequestFinished?.Invoke(done.preOrder);
    }

    public void ReSend()
    {
        isAsked = false;
        currentMain?.Request(currentMain.preOrder, currentMain.reHsp);
    }

    /// <summary>The function is closed. Whoever waits for its answer gets an empty one, or would wait for ever.</summary>
    void Close(ref HttpProxy? slot)
    {
        var proxy = slot!;
        closed.Add(proxy.preOrder);
        Free(ref slot);
        TipTools.Tell(FontDB.WARNING_TITLE, FontDB.DIS_MODLE);
        proxy.Answer("null", isTimed: false);
    }

    static void ShowRestart(string report, string text) =>
        TipTools.Tell(FontDB.WARNING_TITLE, GameConfig.DEBUG ? report : text, GameCore.Instance.ReStart, singleMode: true);

    static string ReportError(HttpProxy proxy)
    {
        var report = proxy.preOrder + "=> code =" + (proxy.lastRes?.Status ?? 88888) + " msg = " + proxy.GetErrMsg();
        Outlog.Error(report);
        GameStatistics.LogException(new HttpRequestException(report));
        return report;
    }
}
