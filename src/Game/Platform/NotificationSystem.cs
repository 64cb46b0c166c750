using Tessarn.Game.Services;

namespace Tessarn.Game.Platform;

/// <summary>Reminds the player of chests while the game is minimised. It goes on by itself then, so it keeps its own appointments.</summary>
public sealed class NotificationSystem : KVSingleton<NotificationSystem>
{
    public Player? player;
    /// <summary>When each notice is due by this machine's clock, and its text key.</summary>
    readonly List<(long Due, string Key)> schedule = [];
    float wait;

    public IReadOnlyList<(long Due, string Key)> Schedule => schedule;

    public void Init(Player player) => this.player = player;

    public void SendNotifications()
    {
        if (player == null) return;
        schedule.Clear();
        CreateNotification(player.daily.GetFreeCountDownTime(), FontDB.FREE_CHEST);
        CreateNotification(player.daily.newQuest?.GetCrownCountDownTime() ?? 0, FontDB.CROWN_CHEST);
        foreach (var chest in player.bonus.chests) CreateNotification(chest.GetCountDownTime(), FontDB.CHEST);
    }

    public void CreateNotification(long seconds, string key)
    {
        if (seconds <= 0) return;
        var due = GameTime.GetLocalTime() + seconds;
        Outlog.Debug($"delivery{key}  count down time is {due}");
        schedule.Add((due, key));
    }

    public void ClearAllNotifications() => schedule.Clear();

    /// <summary>Looks once a second. What came due while the machine slept is told when it wakes.</summary>
    public void Update(float time)
    {
        if (schedule.Count == 0 || (wait -= time) > 0) return;
        wait = 1;
        var now = GameTime.GetLocalTime();
        foreach (var (due, key) in schedule) if (due <= now) Stage.Current.Platform.Notify(TextTool.Instance.LanguageForUI(key));
        schedule.RemoveAll(notice => notice.Due <= now);
    }
}
