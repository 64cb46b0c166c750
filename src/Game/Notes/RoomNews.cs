namespace Tessarn.Game.Notes;

/// <summary>For the room that the player sits in.</summary>
public class RoomNews
{
    /// <summary>The push channel has to hear of the room again.</summary>
    public bool roomSocketConnect;
    /// <summary>Something has happened in the room.</summary>
    public bool hasNewNotice;
    /// <summary>When the room closes, by the server's clock; 0 without one.</summary>
    public long roomCountdownTime;
}

/// <summary>For the rooms in which clans challenge each other.</summary>
public sealed class ChallengeNews : RoomNews
{
    public bool listRoomsRefresh;
    /// <summary>There are clans to challenge that the player hasn't seen.</summary>
    public bool challengeListRefresh;
}
