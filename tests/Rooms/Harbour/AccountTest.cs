using Tessarn.Harbour;
using Tessarn.Shared.Account;
using Tessarn.Shared.Base;
using Tessarn.Shared.Tables;

namespace Tessarn.Tests.Rooms.Harbour;

/// <summary>Looks at the whole account after a command: it has changed as the player was shown, and nowhere else.</summary>
public abstract class AccountTest : SocialTest
{
    /// <summary>What the game's windows read.</summary>
    private protected static readonly ShipOutside shown = Tables.Lobby;
    /// <summary>Some leagues up to the last.</summary>
    private protected static readonly int[] leagues = [1, 9, shown.arenaInfo.Count - 1];
    /// <summary>A ship of each quality.</summary>
    private protected static readonly int[] ships = [.. Enumerable.Range(0, shown.shipsBase.Count).DistinctBy(static ship => shown.shipsBase[ship].quality)];

    /// <summary>Lays a ship up with so many parts of each kind.</summary>
    private protected static void Lay(Player p, int ship, int level, int parts = 0, List<bool>? enhanced = null) => p.dock.ships[ship] = new()
    {
        level = level, modules = [parts, parts, parts, parts], active = enhanced ?? [false, false, false, false], pack = [true, true, true, true],
    };

    /// <summary>Puts away what the window of an opened chest shows, once that is what the chest has promised.</summary>
    private protected static void Unpack(Player p, Variant answer, int quality, int league, float factor = 1)
    {
        var (chest, promised) = (answer["packContent"]!["chest"]!.Make<SpecialChest>(), shown.chest[quality][league]);
        Assert.Equal((quality, league), (chest.quality, chest.arena));
        Assert.Equal((int)MathF.Ceiling(promised.count * factor), chest.rewards.Sum(static part => part.count));
        Assert.InRange(chest.gold, (int)(promised.min * 0.89f * factor), (int)(promised.max * 1.11f * factor) + 1);
        p.gold += chest.gold;
        foreach (var part in chest.rewards)
        {
            Assert.Equal(0, part.gold);
            p.dock.ships[part.shipId].modules[part.moduleIdx] += part.count;
        }
        p.daily.statistic.chest++;
    }

    /// <summary>Carries out a command that brings this and nothing else, and brings it once when the game has to ask again.</summary>
    private protected async Task Get(Captain captain, string command, object?[] with, Action<Player, Variant> brings)
    {
        var before = JSON.Dump(Kept(captain));
        var answer = await captain.Do(command, with);
        Assert.True(answer.Succeeded(), $"{command} {JSON.Dump(with)} was refused with {answer.Code()}");
        Assert.Equal(answer.ToString(), (await captain.Repeat()).ToString());
        var expected = JSON.toClass<Player>(before);
        brings(expected, answer);
        Same(expected, captain, command, with);
        Assert.Empty(Untold(answer, JSON.toClass<Player>(before), Kept(captain)));
    }

    /// <summary>What has changed without a word of it in the answer: the game goes on showing what was.</summary>
    internal static IEnumerable<string> Untold(Variant answer, Player before, Player after)
    {
        foreach (var (was, now) in JSON.Fields(before).Zip(JSON.Fields(after)))
        {
            var text = JSON.Dump(now.Value, skipNull: true);
            var hasChanged = text != JSON.Dump(was.Value, skipNull: true);
            if (hasChanged && text != answer[now.Key]?.Element.GetRawText()) yield return now.Key;
        }
    }

    /// <summary>Pays for a command, for which one coin less is too few.</summary>
    /// <param name="ready">Makes the account as it has to be.</param>
    /// <param name="brings">What the command does to it, besides taking the price.</param>
    private protected async Task Buy(Captain captain, string command, object?[] with, (int Gold, int Gems) price,
        Action<Player>? ready = null, Action<Player, Variant>? brings = null)
    {
        await Refuse(captain, command, with, p =>
        {
            ready?.Invoke(p);
            (p.gold, p.gem) = (Math.Max(0, price.Gold - 1), Math.Max(0, price.Gems - 1));
        });
        // Just enough of what it costs, and some of the other, to which something may be added.
        var (gold, gems) = (price.Gold > 0 ? 0 : 7, price.Gems > 0 ? 0 : 7);
        harbour.Grant(captain, p =>
        {
            ready?.Invoke(p);
            (p.gold, p.gem) = (price.Gold + gold, price.Gems + gems);
        });
        await Get(captain, command, with, (p, answer) =>
        {
            (p.gold, p.gem) = (gold, gems);
            brings?.Invoke(p, answer);
        });
    }

    private protected async Task Refuse(Captain captain, string command, object?[] with, Action<Player>? ready = null)
    {
        if (ready != null) harbour.Grant(captain, ready);
        var expected = JSON.toClass<Player>(JSON.Dump(Kept(captain)));
        Assert.False((await captain.Do(command, with)).Succeeded(), $"{command} {JSON.Dump(with)} was not refused");
        Same(expected, captain, command, with);
    }

    /// <summary>Moves a device into an account.</summary>
    /// <returns>The code that was typed.</returns>
    private protected static async Task<string> Link(Captain device, Captain to)
    {
        var code = (await to.Do("createCode", "")).Text("link_code");
        await device.Expect(0, "linkDevice", "", code);
        return code;
    }

    void Same(Player player, Captain captain, string command, object?[] with)
    {
        var (should, now) = (Figures(player), Figures(Kept(captain)));
        var wrong = from name in should.Keys.Union(now.Keys)
            let expected = should.GetValueOrDefault(name, "missing")
            let actual = now.GetValueOrDefault(name, "missing")
            where expected != actual
            select $"{name} should be {expected} and is {actual}";
        Assert.True(!wrong.Any(), $"{command} {JSON.Dump(with)}: {string.Join(", ", wrong)}");
    }

    /// <summary>All that an account holds, by names such as "dock.ships.3.level".</summary>
    static Dictionary<string, string> Figures(Player player)
    {
        return Below("", JSON.Load(JSON.Dump(player))).ToDictionary();

        static IEnumerable<(string, string)> Below(string name, Variant it) => it switch
        {
            { IsObject: true } => it.Members.SelectMany(member => Below($"{name}.{member.Key}".TrimStart('.'), member.Value)),
            { IsList: true } => it.Items.SelectMany((item, place) => Below($"{name}.{place}", item)),
            _ => [(name, it.Element.GetRawText())],
        };
    }
}
