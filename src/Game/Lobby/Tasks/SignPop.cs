/*
 * Shows one cell for each sign-in reward and lets the player claim today's. Show writes each
 * cell's icon and amount once through InitTableSign, then Refresh draws what can change: ticks,
 * colours and the button. Claim asks the server, updates the account and raises
 * News.Tasks.signRefresh; Step sees that flag on an open popup and calls Refresh, which lowers it
 * again.
 */
using Tessarn.Engine.Input;
using Tessarn.Engine.Tweens;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Notes;
using Tessarn.Game.Services;
using Tessarn.Game.Ui.Popups;

namespace Tessarn.Game.Lobby.Tasks;

/// <summary>A reward for each of seven days on which the player signs in.</summary>
public sealed class SignPop : BasePop
{
    const string GOLD_ICON = "gold_icon", GEM_ICON = "gem_icon", DUST_ICON = "top_sailor_chip_logo", CURRENT_BG_PIC = "day_rewar_yellow",
        NORMAL_BG_PIC = "day_reward_blue";
    /// <summary>
    /// Opacity of the icon and the amount on a day already taken.
    /// </summary>
    const float Taken = 0.45f;

    public Label labelTitle = null!, labelTime = null!;
    public EventTrigger btnDisable = null!, btnClose = null!, btnGet = null!;
    public Transform gridSign = null!;
    /// <summary>It came by itself after the sign-in, and goes with the claim.</summary>
    public bool isShowByLogin;

    /// <summary>
    /// Looked up at each use, so Refresh sees what Claim has just put into the account, with no
    /// copy here to keep in step.
    /// </summary>
    static Checkin Days => Owner.daily.checkin;
    static List<SignReward> Rewards => ShipOutsideDB.shipOutside!.signRewards;

    public override void Show(MasterControl mc, bool isLogin)
    {
        SetMasterControl(mc, OverTab);
        isShowByLogin = isLogin;
        labelTitle.SetText("Seven Days Cumulative Login");
        InitTableSign();
        Refresh();
        BindWaysOut(btnClose, btnDisable);
        BtnBindChangeEvent(btnGet, Claim);
        PopAnimation();
        mc.SwitchCamera(false);
    }

    /// <summary>
    /// Undoes the SwitchCamera(false) of Show, however the popup is closed.
    /// </summary>
    protected override void Destroyed() => masterControl.OrNull()?.SwitchCamera(true);

    protected override void Step() { if (News.Tasks.signRefresh) Refresh(); }

    void InitTableSign()
    {
        // Stops at the shorter of cells and rewards; cells left over are hidden below. SIGN_DAYS
        // needs an entry for each cell filled here.
        for (var i = 0; i < gridSign.ChildCount && i < Rewards.Count; i++)
        {
            var (day, reward) = (gridSign.GetChild(i), Rewards[i]);
            day.Child<Label>("SpriteTop/LabelDay").SetText(FontDB.SIGN_DAYS[i]);
            // The first match wins, so a cell shows one kind only: 5 dust with 100 gold appears as
            // 5 dust. A reward with nothing in it appears as 0 gold.
            var (icon, count) = reward switch
            {
                { dust: > 0 } => (DUST_ICON, reward.dust),
                { gem: > 0 } => (GEM_ICON, reward.gem),
                _ => (GOLD_ICON, reward.gold),
            };
            day.Child<Sprite>("SpriteIcon").SpriteName = icon;
            day.Child<Label>("LabelNum").Text = Digits(count);
        }
        foreach (var day in gridSign.Children.Skip(Rewards.Count)) day.Object.Active = false;
    }

    void Refresh()
    {
        News.Tasks.signRefresh = false;
        for (var i = 0; i < gridSign.ChildCount; i++)
        {
            var (day, isToday) = (gridSign.GetChild(i), i == Days.progress);
            // progress is the index of today's cell, and active means that it can still be
            // claimed. With progress 2, days 0 and 1 are taken; day 2 joins them once active is
            // false.
            var isTaken = i < Days.progress || isToday && !Days.active;
            var check = day.Child<SceneObject>("SpriteSigned");
            // Has to look at the tick before the next line switches it on. That way it lands only
            // when it newly appears, and a later Refresh doesn't play it again.
            if (isTaken && isToday && !check.Active) Land(check);
            check.Active = isTaken;
            day.Child<Widget>("SpriteIcon").Alpha = day.Child<Widget>("LabelNum").Alpha = isTaken ? Taken : 1;
            day.Object.Get<Sprite>()!.SpriteName = isToday ? CURRENT_BG_PIC : NORMAL_BG_PIC;
            day.Child<Widget>("SpriteTop").Color = Color.Palette[isToday ? "amber" : "ink"];
            day.Child<Label>("SpriteTop/LabelDay").Color = Color.Palette[isToday ? "rust" : "foam"];
        }
        ShowButton(btnGet, Days.active ? "go_n" : "go_d");
        if (Owner.checkinDate is { } dates) labelTime.SetText("Activity Time:{0}", $"{dates.start}~{dates.end}");
    }

    static void Land(SceneObject check)
    {
        // Starts at double size and bounces down to its normal one.
        check.Transform.LocalScale = new(2, 2, 1);
        TweenScale.Begin(check, 0.3f, Vector3.One, Easing.BounceOut);
    }

    void Claim() => RerodeviIO.GetCheckinRewardMsg(reply =>
    {
        if (!reply.success) return;
        // Read before the account is updated, since the update may change progress; the reward and
        // the cell below must be those of the day just claimed.
        var today = Days.progress;
        Owner.UpdatePlayerCheckinInfo(reply);
        News.Tasks.signRefresh = true;
        // The popup may have been closed while the request was on its way. The account and the
        // flag are up to date by then; only the effects below need the popup alive.
        if (!this.IsAlive()) return;
        var (bar, reward) = (masterControl.topInfo!, Rewards[today]);
        List<Vector3> from = [gridSign.GetChild(today).Child<Transform>("SpriteIcon").Position];
        // Unlike the icon, these checks don't exclude each other: a mixed reward refreshes the bar
        // for each kind it holds.
        if (reward.gold > 0) bar.RefreshGold(from);
        if (reward.gem > 0) bar.RefreshGem(from);
        if (reward.dust > 0) bar.RefreshDebirs(from);
        if (isShowByLogin) Object.Destroy();
    }, Owner.id);
}
