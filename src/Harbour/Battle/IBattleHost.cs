using System.Net;
using Tessarn.Shared.Protocol.Records;

namespace Tessarn.Harbour.Battle;

/// <summary>The battle servers, as the lobby sees them.</summary>
public interface IBattleHost
{
    /// <summary>Where battles are fought and the game's latency test is answered, on the machine of the lobby.</summary>
    int Port { get; }

    /// <summary>Opens a battle and holds its seats. Empty seats are for the battle host to fill with computer-steered ships.</summary>
    /// <param name="finished">
    /// Called once, on any thread, and never waited for there. Clients learn that the battle is over once its task is complete.
    /// </param>
    void Open(BattleOrder order, Func<BattleOutcome, Task> finished);

    /// <summary>
    /// Lets the machine in on which a player's game runs. Where others play too, a seat opens to no other: its owner's id is known to all.
    /// </summary>
    void Admit(string account, IPAddress from) { }

    /// <summary>Whether a player has already fought in the battle that holds a seat for them.</summary>
    bool HasFought(string account) => false;

    /// <summary>Whether this is the voice channel of a player's side, in the last battle that has a seat for them.</summary>
    bool HasChannel(string account, string channel) => false;
}

public enum BattleKind { Normal, Custom, Challenge, Team }

/// <param name="Mode">Its number in <see cref="GAME_MODE"/>.</param>
/// <param name="Arena">The league level that the computer-steered ships are to match.</param>
public sealed record BattleOrder(string BattleId, BattleKind Kind, int Mode, int Map, int Arena, IReadOnlyList<BattleCaptain> Captains)
{
    /// <summary>Computer players who come along: the first seats without a player are theirs.</summary>
    public IReadOnlyList<BattleCaptain> Mates { get; init; } = [];
}

/// <summary>A player's seat with everything that a battle needs to know of the account.</summary>
/// <param name="Team">1 or 2.</param>
/// <param name="Choose">The player comes from the lobby and chooses a ship first; otherwise the current ship sails at once.</param>
/// <param name="Decks">What each crew deck does for a ship.</param>
public sealed record BattleCaptain(
    string Id, int Team, bool Choose, string Name, string Region, string ClanName, int Trophies, int Level, int Arena, bool IsVip, int Wins,
    int CurrentShip, IReadOnlyList<CaptainShip> Ships, IReadOnlyList<PB_TN_SC_CrewData> Decks);

/// <param name="Active">The parts that are enhanced at this level.</param>
public sealed record CaptainShip(int ShipId, int Level, int Deck, IReadOnlyList<bool> Active);

/// <param name="Winner">1 or 2, 0 for a draw.</param>
/// <param name="Captains">Every seat, computer-steered ones too: the recorded battles list them.</param>
public sealed record BattleOutcome(string BattleId, int Winner, int Seconds, IReadOnlyList<CaptainOutcome> Captains);

/// <param name="Id">The account; empty for a computer-steered ship.</param>
/// <param name="Replay">The frames sent to this player, in the battle framing; null when nothing was recorded.</param>
/// <param name="HasStayed">False for a player who came and left: his kills and assists are those until then.</param>
public sealed record CaptainOutcome(
    string Id, int Team, string Name, string Region, string ClanName, int Kills, int Deaths, int Assists, bool IsMvp, float MvpScore,
    int ShipId, int ShipLevel, int Deck, IReadOnlyList<bool> Active, byte[]? Replay, bool HasStayed = true);
