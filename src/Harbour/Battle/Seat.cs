using Tessarn.Harbour.Battle.Links;
using Tessarn.Harbour.Battle.Robots;
using Tessarn.Shared.Protocol;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;

namespace Tessarn.Harbour.Battle;

/// <summary>One of the ships of a battle, with whoever commands it.</summary>
sealed class Seat(uint id, TEAM_TYPE team, BattleCaptain? captain, PB_TN_SC_UserData user)
{
    public readonly uint Id = id;
    public readonly TEAM_TYPE Team = team;
    /// <summary>The player whose seat it is; null for a ship that is always steered by the server.</summary>
    public readonly BattleCaptain? Captain = captain;
    public readonly PB_TN_SC_UserData User = user;
    /// <summary>Whose seat it is in the lobby; that may be a computer player, too.</summary>
    public string Account { get; init; } = "";
    public readonly PB_TN_PlayerVoiceChat Voice = new() { player_id = id };
    public readonly Helm Helm = new(id);
    public readonly Tally Tally = new();

    /// <summary>The player's ships, each with the deck that was chosen for it last.</summary>
    public readonly List<CaptainShip> Fleet = [.. captain?.Ships ?? []];
    public bool HasChosen = true, HasConfirmed = true;
    public CaptainShip Choice = null!;
    public PB_TN_SC_ShipData Ship = null!;
    public PB_TN_SC_CrewData Crew = null!;

    public BattleLink? Link;
    /// <summary>The player's game has loaded the battle and follows it.</summary>
    public bool IsThere
    {
        get;
        set
        {
            if (field && !value) doneBefore = (Tally.Kills, Tally.Assists);
            field = value;
        }
    }
    public Recording? Recording;
    /// <summary>Has not been at sea in this battle yet.</summary>
    public bool IsNew = true;

    public PhysicsShipObj Body = null!;
    public Reckoning Reckoning = null!;
    /// <summary>Steers while no player does.</summary>
    public Pilot Pilot = null!;
    public bool IsSteeredByPlayer => IsThere && Link is { IsOpen: true };
    /// <summary>False for a player who came and left.</summary>
    public bool HasStayed => IsNew || Link is { IsOpen: true };
    /// <summary>What a player had done when the computer took over.</summary>
    (int Kills, int Assists) doneBefore;
    /// <summary>What counts for the captain: not what the computer does once he has left.</summary>
    public (int Kills, int Assists) Own => HasStayed ? (Tally.Kills, Tally.Assists) : doneBefore;
    public int DiedAt = -1;

    /// <summary>How many frames the player's orders are under way, by the server's own measure.</summary>
    public int FramesAway => ((Link?.RoundTrip ?? 0) / 2 + Battle.FrameMs / 2) / Battle.FrameMs;

    const int MostWords = 20;
    long second;
    int words;

    /// <summary>Whether the others hear one more word of a player in this second. No hand is quicker, and a flood would drown their games.</summary>
    public bool MaySpeak(long now)
    {
        if (now / 1000 != second) (second, words) = (now / 1000, 0);
        return ++words <= MostWords;
    }

    public void Choose(CaptainShip ship)
    {
        Choice = ship;
        if (Fleet.FindIndex(s => s.ShipId == ship.ShipId) is >= 0 and var known) Fleet[known] = ship;
        Ship = Shipyard.Build(ship);
        Crew = Captain?.Decks.ElementAtOrDefault(ship.Deck) ?? new();
    }

    public void Send<T>(T record) where T : BattleRecord, new() => Send(NetPacket.Build(record));

    public void Send(NetPacket packet)
    {
        Recording?.Keep(packet);
        Deliver(packet);
    }

    /// <summary>Sends without keeping it for a replay: talk and timing belong to the evening, not to the battle.</summary>
    public void Deliver(NetPacket packet) { if (Link is { IsOpen: true }) Link.Send(packet); }

    public PB_TN_PlayerShipSelect Selection() => new()
    {
        player_id = Id, ship_data = HasChosen ? Ship : null,
        state = HasConfirmed ? SHIP_SELECT_STATE.SHIP_SELECT_STATE_CONFIRM : SHIP_SELECT_STATE.SHIP_SELECT_STATE_NONE,
    };

    /// <summary>What the room tells of this seat before the battle. Nobody learns what the enemy will sail.</summary>
    public PB_TN_SC_PreparePlayerInfo Introduce(Seat to)
    {
        var info = new PB_TN_SC_PreparePlayerInfo
        {
            is_you = to == this, team = Team, type = Kind, user_data = User, voice_chat = Voice, ship_select = Selection(),
        };
        if (to.Team != Team)
        {
            info.ship_select.ship_data = null;
            return info;
        }
        if (Captain == null) return info;
        foreach (var ship in Fleet) info.ship_datas.Add(Shipyard.Build(ship));
        info.crew_datas.AddRange(Captain.Decks);
        return info;
    }

    public PB_TN_SC_StaticPlayerInfo Describe(Seat to, bool isFirstTime) => new()
    {
        is_you = to == this, team = Team, type = Kind, is_first_time = isFirstTime, user_data = User, ship_data = Ship, crew_data = Crew,
    };

    PLAYER_TYPE Kind => Captain == null ? PLAYER_TYPE.IS_ROBOT : PLAYER_TYPE.IS_PLAYER;

    /// <summary>What the lobby is told of this seat at the end.</summary>
    public CaptainOutcome Outcome(bool isBest) => new(
        Account, (int)Team, User.nickname, Region: User.country, ClanName: User.legion_name, Own.Kills, Tally.Deaths, Own.Assists,
        IsMvp: isBest && HasStayed, Tally.MvpScore, Choice.ShipId, ShipLevel: Choice.Level, Choice.Deck, Choice.Active,
        Replay: Recording is { HasBegun: true } seen ? seen.ToArray() : null, HasStayed);
}

/// <summary>What a captain has done in a battle.</summary>
sealed class Tally
{
    public int Kills, Deaths, Assists, Streak;
    public float Damage, Capture, Contain, Experience;
    /// <summary>A captain begins at the first level.</summary>
    public const uint FirstExperience = 100;
    public uint ToldExperience = FirstExperience;

    public float MvpScore => Kills * 100 + Assists * 40 + Damage / 400 + Capture + Contain;
}
