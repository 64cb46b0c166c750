namespace Tessarn.Shared.Account;

/// <summary>The ranks of a clan and what they may do, for game and servers. Their codes do not follow the ranks: a Regular came later.</summary>
public static class ClanRank
{
    public const int Recruit = 0, Regular = 4, Veteran = 1, ViceCommander = 2, Commander = 3;
    static readonly int[] order = [Recruit, Regular, Veteran, ViceCommander, Commander];

    /// <summary>The place of a rank, from the lowest up; −1 for whoever has none.</summary>
    public static int Height(int job) => Array.IndexOf(order, job);
    public static int Above(int job) => order[Math.Min(Height(job) + 1, order.Length - 1)];
    public static int Below(int job) => order[Math.Max(Height(job) - 1, 0)];

    /// <summary>May answer who wants to join.</summary>
    public static bool LetsIn(int job) => Height(job) >= Height(Veteran);
    /// <summary>May change the clan and its blacklists, send members away, lift and lower them, and answer challenges.</summary>
    public static bool Leads(int job) => Height(job) >= Height(ViceCommander);
    /// <summary>May lift or lower a member of one rank to another. Nobody lifts others to the own rank, or touches one of it.</summary>
    public static bool MayMove(int own, int job, int to) => Leads(own) && to != job && Height(job) < Height(own) && Height(to) < Height(own);
}

/// <summary>What screens ask of ranks. Every operation takes the code of a rank; nobody's counts as the lowest.</summary>
public sealed class JobAdapter : KVSingleton<JobAdapter>
{
    /// <summary>From the lowest up.</summary>
    static readonly string[] jobName = ["Recruit", "Regular", "Veteran", "Vice Commander", "Commander"];

    public int GetRealJobIndex(int jobIndex) => Math.Max(0, ClanRank.Height(jobIndex));
    public string GetJobName(int jobIndex) => jobName[GetRealJobIndex(jobIndex)];

    public bool IsRecruit(int jobIndex) => GetRealJobIndex(jobIndex) == 0;
    public bool IsCo_Leader(int jobIndex) => jobIndex == ClanRank.ViceCommander;
    public bool IsLeader(int jobIndex) => jobIndex == ClanRank.Commander;
    public bool AllowProcJoinAsk(int jobIndex) => ClanRank.LetsIn(jobIndex);
    public bool AllowSetting(int jobIndex) => ClanRank.Leads(jobIndex);
}
