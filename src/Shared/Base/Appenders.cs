using log4net.Appender;
using log4net.Core;
using log4net.Layout;

namespace Tessarn.Shared.Base;

/// <summary>One place where log lines go.</summary>
public abstract class AppenderComponent : Component
{
    public Levels _Threshold = Levels.Debug;
    public virtual Levels Threshold { get => _Threshold; set => _Threshold = value; }
    public abstract IAppender Appender { get; }
    public abstract void Init();

    protected static PatternLayout Layout(string pattern)
    {
        var layout = new PatternLayout(pattern);
        layout.ActivateOptions();
        return layout;
    }
}

/// <summary>The file "log.txt". It goes on from run to run, and old ones are thrown away.</summary>
public sealed class FileAppenderComponent : AppenderComponent
{
    const string CONVERSION_PATTERN = "%date [%property{gameTime}] [%level] - [%property{gameObjectName}] - %message%n";
    const string CONVERSION_LOCATION_PATTERN = CONVERSION_PATTERN + " [%l]%n";

    public RollingFileAppender.RollingMode rollingStyle = RollingFileAppender.RollingMode.Composite;
    public string logFilename = "log.txt";
    /// <summary>Negative keeps all.</summary>
    public int maxLogFiles = 5;
    RollingFileAppender? fileAppender;

    public override IAppender Appender => fileAppender!;

    public override Levels Threshold
    {
        set
        {
            base.Threshold = value;
            if (fileAppender != null) fileAppender.Threshold = PrologUtil.GetLevel(value);
        }
    }

    public static string GetLogDirectory() => Path.Combine(PrologManager.DataPath, "prolog");
    public string GetFullLogFilename() => Path.Combine(GetLogDirectory(), logFilename);

    public override void Init()
    {
        if (maxLogFiles >= 0) Prune();
        fileAppender = new RollingFileAppender
        {
            File = FreeLogFilename(),
            AppendToFile = true,
            RollingStyle = rollingStyle,
            MaxFileSize = 2097152,
            MaxSizeRollBackups = 10,
            PreserveLogFileNameExtension = true,
            ImmediateFlush = true,
            Threshold = PrologUtil.GetLevel(Threshold),
            Layout = Layout(Outlog.openStackTrace ? CONVERSION_LOCATION_PATTERN : CONVERSION_PATTERN),
        };
        fileAppender.ActivateOptions();
        Console.Error.WriteLine("Using file Logging: " + fileAppender.File);
    }

    /// <summary>A second game in the same folder writes a log of its own.</summary>
    string FreeLogFilename()
    {
        var name = GetFullLogFilename();
        for (var game = 2; IsTaken(name); game++) name = Path.Combine(GetLogDirectory(), $"{game}-{logFilename}");
        return name;
    }

    static bool IsTaken(string file)
    {
        if (!File.Exists(file)) return false;
        try { using (File.Open(file, FileMode.Open, FileAccess.Write, FileShare.None)) return false; }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException) { return e is IOException; }
    }

    void Prune()
    {
        try
        {
            var newestFirst = new DirectoryInfo(GetLogDirectory()).GetFiles().OrderByDescending(static file => file.LastWriteTimeUtc);
            foreach (var old in newestFirst.Skip(maxLogFiles)) old.Delete();
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            // Old logs are no reason to do without a new one.
        }
    }
}

/// <summary>Keeps the last lines in memory, with counts by their weight. Any thread may log.</summary>
public sealed class PrologAppender : AppenderSkeleton
{
    public int maxEvents = 1000;
    public int NumErrors { get; private set; }
    public int NumWarnings { get; private set; }
    public int NumInfo { get; private set; }
    public event Action<LoggingEvent>? NewEvent;
    public FixFlags Fix { get; set; } = FixFlags.All;
    readonly Queue<LoggingEvent> m_eventsQueue = new();

    protected override void Append(LoggingEvent loggingEvent)
    {
        loggingEvent.Fix = Fix;
        lock (m_eventsQueue)
        {
            while (m_eventsQueue.Count >= maxEvents) Count(m_eventsQueue.Dequeue(), -1);
            m_eventsQueue.Enqueue(loggingEvent);
            Count(loggingEvent, 1);
        }
        NewEvent?.Invoke(loggingEvent);
    }

    void Count(LoggingEvent line, int step)
    {
        if (PrologUtil.IsError(line.Level!)) NumErrors += step;
        else if (PrologUtil.IsWarning(line.Level!)) NumWarnings += step;
        else NumInfo += step;
    }

    public LoggingEvent[] GetEvents() { lock (m_eventsQueue) return [.. m_eventsQueue]; }

    public void Clear()
    {
        lock (m_eventsQueue)
        {
            m_eventsQueue.Clear();
            NumErrors = NumWarnings = NumInfo = 0;
        }
    }
}

public sealed class PrologAppenderComponent : AppenderComponent
{
    readonly PrologAppender appender = new();

    public override IAppender Appender => appender;
    public int MaxWindowEvents { get => appender.maxEvents; set => appender.maxEvents = value; }

    public override Levels Threshold
    {
        set
        {
            base.Threshold = value;
            appender.Threshold = PrologUtil.GetLevel(value);
        }
    }

    public override void Init()
    {
        appender.Layout = Layout("%date [%thread] %-5level %logger - [%property{gameObject}] %message%n");
        appender.Threshold = PrologUtil.GetLevel(Threshold);
        appender.ActivateOptions();
    }
}
