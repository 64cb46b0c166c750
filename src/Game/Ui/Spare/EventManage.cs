/*
 * Maps a string key to a list of actions and one level, filled by SetEvent and run by
 * ProcessEvent. The regCode overloads only join it to the key, so "a" with "bc" and "ab" with "c"
 * share one entry. ProcessEvent does nothing for an unknown key.
 */
namespace Tessarn.Game.Ui.Spare;

/// <summary>Named events between buttons and windows. An event below the present level is not heard.</summary>
public static class EventManage
{
    sealed class ActionCard
    {
        public readonly List<Action> action = [];
        public int level;
    }

    public static int eventLevel;
    static readonly Dictionary<string, ActionCard> events = [];

    public static void SetEvent(string key, Action action, int level, bool appendAction)
    {
        if (!events.TryGetValue(key, out var card)) events[key] = card = new();
        if (!appendAction) card.action.Clear();
        card.action.Add(action);
        // The level belongs to the whole card, so the latest call sets it for actions appended
        // earlier too.
        card.level = level;
    }

    public static void SetEvent(string key, string regCode, Action action, int level, bool appendAction) =>
        SetEvent(key + regCode, action, level, appendAction);

    public static void ProcessEvent(string key)
    {
        if (!events.TryGetValue(key, out var card) || card.level < eventLevel) return;
        // Runs over a copy, so an action may change its own event without breaking the loop.
        foreach (var action in card.action.ToArray()) action();
    }

    public static void ProcessEvent(string key, string regCode) => ProcessEvent(key + regCode);
    public static void UpdateLevel(string key, string regCode, int level) { if (events.TryGetValue(key + regCode, out var card)) card.level = level; }
    public static void RemoveEvent(string key) => events.Remove(key);
    public static void RemoveEvent(string key, string regCode) => events.Remove(key + regCode);
    public static void ClearEvent() => events.Clear();
}
