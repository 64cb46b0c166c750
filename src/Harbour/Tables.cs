using Tessarn.Game.Core;

namespace Tessarn.Harbour;

/// <summary>The configuration tables, as the game reads them.</summary>
public static class Tables
{
    static readonly Lazy<bool> loaded = new(static () =>
    {
        GameDB.Init();
        ShipDB.Init();
        if (ShipOutsideDB.shipOutside == null) ShipOutsideDB.Init();
        ShipOutsideDB.shipOutside!.InitSpecialData();
        CrewDB.Init();
        PassDB.Init();
        return true;
    });

    /// <summary>Once a process, whoever asks first.</summary>
    public static void Load() => _ = loaded.Value;
}
