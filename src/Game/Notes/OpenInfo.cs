using System.Globalization;

namespace Tessarn.Game.Notes;

/// <summary>One thing that a chest held, as the reveal shows it.</summary>
public class OpenInfo
{
    public const string Gold = "4", Gem = "3";

    /// <summary>A part as ship and slot, joined by a bar; otherwise <see cref="Gold"/> or <see cref="Gem"/>.</summary>
    public string index;
    /// <summary>What the player had before.</summary>
    public int begin;
    public int count;
    /// <summary>The dearest comes last.</summary>
    public int rank;
    public int gold;

    public OpenInfo(string index, int begin, int count, int gold)
    {
        (this.index, this.begin, this.count, this.gold) = (index, begin, count, gold);
        rank = index switch
        {
            Gold => -3,
            Gem => -2,
            _ => count * GameConfig.CARD_VALUES[ShipOutsideDB.shipOutside!.shipsBase[Ship].quality],
        };
    }

    public bool IsMoney => index is Gold or Gem;
    public int Ship => Number(0);
    public int Part => Number(1);
    int Number(int place) => int.Parse(index.Split('|')[place], CultureInfo.InvariantCulture);
}
