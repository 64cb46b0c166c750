using System.Text.Json;
using SocketIOClient;
using SocketIOClient.Transport;
using Tessarn.Engine.Http;

namespace Tessarn.Game.Lobby.Requests;

/// <summary>A connection for named events both ways. It calls again whenever it isn't up, and speaks on the main thread only.</summary>
public sealed class BestSocket(Uri address)
{
    /// <summary>Seconds between two calls.</summary>
    const double ShortestPause = 1, LongestPause = 5;

    readonly string cookies = HttpRequest.CookiesFor(address);
    readonly Completions completions = Stage.Current.Completions;
    readonly CancellationTokenSource closed = new();
    /// <summary>The line that is up.</summary>
    volatile SocketIO? line;
    Task sending = Task.CompletedTask;

    /// <summary>A call that hasn't been put through by then is given up.</summary>
    public TimeSpan LongestCall { get; init; } = TimeSpan.FromSeconds(20);
    /// <summary>A line on which nothing has come for so long is dead: the servers speak every 25 seconds.</summary>
    public TimeSpan LongestSilence { get; init; } = TimeSpan.FromSeconds(45);

    public void ConnectServer(Action open, Action error, Action<BatAction> revMsg)
    {
        // A driven clock waits for the first call, though not for servers that are away.
        var firstCall = completions.Begin();
        closed.Token.Register(firstCall.Dispose);
        _ = Task.Run(async () =>
        {
            var pause = ShortestPause;
            while (!closed.IsCancellationRequested)
            {
                await Call(Connected, revMsg).ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing);
                if (line != null) pause = ShortestPause;
                line = null;
                Later(error);
                firstCall.Dispose();
                // Servers that come back aren't called by all games at once.
                await Task.Delay(TimeSpan.FromSeconds(pause * (0.5 + Random.Shared.NextDouble())), closed.Token);
                pause = Math.Min(2 * pause, LongestPause);
            }
        });

        void Connected()
        {
            Later(open);
            firstCall.Dispose();
        }
    }

    /// <summary>Calls once and stays on the line until it is lost. That always ends in an exception.</summary>
    async Task Call(Action open, Action<BatAction> revMsg)
    {
        using var lost = CancellationTokenSource.CreateLinkedTokenSource(closed.Token);
        lost.CancelAfter(LongestCall);
        var options = new SocketIOOptions
        {
            Path = address.AbsolutePath.TrimEnd('/'),
            Transport = TransportProtocol.WebSocket,
            ExtraHeaders = cookies.Length > 0 ? new() { ["Cookie"] = cookies } : null,
            // It would only call again if the line had been up.
            Reconnection = false,
            ConnectionTimeout = LongestCall,
        };
        using var socket = new SystemNetWebSocketsClientWebSocket(options.EIO);
        // The manager says nothing of a line that ends before it is up.
        socket.TextObservable.Subscribe(static _ => { }, _ => lost.Cancel());
        var manager = new SocketIO(new Uri(address, "/"), options) { ClientWebSocketProvider = () => socket };
        manager.OnConnected += (_, _) =>
        {
            lost.CancelAfter(LongestSilence);
            line = manager;
            open();
        };
        manager.OnPing += (_, _) => lost.CancelAfter(LongestSilence);
        manager.OnAny((name, reply) =>
        {
            var action = new BatAction(name, reply.Count > 0 ? new Variant(reply.GetValue<JsonElement>().Clone()) : null);
            Later(() => revMsg(action));
        });
        await manager.ConnectAsync();
        await Task.Delay(Timeout.Infinite, lost.Token);
    }

    void Later(Action action) => completions.Post(() => { if (!closed.IsCancellationRequested) action(); });

    public bool IsOpen() => line != null;

    /// <summary>Events leave in the order in which they were sent.</summary>
    public void SendMsg(string order, object s) => sending = sending.ContinueWith(async _ =>
    {
        try { if (line is { } up) await up.EmitAsync(order, s); }
        catch (Exception fault) { Outlog.Debug("ChatSocket send Msg ERROR..." + fault.Message); }
    }, TaskScheduler.Default).Unwrap();

    public void Close() => closed.Cancel();
}
