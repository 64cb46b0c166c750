namespace Tessarn.Game.Lobby.Root;

// Notes for screens that open later.

public static class ArenaPop
{
    /// <summary>Leagues climbed or lost by the last battle.</summary>
    public static int arenaUp;
}

public static class TaskFinishPop
{
    public static List<Quest> finishedQuest = [];
}

public static class RoomModule
{
    /// <summary>The push channel has to hear of the player's room again.</summary>
    public static bool roomSocketConnect;
    /// <summary>Something has happened in the player's room.</summary>
    public static bool hasNewNotice;
}

public static class EmailPop
{
    /// <summary>A letter brought gems: the balance is to be asked for.</summary>
    public static bool hasGiftMail;
}

public static class ChallengeModule
{
    /// <summary>The push channel has to hear of the player's challenge room again.</summary>
    public static bool roomSocketConnect;
    /// <summary>The player's challenge room, or the list of them, has news.</summary>
    public static bool hasNewNotice, listRoomsRefresh;
}
