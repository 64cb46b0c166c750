using Tessarn.Shared.Account;
using Tessarn.Shared.Base;
using Xunit;

namespace Tessarn.Tests.Rooms.Harbour;

/// <summary>Ships are built, enhanced, upgraded and taken apart.</summary>
public sealed class ShipTests : AccountTest
{
    [Fact]
    public async Task Each_step_of_a_ship_takes_its_parts_and_its_gold()
    {
        using var captain = await Captain.Aboard(harbour, "a+regular");
        foreach (var ship in ships)
        {
            var steps = shown.upgrade[shown.shipsBase[ship].quality];
            await Buy(captain, "buildShip", [ship], (steps[0].gold, 0),
                ready: p => Lay(p, ship, 0, steps[0].count),
                brings: (p, answer) => Grow(p, answer, 1, [0, 0, 0, 0]));
            await Refuse(captain, "buildShip", [ship], p => Lay(p, ship, 0, steps[0].count - 1));

            for (var level = 1; level < steps.Count; level++)
            {
                var step = steps[level];
                await Buy(captain, "upgradeModule", [new[] { 0, 2 }, ship], (2 * step.gold, 0),
                    ready: p => Lay(p, ship, level, step.count),
                    brings: (p, answer) =>
                    {
                        Grow(p, answer, level, [0, step.count, 0, step.count], [true, false, true, false]);
                        p.daily.statistic.module += 2;
                    });
                await Refuse(captain, "upgradeModule", [new[] { 2 }, ship], p => Lay(p, ship, level, step.count - 1));
                await Refuse(captain, "upgradeShip", [ship], p => Lay(p, ship, level, 500, [true, true, false, true]));
                await Buy(captain, "upgradeShip", [ship], (step.gold, 0),
                    ready: p => Lay(p, ship, level, 3, [true, true, true, true]),
                    brings: (p, answer) => Grow(p, answer, level + 1, [3, 3, 3, 3]));
            }

            void Grow(Player p, Variant answer, int to, List<int> parts, List<bool>? enhanced = null)
            {
                Lay(p, ship, to, 0, enhanced);
                p.dock.ships[ship].modules = parts;
                // A whole ship needs no more packs.
                if (to == steps.Count) p.dock.ships[ship].pack = [false, false, false, false];
                // Each step teaches the captain something, and each of his levels opens a place in every deck.
                var crew = answer["crew"]!.Make<Crew>();
                var (exp, rank) = (crew.caption.exp, crew.caption.level);
                Assert.True(exp > p.crew.caption.exp);
                Assert.Equal(shown.crewExp.Count(needed => needed <= exp), rank);
                Assert.All(crew.decks, deck => Assert.Equal(rank, deck.crews.Count));
                p.crew = crew;
            }
        }
    }

    [Fact]
    public async Task Building_and_taking_apart_returns_the_parts_and_most_of_the_gold()
    {
        const int Purse = 100_000;
        using var captain = await Captain.Aboard(harbour, "a");
        var steps = shown.upgrade[shown.shipsBase[1].quality];
        var (build, first, second) = (steps[0], steps[1], steps[2]);
        var parts = build.count + first.count;
        harbour.Grant(captain, p => (p.gold, p.dock.ships[1].modules) = (Purse, [parts, parts, parts, parts]));
        await captain.Do("buildShip", 1);
        await captain.Do("upgradeModule", new[] { 0, 1, 2, 3 }, 1);
        await captain.Do("upgradeShip", 1);
        // Four parts, and the step itself.
        var spent = build.gold + 5 * first.gold;
        var built = Kept(captain).dock.ships[1];
        Assert.Equal((Purse - spent, 2), (Kept(captain).gold, built.level));
        Assert.Equal([0, 0, 0, 0], built.modules);

        // A part that is enhanced for the next step comes back too.
        harbour.Grant(captain, p => (p.dock.current, p.dock.ships[1].modules[0]) = (1, second.count));
        await captain.Do("upgradeModule", new[] { 0 }, 1);
        spent += second.gold;
        var reset = await captain.Do("resetShip", 1);
        Assert.Equal([parts + second.count, parts, parts, parts], reset["dock"]!.Make<Dock>().ships[1].modules);
        // Another one leads the fleet now.
        Assert.Equal(2, reset["dock"]!.Make<Dock>().current);
        Assert.Equal(Purse - spent + (int)(spent * 0.8f), reset.Number("gold"));
        await captain.Expect(Refusal.Failed, "resetShip", 2);
    }

    [Fact]
    public async Task Spare_parts_bring_their_price()
    {
        using var captain = await Captain.Aboard(harbour, "a+regular");
        foreach (var ship in ships)
        {
            var quality = shown.shipsBase[ship].quality;
            var need = shown.upgrade[quality].Skip(1).Sum(static step => step.count);
            await Refuse(captain, "sellModule", [ship], p => Lay(p, ship, 1, need));
            harbour.Grant(captain, p => p.dock.ships[ship].modules = [need - 1, need, need + 1, need + 5]);
            await Get(captain, "sellModule", [ship], (p, _) =>
            {
                p.dock.ships[ship].modules = [need - 1, need, need, need];
                p.gold += 6 * shown.overPartPrice[quality];
            });
        }
    }
}
