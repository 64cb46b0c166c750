using System.Buffers.Binary;

namespace Tessarn.Shared.Protocol.Links;

/// <summary>
/// Whole messages, once and in order, over datagrams that get lost: KCP, set for a battle (resend early, never
/// slow down). Bytes and milliseconds go in, bytes come out; the caller has the socket and the clock.
/// </summary>
public sealed class Kcp(uint conv, Kcp.Output output)
{
    public delegate void Output(ReadOnlySpan<byte> datagram);

    public const int Mtu = 1400;
    public const int SegmentSize = Mtu - Header;
    public const int Window = 128;

    const int Header = 24;
    const byte Push = 81, Ack = 82, AskWindow = 83, TellWindow = 84;
    const int Interval = 5, ShortestWait = 30, FirstWait = 200;
    /// <summary>
    /// Twenty tries with these waits take 17 seconds. A battle misses its frames after 11, and then tells the
    /// player that UDP is the trouble; the link must not give up before that.
    /// </summary>
    const int LongestWait = 1500, MostSends = 20;
    const int SkipsToResend = 2, MostEarlyResends = 5;
    const int FirstProbe = 7000, LastProbe = 120000;

    sealed class Segment(byte fragment, byte[] data)
    {
        public readonly byte Fragment = fragment;
        public readonly byte[] Data = data;
        public uint ResendAt;
        public int Wait, Sends, Skips;
    }

    readonly Queue<Segment> waiting = new();
    readonly Segment?[] flying = new Segment?[Window];
    uint firstUnacked, nextToSend;

    readonly Segment?[] early = new Segment?[Window];
    readonly Queue<Segment> ready = new();
    uint nextToReceive;

    readonly List<(uint Number, uint SentAt)> acks = [];
    readonly byte[] datagram = new byte[Mtu];
    int filled;

    int remoteWindow = Window;
    int probeWait;
    uint probeAt;
    bool askWindow, tellWindow;

    int roundTrip, variation, wait = FirstWait;
    bool isDue;
    uint dueAt;

    /// <summary>One segment found no answer for so long that the other side must be gone.</summary>
    public bool IsDead { get; private set; }
    /// <summary>Segments that have not gone out once.</summary>
    public int Waiting => waiting.Count;
    /// <summary>Milliseconds until an answer comes; 0 before the first one.</summary>
    public int RoundTrip => roundTrip;
    public bool AllArrived => waiting.Count == 0 && firstUnacked == nextToSend;

    public void Send(ReadOnlySpan<byte> message)
    {
        var count = Math.Max(1, (message.Length + SegmentSize - 1) / SegmentSize);
        if (count >= Window) throw new ArgumentException($"A message of {message.Length} bytes does not fit the window");
        for (var left = count - 1; left >= 0; left--)
        {
            var part = message[..Math.Min(SegmentSize, message.Length)];
            waiting.Enqueue(new((byte)left, part.ToArray()));
            message = message[part.Length..];
        }
        isDue = true;
    }

    /// <summary>Takes a datagram from the other side. What is not of this conversation or broken is left aside.</summary>
    public void Input(ReadOnlySpan<byte> bytes, uint now)
    {
        while (bytes.Length >= Header && BinaryPrimitives.ReadUInt32LittleEndian(bytes) == conv)
        {
            var (command, fragment) = (bytes[4], bytes[5]);
            var window = BinaryPrimitives.ReadUInt16LittleEndian(bytes[6..]);
            var sentAt = BinaryPrimitives.ReadUInt32LittleEndian(bytes[8..]);
            var number = BinaryPrimitives.ReadUInt32LittleEndian(bytes[12..]);
            var arrived = BinaryPrimitives.ReadUInt32LittleEndian(bytes[16..]);
            var length = BinaryPrimitives.ReadUInt32LittleEndian(bytes[20..]);
            bytes = bytes[Header..];
            if (length > bytes.Length || command is < Push or > TellWindow) break;

            isDue = true;
            remoteWindow = window;
            switch (command)
            {
                case Push:
                    Take(number, sentAt, fragment, bytes[..(int)length]);
                    break;
                case Ack when IsFlying(number):
                    if (Since(now, sentAt) >= 0) Measure(Since(now, sentAt));
                    flying[number % Window] = null;
                    // Each acknowledgement counts, not each datagram: one datagram can bring many.
                    for (var earlier = firstUnacked; Since(earlier, number) < 0; earlier++)
                        if (flying[earlier % Window] is { } skipped) skipped.Skips++;
                    break;
                case AskWindow:
                    tellWindow = true;
                    break;
            }
            // Only now: an acknowledgement of what had gone before would say nothing of the way.
            while (firstUnacked != nextToSend && (Since(firstUnacked, arrived) < 0 || flying[firstUnacked % Window] == null))
                flying[firstUnacked++ % Window] = null;
            bytes = bytes[(int)length..];
        }
    }

    bool IsFlying(uint number) => number - firstUnacked < nextToSend - firstUnacked;

