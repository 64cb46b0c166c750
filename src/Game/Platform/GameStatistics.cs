namespace Tessarn.Game.Platform;

/// <summary>What the game tells of its use and its faults. Only the editions of two shops report.</summary>
public static class GameStatistics
{
    static bool Reports => GameConfig.GAME_CHANNEL is GameChannel.APPSTORE or GameChannel.GOOGLEPLAY;

    public static void Init() { if (Reports) FirebaseService.Instance.Start(); }

    public static void LogException(Exception fault)
    {
        Console.Error.WriteLine(fault);
        if (Reports) FirebaseService.Instance.LogException(fault);
    }

    public static void LogCustom(string message) { if (Reports) FirebaseService.Instance.LogCustom(message); }
}
