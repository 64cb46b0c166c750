using log4net;
using log4net.Config;
using log4net.Core;
using log4net.Repository.Hierarchy;

namespace Tessarn.Shared.Base;

/// <summary>Set up once, from the template "Prolog": its components say where the lines go and which.</summary>
public sealed class PrologManager
{
    /// <summary>The folder that the log's own stands in; told at the start.</summary>
    public static string DataPath = "";

    static PrologManager? _Instance;

    Logger _Logger = null!;
    SceneObject? _Prolog;
    PrologSettings _Settings = null!;

    PrologManager()
    {
        if (_Instance != null) throw new InvalidOperationException("PrologManager instantiated twice!");
        _Instance = this;
        ConfigureAppenders();
    }

    public static PrologManager Instance => _Instance ?? new();
    public Logger Logger => _Logger;
    public PrologSettings Settings => _Settings;

    void ConfigureAppenders()
    {
        if (_Prolog.IsAlive()) return;
        _Prolog = ResourceLoader.CreateAndInitObject("Prolog", null) ?? throw new InvalidOperationException("The template Prolog was not found in the resources");
        _Prolog.KeepAcrossScenes();
        _Settings = _Prolog.Get<PrologSettings>()!;
        var components = _Prolog.Components.OfType<AppenderComponent>().Where(static c => c.Enabled).ToList();
        if (components.Count == 0) Console.Error.WriteLine("The template Prolog has no appenders");
        var repository = (Hierarchy)LogManager.GetRepository(typeof(PrologManager).Assembly);
        repository.ResetConfiguration();
        foreach (var component in components) component.Init();
        BasicConfigurator.Configure(repository, [.. components.Select(static c => c.Appender)]);
        _Logger = (Logger)repository.GetLogger(PrologUtil.LoggerName);
        _Logger.Level = PrologUtil.GetLevel(_Settings._threshold);

        var rule = new string('=', 47);
        _Log(Levels.Info, $"\n{rule}\nProlog Initialized with {components.Count} appenders.\nDataPath: {DataPath}\n"
            + $"Platform: {Environment.OSVersion.Platform}\n\nSystem Info:\n{System.Runtime.InteropServices.RuntimeInformation.OSDescription}\n"
            + $"{Stage.Current.Platform.GraphicsDevice}\n{rule}", null);
    }

    public void ResetAppenders()
    {
        _Prolog.OrNull()?.DestroyNow();
        ConfigureAppenders();
    }

    public static void Log(LoggingEvent line)
    {
        if (Instance._Logger.IsEnabledFor(line.Level)) Instance._Logger.Log(line);
    }

    public static void Log(Levels level, string message, SceneObject? sender = null) => Instance._Log(level, message, sender);

    public void _Log(Levels level, string msg, SceneObject? sender)
    {
        if (IsEnabledFor(level)) _Logger.Log(PrologUtil.CreateEvent(typeof(PrologManager), level, msg, sender));
    }

    public bool IsEnabledFor(Levels level) => _Logger.IsEnabledFor(PrologUtil.GetLevel(level));

    public static void Error(string message, SceneObject? sender = null) => Log(Levels.Error, message, sender);
    public static void Warn(string message, SceneObject? sender = null) => Log(Levels.Warn, message, sender);
    public static void Info(string message, SceneObject? sender = null) => Log(Levels.Info, message, sender);
    public static void Debug(string message, SceneObject? sender = null) => Log(Levels.Debug, message, sender);
    public static void Exception(string message, Exception ex) => Instance._Logger.Log(PrologUtil.CreateEvent(typeof(PrologManager), Levels.Error, message, null, ex));

    /// <summary>Takes over a line of the engine's own console.</summary>
    public void OnLogCallback(string condition, string callstack, LogType type)
    {
        if (type is LogType.Warning) _Log(Levels.Warn, condition, null);
        else if (type is LogType.Log) _Log(Levels.Info, condition, null);
        else _Log(Levels.Error, condition + "\n" + callstack, null);
    }
}

public sealed class PrologSettings : Component
{
    public Levels defaultLogLevel = Levels.Debug;
    public Levels _threshold = Levels.All;
    public bool _captureEngineLogs, errorPause;
}
