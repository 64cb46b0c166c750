/*
 * Turns calls about the player and the game into records for the report. The app, battle and
 * tutorial calls end in LogEvent, which writes records of the kind "event", while the user's id
 * and properties go straight to the inherited Write under kinds of their own. Write drops them all
 * until _isReady is set. Stat holds names for events and values, and shortcuts that wrap one value
 * in the matching parameter.
 */
using System.Globalization;

namespace Tessarn.Game.Platform;

/// <summary>Records how the game is used.</summary>
public sealed class AnalyticsService : BaseFirebaseService
{
    public override void SetUserId(string id) => Write("user", KeyValuePair.Create("id", (object?)id));

    /// <summary>
    /// Values get their names by position, so they must come as tire, trophy, total wins. Zip stops
    /// at the shorter side: with two values total_wins is left out, and a fourth value is ignored.
    /// </summary>
    public override void SetUserData(IReadOnlyList<object> values) =>
        Write("user_properties", new[] { Stat.Tire, Stat.Trophy, Stat.TotalWin }
            .Zip(values, static (name, value) => KeyValuePair.Create(name, (object?)Convert.ToString(value, CultureInfo.InvariantCulture))));

    public override void AppLaunch() => LogEvent(Stat.EventAppLaunch, []);
    public override void AppActive() => LogEvent(Stat.EventAppActive, []);
    public override void AppInactive() => LogEvent(Stat.EventAppInactive, []);
    public override void LogEventBattle(int winOrLose, string tankId) =>
        LogEvent(Stat.BattleLog, [new StringParameter(Stat.UseTankId, tankId), new IntParameter(Stat.BattleResult, winOrLose)]);
    /// <summary>
    /// The count goes into the parameter's name and the value stays 1: three wins give guide_3 = 1.
    /// </summary>
    public override void LogEventTutorail(int winCount, bool complete) =>
        LogEvent(complete ? "tutorial_complete" : "tutorial_begin", [new IntParameter(Stat.GuideCount + winCount, 1)]);

    public override void LogEvent(string eventName, IReadOnlyList<IParameter> parameters)
    {
        // Checked before the write, so a refused parameter leaves no partial record. Until
        // _isReady is set, nothing is checked or thrown.
        if (_isReady && parameters.FirstOrDefault(static p => p is not (IntParameter or DoubleParameter or StringParameter)) is { } stranger)
            throw new ArgumentException($"Unknown parameter type {stranger.GetType()}");
        Write("event", parameters.Select(static p => KeyValuePair.Create(p.Name, (object?)p.ValueObject)).Prepend(new("event", eventName)));
    }
}

/// <summary>The names by which events and their values are known.</summary>
public static class Stat
{
    public const string EventAppLaunch = "EAppLaunch", EventAppActive = "EAppActive", EventAppInactive = "EAppInactive",
        EventPlayerLevelUp = "ELevelUp", BattleLog = "battleLog", UseTankId = "tankId", BattleResult = "result", GuideCount = "guide_",
        ParamValue = "value", Tire = "tire", Trophy = "trophy", TotalWin = "total_wins", PropertyPlayerLevel = "player_level";

    public static void LogEvent(BaseFirebaseService service, string eventName, string parameterName, int value) =>
        service.LogEvent(eventName, [new IntParameter(parameterName, value)]);
    public static void LogEvent(BaseFirebaseService service, string eventName, string parameterName, string value) =>
        service.LogEvent(eventName, [new StringParameter(parameterName, value)]);
    public static void LogEvent(BaseFirebaseService service, string eventName, string parameterName, double value) =>
        service.LogEvent(eventName, [new DoubleParameter(parameterName, value)]);
}