    void Take(uint number, uint sentAt, byte fragment, ReadOnlySpan<byte> data)
    {
        if (Since(number, nextToReceive) >= Window || fragment >= Window) return;
        acks.Add((number, sentAt));
        if (Since(number, nextToReceive) < 0) return;
        early[number % Window] ??= new(fragment, data.ToArray());
        Line();
    }

    /// <summary>Moves what has no gap before it to where messages are read from.</summary>
    void Line()
    {
        while (ready.Count < Window && early[nextToReceive % Window] is { } next)
        {
            early[nextToReceive++ % Window] = null;
            ready.Enqueue(next);
        }
    }

    /// <summary>The next whole message, or nothing yet.</summary>
    public byte[]? Receive()
    {
        if (!ready.TryPeek(out var first) || ready.Count <= first.Fragment) return null;
        var wasFull = ready.Count == Window;
        var parts = new byte[first.Fragment + 1][];
        for (var i = 0; i < parts.Length; i++) parts[i] = ready.Dequeue().Data;
        Line();
        if (wasFull) isDue = tellWindow = true;
        if (parts.Length == 1) return parts[0];

        var message = new byte[parts.Sum(part => part.Length)];
        var end = 0;
        foreach (var part in parts)
        {
            part.CopyTo(message, end);
            end += part.Length;
        }
        return message;
    }

    void Measure(int sample)
    {
        if (roundTrip == 0) (roundTrip, variation) = (Math.Max(1, sample), sample / 2);
        else
        {
            variation = (3 * variation + Math.Abs(sample - roundTrip)) / 4;
            roundTrip = Math.Max(1, (7 * roundTrip + sample) / 8);
        }
        wait = Math.Clamp(roundTrip + Math.Max(Interval, 4 * variation), ShortestWait, LongestWait);
    }

    /// <summary>Sends whatever is due. Cheap when nothing is, so it may be called as often as one likes.</summary>
    public void Update(uint now)
    {
        if (!isDue && Since(now, dueAt) < 0) return;
        isDue = false;
        dueAt = now + FirstProbe;

        foreach (var (number, sentAt) in acks) Write(Ack, 0, number, sentAt, []);
        acks.Clear();
        Probe(now);

        while (waiting.Count > 0 && nextToSend - firstUnacked < Math.Min(Window, remoteWindow)) flying[nextToSend++ % Window] = waiting.Dequeue();
        for (var number = firstUnacked; number != nextToSend; number++)
        {
            if (flying[number % Window] is not { } segment) continue;
            if (MustGo(segment, now))
            {
                segment.Skips = 0;
                IsDead |= ++segment.Sends >= MostSends;
                // The other side waits for a segment that was lost once: a second copy keeps it from being lost twice.
                segment.ResendAt = now + (uint)(segment.Sends == 2 ? Interval : segment.Wait);
                Write(Push, segment.Fragment, number, now, segment.Data);
            }
            if (Since(segment.ResendAt, dueAt) < 0) dueAt = segment.ResendAt;
        }
        Flush();
    }

    bool MustGo(Segment segment, uint now)
    {
        if (Since(now, segment.ResendAt) >= 0 && segment.Sends > 0) segment.Wait = Math.Min(segment.Wait * 3 / 2, LongestWait);
        else if (segment.Sends == 0 || segment.Skips >= SkipsToResend && segment.Sends <= MostEarlyResends) segment.Wait = wait;
        else return false;
        return true;
    }

    /// <summary>A closed window is asked about now and then: the word that it is open again may have been lost.</summary>
    void Probe(uint now)
    {
        if (remoteWindow > 0) probeWait = 0;
        else if (probeWait == 0 || Since(now, probeAt) >= 0)
        {
            askWindow = probeWait > 0;
            probeWait = Math.Clamp(probeWait * 3 / 2, FirstProbe, LastProbe);
            probeAt = now + (uint)probeWait;
        }
        if (askWindow) Write(AskWindow, 0, 0, 0, []);
        if (tellWindow) Write(TellWindow, 0, 0, 0, []);
        askWindow = tellWindow = false;
    }

    void Write(byte command, byte fragment, uint number, uint sentAt, byte[] data)
    {
        if (filled + Header + data.Length > Mtu) Flush();
        var room = datagram.AsSpan(filled);
        BinaryPrimitives.WriteUInt32LittleEndian(room, conv);
        room[4] = command;
        room[5] = fragment;
        // Parts of a message that is still coming don't close the window: there is room for as many behind them.
        BinaryPrimitives.WriteUInt16LittleEndian(room[6..], (ushort)(ready.Count < Window ? Window : 0));
        BinaryPrimitives.WriteUInt32LittleEndian(room[8..], sentAt);
        BinaryPrimitives.WriteUInt32LittleEndian(room[12..], number);
        BinaryPrimitives.WriteUInt32LittleEndian(room[16..], nextToReceive);
        BinaryPrimitives.WriteInt32LittleEndian(room[20..], data.Length);
        data.CopyTo(room[Header..]);
        filled += Header + data.Length;
    }

    void Flush()
    {
        if (filled > 0) output(datagram.AsSpan(0, filled));
        filled = 0;
    }

    /// <summary>Clock values and segment numbers run over: only their difference can be compared.</summary>
    static int Since(uint later, uint earlier) => (int)(later - earlier);
}
