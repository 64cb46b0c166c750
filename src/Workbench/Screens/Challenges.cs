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
        lobby.After(0.9f, () => lobby.Stage.FindAny<ChallengeModule>()!.ShowRooms([Room(0, 7), Room(1, 10), Room(2, 10, winner: 1), Room(2, 9)]));
        RoomInfo Room(int state, int taken, int winner = 0) => new()
        {
            roomId = $"{state}{winner}", challengeStatus = state, winner = winner, ts = GameTime.getTime() + 1450,
            challengeInfo = new() { sourceId = lobby.player!.clan, sourceName = "Night Watch", sourceRegion = "SE", targetName = "Iron Tide", targetRegion = "US" },
            players = [.. Enumerable.Range(0, 10).Select(i => i % 5 < taken / 2 + (i < 5 ? taken % 2 : 0)
                ? new RoomPlayer { id = state == 2 && i == 0 ? lobby.player.id : "", name = captains[i].Name, region = captains[i].Region, status = 1 } : new RoomPlayer())],
        };
    }
    static readonly (string Name, string Region)[] captains =
        [("Marlow", "SE"), ("Ines K", "FR"), ("Okonkwo", "NG"), ("Bram", "NL"), ("Deepwater_77", "BR"), ("Halloran", "US"), ("Wiatr", "PL"), ("Corsaro", "IT"), ("Tamsin Grey", "GB"), ("Seo-yun", "KR")];

    public static void BlacklistModule(MasterControl lobby) => Page(lobby, ClanPanelType.Blacklist);
    public static void PopSelectChallenge(MasterControl lobby) => Make<SelectChallengePop>(lobby).Show(lobby, null);
    public static void PopChallengeBlacklist(MasterControl lobby) => Make<ChallengeBlacklistPop>(lobby).Show(lobby);
}
