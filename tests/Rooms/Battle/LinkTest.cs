using Tessarn.Game.Battle.Session;
using Tessarn.Harbour.Battle;
using Tessarn.Shared.Protocol;
using Tessarn.Shared.Protocol.Links;
using Tessarn.Shared.Protocol.Records;
using static Tessarn.Tests.Rooms.Battle.FightTest;

namespace Tessarn.Tests.Rooms.Battle;

/// <summary>Captains of both sides in one battle, each over a link of their own.</summary>
public abstract class LinkTest : IDisposable
{
    readonly MemoryNetwork network = new(1);
    protected readonly BattleServer server;
    protected readonly List<Player> players = [];
    protected BattleOutcome? outcome;

    protected LinkTest(bool chooses, params (string Id, int Team, int Arena)[] captains)
    {
        server = new(0, network, seed: 7);
        CaptainShip[] ships = [new(Battleship, 4, 0, [true]), new(Cruiser, 2, 1, []), new(Destroyer, 3, 0, [])];
        PB_TN_SC_CrewData[] decks = [new(), new() { gun_reload = 1, speed = 10 }];
        var seats = captains.Select(it => FightTest.Captain(it.Id, ships[^1]) with
        {
            Team = it.Team, Choose = chooses, Name = it.Id, ClanName = "Gulls", Arena = it.Arena, Ships = ships, Decks = decks,
        });
        server.Open(Order(Deathmatch, [.. seats]), it => Task.FromResult(outcome = it));
    }

    /// <summary>A choice as a team was told of it; −1 for nothing yet.</summary>
    protected readonly record struct Told(int Ship, int Deck, bool IsFinal);

    protected sealed class Player
    {
        readonly KVBattleNetworkMT link;
        public readonly List<BattleRecord> Heard = [];
        /// <summary>The same as it came.</summary>
        public readonly List<byte[]> Frames = [];

        public Player(LinkTest test, string account)
        {
            link = new("battle", test.server.Port, test.network);
            link.AddConnectedListener(() => Send(new PB_TN_CS_Login { user_id = account }));
            link.AddHandleMsgListener((_, packet) =>
            {
                if (Messages.Read(packet) is not { } record) return;
                Heard.Add(record);
                Frames.Add(packet._bytes);
            });
            link.Connect();
            test.players.Add(this);
        }

        public void Update() => link.Update();
        public void Leave() => link.Disconnect();
        public void Send<T>(T record) where T : BattleRecord, new() => link.SendPacket(NetPacket.Build(record));
        public void Wish(uint ship, uint deck = 0, bool confirms = false) =>
            Send(new PB_TN_PlayerShipSelect
            {
                state = confirms ? SHIP_SELECT_STATE.SHIP_SELECT_STATE_CONFIRM : 0, ship_data = new() { ship_id = ship, deck_idx = deck },
            });

        public IEnumerable<T> All<T>() => Heard.OfType<T>();
        /// <summary>What was said of a player before the battle.</summary>
        public PB_TN_SC_PreparePlayerInfo Introduction(uint of) => All<PB_TN_SC_PlayerInfo>().First(player => player.player_id == of).prepare_info!;
        public uint Id => All<PB_TN_SC_PlayerInfo>().First(static p => p.prepare_info is { is_you: true }).player_id;
        public Told Choice(uint of)
        {
            var told = All<PB_TN_PlayerShipSelect>().LastOrDefault(c => c.player_id == of) ?? Introduction(of).ship_select;
            return new((int?)told.ship_data?.ship_id ?? -1, (int?)told.ship_data?.deck_idx ?? -1, told.state == SHIP_SELECT_STATE.SHIP_SELECT_STATE_CONFIRM);
        }
        public PB_TN_SC_StaticPlayerInfo? Sails(uint id) => All<PB_TN_SC_PlayerInfo>().LastOrDefault(p => p.player_id == id && p.static_info != null)?.static_info;
    }

    protected void Run(double seconds)
    {
        for (var i = 0; i < seconds * 30; i++)
        {
            network.Advance(1000 / 30.0);
            foreach (var player in players) player.Update();
        }
    }

    public void Dispose() => server.Dispose();
}
