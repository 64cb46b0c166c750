using Tessarn.Game.Services;
using log4net.Appender;

namespace Tessarn.Game.Platform;

/// <summary>Takes what the game records of itself, a line of JSON each, into a file that never grows large. Nothing leaves this machine.</summary>
public sealed class ReportFile : KVSingleton<ReportFile>
{
    const string Name = "reports.jsonl";
    RollingFileAppender? file;

    public static bool IsWanted => LaunchSettings.Current.reports;

    public void Init()
    {
        if (!IsWanted) return;
        TalkingDataReport.enable = true;
        TalkingDataReport.Instance.taker = (kind, record) =>
            Write(kind, record.Select(static field => KeyValuePair.Create(field.Key, (object?)field.Value)));
    }

    /// <summary>Also called while the game tells of a fault: whatever happens here stays here.</summary>
    public void Write(string kind, IEnumerable<KeyValuePair<string, object?>> fields)
    {
        if (!IsWanted) return;
        try
        {
            file ??= PrologUtil.BoundedFile(Path.Combine(LaunchSettings.Current.DataFolder, Name), "%message%n");
            var line = new Dictionary<string, object?> { ["kind"] = kind, ["ts"] = GameTime.GetLocalTime() };
            foreach (var (key, value) in fields) line.TryAdd(key, value);
            file.DoAppend(PrologUtil.CreateEvent(typeof(ReportFile), Levels.Info, JSON.Dump(line), null));
        }
        catch (Exception fault) { Console.Error.WriteLine("No report was written: " + fault.Message); }
    }
}
