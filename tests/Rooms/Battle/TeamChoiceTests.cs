using Tessarn.Game.Battle.Session;
using Tessarn.Harbour;
using Tessarn.Harbour.Battle;
using Tessarn.Shared.Protocol;
using Tessarn.Shared.Protocol.Links;
using Tessarn.Shared.Protocol.Records;
using Xunit;

namespace Tessarn.Tests.Rooms.Battle;

/// <summary>Two mates and an opponent choose what they sail, each over a link of their own.</summary>
public class TeamChoiceTests
{
    const int Destroyer = 2, Cruiser = 1, Battleship = 0, NotBuilt = 5;

    readonly MemoryNetwork network = new(1);
    readonly BattleServer server;
    readonly List<Player> players = [];

    /// <summary>A choice as a team was told of it; −1 for nothing yet.</summary>
    readonly record struct Told(int Ship, int Deck, bool IsFinal);

    sealed class Player
    {
        readonly KVBattleNetworkMT link;
        public readonly List<BattleRecord> Heard = [];

        public Player(TeamChoiceTests test, string account)
        {
            link = new("battle", test.server.Port, test.network);
            link.AddConnectedListener(() => Send(new PB_TN_CS_Login { user_id = account }));
            link.AddHandleMsgListener((_, packet) => { if (Messages.Read(packet) is { } record) Heard.Add(record); });
            link.Connect();
            test.players.Add(this);
        }

        public void Update() => link.Update();
        public void Leave() => link.Disconnect();
        public void Send<T>(T record) where T : BattleRecord => link.SendPacket(NetPacket.Build(record));
        public void Wish(uint ship, uint deck = 0, bool confirms = false) =>
            Send(new PB_TN_PlayerShipSelect { state = confirms ? SHIP_SELECT_STATE.SHIP_SELECT_STATE_CONFIRM : 0, ship_data = new() { ship_id = ship, deck_idx = deck } });

        public IEnumerable<T> All<T>() => Heard.OfType<T>();
        public uint Id => All<PB_TN_SC_PlayerInfo>().First(static p => p.prepare_info is { is_you: true }).player_id;
        public Told Choice(uint of)
        {
            var told = All<PB_TN_PlayerShipSelect>().LastOrDefault(c => c.player_id == of) ?? All<PB_TN_SC_PlayerInfo>().First(p => p.player_id == of).prepare_info!.ship_select;
            return new((int?)told.ship_data?.ship_id ?? -1, (int?)told.ship_data?.deck_idx ?? -1, told.state == SHIP_SELECT_STATE.SHIP_SELECT_STATE_CONFIRM);
        }
        public PB_TN_SC_StaticPlayerInfo? Sails(uint id) => All<PB_TN_SC_PlayerInfo>().LastOrDefault(p => p.player_id == id && p.static_info != null)?.static_info;
    }

    public TeamChoiceTests()
    {
        Tables.Load();
        server = new(0, network, seed: 7);
        CaptainShip[] ships = [new(Battleship, 4, 0, [true]), new(Cruiser, 2, 1, []), new(Destroyer, 3, 0, [])];
        BattleCaptain Captain(string id, int team, int arena) => new(id, team, true, id, "SE", "", 100, 3, arena, false, 10, Destroyer, ships, [new int[10], new int[10]]);
        server.Open(new("b", BattleKind.Normal, 0, 2, 1, [Captain("host", 1, 1), Captain("mate", 1, 0), Captain("foe", 2, 1)]), static _ => Task.CompletedTask);
    }

    /// <summary>The mates that no player steers.</summary>
    static readonly uint[] Robots = [5, 7, 9];

    void Run(double seconds)
    {
        for (var i = 0; i < seconds * 30; i++)
        {
            network.Advance(1000 / 30.0);
            foreach (var player in players) player.Update();
        }
    }

