namespace Tessarn.Shared.Account;

/// <summary>Parts that changed hands, or a member who gathers a team.</summary>
public class DonateRevOp
{
    public string? id, from, name;
    /// <summary>How many of the part the requester has now.</summary>
    public int parts;
    public int shipId, moduleIdx;
    public int realCount;
    /// <summary>Parts that are still missing.</summary>
    public int count;
    public int donateCount => realCount;
    public int trade_tokens_key, trade_tokens_value;
    public long ts;
}

public class ClanConfirm
{
    public int job = -1;
    public string clan = "", clanName = "";
    public long donateTs;
    public int statisticClan;
}
