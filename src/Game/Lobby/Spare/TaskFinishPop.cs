using Tessarn.Game.Notes;

namespace Tessarn.Game.Lobby.Spare;

/// <summary>Quests that the last battle has finished.</summary>
public static class TaskFinishPop
{
    public static ref List<Quest> finishedQuest => ref News.Tasks.finishedQuest;
}
