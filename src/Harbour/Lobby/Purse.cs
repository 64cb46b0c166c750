namespace Tessarn.Harbour.Lobby;

/// <summary>Money and parts. Balances only change here, so that none can fall below zero.</summary>
static class Purse
{
    public static void PayGems(this Player p, int price)
    {
        Refusal.Unless(price >= 0 && p.gem >= price);
        p.gem -= price;
    }

    /// <summary>Gems make up for missing gold: the player has agreed to it before the game asks again.</summary>
    public static void PayGold(this Player p, long price)
    {
        Refusal.Unless(price is >= 0 and <= int.MaxValue);
        if (p.gold >= price) p.gold -= (int)price;
        else
        {
            p.PayGems(GameConfig.GetGoldToGem((int)price - p.gold));
            p.gold = 0;
        }
    }

    public static void EarnGold(this Player p, int amount) => p.gold = (int)Math.Min((long)p.gold + amount, int.MaxValue);
    public static void EarnGems(this Player p, int amount) => p.gem = (int)Math.Min((long)p.gem + amount, int.MaxValue);

    /// <summary>How many more of a part its ship has use for.</summary>
    public static int RoomFor(this Player p, int shipId, int part)
    {
        var ship = p.dock.ships[shipId];
        return Math.Max(0, Rules.PartLimit(shipId, ship.level) - ship.modules[part]);
    }

    /// <summary>Adds parts. What a ship can no longer use is paid for in gold.</summary>
    /// <returns>That gold.</returns>
    public static int AddParts(this Player p, int shipId, int part, int count)
    {
        var kept = Math.Min(count, p.RoomFor(shipId, part));
        p.dock.ships[shipId].modules[part] += kept;
        var gold = (count - kept) * GameDB.gameBase.OVERFLOW_PRICE[Rules.Quality(shipId)];
        p.EarnGold(gold);
        return gold;
    }
}
