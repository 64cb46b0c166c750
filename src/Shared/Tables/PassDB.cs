namespace Tessarn.Shared.Tables;

/// <summary>The rewards of the season pass, one for each level.</summary>
public static class PassDB
{
    public static List<PassReward> passRewards = [];

    public static void Init() => passRewards = ResourceLoader.LoadConfig<List<PassReward>>("pass");
}

public class PassReward
{
    /// <summary>Who may take it: 0 everybody, 1 owners of the gold pass, 2 of the diamond pass.</summary>
    public int pass;
    public string reward = "";
    public int reward_cnt;
}
