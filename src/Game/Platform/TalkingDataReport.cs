/*
 * Turns game events into flat records of text fields and hands each to taker under the name of its
 * kind. The public methods choose the kind and the field names, and all of them end in Record,
 * which tests the switch, adds the player's id and name, and converts the values. Purchases of
 * gold, gifts and crew share their layout through Bought, while battles, chests and parts take
 * names from the ship tables. Set enable and taker first: a record made without a taker is lost.
 */
using System.Globalization;
using Tessarn.Game.Notes;
using Tessarn.Game.Services;
using Tessarn.Shared.Protocol.Records;

namespace Tessarn.Game.Platform;

/// <summary>Hears what players do and makes a record of each deed: texts by name, the player's id and name first.</summary>
public sealed class TalkingDataReport : KVSingleton<TalkingDataReport>
{
    public const string OUTSIDE_GUIDE_UNLOCK_CHEST = "unlock_chest", OUTSIDE_GUIDE_OPEN_CHEST = "open_chest",
        OUTSIDE_GUIDE_ENHANCE_SHIP = "enhance_ship", OUTSIDE_GUIDE_BATTLE = "battle", OUTSIDE_GUIDE_CHANGE_NAME = "change_name",
        OUTSIDE_GUIDE_UPGRADE_SHIP = "upgrade_ship", OUTSIDE_GUIDE_BUILD_SHIP = "build_ship", OUTSIDE_GUIDE_UNLOCK_LEGION = "unlock_legion";
    public const int BATTLE_CHEST = 0, FREE_CHEST = 1, SHOP_CHEST = 2, OFFER_CHEST = 3, MY_LEAGUE_CHEST = 4, LEGION_LEAGUE_CHEST = 5, PASS_CHEST = 6;
    public const int BUY_SUCCESS = 1, BUY_FALSE = 0;
    /// <summary>A special chest counts as a gift of this name and its quality.</summary>
    public const string PLAYER_GIFT_DS = "chest";
    const int Gold = 4;

    bool isOn;
    /// <summary>Records are made only while this is on.</summary>
    public static ref bool enable => ref Instance.isOn;
    /// <summary>Takes each record with the name of its kind.</summary>
    public Action<string, IReadOnlyDictionary<string, string>>? taker;

    /// <summary>
    /// Read anew at each use, so the tables need to be loaded only before a record that names
    /// ships, parts or chests.
    /// </summary>
    static ShipOutside Tables => ShipOutsideDB.shipOutside!;

    /// <summary>
    /// The one way to taker, which is called on the caller's thread before this returns. A null id,
    /// name or value becomes an empty text.
    /// </summary>
    internal void Record(string kind, string? id, string? name, params ReadOnlySpan<(string Key, object? Value)> fields)
    {
        if (!isOn) return;
        var record = new Dictionary<string, string> { ["player_id"] = id ?? "", ["player_name"] = name ?? "" };
        // Assigning by key means a repeated key keeps its last value, so callers must merge
        // duplicates themselves. The invariant culture writes 1.5 with a point on every machine,
        // and an enum value is written by its name.
        foreach (var (key, value) in fields) record[key] = Convert.ToString(value, CultureInfo.InvariantCulture) ?? "";
        taker?.Invoke(kind, record);
    }

    /// <summary>
    /// Level 3 and step 2 are written as "3,2" in a single field.
    /// </summary>
    public void PlayerGuideRecord(string id, string name, int battleGuideLevel, int battleGuideStep) =>
        Record("player_guide_process", id, name, ("player_battle_step", $"{battleGuideLevel},{battleGuideStep}"));

    /// <summary>
    /// Shares its kind with the battle guide; only the field name, player_outside_step or
    /// player_battle_step, tells the two apart.
    /// </summary>
    public void PlayerGuideRecord(string id, string name, string outsideGuide) =>
        Record("player_guide_process", id, name, ("player_outside_step", outsideGuide));

    public void PlayerOfflineRecord(Player player) => StatusRecord("player_offline_status", player);

    /// <summary>
    /// Makes a snapshot of the player under the given kind. Each ship and chest gets a field of its
    /// own with its key at the end of the name, so the set of fields differs from player to player.
    /// </summary>
    internal void StatusRecord(string kind, Player player)
    {
        // Tested here as well as in Record, because the ships and chests would otherwise be
        // gathered before Record could refuse.
        if (!isOn) return;
        Record(kind, player.id, player.name,
        [
            ("player_gold", player.GetGoldStatus()), ("player_gem", player.GetGemStatus()),
            ("player_score", player.score), ("player_arena", player.arena),
            ("player_legion_id", player.clan), ("player_legion_name", player.HasLegion() ? player.clanName : "none"),
            .. player.dock.GetShipsData().Select(static ship => ("player_owned_ship_" + ship.Key, (object?)ship.Value)),
            .. player.bonus.GetChestsData().Select(static chest => ("player_owned_chest_" + chest.Key, (object?)chest.Value)),
        ]);
    }

    /// <summary>
    /// Both times are in seconds, and the start is worked out from the end: a battle of 300 that
    /// ends at 1000 began at 700. The shipId must be an index into shipsBase.
    /// </summary>
    public void PlayerBattleRecord(string id, string name, int getScore, float mvpScore, int kill,
        int battleMode, int battleTeam, int battleId, int battleResult,
        long battleTime, long endTime, int shipId, int shipLevel, bool getMvp)
    {
        // The arguments below, with their table lookup, are evaluated before Record runs, so the
        // switch has to be tested first.
        if (!isOn) return;
        Record("player_battle_status", id, name, ("battle_get_score", getScore),
            ("battle_self_mvp_score", mvpScore.ToString("F1", CultureInfo.InvariantCulture)), ("battle_self_kill", kill), ("battle_id", battleId),
            ("battle_type", $"{(GAME_MODE)battleMode}_{battleTeam}"), ("battle_result", (GAME_RESULT)battleResult),
            ("battle_start_time", Moment(endTime - battleTime)), ("battle_end_time", Moment(endTime)),
            ("battle_ship_info", $"{Tables.shipsBase[shipId].name}_{shipLevel}"), ("battle_get_mvp", getMvp));

        // A fixed pattern and culture keep these texts alike on every machine, and sortable as
        // plain text.
        static string Moment(long seconds) => RerodeviValue.GetDateTime(seconds).ToString("yyyy-MM-dd HH:mm:ss", CultureInfo.InvariantCulture);
    }

