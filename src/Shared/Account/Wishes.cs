namespace Tessarn.Shared.Account;

/// <summary>What a developer's start may ask of the servers.</summary>
public static class Wishes
{
    /// <summary>The ready-made accounts.</summary>
    public static readonly string[] Accounts = ["new", "training1", "training2", "regular", "battleship", "carrier", "submarine", "vip", "veteran", "rich", "kicked", "blocked"];
    /// <summary>The battle modes by their numbers.</summary>
    public static readonly string[] Modes = ["deathmatch", "capture", "training", "escort", "assault", "airport"];

    /// <summary>A battle mode by its name or its number; below 0 for none.</summary>
    public static int BattleMode(string name) => int.TryParse(name, out var number) && number < Modes.Length ? number : Array.IndexOf(Modes, name);
}
