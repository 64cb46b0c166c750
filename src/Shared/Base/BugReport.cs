namespace Tessarn.Shared.Base;

/// <summary>Follows a visit for those who look for faults. Only what doesn't fit together in a battle leaves a trace here, in the log.</summary>
public sealed class BugReport : KVSingleton<BugReport>
{
    public void Init() { }
    public void LoginTrack() { }
    public void Start(string ac, int lv, string accType) { }
    public void StartBattleMission(int arena, string shipName) { }
    public void BattleFailed() { }
    public void BattleCompleted() { }
    public void RewardGem(int num, int type) { }
    public void End() { }
    public void AddEvent(string name, string content) => Outlog.Debug($"[{name}] {content}");
}
