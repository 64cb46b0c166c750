/*
 * Hands calls about use and faults to the listed services, one after the other.
 * FirebaseService.Start opens the shared gate _isReady if ReportFile wants reports, and
 * BaseFirebaseService.Write lets records through to ReportFile only while that gate is open. So
 * Start has to come before whatever is to be recorded. A service overrides the methods it cares
 * for and inherits empty ones for the rest.
 */
namespace Tessarn.Game.Platform;

public interface IParameter
{
    string Name { get; }
    object ValueObject { get; }
}

public sealed record IntParameter(string Name, int Value) : IParameter { public object ValueObject => Value; }
public sealed record DoubleParameter(string Name, double Value) : IParameter { public object ValueObject => Value; }
public sealed record StringParameter(string Name, string Value) : IParameter { public object ValueObject => Value; }

/// <summary>Passes what happens to every service that listens.</summary>
public sealed class FirebaseService : KVSingleton<FirebaseService>
{
    readonly List<BaseFirebaseService> _services = [new AnalyticsService(), new CrashlyticsService()];
    /// <summary>All that the services need was there at the last start.</summary>
    public bool hasDependence;

    /// <summary>
    /// Contains keeps a service from being listed twice, which would make it report twice. One
    /// added after Start isn't told of that launch.
    /// </summary>
    public void AddService(BaseFirebaseService service) { if (!_services.Contains(service)) _services.Add(service); }

    public void Start()
    {
        hasDependence = ReportFile.IsWanted;
        if (!hasDependence) return;
        // Has to be set before AppLaunch, as Write would otherwise drop the launch event.
        BaseFirebaseService._isReady = true;
        AppLaunch();
    }

    public void SetUserId(string id) => _services.ForEach(service => service.SetUserId(id));
    /// <summary>
    /// The order of the values matters: AnalyticsService names them by position.
    /// </summary>
    public void SetUserData(params IReadOnlyList<object> values) => _services.ForEach(service => service.SetUserData(values));
    public void AppLaunch() => _services.ForEach(static service => service.AppLaunch());
    public void AppActive() => _services.ForEach(static service => service.AppActive());
    public void AppInactive() => _services.ForEach(static service => service.AppInactive());
    public void LogEventBattle(int winOrLose, string tankId) => _services.ForEach(service => service.LogEventBattle(winOrLose, tankId));
    public void LogEventTutorial(int winCount, bool complete) => _services.ForEach(service => service.LogEventTutorail(winCount, complete));
    public void SetCustomKey(string key, string value) => _services.ForEach(service => service.SetCustomKey(key, value));
    public void LogException(Exception fault) => _services.ForEach(service => service.LogException(fault));
    public void LogCustom(string message) => _services.ForEach(service => service.LogCustom(message));

    public void LogEvent(string eventName, params IReadOnlyList<IParameter> parameters)
    {
        var name = GetSafeEventName(eventName);
        Outlog.Debug("LogEvent: " + name);
        // The services are called in the order of the list, and an exception ends the round: when
        // AnalyticsService refuses a parameter, those after it don't hear of the event.
        _services.ForEach(service => service.LogEvent(name, parameters));
    }

    /// <summary>
    /// Each colon becomes an underscore: shop:open turns into shop_open.
    /// </summary>
    public static string GetSafeEventName(string name) => name.Replace(':', '_');
}

/// <summary>A service that hears what it cares for.</summary>
public abstract class BaseFirebaseService
{
    /// <summary>Until the first login is through, nothing is reported.</summary>
    public static bool _isReady;

    public virtual void SetUserId(string id) { }
    public virtual void AppLaunch() { }
    public virtual void AppActive() { }
    public virtual void AppInactive() { }
    public virtual void SetUserData(IReadOnlyList<object> values) { }
    public virtual void LogEventTutorail(int winCount, bool complete) { }
    public virtual void LogEventBattle(int winOrLose, string tankId) { }
    public virtual void LogEvent(string eventName, IReadOnlyList<IParameter> parameters) { }
    public virtual void SetCustomKey(string key, string value) { }
    public virtual void LogException(Exception fault) { }
    public virtual void LogCustom(string message) { }

    protected static void Write(string kind, params IEnumerable<KeyValuePair<string, object?>> fields)
    {
        // While the gate is closed, a lazy sequence such as the one from AnalyticsService.LogEvent
        // isn't even run through.
        if (_isReady) ReportFile.Instance.Write(kind, fields);
    }
}
