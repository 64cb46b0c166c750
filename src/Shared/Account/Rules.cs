using System.Globalization;
using Tessarn.Shared.Tables;

namespace Tessarn.Shared.Account;

/// <summary>What things cost and hold. The lobby's screens show it, the server goes by it.</summary>
public static class Rules
{
    /// <summary>Trophies that open crews and custom rooms.</summary>
    public const int CrewTrophies = 4000, ClanTrophies = 10000, ChallengeTrophies = 30000;
    public const int ClanPrice = 500, ClanEditPrice = 1000, ClanCapacity = 100;
    /// <summary>A clan bears that a member stays away for so many weeks: at first, and at most.</summary>
    public const int WeeksAway = 4, MostWeeksAway = 12;
    public const int KicksPerDay = 10, LargestGift = 100_000;
    /// <summary>So many signs a name can have, of a captain, a legion or a deck.</summary>
    public const int ShortestName = 2, NameLength = 16;
    /// <summary>So many can be written: of a legion, in its chat or a room, in battle, and in a letter.</summary>
    public const int DescriptionLength = 120, LineLength = 200, BattleLineLength = 100, LetterLength = 300;
    public const int LinkCodeLength = 6;
    /// <summary>Up to so many of one crew card can be hired: a deck has ten places of a colour.</summary>
    public const int CrewCopies = 10;
    /// <summary>A ship has so many parts, each with a count and a switch of its own.</summary>
    public const int ShipParts = 4;
    /// <summary>A level is passed by enhancing each part once, and the upgrade.</summary>
    public const int StepsOfLevel = ShipParts + 1;
    /// <summary>How much of the way to the next level an enhanced part brings its figure. The upgrade adds the rest.</summary>
    public const float EnhancedShare = 0.8f;
    public const int DefaultUnitPrice = 600, GuideChestSeconds = 5;
    /// <summary>So many chests of a kind a player can buy in a day.</summary>
    public const int ChestStock = 20;
    /// <summary>The place of the shop's free chest, after those for chests from battles.</summary>
    public const int FreeChest = 4;
    /// <summary>The quality of the only special offer that is paid in gold.</summary>
    public const int GoldChest = 7;

    /// <summary>The tables name a chest by where it comes from and its quality: "shop2", "chest7".</summary>
    public static int ChestQuality(string key) => int.Parse(key.AsSpan(key.AsSpan().IndexOfAnyInRange('0', '9')), CultureInfo.InvariantCulture);

    /// <summary>Seconds that a chest takes to open. The first chest of the training is ready at once.</summary>
    public static int ChestSeconds(int quality, bool isGuide) => quality == 0 && isGuide ? GuideChestSeconds : GameDB.gameBase.CHEST.OPEN_TIME[quality];

    /// <summary>Gems for the seconds that are left.</summary>
    public static int OpenNowPrice(long seconds, int unitPrice) => (int)Math.Ceiling(seconds / (double)(unitPrice > 0 ? unitPrice : DefaultUnitPrice));

    public static int Quality(int shipId) => ShipDB.pros[shipId].quality;
    /// <summary>What each level takes, from the build on.</summary>
    public static List<UpgradeInfo> Steps(int shipId) => GameDB.gameBase.UPGRADE[Quality(shipId)];
    public static int TopLevel(int shipId) => Steps(shipId).Count;

    /// <summary>What the next build, enhancement or upgrade takes; null at the top level.</summary>
    public static UpgradeInfo? NextStep(int shipId, int level) => Steps(shipId).ElementAtOrDefault(level);

    /// <summary>Parts of one kind that all levels from here on take.</summary>
    public static int PartsToTop(int shipId, int level) => Steps(shipId).Skip(level).Sum(static s => s.count);

    /// <summary>Parts of one kind that come back when a ship is taken apart: all that have gone into it.</summary>
    public static int PartsBack(int shipId, Ship ship, int part) =>
        Steps(shipId).Take(ship.level).Sum(static s => s.count) + (ship.active[part] ? NextStep(shipId, ship.level)?.count ?? 0 : 0);

    /// <summary>Four fifths of the gold come back too: the build, all steps of each level since, and the parts enhanced now.</summary>
    public static int GoldBack(int shipId, Ship ship)
    {
        const float Share = 0.8f;
        var steps = Steps(shipId);
        var gold = steps[0].gold + StepsOfLevel * steps.Take(ship.level).Skip(1).Sum(static s => (long)s.gold)
            + ship.active.Count(static a => a) * (long)(NextStep(shipId, ship.level)?.gold ?? 0);
        return (int)(gold * Share);
    }

    /// <summary>Parts beyond this number turn into gold when they arrive.</summary>
    public static int PartLimit(int shipId, int level) => PartsToTop(shipId, level) + GameDB.gameBase.SHOP.MODULE[Quality(shipId)].max;

    /// <summary>The league level of a number of trophies, from 1 on: nobody returns to the training.</summary>
    public static int ArenaOf(int trophies) => Math.Max(1, GameDB.gameBase.ARENA.ARENA_LEVEL.Count(t => t <= trophies));

    /// <summary>Leagues that lie too far apart don't sail in one team; at the top all do.</summary>
    public static bool FitLeagues(int leader, int player) => leader > 9 && player > 9 || Math.Abs(leader - player) < 3;

    /// <summary>A clan needs so many times the trophies of a captain for the same league.</summary>
    public const int ClanFactor = 10;
    public static int ClanLeagueOf(int trophies) => ArenaOf(trophies / ClanFactor);

    public static int CaptainLevel(int exp) => GameDB.gameBase.PLAYER_LEVEL.Count(e => e <= exp);

    /// <summary>Points that donations may cost in a day.</summary>
    public static int DonationAllowance(int arena) => GameDB.gameBase.DONATE[arena][0] * 30;
    public static int DonationCost(int quality) => quality == 0 ? 1 : 10;
    public static int DonationLimit(int arena, int quality) => GameDB.gameBase.DONATE[arena][Math.Min(quality, 1)];
    /// <summary>So many parts more a member can give today to a request that has had some of him.</summary>
    public static int DonationsLeft(Player member, int quality, int given) => Math.Min(
        DonationLimit(member.arena, quality) - given, (DonationAllowance(member.arena) - member.daily.donates) / DonationCost(quality));

    public static int Postage(int gems)
    {
        var g = GameDB.gameBase;
        return (int)Math.Max(g.MAIL_FEE, g.MAIL_FEE_RATE * gems + g.MAIL_FEE);
    }
}
