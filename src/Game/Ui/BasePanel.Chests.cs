using Tessarn.Engine.Widgets;
using Tessarn.Game.Services;

namespace Tessarn.Game.Ui;

// Chests, currencies, arenas and crews. A bonus chest holds twice as much, a festival one "plus" times.
public abstract partial class BasePanel
{
    static bool IsSpecialChest(int quality) => quality is 7 or 8 or 9;
    static float Times(bool isMvp, float plus) => (isMvp ? 2 : 1) * plus;

    public static string ChestName(int index) => index == 0 ? "Training Chest" : Tables.chestNames[index];
    public static string ChestImg(int index) => "s_chest_" + Digits(index);

    static readonly uint[] chestPaints = [0x8A6A44, 0x6F8796, 0x2C7F5F, 0x2450A8, 0x4F2FA6, 0xC8641F, 0x1B2D38, 0x0F8F96, 0xC02A74, 0xF7A63C];
    /// <summary>The colour that a chest is painted in, for what surrounds it.</summary>
    public static Color ChestPaint(int index) => Color.FromRgb(chestPaints[Math.Clamp(index, 0, chestPaints.Length - 1)]);

    public static void SetChestArenaImg(Transform spriteArena, int arena, int quality)
    {
        if (spriteArena.Object.Get<Sprite>() is { } sprite) sprite.SpriteName = "chest_arena_" + Digits(arena);
        spriteArena.Object.Active = !IsSpecialChest(quality) && arena > 0;
    }

    public static int ChestPrice(string key) => Tables.shop.buyChest[key][Owner.arena];

    /// <summary>The range of gold; what a bonus adds stands behind both ends in green.</summary>
    public static string ChestGold(int index, int arena, bool isMvp, float plus)
    {
        var chest = Tables.chest[index][arena];
        var (low, high) = ((int)MathF.Floor(chest.min * 0.9f), (int)MathF.Ceiling(chest.max * 1.1f));
        if (low == 0 && high == 0) return "0";
        var times = Times(isMvp, plus);
        var (fullLow, fullHigh) = ((int)MathF.Floor(times * low), (int)MathF.Floor(times * high));
        return times > 1
            ? $"{Digits(low)}[00EF5BFF](+{Digits(fullLow - low)})[-] - {Digits(high)}[00EF5BFF](+{Digits(fullHigh - high)})"
            : $"{Digits(fullLow)}-{Digits(fullHigh)}";
    }

    public static string ChestProp(int index, int arena, bool isMvp, float plus) =>
        "x" + Digits((int)MathF.Ceiling(Times(isMvp, plus) * Tables.chest[index][arena].count));

    public static string ChestLeastDesc(int index) => IsSpecialChest(index) ? "Contain: " : "Contains at least:";

    /// <summary>How many parts of each quality from 1 on are certain.</summary>
    public static List<int> ChestLeast(int index, int arena, bool isMvp, float plus) =>
        [.. Tables.chest[index][arena].quality.Skip(1).Select(q => (int)MathF.Floor(Times(isMvp, plus) * q))];

    /// <summary>The chance of each quality from 1 on; what is certain has none.</summary>
    public static List<string> ChestProbability(int index, int arena, bool isMvp, float plus) =>
        Chances(index, arena, isMvp, plus).ConvertAll(static chance => chance switch { null => "", 0 => "<1%", { } share => Digits(share) + "%" });

    public static string ChestProbabilityLeft(int index, int arena, bool isMvp, float plus)
    {
        var told = Chances(index, arena, isMvp, plus).Sum(static chance => chance is { } share ? Math.Max(1, share) : 0);
        return Digits(Math.Max(0, 100 - told)) + "%";
    }

    /// <summary>In percent, for each quality from 1 on. Null where there is no chance to tell, 0 below one percent.</summary>
    static List<int?> Chances(int index, int arena, bool isMvp, float plus) =>
        [.. Tables.chest[index][arena].quality.Skip(1).Select(q => Percent(Times(isMvp, plus) * q))];

    static int? Percent(float chance) => chance is <= 0 or >= 1 ? null : chance < 0.01f ? 0 : (int)MathF.Floor(chance * 100);

    public static void ShowFestival(Transform spriteFestival, Festival? festival, string chestName)
    {
        if (string.IsNullOrEmpty(festival?.name) || spriteFestival.Object.Get<Sprite>() is not { } sprite) return;
        if (spriteFestival.Find("SpriteFestivalAtlas")?.Object.Get<Sprite>() is { } source) sprite.Atlas = source.Atlas;
        sprite.SpriteName = $"{chestName}_{festival.name.ToLowerInvariant()}";
        spriteFestival.Object.Active = true;
    }

    public static void ShowSpecialMVP(Transform tf)
    {
        if (TextTool.Instance.IsChinese() && tf.Object.Get<Sprite>() is { } sprite) sprite.SpriteName = "chest_mvp_zh";
    }

    public static string GemOrGoldImg(int index, Currency which) => (which == Currency.Gems ? "s_gem_" : "s_gold_") + Digits(index);
    public static string GemOrGoldIcon(Currency which) => which == Currency.Gems ? "gem_icon" : "gold_icon";

    public static string AutoAddComma(int num) => num.ToString("#,0", System.Globalization.CultureInfo.InvariantCulture);

    public static void SetArenaImage(Transform spriteArena, int arena)
    {
        if (spriteArena.Object.Get<Sprite>() is { } sprite) sprite.SpriteName = "top_arena_" + Digits(arena);
    }

    public static string GetArenaName(int arena) =>
        TextTool.Instance.LanguageForUI(Tables.arenaInfo[arena].name) + (arena > 0 ? ARENA_LEVELS[(arena - 1) % 3] : "");

    /// <summary>Reload of guns, secondary guns, torpedoes, aircraft; defence against the same; repair; speed.</summary>
    public static List<int> GetCrewPropertyDefaultValues() => [.. new int[10]];

    public static string GetViewDeckName(int deckIndex)
    {
        var name = Owner.crew.decks[deckIndex].name;
        return string.IsNullOrEmpty(name) ? TextTool.Instance.Text("Crew {0}", deckIndex + 1) : name;
    }
}
