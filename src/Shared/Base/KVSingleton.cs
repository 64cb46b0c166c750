namespace Tessarn.Shared.Base;

/// <summary>The base of the process-wide services: one of each kind, made when it is first asked for. Main thread only.</summary>
public abstract class KVSingleton<T> where T : class, new()
{
    static T? _instance;

    public static T Instance
    {
        get
        {
            if (_instance != null) return _instance;
            Singletons.Forgetting += static () => _instance = null;
            return _instance = new T();
        }
    }

    /// <summary>Whoever asks next gets a new one.</summary>
    protected static void Renew() { if (_instance != null) _instance = new T(); }
}

/// <summary>All services together: a test that starts the game begins without any.</summary>
public static class Singletons
{
    internal static event Action? Forgetting;

    public static void Forget()
    {
        Forgetting?.Invoke();
        Forgetting = null;
    }
}
