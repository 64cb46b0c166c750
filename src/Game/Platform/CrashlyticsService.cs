/*
 * Gathers user, keys and recent notes in memory once _isReady is set, and writes them out together
 * with a fault.
 */
namespace Tessarn.Game.Platform;

/// <summary>Records faults, with what was noted shortly before.</summary>
public sealed class CrashlyticsService : BaseFirebaseService
{
    const int MostNotes = 64;
    readonly Dictionary<string, string> keys = [];
    readonly Queue<string> notes = new();
    string user = "";

    public override void SetUserId(string id) { if (_isReady) user = id; }
    public override void SetCustomKey(string key, string value) { if (_isReady) keys[key] = value; }

    public override void LogCustom(string message)
    {
        if (!_isReady) return;
        // With 64 notes held, the oldest makes room for the next.
        if (notes.Count == MostNotes) notes.Dequeue();
        notes.Enqueue(message);
    }

    public override void LogException(Exception fault)
    {
        Write("crash", new Dictionary<string, object?>
        {
            ["type"] = fault.GetType().FullName, ["message"] = fault.Message, ["stack"] = fault.StackTrace ?? "",
            ["user"] = user, ["keys"] = keys, ["log"] = notes.ToList(),
        });
        // The record has its own copy from ToList, so this doesn't empty it. User and keys stay
        // for the next fault.
        notes.Clear();
    }
}
