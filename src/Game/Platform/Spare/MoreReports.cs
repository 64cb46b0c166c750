namespace Tessarn.Game.Platform.Spare;

/// <summary>What the services that listen could be told besides.</summary>
public static class MoreReports
{
    public const string REWARD_BY_FREE_CHEST = "reward_by_free_chest", REWARD_BY_ACHIEVEMENT = "reward_by_achievement";
    /// <summary>What diamonds are spent on. The two that end in a bar are followed by the chest's name.</summary>
    public const string PURCHASE_BY_CHANGE_NAME = "change_name", PURCHASE_BY_BATTLE = "battle_", PURCHASE_BY_SHOP = "shop_",
        PURCHASE_BY_BUY_PART = "buy_part", PURCHASE_BY_BUILD_SHIP = "build_ship", PURCHASE_BY_ENHANCE_SHIP = "enhance_ship",
        PURCHASE_BY_UPGRADE_SHIP = "upgrade_ship", PURCHASE_BY_CREATE_LEGION = "create_legion";

    extension(TalkingDataReport report)
    {
        // An outside service could keep accounts of its own by these three. None does.
        public void Init(Player player) { }
        public void RewardRecord(double currencyAmount, string reason) { }
        public void PurchaseRecord(string item, int itemNumber, double priceInVirtualCurrency) { }

        public string? ChangeChannelName() =>
            GameConfig.GAME_CHANNEL == GameChannel.YJ ? NativeMgr.Instance.GetChanelId() : GameConfig.GetChannelName();
        public void PlayerLoginRecord(Player player) => report.StatusRecord("player_login_status", player);

        public void PlayerTaskRecord(string id, string name, int taskId, int taskArena) =>
            report.Record("player_task_status", id, name, ("player_task_id", taskId), ("player_task_arena", taskArena));
    }

    extension(Stat)
    {
        public static void LogEventPlayerLevelup(BaseFirebaseService service, int newLevel) =>
            Stat.LogEvent(service, Stat.EventPlayerLevelUp, Stat.ParamValue, newLevel);
    }

    extension(FirebaseService)
    {
        /// <summary>The values of a link by their keys; those of a repeated key are joined by commas.</summary>
        public static Dictionary<string, string> DecodeQueryParameters(string query)
        {
            ArgumentNullException.ThrowIfNull(query);
            var values = new Dictionary<string, string>();
            foreach (var piece in query.TrimStart('?').Split(['&', ';'], StringSplitOptions.RemoveEmptyEntries))
            {
                if (piece.Split('=', StringSplitOptions.RemoveEmptyEntries) is not [var key, .. var rest]) continue;
                var value = string.Join('=', rest);
                values[key] = values.TryGetValue(key, out var before) ? before + "," + value : value;
            }
            return values;
        }
    }
}
