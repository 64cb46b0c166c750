using log4net;
using log4net.Appender;
using log4net.Core;
using log4net.Layout;
using log4net.Util;

namespace Tessarn.Shared.Base;

/// <summary>The kinds of lines that a console knows.</summary>
public enum LogType { Error, Assert, Warning, Log, Exception }

/// <summary>Between the game's levels and events and those of the logging library.</summary>
public static class PrologUtil
{
    public const string LoggerName = "Prolog";

    static readonly Level[] levels =
    [
        Level.All, Level.Finest, Level.Verbose, Level.Finer, Level.Trace, Level.Fine, Level.Debug, Level.Info, Level.Notice, Level.Warn, Level.Error,
        Level.Severe, Level.Critical, Level.Alert, Level.Fatal, Level.Emergency, Level.Off,
    ];

    public static Level GetLevel(Levels level) => Enum.IsDefined(level) ? levels[(int)level] : Level.All;

    public static bool IsInfo(Level level) => level < Level.Warn;
    public static bool IsWarning(Level level) => level >= Level.Warn && level < Level.Error;
    public static bool IsError(Level level) => level >= Level.Error;

    public static Levels LogTypeToLevels(LogType type) => type switch
    {
        LogType.Error => Levels.Error,
        LogType.Assert => Levels.Fine,
        LogType.Warning => Levels.Warn,
        LogType.Exception => Levels.Critical,
        _ => Levels.Info,
    };

    public static LogType LevelsToLogType(Levels level) => level switch
    {
        Levels.Warn => LogType.Warning,
        Levels.Error => LogType.Error,
        >= Levels.Severe and <= Levels.Emergency => LogType.Exception,
        _ => LogType.Log,
    };

    /// <summary>A file for lines that are rare. It never grows large, and is held only while a line is written: other games may share the folder.</summary>
    public static RollingFileAppender BoundedFile(string path, string pattern)
    {
        var layout = new PatternLayout(pattern);
        layout.ActivateOptions();
        var file = new RollingFileAppender
        {
            File = path, RollingStyle = RollingFileAppender.RollingMode.Size, MaxFileSize = 1 << 20, MaxSizeRollBackups = 1, Layout = layout,
            LockingModel = new FileAppender.MinimalLock(),
        };
        // On the console stands what the program itself has to say, not that its log can't be written.
        LogLog.EmitInternalMessages = false;
        file.ActivateOptions();
        // Between two lines there is nothing to be closed: its finalizer would only make the file anew, in a folder that may be gone.
        GC.SuppressFinalize(file);
        return file;
    }

    /// <param name="boundary">The class that logs for others: the place of the call is looked for above it.</param>
    public static LoggingEvent CreateEvent(Type boundary, Levels level, string message, SceneObject? sender, Exception? fault = null)
    {
        var properties = new PropertiesDictionary
        {
            ["gameObjectName"] = sender?.Name ?? nameof(Outlog),
            ["gameTime"] = Stage.HasCurrent ? Math.Round(Stage.Current.Clock.RealTime, 3) : 0,
        };
        if (sender != null) properties["gameObject"] = sender;
        return new(boundary, LogManager.GetRepository(typeof(PrologUtil).Assembly), new LoggingEventData
        {
            LoggerName = LoggerName,
            Level = GetLevel(level),
            Message = message,
            TimeStampUtc = DateTime.UtcNow,
            Properties = properties,
            ExceptionString = fault?.ToString(),
            // Walking the stack for each line is dear.
            LocationInfo = Outlog.openStackTrace ? new LocationInfo(boundary) : null,
        });
    }
}
