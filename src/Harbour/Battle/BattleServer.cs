using System.Collections.Concurrent;
using System.Net;
using Tessarn.Harbour.Battle.Links;
using Tessarn.Shared.Protocol;
using Tessarn.Shared.Protocol.Links;
using Tessarn.Shared.Protocol.Records;

namespace Tessarn.Harbour.Battle;

/// <summary>
/// All battles behind one port. A few watches step them, each battle by one watch alone; on a network that
/// is wound on by hand everything runs in its steps.
/// </summary>
public sealed class BattleServer : IBattleHost, IDisposable
{
    /// <summary>
    /// Links of one machine that have not said whose they are. Each has to be looked after like a player's, but every game that comes into the
    /// lobby leaves one for a minute, and a whole evening may play behind one router.
    /// </summary>
    const int MostStrangers = 600;

    readonly Network network;
    readonly BattleListener listener;
    readonly List<BattleLink> strangers = [];
    readonly Watch[] watches;
    readonly int? seed;
    /// <summary>Where each player was heard last; null where nobody else plays.</summary>
    readonly ConcurrentDictionary<string, IPAddress>? heard;
    int opened;
    volatile bool isOver;

    /// <param name="host">The address on which other machines reach the battles; null keeps them to this one.</param>
    public BattleServer(int port = 0, Network? network = null, int? seed = null, IPAddress? host = null)
    {
        (this.network, this.seed) = (network ?? Network.Default, seed);
        if (host != null) heard = new();
        Codec.Prepare();
        listener = new(port, this.network, host);
        watches = [.. Enumerable.Range(0, Math.Clamp(Environment.ProcessorCount / 2, 1, 4)).Select(_ => new Watch(this))];
        this.network.Repeat(() => { Receive(); return !isOver; });
    }

    public int Port => listener.Port;

    public void Open(BattleOrder order, Func<BattleOutcome, Task> finished)
    {
        var number = Interlocked.Increment(ref opened);
        var battle = new Battle(number, order, finished, seed is { } fixedSeed ? fixedSeed + number : Random.Shared.Next(), network.Awake);
        watches.MinBy(static w => w.Battles.Count)!.Take(battle);
        Latest = battle;
    }

    public bool HasChannel(string account, string channel)
    {
        var newestFirst = watches.SelectMany(static w => w.Battles).OrderByDescending(static b => b.Number);
        return newestFirst.Select(b => b.ChannelOf(account)).FirstOrDefault(static known => known != null) == channel;
    }

    public void Admit(string account, IPAddress from) => heard?[account] = from;

    bool Admits(string account, BattleLink link) => heard == null || heard.TryGetValue(account, out var from) && from.Equals(link.From);

    public bool HasFought(string account) => BattleOf(account)?.HasFought(account) == true;

    /// <summary>The newest one: a player may have left a battle that goes on, and found another one since.</summary>
    Battle? BattleOf(string account) => watches.SelectMany(static w => w.Battles).Where(b => b.Expects(account)).MaxBy(static b => b.Number);

    /// <summary>The battle that was opened last, for whoever wants to compare it with a player's.</summary>
    internal Battle? Latest { get; private set; }

    public void Dispose()
    {
        isOver = true;
        listener.Dispose();
    }

    /// <summary>Greets new links until they say who they are, and answers those who only measure the way.</summary>
    void Receive()
    {
        while (listener.Accept() is { } link)
            if (strangers.Count(s => s.From.Equals(link.From)) < MostStrangers) strangers.Add(link);
            else link.Close();
        for (var i = strangers.Count - 1; i >= 0; i--)
            if (!strangers[i].IsOpen || IsKnown(strangers[i])) strangers.RemoveAt(i);
    }

    bool IsKnown(BattleLink link)
    {
        try
        {
            foreach (var packet in link.Listen())
            {
                switch (Messages.Read(packet))
                {
                    case PB_Ping:
                        link.Send(NetPacket.Build(new PB_Pong()));
                        break;
                    case PB_TN_CS_Login { user_id: var account }:
                        if (Admits(account, link) && BattleOf(account) is { } battle)
                        {
                            battle.Call(account, link);
                            return true;
                        }
                        link.Send(NetPacket.Build(new PB_TN_SC_LoginFailed()));
                        link.Close();
                        return true;
                }
            }
        }
        catch (InvalidDataException) { link.Close(); }
        return false;
    }

    /// <summary>One thread and the battles it steps.</summary>
    sealed class Watch(BattleServer server)
    {
        readonly ConcurrentDictionary<Battle, byte> battles = new();
        int isRunning;

        public ICollection<Battle> Battles => battles.Keys;

        public void Take(Battle battle)
        {
            battles[battle] = 0;
            if (Interlocked.Exchange(ref isRunning, 1) == 0) server.network.Repeat(Pump);
        }

        bool Pump()
        {
            var now = server.network.Awake;
            foreach (var (battle, _) in battles)
            {
                try { battle.Pump(now); }
                catch (Exception fault)
                {
                    // One broken battle must not take the others with it.
                    var reason = $"A battle had to be given up: {fault}";
                    Console.Error.WriteLine(reason);
                    Outlog.Errors?.Invoke(reason);
                    battle.GiveUp(now);
                }
                if (battle.IsGone) battles.TryRemove(battle, out _);
            }
            return !server.isOver;
        }
    }
}
