namespace Tessarn.Game.Platform.Spare;

/// <summary>What the services that listen could be told besides.</summary>
public static class MoreReports
{
    extension(TalkingDataReport report)
    {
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
