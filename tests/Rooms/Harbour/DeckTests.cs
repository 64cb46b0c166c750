/*
 * Follows crew cards from the chest to the deck: drawn at a price, made and dismissed for dust,
 * and placed by colour. Each test boards a captain of its own and describes the expected change of
 * his account in a delegate, with prices from shown and cards from CrewDB. Drawn cards are read
 * from the answer, because chance picks them. Within a test the steps build on each other: the
 * first purchases start the count towards a sure card, and the dust and cards of a refused order
 * serve the one after it.
 */
using Tessarn.Shared.Account;
using Tessarn.Shared.Tables;
using Xunit;

namespace Tessarn.Tests.Rooms.Harbour;

/// <summary>Crews are drawn, made, dismissed and sent to sea.</summary>
public sealed class DeckTests : AccountTest
{
    [Fact]
    public async Task Crew_costs_and_brings_what_its_chests_say_and_a_good_one_is_sure_in_its_turn()
    {
        using var captain = await Captain.Aboard(harbour, "a+regular");
        for (var chest = 0; chest < shown.shop.gainCrew.Count; chest++)
        {
            var offer = shown.shop.gainCrew[chest];
            var price = (offer.gold, offer.gold > 0 ? 0 : offer.gem);
            // The price has one side above zero, gold if the offer names any and gems otherwise,
            // which Buy needs to be able to fall a coin short.
            await Buy(captain, "buyCrew", [chest], price, p => p.daily.crewTs = harbour.World.Now + 10, (p, answer) =>
            {
                var drawn = answer["crewContent"]!.Make<List<string>>();
                Assert.Equal(offer.cnt, drawn.Count);
                foreach (var card in drawn) p.item.crew[card] = p.item.crew.GetValueOrDefault(card) + 1;
                p.daily.statistic.crew += offer.cnt;
                // Integer division maps the small chests 0 and 2 to the counters 0 and 1.
                if (chest is 0 or 2) p.crew.rate![chest / 2]++;
            });
        }
        // A good one is guaranteed with each of the large chests, and with a small one when its count has come to the end.
        for (var draw = 0; draw < 60; draw++)
        {
            harbour.Grant(captain, static p => (p.gold, p.gem) = (10_000, 1000));
            var (chest, crew) = (draw % 4, Kept(captain).crew);
            // Counts the draws up to and including the sure one, so 1 means this one. Draw 4 is
            // the third from chest 0, after the purchase above and draw 0, and finds 5 - 2 % 5 = 3
            // left.
            var left = chest % 2 == 1 ? 1 : chest == 0 ? crew.GetLowerTimes() : crew.GetHigherTimes();
            // The first ones were drawn above.
            if (chest % 2 == 0) Assert.Equal((draw, 5 - (draw / 4 + 1) % 5), (draw, left));
            var isSure = left == 1;
            var drawn = (await captain.Do("buyCrew", chest))["crewContent"]!.Make<List<string>>();
            var best = drawn.Max(static card => CrewDB.crewDic[card].level);
            // Checks the best card alone, as one good card fulfils the guarantee. A draw that is
            // not sure passes with any level.
            Assert.True(!isSure || best >= (chest < 2 ? 1 : 3), $"Draw {draw} from chest {chest} brings level {best}");
        }
    }

    [Fact]
    public async Task A_card_is_made_and_dismissed_for_the_dust_that_it_names()
    {
        using var captain = await Captain.Aboard(harbour, "a+regular");
        foreach (var (card, about) in CrewDB.crewDic.DistinctBy(static card => card.Value.level))
        {
            var price = shown.crewPriceInfo[about.level];
            // Leaves him nine of this card and no other, a grain short of its price. Exact dust
            // then makes the tenth, which is the most he can make.
            await Refuse(captain, "createCrew", [card], p => (p.dust, p.item.crew) = (price.create - 1, new() { [card] = 9 }));
            harbour.Grant(captain, p => p.dust = price.create);
            await Get(captain, "createCrew", [card], (p, _) =>
            {
                (p.dust, p.item.crew[card]) = (0, 10);
                p.daily.statistic.crew++;
            });
            await Refuse(captain, "createCrew", [card], p => p.dust = 10_000);
            // He has ten, so eleven cannot be dismissed, and the order must not take the ten
            // instead.
            await Refuse(captain, "destroyCrew", [new Dictionary<string, int> { [card] = 11 }, none]);
            await Get(captain, "destroyCrew", [new Dictionary<string, int> { [card] = 3 }, none],
                (p, _) => (p.dust, p.item.crew[card]) = (10_000 + 3 * price.destroy, 7));
        }
    }

    [Fact]
    public async Task A_deck_takes_cards_that_are_there_each_in_a_place_of_its_colour()
    {
        using var captain = await Captain.Aboard(harbour, "a+regular");
        var places = shown.crewColorOrder;
        // One card for each colour is enough, since a place asks for nothing but its colour and
        // that the card is there.
        var cards = places.Distinct().ToDictionary(static color => color, static color => CrewDB.crewDic.First(card => card.Value.color == color).Key);
        var (empty, fitting) = (places.Select(static _ => "").ToList(), places.Select(color => cards[color]).ToList());
        harbour.Grant(captain, p =>
        {
            // He owns a single one of each, which is what leaves the second place of a colour
            // empty.
            p.item.crew = cards.Values.ToDictionary(static card => card, static _ => 1);
            foreach (var deck in p.crew.decks) deck.crews = [.. empty];
        });
        // One of each colour is there, and its second place stays empty.
        List<string> taken = [.. fitting.Select((card, place) => fitting.IndexOf(card) == place ? card : "")];
        // Only one deck sails: the same card may serve in each.
        foreach (var deck in new[] { 1, 2 }) await Deploy(deck, fitting, taken);
        // Whoever is dismissed leaves his deck, too.
        await captain.Do("destroyCrew", new Dictionary<string, int> { [fitting[0]] = 1 }, Kept(captain).crew.decks);
        var left = Kept(captain).crew.decks[1].crews;
        // Looks at deck 1 after its first card was dismissed: that card is gone and at least one
        // other still serves.
        Assert.Equal((false, true), (left.Contains(fitting[0]), left.Exists(static card => card != "")));
        // These cards are owned but each has the wrong colour for its place, so the deck ends
        // empty without a refusal.
        await Deploy(0, [.. places.Select(color => cards.First(card => card.Key != color).Value)], empty);
        await Deploy(1, ["Nobody"], empty);
        Assert.Equal("Hunters", (await captain.Do("renameDeck", 2, "Hunters")).Text("name"));
        Assert.Equal("Hunters", Kept(captain).crew.decks[2].name);
        await Refuse(captain, "renameDeck", [2, " "]);

        Task Deploy(int deck, List<string> crews, List<string> taken)
        {
            // Changes one deck and sends the others as they are kept. The list is made before the
            // order goes out, so it reflects the account as it stood.
            var decks = Kept(captain).crew.decks.Select((own, i) => new Deck { name = own.name, crews = i == deck ? crews : own.crews }).ToList();
            return Get(captain, "deployCrews", [decks], (p, _) => p.crew.decks[deck].crews = taken);
        }
    }
}
