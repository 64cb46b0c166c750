using Tessarn.Game.Ui;

namespace Tessarn.Game.Lobby.League;

/// <summary>What a league asks for, what it pays and which colours it flies. Three levels are one division, of one metal and one cloth.</summary>
static class LeagueTable
{
    public const int Steps = 3;

    static readonly uint[] metals = [0x8AA0AD, 0xC47A45, 0xC3D3DC, 0xFFB636, 0x5FD3C8, 0x6DB4FF, 0xA873FF, 0xFF5D6C],
        cloths = [0x2C3E4A, 0x4A2410, 0x3C4F5C, 0x6B3D0A, 0x0D4A4C, 0x153F7C, 0x3A1C7C, 0x7A1628];

    static ShipOutside Table => ShipOutsideDB.shipOutside!;

    /// <summary>0 for whoever has no league yet.</summary>
    public static int Division(int level) => Math.Clamp((level + Steps - 1) / Steps, 0, metals.Length - 1);
    public static Color Metal(int level) => Color.FromRgb(metals[Division(level)]);
    public static Color Cloth(int level) => Color.FromRgb(cloths[Division(level)]);

    /// <summary>Trophies from which on the league begins; any legion is in the first.</summary>
    public static int Threshold(int level, bool isLegion) =>
        !isLegion ? Table.arenaInfo[level].arena : level <= 1 ? 0 : Rules.ClanFactor * Table.arenaInfo[level].arena;

    public static string Range(int level, bool isLegion, int topLevel) =>
        BasePanel.Digits(Threshold(level, isLegion)) + (level >= topLevel ? "+" : "~" + BasePanel.Digits(Threshold(level + 1, isLegion)));

    /// <summary>Diamonds for a captain, gold for a legion's member.</summary>
    public static int Reward(int level, bool isLegion) => (isLegion ? Table.legionLeagueReward["gold"] : Table.myleagueReward["gem"])[level];
}
