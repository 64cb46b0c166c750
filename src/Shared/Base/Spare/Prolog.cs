namespace Tessarn.Shared.Base.Spare;

/// <summary>A logger of its own level on top of the manager.</summary>
public sealed class Prolog
{
    static readonly Prolog _Master = new();

    public Prolog logHandler => this;
    public bool logEnabled { get; set; } = true;
    public Levels LogLevel { get; set; } = Levels.Debug;
    public LogType filterLogType { get => PrologUtil.LevelsToLogType(LogLevel); set => LogLevel = PrologUtil.LogTypeToLevels(value); }

    public static Prolog AttachLogger(SceneObject obj) => _Master;

    public bool IsEnabledFor(Levels level) => level >= LogLevel && PrologManager.Instance.IsEnabledFor(level);
    public bool IsLogTypeAllowed(LogType type) => IsEnabledFor(PrologUtil.LogTypeToLevels(type));

    public void Log(Levels level, string msg, SceneObject? sender = null) => Write(level, msg, sender, null);
    public void Log(LogType type, object message, SceneObject? context = null) => Log(PrologUtil.LogTypeToLevels(type), $"{message}", context);
    public void Log(LogType type, string tag, object message, SceneObject? context = null) => Log(PrologUtil.LogTypeToLevels(type), $"{tag}: {message}", context);
    public void Log(object message) => Log(Levels.Info, $"{message}");
    public void Log(string tag, object message, SceneObject? context = null) => Log(Levels.Info, $"{tag}: {message}", context);
    public void LogWarning(string tag, object message, SceneObject? context = null) => Log(Levels.Warn, $"{tag}: {message}", context);
    public void LogError(string tag, object message, SceneObject? context = null) => Log(Levels.Error, $"{tag}: {message}", context);
    public void LogFormat(LogType type, string format, params object?[] args) => Log(type, string.Format(format, args));
    public void LogFormat(LogType type, SceneObject context, string format, params object?[] args) =>
        PrologManager.Log(PrologUtil.CreateEvent(typeof(Prolog), PrologUtil.LogTypeToLevels(type), string.Format(format, args), context));
    public void LogException(Exception exception) => PrologManager.Log(PrologUtil.CreateEvent(typeof(Prolog), Levels.Error, exception.ToString(), null, exception));
    public void LogException(Exception exception, SceneObject context)
        => PrologManager.Log(PrologUtil.CreateEvent(typeof(Prolog), Levels.Critical, exception.ToString(), context, exception));

    public void Fine(string msg) => Log(Levels.Fine, msg);
    public void Finer(string msg) => Log(Levels.Finer, msg);
    public void Debug(string msg) => Log(Levels.Debug, msg);
    public void Info(string msg) => Log(Levels.Info, msg);
    public void Warn(string msg) => Log(Levels.Warn, msg);
    public void Error(string msg) => Log(Levels.Error, msg);
    public void Exception(Exception ex) => Exception(ex.Message, ex);
    public void Exception(string msg, Exception ex) => Write(Levels.Error, msg, null, ex);

    void Write(Levels level, string msg, SceneObject? sender, Exception? fault)
    {
        if (IsEnabledFor(level)) PrologManager.Log(PrologUtil.CreateEvent(typeof(Prolog), level, msg, sender, fault));
    }
}

public static class PrologLoggers
{
    static readonly List<Prolog> _SubLoggers = [];

    extension(PrologManager manager)
    {
        public IReadOnlyList<Prolog> SubLoggers => _SubLoggers;
        public void AddLogger(Prolog logger) => _SubLoggers.Add(logger);
        public void RemoveLogger(Prolog logger) => _SubLoggers.Remove(logger);
    }
}
