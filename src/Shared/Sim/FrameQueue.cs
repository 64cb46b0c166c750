using Tessarn.Shared.Protocol.Records;

namespace Tessarn.Shared.Sim;

/// <summary>Records of one kind that wait for the frame they are meant for. One that comes too late never applies.</summary>
public sealed class FrameQueue<T> where T : IFrameStamped
{
    readonly List<T> waiting = [], due = [];

    public void Add(T record) => waiting.Add(record);

    public bool IsDue(int frame)
    {
        foreach (var record in waiting) if (record.frame == frame) return true;
        return false;
    }

    /// <summary>The records of a frame, in the order in which they came. Good until the next call.</summary>
    public List<T> Take(int frame)
    {
        due.Clear();
        if (waiting.Count == 0) return due;
        var kept = 0;
        for (var i = 0; i < waiting.Count; i++)
            if (waiting[i].frame == frame) due.Add(waiting[i]);
            else if (waiting[i].frame > frame) waiting[kept++] = waiting[i];
        waiting.RemoveRange(kept, waiting.Count - kept);
        return due;
    }
}
