using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Ui;

namespace Tessarn.Game.Lobby.League;

/// <summary>A league on the trophy road, with what whoever reaches it gets: a sea to fight on, or a ship's part.</summary>
public sealed class RoadStop : BasePanel
{
    const string REWARD_MAP = "map", REWARD_PART = "part";
    /// <summary>The frame of a reward that can be claimed, that has been, and that is still ahead.</summary>
    const string REWARD_PART_COLLECTING_BG = "rank_now_bg", REWARD_PART_COLLECTED_BG = "rank_enable_bg", REWARD_PART_COLLECT_BG = "rank_disable_bg";
    const float Ahead = 0.55f;

    public Sprite spriteRing = null!, spriteArena = null!, spriteStatus = null!, spriteMap = null!, spritePart = null!, spriteIcon = null!;
    public Label labelNum = null!, labelName = null!, labelCount = null!;
    public SceneObject itemReward = null!, spriteDone = null!, spriteGlow = null!, spriteNext = null!, itemCollect = null!;
    public EventTrigger btnClaim = null!;
    int index;
    bool isPart;

    public void Show(int league, Action claim)
    {
        index = league;
        SetArenaImage(spriteArena.Transform, league);
        labelNum.Text = Digits(ShipOutsideDB.shipOutside!.arenaInfo[league].arena);
        itemCollect.Active = false;
        var reward = ShipOutsideDB.shipOutside.trophyRewards[league];
        isPart = reward.category == REWARD_PART;
        itemReward.Active = isPart || reward.category == REWARD_MAP;
        (spriteMap.Object.Active, spritePart.Object.Active) = (!isPart, isPart);
        if (reward.Part is var (ship, part)) ShowPart(ship, part);
        else if (itemReward.Active)
        {
            spriteMap.SpriteName = "map_" + reward.desc.ToLowerInvariant();
            labelName.SetText(reward.desc + " Mode");
        }
        BtnBindChangeEvent(btnClaim, claim);
        Refresh();
    }

    void ShowPart(int ship, int part)
    {
        labelName.SetText(ShipPropName(ship, part));
        labelCount.Text = "x1";
        spritePart.SpriteName = "shop_part_bg_circle_" + Digits(ShipQuality(ship));
        spriteIcon.SpriteName = ShipPropImg(ship, part);
    }

    /// <summary>What was reached once stays reached, also when a new season takes trophies back. Parts are claimed one after the other.</summary>
    public void Refresh()
    {
        var career = Owner.statistic;
        var isReached = IsReached(index);
        var canClaim = isPart && isReached && index == career.road;
        spriteStatus.SpriteName = canClaim ? REWARD_PART_COLLECTING_BG : isReached ? REWARD_PART_COLLECTED_BG : REWARD_PART_COLLECT_BG;
        (btnClaim.Object.Active, spriteGlow.Active, spriteDone.Active) = (canClaim, canClaim, isReached && !canClaim);
        spriteNext.Active = index == Next;
        spriteMap.Alpha = spritePart.Alpha = isReached || index == Next ? 1 : Ahead;
        labelName.Color = Color.Palette[isReached || index == Next ? "foam" : "ice"];
    }

    static bool IsReached(int league)
    {
        var (career, table) = (Owner.statistic, ShipOutsideDB.shipOutside!);
        return table.trophyRewards[league].category == REWARD_PART
            ? league <= career.road && career.arena >= league
            : career.score >= table.arenaInfo[league].arena;
    }

    /// <summary>The league whose reward comes next; -1 at the road's end.</summary>
    static int Next => Enumerable.Range(0, ShipOutsideDB.shipOutside!.trophyRewards.Count)
        .FirstOrDefault(static league => IsReward(league) && !IsReached(league), -1);

        static bool IsReward(int league) => ShipOutsideDB.shipOutside!.trophyRewards[league].category is REWARD_PART or REWARD_MAP;

    /// <summary>The course has come as far as this.</summary>
    public void ShowCourse(bool isPassed)
    {
        spriteRing.Color = Color.Palette[isPassed ? "amber" : "steel"];
        spriteArena.Grey = !isPassed;
        labelNum.Color = Color.Palette[isPassed ? "foam" : "ice"];
    }
}
