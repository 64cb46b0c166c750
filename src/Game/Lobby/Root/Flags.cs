using Tessarn.Game.Lobby.Requests;

namespace Tessarn.Game.Lobby.Root;

public static class ShipModule
{
    /// <summary>The fleet has changed: its marks and the dock are to be drawn anew.</summary>
    public static bool propHasChange;
}

/// <summary>What the last opened chest held, for the window that reveals it.</summary>
public static class OpenChestPop
{
    public static List<OpenInfo> openInfos = [];
    public static int count, outGold;
}
