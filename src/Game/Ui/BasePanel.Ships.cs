using System.Globalization;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Flow;

namespace Tessarn.Game.Ui;

// Ships, their parts and their power, told alike on every screen.
public abstract partial class BasePanel
{
    static ShipOutside Tables => ShipOutsideDB.shipOutside!;
    protected static Player Owner => GameCore.Instance.pd!;

    /// <summary>Strangers may sail ships that this game's table lacks.</summary>
    public static bool HasShip(int ship) => ship >= 0 && ship < Tables.shipsBase.Count;
    static ShipBase Base(int ship) => Tables.shipsBase[ship];
    static Ship Held(int ship) => Owner.dock.ships[ship];
    static int Need(int ship) => Rules.Steps(ship)[Held(ship).level].count;
    static bool IsTopLevel(int ship) => Held(ship).level >= Rules.Steps(ship).Count;
    /// <summary>For a text that is a number alone. Among other words <c>$"{number}"</c> says the same: the game's culture is fixed.</summary>
    public static string Digits(int number) => number.ToString(CultureInfo.InvariantCulture);

    public static string ShipName(int index) => Base(index).name.ToUpperInvariant();
    public static string ShipImg(int index) => "arena_" + Base(index).name.ToLowerInvariant();
    public static string ShipTypeName(int index) => Tables.shipsCategory[Base(index).category].name;
    public static string ShipTypeImg(int index) => Tables.shipsCategory[Base(index).category].img;
    public static int ShipQuality(int index) => Base(index).quality;
    public static int ShipLv(int index) => Held(index).level;
    public static string ShipLvImage(int index) => index == -1 ? "ship_lv_0" : ShipLvImage(index, ShipLv(index));
    public static string ShipLvImage(int index, int currentLevel) => "ship_lv_" + Digits(Base(index).baseLevel + Math.Max(currentLevel, 1));
    public static string ShipChooseBg(int s_index) => "ship_choose_bg_" + Digits(ShipQuality(s_index));

    public static void SetShipStar(int s_index, Transform itemStar)
    {
        for (var i = 0; i < itemStar.ChildCount; i++) itemStar.GetChild(i).Object.Active = ShipQuality(s_index) >= i;
        itemStar.Object.Get<Layout>()?.Reposition();
    }

    public static string ShipPropName(int s_index, int p_index) => Base(s_index).part[p_index];
    public static string ShipPropImg(int s_index, int p_index) => $"ship_{ShipName(s_index)}_{Digits(p_index)}";
    public static int ShipPropNum(int s_index, int p_index) => Held(s_index).modules[p_index];

    /// <summary>-1 at the last level, 1 when the parts for the next step are there, else 0.</summary>
    public static int ShipUpgrade(int s_index, int p_index) => IsTopLevel(s_index) ? -1 : ShipPropNum(s_index, p_index) >= Need(s_index) ? 1 : 0;

    public static float ShipPropValue(int s_index, int p_index) => ShipPropValue(s_index, p_index, ShipPropNum(s_index, p_index));
    public static float ShipPropValue(int s_index, int p_index, int now) => IsTopLevel(s_index) ? -1 : Math.Min((float)now / Need(s_index), 1);

    public static string ShipPropInfo(int s_index, int p_index) => ShipPropInfo(s_index, p_index, ShipPropNum(s_index, p_index));

    public static string ShipPropInfo(int s_index, int p_index, int now)
    {
        if (IsTopLevel(s_index)) return $"{Digits(now)}/{Digits(Room(s_index))}";
        var ship = Held(s_index);
        return ship.active[p_index] || ship.level == 0 ? Digits(now) : $"{Digits(now)}/{Digits(Need(s_index))}";
    }

    /// <summary>
    /// What <see cref="ShipStatus"/> says: she can be built;
    /// she stands and lacks parts, can have one enhanced, can be upgraded, is at the last level.
    /// </summary>
    public const int CanBuild = 4, LacksParts = 5, CanEnhance = 6, CanUpgrade = 7, AtTop = 8;

    /// <summary>What there is to do for a ship. Below <see cref="CanBuild"/>: so many of her four parts are complete.</summary>
    public static int ShipStatus(int index)
    {
        var ship = Held(index);
        var ready = Enumerable.Range(0, ship.modules.Count).Where(p => ShipUpgrade(index, p) == 1);
        if (ship.level <= 0) return ready.Count();
        if (IsTopLevel(index)) return AtTop;
        if (ship.active.TrueForAll(static a => a)) return CanUpgrade;
        return ready.Any(p => !ship.active[p]) ? CanEnhance : LacksParts;
    }

