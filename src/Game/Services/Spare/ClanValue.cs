namespace Tessarn.Game.Services.Spare;

/// <summary>What the earlier clan windows and free chests went by. The rules in force are <see cref="Rules"/>.</summary>
public static class ClanValue
{
    public const int createClanGemReq = Rules.ClanPrice, createClanScoreReq = Rules.ClanTrophies, challengeClanScoreReq = Rules.ChallengeTrophies,
        maxClanMember = Rules.ClanCapacity, MinMemLimit = 1, MaxMemLimit = 100, MinPointsLimit = 0, MaxPointsLimit = 50000;
    public const int FREE_CHEST = 0, CROWN_CHEST = 1;
    public const string ClanTypeOpen = "Open", ClanTypeInvite = "Invite Only", ClanTypeClose = "Closed", SwitchOn = "ON", SwitchOff = "OFF",
        JobT3 = "Commander", JobT2 = "Vice Commander", JobT1 = "Chief of Staff", JobT0 = "Member", msg_ScrollDown = "Scroll Down",
        msg_NewMessage = "New Message", defaultlegion = "NO LEGION", globalLoc = "Global";

    /// <summary>The entry is still inside its window.</summary>
    public static bool TimePastTest(long timestamp, long testTime) => GameTime.getTime() - timestamp < testTime;

    /// <summary>Which of the two free chests are ready.</summary>
    public static List<int> GetFreeChestNum(long timestamp) => (GameTime.getTime() - timestamp) switch
    {
        >= 28800 => [1, 1],
        >= 14400 => [0, 1],
        _ => [0, 0],
    };

    /// <summary>The time until the day ends everywhere.</summary>
    public static string NextDay()
    {
        var span = new RerodeviValue.Span(86400 - GameTime.getTime() % 86400);
        var hours = span.Days * 24 + span.Hours;
        return RerodeviValue.Join(hours > 0 ? RerodeviValue.Part(RerodeviValue.Plain, hours, "h") : "", span.Minutes > 0 ? RerodeviValue.Part(RerodeviValue.Plain, span.Minutes, "m") : "");
    }
}
