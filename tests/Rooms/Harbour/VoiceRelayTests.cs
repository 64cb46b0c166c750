using System.Diagnostics;
using System.Net;
using System.Net.WebSockets;
using System.Numerics;
using Tessarn.Engine.Scenes;
using Tessarn.Engine.Sound;
using Tessarn.Game.Platform;
using Tessarn.Harbour;
using Tessarn.Harbour.Battle;
using Tessarn.Shared.Protocol;
using Tessarn.Shared.Protocol.Links;
using Xunit;

namespace Tessarn.Tests.Rooms.Harbour;

public class VoiceRelayTests
{
    const int Whistle = 900, Hum = 400;

    /// <summary>A player's machine: a tone goes into its microphone, and its loudspeaker is listened to.</summary>
    sealed class Machine : Platform, IDisposable
    {
        const int TickMs = 20;
        /// <summary>What the microphone hears of the loudspeaker beside it.</summary>
        const float Echo = 0.4f;
        readonly Mixer mixer = new() { IsHeard = true };
        readonly float[] heard = new float[Mixer.Rate / 5 * 2];
        Action<ReadOnlySpan<float>>? microphone;
        int said;

        public Machine(HarbourServer harbour, Captain captain, string channel, int volume = 100)
        {
            Radio = new(new("", null, SpeakVolume: 100, HearVolume: volume, static _ => { }), this, mixer, () => (harbour.Address, captain.Cookie));
            Radio.Capture(true);
            Assert.False(Listens);
            Radio.Join(channel, "");
            Assert.True(Listens);
        }

        public TeamRadio Radio { get; }
        public bool Listens => microphone != null;
        public (int Pitch, float Loudness) Near { get; set; }

        public override IDisposable Listen(Action<ReadOnlySpan<float>> heard)
        {
            microphone = heard;
            return this;
        }

        public void Dispose() => microphone = null;

        public void Tick()
        {
            var sound = new float[Speech.Rate * TickMs / 1000];
            var now = heard.AsSpan(^(Mixer.Rate * TickMs / 1000 * 2)..);
            for (var i = 0; i < sound.Length; i++, said++)
            {
                var second = (float)(said % Speech.Rate) / Speech.Rate;
                // With a breath in each second: what never pauses is taken for a fan.
                var voice = second < 0.1f ? 0 : Near.Loudness * MathF.Sin(second * MathF.Tau * Near.Pitch);
                sound[i] = voice + Echo * now[now.Length / 2 * i / sound.Length * 2];
            }
            microphone?.Invoke(sound);
            heard.AsSpan(now.Length).CopyTo(heard);
            mixer.Mix(now);
        }

        /// <summary>How loud a pitch has come out of the loudspeaker lately.</summary>
        public double Hears(int pitch)
        {
            var sum = Complex.Zero;
            for (var i = 0; i < heard.Length; i += 2) sum += Complex.FromPolarCoordinates(heard[i], i / 2 * Math.Tau * pitch / Mixer.Rate);
            return sum.Magnitude * 4 / heard.Length;
        }
    }

