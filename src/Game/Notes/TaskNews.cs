namespace Tessarn.Game.Notes;

/// <summary>For quests and the days' rewards.</summary>
public sealed class TaskNews
{
    public List<Quest> finishedQuest = [];
    /// <summary>The day has changed: an open window of its rewards shows that.</summary>
    public bool signRefresh;
}
