using System.Text;
using System.Text.RegularExpressions;
using Tessarn.Engine.Http;
using Tessarn.Game.Flow;

namespace Tessarn.Game.Lobby.Requests;

public enum HttpProxyState { WAIT, PROCESS, TIMEOUT, COMPLATE, STOP, ERROR }

/// <summary>One command on its way to a server, with all that is needed to send it again.</summary>
public sealed partial class HttpProxy(bool lzma, string url, string order, string obj, string robj,
    Action<ResponsePackage>? callback, Action<HttpProxyState, bool> cstate, bool main, Action? err)
{
    /// <summary>Seconds.</summary>
    public const int HTTP_TIMEOUT = 15;

    public readonly bool useLZMA = lzma, isMain = main;
    public readonly string preUrl = url, preOrder = order, preHsp = obj, reHsp = robj;
    public Action<ResponsePackage>? preCallBack { get; private set; } = callback;
    public readonly Action<HttpProxyState, bool> changeState = cstate;
    /// <summary>Runs when a background command gets no answer in time. Nobody asks for that now.</summary>
    public Action? errorCallback { get; private set; } = err;
    /// <summary>The answer that ended in an error by its status.</summary>
    public HttpResponse? lastRes;
    /// <summary>
    /// The question goes to a service beside the lobby, about a person:
    /// nothing of it is logged, and the reply need not tell the time.
    /// </summary>
    public bool IsPrivate { get; init; }
    /// <summary>The same for every resend: an equal command that was sent before is another one.</summary>
    readonly string key = Guid.NewGuid().ToString("N");
    HttpRequest? request;
    bool isForgotten;

    public void Request(string order, string body)
    {
        if (GameConfig.DEBUG && !IsPrivate) Outlog.Debug("sendObj:[" + preUrl + order + "]-->" + Masked(body) + " localTs -> " + GameTime.getTime());
        request = new HttpRequest(preUrl + order, OnRequestFinished)
        {
            Body = Encoding.UTF8.GetBytes(body),
            ContentType = "application/json; charset=UTF-8",
            Timeout = TimeSpan.FromSeconds(HTTP_TIMEOUT),
            Header = (LobbyCommand.KeyHeader, key),
        }.Send();
    }

    /// <summary>Whoever waits for another command's answer gets this one's.</summary>
    public void AnswerAlso(HttpProxy other)
    {
        preCallBack = other.preCallBack + preCallBack;
        errorCallback = other.errorCallback + errorCallback;
    }

    /// <summary>Nobody waits for the answer any more.</summary>
    public void Forget()
    {
        isForgotten = true;
        request?.Abort();
    }

    /// <summary>Holds the game until the request is through, for whoever can't come back for the answer.</summary>
    public void Wait(TimeSpan longest) => request?.Wait(longest);

    void OnRequestFinished(HttpRequest finished)
    {
        if (isForgotten || finished != request) return;
        switch (finished.Response)
        {
            case null: Report(HttpProxyState.TIMEOUT); break;
            case { Status: 404 }: Report(HttpProxyState.STOP); break;
            // A busy server answers with 503 and a whole reply.
            case { Status: 200 or 503 } answer: ProResquest(answer.Data); break;
            default:
                lastRes = finished.Response;
                Report(HttpProxyState.ERROR);
                break;
        }
    }

    void ProResquest(byte[] data)
    {
        if (useLZMA)
        {
            if (SecureTools.DecompressFileLZMA(data) is not { } unpacked)
            {
                Outlog.Debug(preOrder + " => LZMA Decompress ERROR =");
                Report(HttpProxyState.ERROR);
                return;
            }
            data = unpacked;
        }
        // The queue is free before any code of the reply runs: that code may send again.
        Report(HttpProxyState.COMPLATE);
        var text = Encoding.UTF8.GetString(data);
        if (GameConfig.DEBUG && !IsPrivate) Outlog.Debug("recvObj:[" + preOrder + "]-->" + Masked(text) + " localTs -> " + GameTime.getTime());
        Answer(text, isTimed: !IsPrivate);
    }

    public void Answer(string text, bool isTimed)
    {
        try { preCallBack?.Invoke(new ResponsePackage(preOrder, text, isTimed)); }
        catch (Exception fault)
        {
            // Whoever sent the command may wait for ever.
            GameCore.Instance.ShowFault(fault);
            throw;
        }
    }

    /// <summary>Whoever reads an id or a code in a log could sign in with it.</summary>
    static string Masked(string json) => Secrets.Replace(json, "\"***\"");

    [GeneratedRegex(@"(?<=""(?:udId|adId|gcId|openId|unionId|saId|gc_\w+|password|link_code|giftCode)"":)""(?:[^""\\]|\\.)*""")]
    private static partial Regex Secrets { get; }

    void Report(HttpProxyState state) => changeState(state, isMain);

    public string GetErrMsg() => lastRes?.Text ?? "lastRes is null";
}
