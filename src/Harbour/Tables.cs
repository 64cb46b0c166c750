namespace Tessarn.Harbour;

/// <summary>The configuration tables, as the game reads them.</summary>
public static class Tables
{
    static readonly Lazy<ShipOutside> lobby = new(static () =>
    {
        GameDB.Init();
        ShipDB.Init();
        if (ShipOutsideDB.shipOutside == null) ShipOutsideDB.Init();
        CrewDB.Init();
        PassDB.Init();
        ShipOutsideDB.shipOutside!.InitSpecialData();
        return ShipOutsideDB.shipOutside;
    });

    /// <summary>The lobby's table; kept apart, because a game in the same process may start anew.</summary>
    public static ShipOutside Lobby => lobby.Value;

    /// <summary>Once a process, whoever asks first.</summary>
    public static void Load() => _ = lobby.Value;
}
