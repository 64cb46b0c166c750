namespace Tessarn.Harbour.Lobby;

static class Ships
{
    public static UpgradeShipRes Build(Request r)
    {
        var (id, ship, step) = Chosen(r);
        Refusal.Unless(ship.level == 0 && ship.modules.TrueForAll(count => count >= step.count));
        r.Me.PayGold(step.gold);
        for (var part = 0; part < Rules.ShipParts; part++) ship.modules[part] -= step.count;
        ship.level = 1;
        return Changed(r, id, steps: 1);
    }

    /// <summary>Enhances parts, each once at every level.</summary>
    public static UpgradeShipRes Enhance(Request r)
    {
        var (id, ship, step) = Chosen(r);
        var parts = r.List<int>("modules").Distinct().ToList();
        Refusal.Unless(ship.level > 0 && parts.Count > 0);
        Refusal.Unless(parts.TrueForAll(part => part is >= 0 and < Rules.ShipParts && !ship.active[part] && ship.modules[part] >= step.count));
        r.Me.PayGold((long)step.gold * parts.Count);
        foreach (var part in parts)
        {
            ship.modules[part] -= step.count;
            ship.active[part] = true;
        }
        r.Me.daily.statistic.module += parts.Count;
        var answer = Changed(r, id, parts.Count);
        answer.daily = r.Me.daily;
        return answer;
    }

    public static UpgradeShipRes Upgrade(Request r)
    {
        var (id, ship, step) = Chosen(r);
        Refusal.Unless(ship.level > 0 && !ship.active.Contains(false));
        r.Me.PayGold(step.gold);
        ship.level++;
        ship.active = [false, false, false, false];
        if (Rules.NextStep(id, ship.level) == null) ship.pack = [false, false, false, false];
        return Changed(r, id, steps: 1);
    }

    /// <summary>Sells the parts that this ship can never use.</summary>
    public static UpgradeShipRes SellSurplus(Request r)
    {
        var id = r.Index("shipId", r.Me.dock.ships.Count);
        var ship = r.Me.dock.ships[id];
        var need = Rules.PartsToTop(id, ship.level);
        var surplus = ship.modules.Sum(count => Math.Max(0, count - need));
        Refusal.Unless(surplus > 0);
        for (var part = 0; part < Rules.ShipParts; part++) ship.modules[part] = Math.Min(ship.modules[part], need);
        r.Me.EarnGold(surplus * GameDB.gameBase.OVERFLOW_PRICE[Rules.Quality(id)]);
        return Docked(r);
    }

    /// <summary>Takes a ship apart again: its parts come back whole, four fifths of the gold too.</summary>
    public static UpgradeShipRes Reset(Request r)
    {
        var id = r.Index("shipId", r.Me.dock.ships.Count);
        var ship = r.Me.dock.ships[id];
        Refusal.Unless(ship.level > 0 && r.Me.dock.ships.Count(static s => s.level > 0) > 1);
        var gold = Rules.GoldBack(id, ship);
        for (var part = 0; part < Rules.ShipParts; part++) ship.modules[part] += Rules.PartsBack(id, ship, part);
        (ship.level, ship.active) = (0, [false, false, false, false]);
        r.Me.EarnGold(gold);
        if (r.Me.dock.current == id) r.Me.dock.current = r.Me.dock.ships.FindIndex(static s => s.level > 0);
        return Docked(r);
    }

    static (int Id, Ship Ship, UpgradeInfo Step) Chosen(Request r)
    {
        var id = r.Index("shipId", r.Me.dock.ships.Count);
        var ship = r.Me.dock.ships[id];
        var step = Rules.NextStep(id, ship.level);
        Refusal.Unless(step != null);
        return (id, ship, step);
    }

    /// <summary>What a captain learns by building, enhancing a part or upgrading: each is a step.</summary>
    public static int ExperienceOf(int shipId, int steps) => steps * 10 * (Rules.Quality(shipId) + 1);

    static UpgradeShipRes Changed(Request r, int shipId, int steps)
    {
        Crews.Gain(r.Me, ExperienceOf(shipId, steps));
        var answer = Docked(r);
        answer.crew = r.Me.crew;
        return answer;
    }

    static UpgradeShipRes Docked(Request r) => new() { gold = r.Me.gold, gem = r.Me.gem, dock = r.Me.dock };
}
