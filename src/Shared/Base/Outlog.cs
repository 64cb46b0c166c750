namespace Tessarn.Shared.Base;

/// <summary>Where the whole game logs. Silent until it is started, and in the build for players always.</summary>
public static class Outlog
{
    /// <summary>Writes under each line where it came from. To be set before the first line.</summary>
    public static bool openStackTrace;
    static bool isStart;
    /// <summary>Hears of every error, also in the build for players: for programs that nobody watches.</summary>
    public static Action<string>? Errors;

    public static void StartOutLog() => isStart = true;
    public static void StopOutLog() => isStart = false;

    /// <summary>Ask first where building the message costs something; which levels are written is the appenders' choice.</summary>
    public static bool IsEnableFor(Levels level) => isStart && GameConfig.GAME_CONFIG_MODE != GameConfigMode.RELEASE;

    public static void Finer(string msg, SceneObject? sender = null) => Log(Levels.Finer, msg, false, sender);
    public static void Fine(string msg, SceneObject? sender = null) => Log(Levels.Fine, msg, false, sender);
    /// <param name="useColor">Makes the line stand out in the console.</param>
    public static void Debug(string msg, bool useColor = false, SceneObject? sender = null) => Log(Levels.Debug, msg, useColor, sender);
    public static void Debug(string msg, SceneObject? sender) => Log(Levels.Debug, msg, false, sender);
    public static void Info(string msg, SceneObject? sender = null) => Log(Levels.Info, msg, false, sender);
    public static void Warn(string msg, SceneObject? sender = null) => Log(Levels.Warn, msg, false, sender);
    public static void Error(string msg, SceneObject? sender = null) => Log(Levels.Error, msg, false, sender);

    public static void Log(Levels level, string msg, bool useColor, SceneObject? sender)
    {
        if (level == Levels.Error) Errors?.Invoke(msg);
        if (!IsEnableFor(level)) return;
        Console.Error.WriteLine(useColor ? "<color=magenta>" + msg + "</color>" : msg);
        PrologManager.Log(PrologUtil.CreateEvent(typeof(Outlog), level, msg, sender));
    }

    public static void Exception(Exception ex, SceneObject? sender = null) => Exception(ex.Message, ex, sender);

    public static void Exception(string msg, Exception ex, SceneObject? sender = null)
    {
        Errors?.Invoke($"{msg}\n{ex}");
        if (IsEnableFor(Levels.Error)) PrologManager.Log(PrologUtil.CreateEvent(typeof(Outlog), Levels.Error, msg, sender, ex));
    }
}