    [Fact]
    public void A_team_sees_what_its_captains_choose_and_sails_with_it()
    {
        var (host, mate, foe) = (new Player(this, "host"), new Player(this, "mate"), new Player(this, "foe"));
        Run(1);
        // The ship of the last battle is proposed; a newcomer is to choose.
        Assert.Equal(new(Destroyer, 0, false), host.Choice(host.Id));
        Assert.Equal(new(-1, -1, false), mate.Choice(mate.Id));

        // Mates see what else each could sail, and his crews.
        Assert.Equal([(3, 2), (3, 2), (0, 0)], players.Select(player => host.All<PB_TN_SC_PlayerInfo>().First(p => p.player_id == player.Id).prepare_info!).Select(static info => (info.ship_datas.Count, info.crew_datas.Count)));

        host.Wish(Battleship, deck: 1);
        Run(0.5);
        Assert.Equal(new(Battleship, 1, false), host.Choice(host.Id));
        var told = mate.All<PB_TN_PlayerShipSelect>().Single(c => c.player_id == host.Id).ship_data!;
        Assert.Equal("4: 1 0 0 0", $"{told.level}: {string.Join(' ', told.parts_lvl)}");
        Assert.Equal(-1, foe.Choice(host.Id).Ship);
        host.Wish(NotBuilt);
        host.Wish(Cruiser, deck: 2);
        Run(0.5);
        Assert.Equal(new(Battleship, 1, false), host.Choice(host.Id));

        host.Wish(Battleship, deck: 1, confirms: true);
        host.Wish(Battleship, deck: 0);
        host.Wish(Cruiser);
        mate.Wish(Cruiser, confirms: true);
        Run(5);
        Assert.Equal(new(Battleship, 0, true), mate.Choice(host.Id));
        Assert.Empty(host.All<PB_TN_SC_StaticGameInfo>());
        foreach (var robot in Robots) Assert.Equal(new(-1, -1, false), host.Choice(robot));
        foe.Wish(Destroyer, confirms: true);
        Run(3);
        foreach (var player in players) Assert.Single(player.All<PB_TN_SC_StaticGameInfo>());
        Assert.Equal(((uint)Battleship, true), (foe.Sails(host.Id)!.ship_data.ship_id, foe.Sails(foe.Id)!.is_first_time));
        // The foe's mate opposite the newcomer takes the newcomer's kind; the others are as strong as the strongest ship that was chosen.
        Assert.Equal((uint)Cruiser, host.Sails(mate.Id + 1)!.ship_data.ship_id);
        foreach (var seat in server.Latest!.Fight.Seats.Where(static s => s.Team == TEAM_TYPE.TEAM_1)) Assert.Equal(new((int)seat.Ship.ship_id, (int)seat.Ship.deck_idx, true), host.Choice(seat.Id));
        Assert.Equal([4, 4, 4], Robots.Select(id => (int)host.Sails(id)!.ship_data.level));
        Assert.Equal(5, server.Latest.Fight.Seats.Where(static s => s.Team == TEAM_TYPE.TEAM_1).Select(static s => s.Choice.ShipId).Distinct().Count());
        // A card that has been confirmed stays as it is.
        foreach (var robot in Robots) Assert.Single(host.All<PB_TN_PlayerShipSelect>(), c => c.player_id == robot);
        Assert.DoesNotContain(foe.All<PB_TN_PlayerShipSelect>(), static c => c.player_id % 2 == 1);
    }

    [Fact]
    public void Who_comes_back_finds_the_choice_and_time_ends_it()
    {
        var host = new Player(this, "host");
        Run(1);
        host.Wish(Cruiser, confirms: true);
        Run(9);
        host.Leave();
        Run(1);
        var back = new Player(this, "host");
        for (var second = 0; second < 17; second++)
        {
            back.Send(new PB_TN_CS_GameplayPing());
            // Orders for a sea that isn't there yet.
            back.Send(new PB_TN_MoveCmdEx());
            back.Send(new PB_TN_CS_StartGame());
            Run(1);
        }
        Assert.Equal(new(Cruiser, 0, true), back.Choice(back.Id));
        var room = Assert.Single(back.All<PB_TN_SC_PrepareGameInfo>());
        Assert.Equal(ROOM_STATE.ROOM_STATE_PREPARE, room.room_state);
        Assert.InRange(room.prepare_frames, 180u, 191u);
        Assert.InRange(back.All<PB_TN_SC_GameplayPong>().Count(), 15, 17);

        Run(4);
        Assert.Equal(((uint)Cruiser, true), (back.Sails(back.Id)!.ship_data.ship_id, back.Sails(back.Id)!.is_first_time));
        // The others never came: they are waited for once more, and then their ships sail as the last time.
        Assert.Contains(back.All<PB_TN_SC_PlayerInfo>(), static p => p.status == PLAYER_STATUS_TYPE.ROBOT_MANAGED_PLAYER_STATUS);
        back.Send(new PB_TN_CS_StartGame());
        Run(65);
        Assert.True(server.Latest!.Fight.Frame > 10);
        Assert.Equal(Destroyer, server.Latest.Fight.Seats.First(static s => s.Captain?.Id == "mate").Choice.ShipId);
    }
}