    public void PlayerAchievementRecord(string id, string name, int frontGem, int gem, int achievementId) =>
        Record("player_achievement_status", id, name,
            ("player_front_gem", frontGem), ("player_get_gem", gem), ("player_achievement_id", achievementId));

    /// <summary>
    /// A quality of -1 has no entry in chestNames and gets a fixed name; any other must be a valid
    /// index there.
    /// </summary>
    public void PlayerOpenChestRecord(string id, string name, int arena, int quality, int cost, int origin, ChestHaul haul)
    {
        if (!isOn) return;
        // Items are summed by index because Record would let a later field replace an earlier one:
        // "2|5" with counts 3 and 4 gives one field of 7.
        Record("player_open_chest_status", id, name,
        [
            ("player_arena", arena), ("player_chest_id", quality),
            ("player_chest_name", quality == -1 ? "Training Chest" : Tables.chestNames[quality]),
            ("player_cost_gem", cost), ("player_chest_origin", origin),
            // A part may lie in a chest more than once.
            .. haul.openInfos.GroupBy(static item => item.index)
                .Select(static items => ("player_chest_" + NameOf(items.Key), (object?)items.Sum(static item => item.count))),
            ("player_chest_out_gold", haul.outGold),
        ]);
    }

    /// <summary>
    /// An index of two pieces is ship and part: "2|5" gives the name of ship 2, an underscore and
    /// its part 5. Any other shape is kept as it stands.
    /// </summary>
    static string NameOf(string item) => item switch
    {
        OpenInfo.Gold => "gold",
        OpenInfo.Gem => "gem",
        _ when item.Split('|') is [var ship, var part] => PartName(Number(ship), Number(part)),
        _ => item,
    };

    /// <summary>
    /// Throws on anything but a whole number, so both pieces of a part's index must be numeric.
    /// </summary>
    static int Number(string digits) => int.Parse(digits, CultureInfo.InvariantCulture);
    static string PartName(int ship, int part) => $"{Tables.shipsBase[ship].name}_{Tables.shipsBase[ship].part[part]}";

    /// <summary>
    /// The part's name goes into the field name and num is its value. Both indices must lie within
    /// the tables, as PartName looks them up before Record is called.
    /// </summary>
    public void PlayerBuyPropRecord(string id, string name, int frontGold, int frontGem, int gold, int gem,
        int cost, int s_index, int p_index, int num, int buySuccess) =>
        Record("player_buy_prop_status", id, name,
            ("player_front_gold", frontGold), ("player_front_gem", frontGem), ("player_gold", gold), ("player_gem", gem),
            ("player_cost_gold", cost), ("player_prop_" + PartName(s_index, p_index), num), ("player_buy_success", buySuccess));

    /// <summary>
    /// The chest's name comes from the caller here, not from the tables as it does when a chest is
    /// opened.
    /// </summary>
    public void PlayerBuyChestRecord(string id, string name, int frontGem, int gem, int cost, int quality, string chestName, int buySuccess) =>
        Record("player_buy_chest_status", id, name, ("player_front_gem", frontGem), ("player_gem", gem), ("player_cost_gem", cost),
            ("player_chest_id", quality), ("player_chest_name", chestName), ("player_buy_success", buySuccess));

    /// <summary>
    /// Gold is paid for with gems, so the cost goes under player_cost_gem.
    /// </summary>
    public void PlayerBuyGoldRecord(string id, string name, int frontGold, int frontGem, int gold, int gem,
        int cost, string goldName, int buySuccess) =>
        Bought("player_buy_gold_status", id, name, frontGold, frontGem, gold, gem, "player_cost_gem", cost, "player_gold_name", goldName, buySuccess);

    public void PlayerBuyGiftRecord(string id, string name, int frontGold, int frontGem, int gold, int gem,
        int cost, string giftId, int buySuccess) =>
        Bought("player_buy_gift_status", id, name, frontGold, frontGem, gold, gem, "player_cost_gem", cost, "player_gift_id", giftId, buySuccess);

    /// <param name="goldOrGemType">What it was paid with: gold (4) or gems (3).</param>
    public void PlayerBuyCrewRecord(string id, string name, int frontGold, int frontGem, int gold, int gem,
        int goldOrGemType, int cost, string crewId, int buySuccess) =>
        Bought("player_buy_crew_status", id, name, frontGold, frontGem, gold, gem,
            goldOrGemType == Gold ? "player_cost_gold" : "player_cost_gem", cost, "player_crew_id", crewId, buySuccess);

    /// <summary>
    /// The common layout of a purchase: only the names of the cost field and of the bought thing
    /// vary. The front amounts and the plain ones are written as given, without checking them
    /// against the cost.
    /// </summary>
    void Bought(string kind, string id, string name, int frontGold, int frontGem, int gold, int gem,
        string costKey, int cost, string thingKey, string thing, int success) =>
        Record(kind, id, name,
            ("player_front_gold", frontGold), ("player_front_gem", frontGem), ("player_gold", gold), ("player_gem", gem),
            (costKey, cost), (thingKey, thing), ("player_buy_success", success));
}
