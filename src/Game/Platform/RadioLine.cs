/*
 * Keeps a WebSocket open to one team's voice channel and dials again two seconds after each break,
 * until it is disposed or the server answers 403. The constructor starts Stay in the background;
 * for each connection Stay runs Speak, which empties the outgoing queue, beside Listen, which
 * decodes and plays what arrives. In a received message the first byte names the mate and the rest
 * is one Opus packet. Decoders and mixer voices are kept in mates across reconnects and leave the
 * mixer when Stay's loop ends.
 */
using System.Collections.Concurrent;
using System.Net;
using System.Net.WebSockets;
using System.Threading.Channels;
using Concentus;
using Tessarn.Engine.Sound;
using Tessarn.Shared.Protocol;

namespace Tessarn.Game.Platform;

/// <summary>The line to one team: it sends what is said here and plays what the others say. One that breaks is opened again.</summary>
sealed class RadioLine : IDisposable
{
    /// <summary>
    /// Samples in 120 ms, the longest an Opus packet can last; a rate of 48000 would give 5760.
    /// </summary>
    const int LongestSpeech = Speech.Rate * 120 / 1000;
    static readonly TimeSpan untilNextCall = TimeSpan.FromSeconds(2);

    readonly Mixer mixer;
    readonly float volume;
    readonly Action<string> tell;
    readonly ConcurrentDictionary<byte, (IOpusDecoder Decoder, Speech Speech)> mates = new();
    /// <summary>Half a second: later it would only disturb.</summary>
    readonly Channel<byte[]> outgoing = Channel.CreateBounded<byte[]>(new BoundedChannelOptions(25) { FullMode = BoundedChannelFullMode.DropOldest });
    readonly CancellationTokenSource left = new();

    public RadioLine(Uri address, string session, Mixer mixer, float volume, Action<string> tell)
    {
        (this.mixer, this.volume, this.tell) = (mixer, volume, tell);
        var scheme = address.Scheme == Uri.UriSchemeHttps ? Uri.UriSchemeWss : Uri.UriSchemeWs;
        _ = Task.Run(() => Stay(new UriBuilder(address) { Scheme = scheme }.Uri, session));
    }

    /// <summary>Nobody listens, though the line stays open.</summary>
    public volatile bool IsPaused;
    /// <summary>How loud the team sounds at this moment.</summary>
    public float Loudness => mates.Values.Select(static mate => mate.Speech.Loudness).DefaultIfEmpty().Max();

    /// <summary>
    /// Returns at once: when 25 packets wait, the oldest gives way to the new one.
    /// </summary>
    public void Send(byte[] packet) => outgoing.Writer.TryWrite(packet);

    async Task Stay(Uri address, string session)
    {
        while (!left.IsCancellationRequested)
        {
            using var socket = new ClientWebSocket();
            socket.Options.SetRequestHeader("Cookie", session);
            // Without this HttpStatusCode stays unset, and the test for 403 below could not end
            // the loop.
            socket.Options.CollectHttpResponseDetails = true;
            try
            {
                await socket.ConnectAsync(address, left.Token);
                tell("The voice channel is open");
                using var broken = CancellationTokenSource.CreateLinkedTokenSource(left.Token);
                var speaking = Speak(socket, broken.Token);
                // Listen returns on a close, a text message or an oversized one, and throws when
                // the line breaks. Either way Speak is stopped and awaited before the socket is
                // disposed.
                try { await Listen(socket); }
                finally
                {
                    broken.Cancel();
                    await speaking;
                }
                tell("The voice channel has closed");
            }
            catch (WebSocketException fault) { tell("The voice channel is lost: " + fault.Message); }
            catch (OperationCanceledException) { tell("The voice channel is left"); }
            // The battle is over.
            if (socket.HttpStatusCode == HttpStatusCode.Forbidden) break;
            // A cancelled wait doesn't throw here, so the loop ends by its own condition and the
            // voices are still removed.
            await Task.Delay(untilNextCall, left.Token).ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing);
        }
        foreach (var (_, speech) in mates.Values) mixer.Remove(speech);
    }

    async Task Speak(WebSocket socket, CancellationToken broken)
    {
        try
        {
            await foreach (var packet in outgoing.Reader.ReadAllAsync(broken))
                await socket.SendAsync(packet, WebSocketMessageType.Binary, true, broken);
        }
        // Who listens hears of it, too.
        catch (Exception fault) when (fault is WebSocketException or OperationCanceledException) { }
    }

    async Task Listen(WebSocket socket)
    {
        var packet = new byte[1 + VoiceLine.LongestPacket];
        var said = new float[LongestSpeech];
        while (await socket.ReceiveAsync(packet.AsMemory(), left.Token) is { MessageType: WebSocketMessageType.Binary, EndOfMessage: true } part)
        {
            // Packets are still received during a pause, but dropped undecoded, so no backlog
            // plays afterwards.
            if (IsPaused) continue;
            var (decoder, speech) = mates.GetOrAdd(packet[0], Meet);
            try { speech.Add(said.AsSpan(0, decoder.Decode(packet.AsSpan(1, part.Count - 1), said, said.Length))); }
            catch (OpusException) { tell("A mate's packet can't be read"); }
        }
    }

    (IOpusDecoder, Speech) Meet(byte mate)
    {
        // Runs once for each mate, since only Listen adds mates and one Listen runs at a time.
        var speech = new Speech { Volume = volume };
        mixer.Add(speech);
        return (OpusCodecFactory.CreateDecoder(Speech.Rate, 1), speech);
    }

    /// <summary>
    /// Only signals: Stay removes the voices later, on its own task.
    /// </summary>
    public void Dispose() => left.Cancel();
}
