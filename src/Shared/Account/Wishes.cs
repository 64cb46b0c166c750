using Tessarn.Shared.Tables;

namespace Tessarn.Shared.Account;

/// <summary>What a developer's start may ask of the servers.</summary>
public static class Wishes
{
    /// <summary>The ready-made accounts.</summary>
    public static readonly string[] Accounts =
        ["new", "training1", "training2", "regular", "battleship", "carrier", "submarine", "vip", "veteran", "rich", "kicked", "blocked"];
    /// <summary>The battle modes by their numbers.</summary>
    public static readonly string[] Modes = ["deathmatch", "capture", "training", "escort", "assault", "airport"];

    /// <summary>A map by its drawing ("strait"), or the first of a mode by the mode's name or number.</summary>
    public static MapInfo? Map(string wish)
    {
        var mode = int.TryParse(wish, out var number) ? Modes.ElementAtOrDefault(number) : wish;
        return ShipDB.maps.Find(map => map.svg == wish) ?? ShipDB.maps.Find(map => map.mode.Equals(mode, StringComparison.OrdinalIgnoreCase));
    }

    /// <summary>The number of the map's mode.</summary>
    public static int ModeOf(MapInfo map) => Array.IndexOf(Modes, map.mode.ToLowerInvariant());
}
