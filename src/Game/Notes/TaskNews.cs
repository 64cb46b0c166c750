namespace Tessarn.Game.Notes;

/// <summary>For quests and the days' rewards.</summary>
public sealed class TaskNews
{
    public List<Quest> finishedQuest = [];
    public bool signRefresh;
}