    /// <summary>All the parts that a kind can still use.</summary>
    static int PartsToTop(int ship) => Rules.PartsToTop(ship, Held(ship).level);
    /// <summary>So many more are kept.</summary>
    static int Room(int ship) => Tables.shop.buyProp[ShipQuality(ship)].max;

    public static bool ShipPropReachLimit(int s_index, int p_index, bool isOpen) =>
        ShipPropNum(s_index, p_index) >= PartsToTop(s_index) + (isOpen ? Room(s_index) : 0);

    public static int ShipPropOverNum(int s_index) => Held(s_index).modules.Sum(held => Math.Max(0, held - PartsToTop(s_index)));
    public static bool ShipPropIsNew(int s_index, int p_index, int count) => ShipLv(s_index) == 0 && ShipPropNum(s_index, p_index) == count;
    public static int ShipUpgradeGold(int index) => Rules.Steps(index)[ShipLv(index)].gold;
    /// <param name="p_index">All parts of a ship cost the same.</param>
    public static int PropPrice(int s_index, int p_index, int count) => count * Tables.shop.buyProp[ShipQuality(s_index)].price;
    /// <inheritdoc cref="PropPrice"/>
    public static int PropOldPrice(int s_index, int p_index, int count) => count * Tables.shop.buyProp[ShipQuality(s_index)].old_price;

    /// <summary>The best value of one statistic over the ship's class: what full bars are measured against.</summary>
    public static int GetShipPropMax(int s_index, int p_index)
    {
        // Carriers and submarines are measured together.
        static int Class(int ship) => Math.Min(3, Base(ship).category);
        var peers = Enumerable.Range(0, Tables.shipsBase.Count).Where(ship => Class(ship) == Class(s_index));
        var tops = peers.Select(static ship => Tables.allSD[ship][^1]);
        return tops.Max(top => p_index switch { 0 => top.armor, 1 => top.mDPS, 2 => top.sDPS, _ => top.DF });
    }

    public static string DonateShipPropInfoNew(int s_index, int p_index)
    {
        var held = $"[00FFFFFF]{Digits(ShipPropNum(s_index, p_index))}[-]";
        return IsTopLevel(s_index) || Held(s_index).active[p_index] ? held : $"{held}/{Digits(Need(s_index))}";
    }

    /// <summary>Draws how far a part has come into its cell.</summary>
    /// <param name="count">As if there were so many of it; otherwise all that the player has.</param>
    public void ShowUpgradeStatus(Transform btnProp, int s_index, int p_index, int? count = null)
    {
        var now = count ?? ShipPropNum(s_index, p_index);
        var value = ShipPropValue(s_index, p_index, now);
        var ship = Held(s_index);
        var (isActive, isTop) = (ship.active[p_index], value < 0);
        var canEnhance = value == 1 && !isActive && ship.level != 0;
        var info = btnProp.Child<Label>("SpriteInfoBack/LabelLvInfo");
        // Beyond the top level parts count towards nothing.
        if (isTop) info.SetText("Owned: {0}", now);
        else info.SetText(ShipPropInfo(s_index, p_index, now));
        btnProp.Child<ProgressBar>("ProgressProp").Value = isTop ? 0 : isActive ? 1 : value;
        var paint = canEnhance ? "gain" : isActive || value == 1 ? "steel" : "amber";
        btnProp.Child<Sprite>("SpriteFore").Color = Color.Palette[paint];
        // The parts of a ship that isn't built have none.
        if (FindChild(btnProp, "SpriteArrow") is { } arrow) arrow.Object.Active = canEnhance;
    }

    public static int ShipPower(int s_index, int lv) => Tables.allSD[s_index][lv].PR;

    /// <summary>What one enhanced part adds.</summary>
    public static int ShipPowerInstensify(int s_index, int lv) =>
        lv + 1 >= Tables.allSD[s_index].Count ? 0 : (int)MathF.Ceiling((ShipPower(s_index, lv + 1) - (float)ShipPower(s_index, lv)) * Rules.EnhancedShare / Rules.ShipParts);

    public static int GetCurrentShipPower(List<bool> active, int s_index, int lv)
    {
        var enhanced = lv == 0 ? 0 : active.Count(static a => a);
        return ShipPower(s_index, lv) + enhanced * ShipPowerInstensify(s_index, lv);
    }
}