    [Fact]
    public async Task Mates_hear_each_other_and_nobody_else()
    {
        using var battles = new BattleServer(0, new MemoryNetwork(1));
        await using var harbour = await HarbourServer.Start(new() { Neighbours = false, Battles = battles });
        using var first = await Captain.Aboard(harbour, "first");
        using var second = await Captain.Aboard(harbour, "second");
        using var enemy = await Captain.Aboard(harbour, "enemy");
        battles.Open(new("b17", BattleKind.Custom, 0, 2, 1, [Seat(first, 1), Seat(second, 1), Seat(enemy, 2)]), static _ => Task.CompletedTask);
        Machine speaker = new(harbour, first, "b171"), mate = new(harbour, second, "b171"), other = new(harbour, enemy, "b172");
        Machine[] machines = [speaker, mate, other];
        var channel = new UriBuilder(harbour.Address) { Scheme = "ws", Path = VoiceLine.Path + "b171" }.Uri;

        speaker.Near = (Whistle, 0.3f);
        // Who has more to say than fits into a second is heard to the end.
        var ticks = 0;
        Assert.True(PlayUntil(machines, () => ++ticks > 120 && mate.Hears(Whistle) > 0.2));
        Assert.All([speaker, other], static machine => Assert.Equal(0, machine.Hears(Whistle), 0.001));

        // Who has said his word isn't heard breathing.
        speaker.Near = (Hum, 0.0025f);
        var quiet = 0;
        Assert.True(PlayUntil(machines, () => (quiet = mate.Hears(Whistle) + mate.Hears(Hum) < 0.0005 ? quiet + 1 : 0) > 60));
        (speaker.Near, mate.Near) = (default, (Hum, 0.1f));
        Assert.True(PlayUntil(machines, () => speaker.Hears(Hum) > 0.05));

        speaker.Near = (Whistle, 0.3f);
        Assert.True(PlayUntil(machines, () => mate.Hears(Whistle) > 0.2));
        // Whoever puts his game aside hears nobody meanwhile, and his mates again when he is back.
        mate.Radio.Pause();
        Assert.True(PlayUntil(machines, () => mate.Hears(Whistle) < 0.001));
        mate.Radio.Resume();
        Assert.True(PlayUntil(machines, () => mate.Hears(Whistle) > 0.2));
        // A line that was lost is opened again, which ends the one that took its place.
        using (var next = Line(second))
        {
            await next.ConnectAsync(channel, default);
            try
            {
                while ((await next.ReceiveAsync(new byte[2000], default).WaitAsync(TimeSpan.FromSeconds(30))).MessageType != WebSocketMessageType.Close) { }
            }
            catch (WebSocketException) { }
        }
        battles.Open(new("b18", BattleKind.Custom, 0, 2, 1, [Seat(first, 1)]), static _ => Task.CompletedTask);
        Assert.True(PlayUntil(machines, () => mate.Hears(Whistle) < 0.001));

        // Whoever puts his game aside isn't listened to meanwhile.
        foreach (var (change, listens) in new (Action, bool)[] { (mate.Radio.Pause, false), (mate.Radio.Resume, true), (() => mate.Radio.Capture(false), false) })
        {
            change();
            Assert.Equal(listens, mate.Listens);
        }
        using var stranger = Line(enemy);
        await Assert.ThrowsAsync<WebSocketException>(() => stranger.ConnectAsync(channel, default));
        Assert.Equal(HttpStatusCode.Forbidden, stranger.HttpStatusCode);
        foreach (var machine in machines) machine.Radio.Leave();
        // In the lobby nobody is listened to.
        Assert.DoesNotContain(machines, static machine => machine.Listens);

        static ClientWebSocket Line(Captain captain)
        {
            var line = new ClientWebSocket();
            line.Options.SetRequestHeader("Cookie", captain.Cookie);
            line.Options.CollectHttpResponseDetails = true;
            return line;
        }
    }

    static bool PlayUntil(Machine[] machines, Func<bool> condition)
    {
        // Ever slower: a machine with much else to do brings what is said in time, too.
        for (var watch = Stopwatch.StartNew(); watch.Elapsed.TotalMinutes < 1; Thread.Sleep(19 + watch.Elapsed.Seconds))
        {
            foreach (var machine in machines) machine.Tick();
            if (condition()) return true;
        }
        return false;
    }

    [Fact]
    public async Task Friends_in_their_first_league_who_press_within_three_seconds_hear_each_other()
    {
        using var battles = new BattleServer(0, new MemoryNetwork(1));
        await using var harbour = await HarbourServer.Start(new() { Neighbours = false, Host = IPAddress.Loopback, Battles = battles });
        var friends = new List<Captain>();
        foreach (var device in new[] { "first", "second", "third" })
        {
            friends.Add(await Captain.Aboard(harbour, device));
            harbour.Grant(friends[^1], static p => (p.level, p.arena) = (3, 1));
        }
        foreach (var (friend, seconds) in friends.Zip([1, 2, 4]))
        {
            await friend.Search();
            Assert.Equal("WAIT", (await friend.Do("pollingMatch")).Text("serverUrl"));
            harbour.World.ClockOffset += seconds;
        }
        foreach (var friend in friends) Assert.Equal($"127.0.0.1:{battles.Port}", (await friend.Do("pollingMatch")).Text("serverUrl"));

        // Turned down so far that two can talk at once: the third understands both.
        Machine[] machines = [.. friends.Select(friend => new Machine(harbour, friend, battles.Latest!.ChannelOf(friend.Id)!, volume: 25))];
        machines[0].Near = (Whistle, 0.3f);
        Assert.True(PlayUntil(machines, () => machines[1].Hears(Whistle) > 0.055 && machines[2].Hears(Whistle) > 0.055));
        machines[1].Near = (Hum, 0.3f);
        Assert.True(PlayUntil(machines, () => machines[2].Hears(Whistle) > 0.055 && machines[2].Hears(Hum) > 0.055));
        foreach (var machine in machines) machine.Radio.Leave();
        foreach (var friend in friends) friend.Dispose();
    }

