namespace Tessarn.Harbour.Lobby;

static class Chests
{
    const int MostKinds = 6;

    public static SignChestRes Sign(Request r)
    {
        var chests = r.Me.bonus.chests;
        var chest = chests[r.Index("chestIdx", chests.Count)];
        Refusal.Unless(!chest.empty && chest.ts <= 0 && !chests.Exists(c => Remaining(c, r.Now) > 0 && c.ts > 0));
        chest.ts = r.Now;
        return new() { bonus = r.Me.bonus };
    }

    public static OpenChestRes Open(Request r)
    {
        var index = r.Index("chestIdx", Rules.FreeChest + 1);
        SpecialChest content;
        if (index == Rules.FreeChest)
        {
            Refusal.Unless(r.Me.daily.pack.free);
            r.Me.daily.pack.free = false;
            content = Roll(r.World, r.Me, quality: 0, r.Me.arena);
        }
        else
        {
            var chest = r.Me.bonus.chests[index];
            Refusal.Unless(!chest.empty);
            r.Me.PayGems(Rules.OpenNowPrice(Remaining(chest, r.Now), r.Me.daily.unitPrice));
            content = Roll(r.World, r.Me, chest.quality, chest.arena, (chest.mvp ? 2 : 1) * (chest.festival?.plus ?? 1));
            // The reveal still reads what the chest was.
            (chest.empty, chest.ts) = (true, 0);
        }
        var answer = Opened<OpenChestRes>(r, new() { chest = content });
        answer.bonus = r.Me.bonus;
        return answer;
    }

    /// <summary>An answer with what was in a pack, and all that it has changed.</summary>
    public static T Opened<T>(Request r, PackContent content) where T : ContentRes, new() =>
        new() { packContent = content, gold = r.Me.gold, gem = r.Me.gem, dock = r.Me.dock, daily = r.Me.daily };

    static long Remaining(Chest chest, long now)
    {
        if (chest.empty) return 0;
        var whole = Rules.ChestSeconds(chest.quality, isGuide: chest.arena == 0);
        if (chest.ts <= 0) return whole;
        var left = chest.ts + whole - now;
        return left <= World.ClockLead ? 0 : Math.Min(left, whole);
    }

    /// <summary>
    /// Fills a chest and hands its contents over. It holds what its window promises: gold within a tenth, at least the sure parts
    /// of each quality, and as many parts in all as it says.
    /// </summary>
    public static SpecialChest Roll(World world, Player p, int quality, int arena, float factor = 1)
    {
        var row = GameDB.gameBase.CHEST.REWARD[quality][arena];
        var gold = world.Random.Next((int)(row.gold * 0.9f), (int)MathF.Ceiling(row.gold * 1.1f) + 1);
        var content = new SpecialChest { arena = arena, quality = quality, gold = (int)(gold * factor) };
        p.EarnGold(content.gold);
        p.daily.statistic.chest++;

        var left = (int)MathF.Ceiling(row.count * factor);
        var byQuality = new int[row.param.Count];
        for (var i = row.param.Count - 1; i > 0; i--)
        {
            var sure = row.param[i] * factor;
            byQuality[i] = Math.Min(left, (int)sure + (world.Random.NextSingle() < sure - (int)sure ? 1 : 0));
            left -= byQuality[i];
        }
        byQuality[0] = left;

        if (quality == 0 && arena == 0)
        {
            // The first chest makes the first enhancement possible.
            var need = Rules.NextStep(p.dock.current, 1)!.count;
            Give(p.dock.current, world.Random.Next(4), Math.Min(need, left));
            byQuality[0] -= Math.Min(need, left);
        }
        var kinds = Math.Min(world.Random.Next(row.min, row.min + 3), MostKinds);
        for (var q = byQuality.Length - 1; q >= 0; q--)
        {
            var ships = Enumerable.Range(0, ShipDB.LobbyShips).Where(ship => Rules.Quality(ship) == q);
            var places = ships.SelectMany(static _ => Enumerable.Range(0, Rules.ShipParts), static (ship, part) => (ship, part)).ToArray();
            var piles = Math.Min(byQuality[q], q == 0 ? Math.Max(1, kinds - content.rewards.Count) : 1 + byQuality[q] / 12);
            for (; byQuality[q] > 0; piles--)
            {
                var count = piles <= 1 ? byQuality[q] : Math.Max(1, (int)(byQuality[q] / piles * (0.6f + 0.8f * world.Random.NextSingle())));
                // A large pile fills no ship to the brim but goes on with the next, and turns into gold only where none has room.
                var (ship, part) = places.MaxBy(at => (p.RoomFor(at.ship, at.part) > 0, world.Random.Next()));
                if (p.RoomFor(ship, part) is > 0 and var room) count = Math.Min(count, (room + 1) / 2);
                byQuality[q] -= count;
                Give(ship, part, count);
            }
        }
        return content;

        void Give(int ship, int part, int count)
        {
            var gold = p.AddParts(ship, part, count);
            if (content.rewards.Find(reward => reward.shipId == ship && reward.moduleIdx == part) is not { } pile)
                content.rewards.Add(pile = new Reward { shipId = ship, moduleIdx = part });
            pile.count += count;
            pile.gold += gold;
        }
    }
}
