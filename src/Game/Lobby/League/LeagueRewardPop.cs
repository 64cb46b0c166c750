using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Ui;
using Tessarn.Game.Ui.Popups;

namespace Tessarn.Game.Lobby.League;

/// <summary>
/// The trophy road: all leagues on one course, with what each of them gives. Seas open by themselves, parts are claimed one after
/// the other. Above the course lie the ships that the parts will build.
/// </summary>
public sealed class LeagueRewardPop : BasePop
{
    const int STEP_WIDTH = 430, FrameFrom = 1502, FrameStep = 2150;
    /// <summary>The chart lies far below the course.</summary>
    const float ChartSpeed = 1 / 3f;
    /// <summary>One sees where one has come from before the ship sails to its place.</summary>
    const float ComesFrom = 2 * STEP_WIDTH;

    public EventTrigger btnClose = null!;
    public ScrollView scrollRoad = null!;
    public Strip strip = null!;
    public SeaChart chart = null!;
    public Transform itemThumb = null!, itemArenaIcon = null!, itemFrames = null!;
    public ProgressBar progressReward = null!;
    public Sprite spriteBack = null!, spriteFore = null!;
    public readonly List<int> rewardShip = [];
    readonly List<RoadStop> stops = [];

    static List<ArenaProperty> Leagues => ShipOutsideDB.shipOutside!.arenaInfo;
    static int Last => Owner.clientConfig.arenaLevel;

    public override void Show(MasterControl mc)
    {
        SetMasterControl(mc, OverTab);
        InitUI();
        ShowRewardProgress();
        ShowScrollProgress();
        BtnBindChangeEvent(btnClose, Object.Destroy);
    }

    void InitUI()
    {
        var width = Last * STEP_WIDTH;
        strip.ContentSize = new(width + 2 * strip.Transform.LocalPosition.X, 0);
        spriteBack.Width = spriteFore.Width = width;
        progressReward.Transform.LocalPosition = new(width / 2f, 0, 0);
        for (var league = 0; league <= Last; league++)
        {
            var stop = masterControl.Create("ItemRoadStop", itemArenaIcon)!.Get<RoadStop>()!;
            stop.Object.Name = Digits(league);
            stop.Transform.LocalPosition = new(league * STEP_WIDTH, 0, 0);
            stop.Show(league, () => Claim(stop));
            stop.ShowCourse(league <= Owner.arena);
            stops.Add(stop);
            if (ShipOutsideDB.shipOutside!.trophyRewards[league].Part is var (ship, _) && !rewardShip.Contains(ship)) AddShipFrame(ship);
        }
    }

    void AddShipFrame(int ship)
    {
        var frame = masterControl.Create("ItemRoadShip", itemFrames)!.Get<RoadShip>()!;
        frame.Transform.LocalPosition = new(FrameFrom + FrameStep * rewardShip.Count, 0, 0);
        frame.Show(ship, scrollRoad);
        rewardShip.Add(ship);
    }

    /// <summary>How far along the road so many trophies are, from 0 to 1.</summary>
    /// <param name="league">The league that they belong to.</param>
    public static float PlaceOf(int league, int trophies, int last, IReadOnlyList<ArenaProperty> leagues)
    {
        if (league >= last) return 1;
        var (from, to) = (leagues[league].arena, leagues[league + 1].arena);
        return (league + (float)(trophies - from) / (to - from)) / last;
    }

    void ShowRewardProgress()
    {
        progressReward.Value = PlaceOf(Owner.arena, Owner.score, Last, Leagues);
        itemThumb.LocalPosition = new(progressReward.Value * spriteFore.Width, 0, 0);
        itemThumb.Child<Label>("Flag/LabelNum").Text = Digits(Owner.score);
    }

    /// <summary>The view goes to what can be claimed, else to the player.</summary>
    void ShowScrollProgress()
    {
        var isDue = Owner.CheckArenaRoadHasReward();
        var league = isDue ? Owner.statistic.road : Owner.arena;
        var place = league < 3 ? 0 : PlaceOf(league, isDue ? Leagues[league].arena : Owner.score, Last, Leagues);
        var goal = place * scrollRoad.Range;
        scrollRoad.Position = Math.Max(0, goal - ComesFrom);
        scrollRoad.SpringTo(goal, 9);
    }

    protected override void LateStep() => chart.Follow(scrollRoad.Position * ChartSpeed);

    void Claim(RoadStop stop) => RerodeviIO.GetRoadRewardMsg(reply =>
    {
        if (!reply.success) return;
        Owner.UpdateRoadInfo(reply);
        if (this.IsAlive()) Run(Collect(stop));
    }, Owner.id);

    IEnumerator<Wait> Collect(RoadStop stop)
    {
        stop.itemCollect.Restart();
        // A second press would claim the next part.
        stop.btnClaim.Object.Active = false;
        yield return Wait.Seconds(0.6f);
        foreach (var each in stops) each.Refresh();
        yield return Wait.Seconds(1.2f);
        stop.itemCollect.Active = false;
    }
}

/// <summary>A ship above the course, in the colour of its quality.</summary>
public sealed class RoadShip : BasePanel
{
    /// <summary>From the frame's middle to the name's left, and how far ship and name can go before they touch the frame's bow.</summary>
    const float NameLeft = -770, Way = 380;
    const float Margin = 52, Fade = 60;
    static readonly Color[] qualities = [Color.FromRgb(0x7D95A3), Color.FromRgb(0x3FA37C), Color.FromRgb(0x4580E8), Color.FromRgb(0x9067E6), Color.FromRgb(0xF0A033)];

    public Widget spriteFrame = null!;
    public Transform itemLoad = null!;
    public Picture spriteShip = null!;
    public Label labelShipName = null!;
    ScrollView road = null!;
    /// <summary>Where on the road the name begins.</summary>
    float start;

    public void Show(int ship, ScrollView road)
    {
        (this.road, start) = (road, road.Transform.ToLocal(Transform.Position).X + NameLeft);
        labelShipName.SetText(ShipName(ship));
        spriteShip.Path = "art/Ships#" + ShipImg(ship);
        spriteFrame.Color = qualities[ShipQuality(ship)];
    }

    /// <summary>Half a name is none: it sails along as far as the frame goes, and then is gone.</summary>
    protected override void LateStep()
    {
        var passed = road.Position - start;
        var way = Math.Clamp(passed + Margin, 0, Way);
        itemLoad.LocalPosition = new(way, 0, 0);
        labelShipName.Alpha = Math.Clamp(1 - (passed - way) / Fade, 0, 1);
    }
}

/// <summary>Content that is told how long it is.</summary>
public sealed class Strip : Component, IContent
{
    public Vector2 ContentSize { get; set; }
}

/// <summary>A sea without end: its pictures lie side by side, each second one turned over, so that no seam shows.</summary>
public sealed class SeaChart : Component
{
    public Picture first = null!, second = null!, third = null!;

    public void Follow(float way)
    {
        var canvas = Stage.Display.Canvas;
        var width = Math.Max(canvas.X, canvas.Y * Display.Design.X / Display.Design.Y);
        var tile = MathF.Floor(way / width);
        ReadOnlySpan<Picture> pictures = [first, second, third];
        for (var i = 0; i < pictures.Length; i++)
        {
            pictures[i].Size = new(width, Math.Max(canvas.Y, width * Display.Design.Y / Display.Design.X));
            pictures[i].Transform.LocalPosition = new((tile + i) * width - way, 0, 0);
            pictures[i].Transform.LocalScale = new((tile + i) % 2 == 0 ? 1 : -1, 1, 1);
        }
    }
}
