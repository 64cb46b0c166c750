namespace Tessarn.Shared.Account;

// Replies about the account itself. Gold, gems and dust are new totals; a record that did not change is absent.

public class ChangeGuideRes : BaseRes
{
    public int gameGuide;
}

public class ChangeNameRes : BaseRes
{
    public string name = "", region = "";
    public int gem, renameTime;
}

/// <summary>The gems that the account holds now.</summary>
public class RechargeRes : BaseRes
{
    public int gem;
}

public class SocialRes : BaseRes
{
    /// <summary>Absent when nothing was bound.</summary>
    public Social? social;
}

public class LinkRes : BaseRes
{
    public string? link_code;
    public LinkPlayer? player;
}

/// <summary>The account behind a link code, as the other device shows it.</summary>
public class LinkPlayer
{
    public string name = "", region = "";
    public int gem, score, max_ship_lvl;
}

public class GetMailsRes : BaseRes
{
    /// <summary>Each a JSON text with "mailId", "category" and "content".</summary>
    public List<string>? mails;
}

public class GetSpansRes : BaseRes
{
    /// <summary>Each the JSON text of a <see cref="SpanInfo"/>.</summary>
    public List<string>? spans;
}

/// <summary>A sender whose letters are no longer taken, and since when.</summary>
public class SpanInfo : BaseRes
{
    public string region = "", name = "";
    public long ts;
}

public class ReportSpanRes : BaseRes;

public class GiftCodeRes : ContentRes
{
    public ExtData? extData;
    public PassInfo? passport;
}

public class GetRoadRewardRes : BaseRes
{
    public Dock? dock;
    public Statistic? statistic;
}

public class RefreshPassInfoRes : BaseRes
{
    public PassInfo? passport;
}

public class ClaimPassRewardRes : ContentRes
{
    public PassInfo? passport;
}

public class ClaimVipRewardRes : BaseRes
{
    public int gem;
    public ExtData? extData;
}

public class GetCheckinRewardRes : BaseRes
{
    public int gem, gold, dust;
    public Daily? daily;
    public CheckinDate? checkinDate;
}

/// <summary>The day as it stands after a quest, or after a request for parts.</summary>
public class DailyRes : BaseRes
{
    public Daily? daily;
}

/// <summary>A chest for the day's or the week's quests.</summary>
public class QuestChestRes : BaseRes
{
    public int gold, dust;
    public Daily? daily;
}

public class GetPlayerRewardRes : BaseRes
{
    public int gem, gold;
    public List<RewardSlot>? reward;
}

public class GetNoticeContent : BaseRes
{
    public List<NoticeContent>? notices;
}
