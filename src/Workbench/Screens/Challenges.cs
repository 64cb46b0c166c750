/*
 * Opens the clan's challenge page, its blacklist page and the two windows that go with them. The
 * full variant first opens the normal page and later replaces its rooms with four built here,
 * which cover the states 0, 1 and 2.
 */
using Tessarn.Game.Lobby.Chat;
using Tessarn.Game.Lobby.Challenges;
using Tessarn.Game.Lobby.Root;
using Tessarn.Shared.Account;
using Tessarn.Shared.Base;

namespace Tessarn.Workbench.Screens;

static partial class Open
{
    public static void ChallengeModule(MasterControl lobby) => Page(lobby, ClanPanelType.Challenge);

    /// <summary>Challenges in each state.</summary>
    public static void ChallengeModuleFull(MasterControl lobby)
    {
        ChallengeModule(lobby);
        // Waits for Filled, as the module must be on the stage to be found. With 7 taken, seats 0
        // to 3 and 5 to 7 are filled; with 9, only seat 9 stays free.
        lobby.After(Filled, () => lobby.Stage.FindAny<ChallengeModule>()!.ShowRooms([Room(0, 7), Room(1, 10), Room(2, 10, winner: 1), Room(2, 9)]));

        // State and winner together make the id, so the two rooms in state 2 stay apart as "21"
        // and "20".
        RoomInfo Room(int state, int taken, int winner = 0) => new()
        {
            roomId = $"{state}{winner}", challengeStatus = state, winner = winner, ts = GameTime.getTime() + 1450,
            challengeInfo = new()
            {
                sourceId = lobby.player!.clan, sourceName = "Night Watch", sourceRegion = "SE", targetName = "Iron Tide", targetRegion = "US",
            },
            players = [.. Enumerable.Range(0, 10).Select(seat => IsTaken(seat, taken) ? Captain(seat, isOwn: state == 2 && seat == 0) : new())],
        };
        // Only seat 0 of a room in state 2 is the player; the other captains have an empty id.
        RoomPlayer Captain(int seat, bool isOwn) =>
            new() { id = isOwn ? lobby.player!.id : "", name = captains[seat].Name, region = captains[seat].Region, status = 1 };
        // Five seats for each clan, and the first clan has one more if it doesn't come out even.
        static bool IsTaken(int seat, int taken) => seat % 5 < (seat < 5 ? (taken + 1) / 2 : taken / 2);
    }

    public static void BlacklistModule(MasterControl lobby) => Page(lobby, ClanPanelType.Blacklist);
    public static void PopSelectChallenge(MasterControl lobby) => Make<SelectChallengePop>(lobby).Show(lobby, null);
    public static void PopChallengeBlacklist(MasterControl lobby) => Make<ChallengeBlacklistPop>(lobby).Show(lobby);
}
