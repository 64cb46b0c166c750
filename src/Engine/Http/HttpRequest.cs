using System.Net;
using System.Text;

namespace Tessarn.Engine.Http;

public enum HttpState { Ready, Processing, Finished, Error, Aborted, ConnectionTimedOut, TimedOut }

/// <summary>What a server answered, whatever its status.</summary>
public sealed record HttpResponse(int Status, byte[] Data)
{
    public bool IsSuccess => Status is >= 200 and < 300;
    public string Text => Encoding.UTF8.GetString(Data);
}

/// <summary>
/// One request to a web server. Its state only changes on the main thread, at the frame's point for completions.
/// Cookies are kept for the whole run; answers are never cached.
/// </summary>
public sealed class HttpRequest(string url, Action<HttpRequest>? finished = null)
{
    /// <summary>Far above every answer. One without an end would fill the memory.</summary>
    const int LongestAnswer = 64 << 20;

    static readonly CookieContainer cookies = new();
    static readonly HttpClient client = new(new SocketsHttpHandler
    {
        ConnectTimeout = TimeSpan.FromSeconds(20),
        // Whoever plugs in a cable has another address from then on, and would go on asking from the old one.
        PooledConnectionLifetime = TimeSpan.FromSeconds(1),
        AutomaticDecompression = DecompressionMethods.All,
        CookieContainer = cookies,
    })
    { Timeout = System.Threading.Timeout.InfiniteTimeSpan, MaxResponseContentBufferSize = LongestAnswer };

    readonly CancellationTokenSource abort = new();
    Task? exchange;

    /// <summary>From sending to the last byte.</summary>
    public TimeSpan Timeout { get; init; } = TimeSpan.FromSeconds(60);
    /// <summary>With a body the request is a POST.</summary>
    public byte[]? Body { get; init; }
    public string ContentType { get; init; } = "application/octet-stream";
    public (string Name, string Value)? Header { get; init; }
    public HttpState State { get; private set; }
    /// <summary>Null unless the request is <see cref="HttpState.Finished"/>.</summary>
    public HttpResponse? Response { get; private set; }

    /// <summary>The cookies for an address, as a header: other connections to the same server prove by them who they are.</summary>
    public static string CookiesFor(Uri address) => cookies.GetCookieHeader(address);

    public HttpRequest Send()
    {
        if (State != HttpState.Ready) throw new InvalidOperationException("A request is sent once");
        State = HttpState.Processing;
        var completions = Stage.Current.Completions;
        var work = completions.Begin();
        exchange = Task.Run(async () =>
        {
            var (state, response) = await Exchange();
            completions.Post(() =>
            {
                if (State == HttpState.Processing) (State, Response) = (state, response);
                finished?.Invoke(this);
            });
            work.Dispose();
        });
        return this;
    }

    /// <summary>Blocks until the answer is here. Only for a game that ends: it draws nothing meanwhile.</summary>
    public void Wait(TimeSpan longest) => exchange?.Wait(longest);

    /// <summary>Gives the request up; it still reports its end.</summary>
    public void Abort()
    {
        if (State != HttpState.Processing) return;
        State = HttpState.Aborted;
        abort.Cancel();
    }

    async Task<(HttpState, HttpResponse?)> Exchange()
    {
        using var patience = CancellationTokenSource.CreateLinkedTokenSource(abort.Token);
        patience.CancelAfter(Timeout);
        try
        {
            using var message = new HttpRequestMessage(Body == null ? HttpMethod.Get : HttpMethod.Post, url);
            if (Body != null)
            {
                message.Content = new ByteArrayContent(Body);
                message.Content.Headers.TryAddWithoutValidation("Content-Type", ContentType);
            }
            if (Header is { } header) message.Headers.Add(header.Name, header.Value);
            using var answer = await client.SendAsync(message, patience.Token);
            return (HttpState.Finished, new((int)answer.StatusCode, await answer.Content.ReadAsByteArrayAsync(patience.Token)));
        }
        catch (OperationCanceledException)
        {
            // The client cancels by itself when no connection comes about in time.
            var reason = abort.IsCancellationRequested ? HttpState.Aborted
                : patience.IsCancellationRequested ? HttpState.TimedOut : HttpState.ConnectionTimedOut;
            return (reason, null);
        }
        catch (Exception)
        {
            return (HttpState.Error, null);
        }
    }
}