    /// <summary>Each packet has its speaker's number in front, by which a game keeps two who talk at once apart.</summary>
    [Fact]
    public async Task Two_who_talk_at_once_are_told_apart()
    {
        using var battles = new BattleServer(0, new MemoryNetwork(1));
        await using var harbour = await HarbourServer.Start(new() { Neighbours = false, Battles = battles });
        using Captain a = await Captain.Aboard(harbour, "a"), b = await Captain.Aboard(harbour, "b");
        using Captain c = await Captain.Aboard(harbour, "c"), d = await Captain.Aboard(harbour, "d");
        battles.Open(new("b17", BattleKind.Custom, 0, 2, 1, [Seat(a, 1), Seat(b, 1), Seat(c, 1), Seat(d, 1)]), static _ => Task.CompletedTask);
        using ClientWebSocket listener = await Call(a), first = await Call(b), second = await Call(c);
        var (speakers, packet) = (new Dictionary<byte, byte>(), new byte[2]);
        while (speakers.Count < 2)
        {
            var hearing = listener.ReceiveAsync(packet, default);
            // His own line may not stand yet.
            do
            {
                await first.SendAsync(new byte[] { 1 }, WebSocketMessageType.Binary, true, default);
                await second.SendAsync(new byte[] { 2 }, WebSocketMessageType.Binary, true, default);
            }
            while (await Task.WhenAny(hearing, Task.Delay(50)) != hearing);
            speakers[packet[1]] = packet[0];
        }
        Assert.NotEqual(speakers[1], speakers[2]);
        // All that somebody says in a second comes over.
        using var talker = await Call(d);
        for (byte word = 10; word < 60; word++)
        {
            await talker.SendAsync(new[] { word }, WebSocketMessageType.Binary, true, default);
            do
            {
                var hearing = listener.ReceiveAsync(packet, default);
                Assert.True(await Task.WhenAny(hearing, Task.Delay(TimeSpan.FromSeconds(30))) == hearing, $"Word {word} is lost");
            }
            while (packet[1] != word);
        }

        async Task<ClientWebSocket> Call(Captain captain)
        {
            var line = new ClientWebSocket();
            line.Options.SetRequestHeader("Cookie", captain.Cookie);
            await line.ConnectAsync(new UriBuilder(harbour.Address) { Scheme = "ws", Path = VoiceLine.Path + "b171" }.Uri, default);
            return line;
        }
    }

    [Fact]
    public async Task However_often_somebody_calls_he_has_one_line()
    {
        using var battles = new BattleServer(0, new MemoryNetwork(1));
        await using var harbour = await HarbourServer.Start(new() { Neighbours = false, Battles = battles });
        using var caller = await Captain.Aboard(harbour, "caller");
        battles.Open(new("b17", BattleKind.Custom, 0, 2, 1, [Seat(caller, 1)]), static _ => Task.CompletedTask);
        var lines = Enumerable.Range(0, 400).Select(_ => Task.Run(Call)).ToList();
        while (lines.Count > 1) lines.Remove(await Task.WhenAny(lines).WaitAsync(TimeSpan.FromSeconds(30)));
        Assert.False(lines[0].IsCompleted);

        async Task Call()
        {
            using var line = new ClientWebSocket();
            line.Options.SetRequestHeader("Cookie", caller.Cookie);
            // The next call ends this one, perhaps before it has begun.
            try
            {
                await line.ConnectAsync(new UriBuilder(harbour.Address) { Scheme = "ws", Path = VoiceLine.Path + "b171" }.Uri, default);
                await line.ReceiveAsync(new byte[2], default);
            }
            catch (WebSocketException) { }
        }
    }

    static BattleCaptain Seat(Captain captain, int team) => Battle.FightTest.Captain(captain.Id, new(Battle.FightTest.Destroyer, 3, 0, [])) with { Team = team, Choose = true };
}
