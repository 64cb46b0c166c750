using System.Collections.Concurrent;
using System.Security.Cryptography;
using System.Text.Json;

namespace Tessarn.Harbour.Push;

/// <summary>
/// The server end of the push channel: Socket.IO events over polling or a web socket. The cookie of the login says who a client
/// is; a name that it sends counts for nothing.
/// </summary>
public sealed class PushHub : IPushChannel, IDisposable
{
    internal const int MaxPayload = 1_000_000;
    const int MostOfPlayer = 20;
    static readonly TimeSpan pingInterval = TimeSpan.FromSeconds(25), pingTimeout = TimeSpan.FromSeconds(20);

    readonly ConcurrentDictionary<string, PushConnection> connections = new();
    readonly TimeProvider time;
    readonly ITimer heartbeat;

    public PushHub(TimeProvider? time = null)
    {
        this.time = time ?? TimeProvider.System;
        heartbeat = this.time.CreateTimer(_ => Beat(), null, pingInterval, pingInterval);
    }

    /// <summary>A player came to his clan, left it or closed his game.</summary>
    public event Action<string>? ClanPresence;
    /// <summary>A player's line stands, perhaps again: what was pushed before is lost.</summary>
    public event Action<string>? Connected;

    public bool IsOnline(string account) => connections.Any(c => c.Value.IsConnected && c.Value.Account == account);

    public void Push(IReadOnlySet<string> accounts, string name, object? argument)
    {
        string? packet = null;
        // Without a list of them all, which would be made for each event.
        foreach (var (_, connection) in connections)
            if (connection is { IsConnected: true, Account: { } account } && accounts.Contains(account))
                connection.Send(packet ??= argument == null ? $"42[{JSON.Dump(name)}]" : $"42[{JSON.Dump(name)},{JSON.Dump(argument, skipNull: true)}]");
    }

    /// <param name="account">The player behind the request's cookie.</param>
    public async Task Serve(HttpContext context, string? account)
    {
        var query = context.Request.Query;
        var sid = query["sid"].ToString();
        PushConnection? connection = null;
        if (query["EIO"] != "4" || (sid != "" && !connections.TryGetValue(sid, out connection)))
        {
            context.Response.StatusCode = StatusCodes.Status400BadRequest;
            return;
        }
        var isNew = connection == null;
        if (isNew) connection = Open(account, canUpgrade: !context.WebSockets.IsWebSocketRequest);

        if (context.WebSockets.IsWebSocketRequest)
        {
            using var socket = await context.WebSockets.AcceptWebSocketAsync();
            await connection!.Carry(socket, upgrade: !isNew, Handle);
            Drop(connection);
        }
        else if (HttpMethods.IsPost(context.Request.Method))
        {
            if (context.Request.ContentLength is null or > MaxPayload)
            {
                context.Response.StatusCode = StatusCodes.Status413PayloadTooLarge;
                return;
            }
            using var reader = new StreamReader(context.Request.Body);
            connection!.Receive(await reader.ReadToEndAsync(), Handle);
            context.Response.ContentType = "text/html";
            await context.Response.WriteAsync("ok");
        }
        else if (await connection!.Poll(context.RequestAborted) is { } packets)
        {
            context.Response.ContentType = "text/plain; charset=UTF-8";
            await context.Response.WriteAsync(packets);
        }
        else context.Response.StatusCode = StatusCodes.Status400BadRequest;
    }

    public void Dispose()
    {
        heartbeat.Dispose();
        foreach (var connection in connections.Values) connection.Close();
    }

    PushConnection Open(string? account, bool canUpgrade)
    {
        // Who calls again has left the older lines. All strangers together count as one player.
        var newestFirst = connections.Values.Where(c => c.Account == account).OrderByDescending(static c => c.LastHeard);
        foreach (var left in newestFirst.Skip(MostOfPlayer - 1)) Drop(left);
        var connection = new PushConnection(Convert.ToHexStringLower(RandomNumberGenerator.GetBytes(10)), account, time);
        connections[connection.Sid] = connection;
        connection.Send("0" + JSON.Dump(new Dictionary<string, object>
        {
            ["sid"] = connection.Sid,
            ["upgrades"] = canUpgrade ? new[] { "websocket" } : [],
            ["pingInterval"] = (int)pingInterval.TotalMilliseconds,
            ["pingTimeout"] = (int)pingTimeout.TotalMilliseconds,
            ["maxPayload"] = MaxPayload,
        }));
        return connection;
    }

    void Handle(PushConnection connection, string packet)
    {
        if (packet.StartsWith("40", StringComparison.Ordinal))
        {
            // Before the answer: what the game fetches once it is connected and what it is told from then on leave no gap.
            connection.IsConnected = true;
            connection.Send($"40{{\"sid\":\"{connection.Sid}\"}}");
            if (connection.Account is { } account) Connected?.Invoke(account);
        }
        else if (packet.StartsWith("42", StringComparison.Ordinal)) Event(connection, packet);
        else if (packet is "1" or "41") Drop(connection);
    }

    void Event(PushConnection connection, string packet)
    {
        Variant[] items;
        try
        {
            items = [.. JSON.Load(packet[packet.IndexOf('[')..]).Items];
        }
        catch (Exception e) when (e is JsonException or ArgumentOutOfRangeException)
        {
            Drop(connection);
            return;
        }
        if (connection.Account is not { } account || items.Length == 0) return;
        if (items[0].ToString() is GameOrders.CheckIn or GameOrders.CheckOut) ClanPresence?.Invoke(account);
    }

    void Drop(PushConnection connection)
    {
        connection.Close();
        if (connections.TryRemove(connection.Sid, out _) && connection.Account is { } account) ClanPresence?.Invoke(account);
    }

    void Beat()
    {
        foreach (var connection in connections.Values)
            if (connection.IsClosed || time.GetElapsedTime(connection.LastHeard) > pingInterval + pingTimeout) Drop(connection);
            else connection.Send("2");
    }
}
