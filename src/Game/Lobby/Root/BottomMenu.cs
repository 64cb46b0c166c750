using Tessarn.Engine.Input;
using Tessarn.Engine.Tweens;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Battle.Controls;
using Tessarn.Game.Flow;
using Tessarn.Game.Lobby.Match;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Notes;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;
using Tessarn.Game.Ui.Dialogs;

namespace Tessarn.Game.Lobby.Root;

/// <summary>
/// The bar of the five tabs. On the home tab its large button leads into battle, on the others home.
/// A hand on it shows newcomers what to press next.
/// </summary>
public sealed class BottomMenu : BasePanel
{
    const string MENU_LOCK = "lock_bottom", BOTTOM_BATTLE = "bottom_battle", BOTTOM_MAIN = "bottom_main";
    static readonly Color MENU_SELECT_COLOR = Color.White, MENU_DEFAULT_COLOR = Color.FromRgb(0xA2D4EA);
    static readonly (Color Up, Color Down) battleName = (Color.FromRgb(0xB74024), Color.FromRgb(0x4A2207)),
        lockedName = (lockedText, lockedText), mainName = (Color.FromRgb(0x114876), Color.FromRgb(0x0D1121));
    static readonly Vector3 V_BEGIN = new(0, -170, 0), V_END = Vector3.Zero, guidePlace = new(0, 60, 0);
    /// <summary>The large button is smaller where it only leads home.</summary>
    const float MainScale = 0.6f;
    static readonly Vector3 battlePlace = new(-324, 98, 0), mainPlace = new(-207, 60, 0);

    public Transform itemTween = null!;
    public EventTrigger btnShop = null!, btnLegion = null!, btnGlory = null!, btnShip = null!, btnBattle = null!;
    public SceneObject? itemNetDis;
    /// <summary>The current tab; −1 until the first one is chosen.</summary>
    public int m_index = -1;
    double changedAt;
    /// <summary>No tab is open yet, or a hand still clicks where the last battle's table was closed.</summary>
    bool isBattleDark = true;
    public List<EventTrigger> menuList = [];

    public override void Init(MasterControl mc)
    {
        menuList = [btnShop, btnLegion, btnGlory, btnShip, btnBattle];
        m_index = -1;
        itemNetDis = mc.Create("ItemNetDis", btnBattle.Transform);
        if (itemNetDis != null) itemNetDis.Active = false;
        for (var i = 0; i < menuList.Count; i++) Bind(i);
        itemTween.LocalPosition = V_BEGIN;
        ShowBattleFace();
        ChatSocket.Instance.AddNewMsgListenner(HasLegionMsg);
        foreach (var tab in new[] { MasterControl.SHOP_PANEL, MasterControl.HALL_PANEL, MasterControl.SHIP_PANEL }) RefreshTip(tab);
        Run(StartTween());
        Run(LightBattle());
        Run(CheckNetCanBattle());
    }

    void Bind(int tab)
    {
        var button = menuList[tab];
        button.onPress.Add(() => ForwardMenu(tab));
        Text(button, "LabelName").SetText(FontDB.BOTTOM_TITLE[tab]);
        if (tab == MasterControl.BATTLE_PANEL) button.onRelease.Add(ShowBattleFace);
        else if (masterControl.IsLocked(tab))
        {
            var icon = Picture(button, "SpriteIcon");
            (icon.Atlas, icon.SpriteName) = ("Lobby", MENU_LOCK);
        }
    }

    Label Text(EventTrigger button, string path) => button.Transform.Child<Label>(path);
    Sprite Picture(EventTrigger button, string path) => button.Transform.Child<Sprite>(path);
    static Sprite Face(EventTrigger button) => button.Object.Get<Sprite>()!;
    static void SetTouchable(EventTrigger button, bool isOn) => button.Object.Get<BoxCollider>()!.Enabled = isOn;

    public bool CheckIsShop() => m_index == MasterControl.SHOP_PANEL;
    public bool CheckIsLegion() => m_index == MasterControl.LEGION_PANEL;
    public bool CheckIsHall() => m_index == MasterControl.HALL_PANEL;
    public bool CheckIsShip() => m_index == MasterControl.SHIP_PANEL;
    public bool CheckIsBattle() => m_index == MasterControl.BATTLE_PANEL;
    public Vector3 GetBtnShipPos() => btnShip.Transform.Position;

    /// <summary>Opens a tab. The home tab, when it is open already, leads into battle.</summary>
    public void ForwardMenu(int menu)
    {
        var mc = masterControl;
        if (menu != m_index)
        {
            if (mc.showCurrentIndex != Owner.dock.current) mc.SetShowCurrentIndex(-1);
            mc.ShowCurrentShip();
            if (m_index >= 0) changedAt = Clock.RealTime;
            m_index = menu;
            AudioTools.Instance.PlayOE("SwitchPage");
            ShowBtnAnimation();
            mc.HideNowPanel();
            mc.ShowWhichPanel(menu);
        }
        // Who clicks twice to come home doesn't mean the battle.
        else if (menu == MasterControl.BATTLE_PANEL && Clock.RealTime - changedAt > Pointers.DoubleTime && !isBattleDark)
        {
            AudioTools.Instance.PlayOE(ClickSound);
            Face(btnBattle).SpriteName = BOTTOM_BATTLE + "_down";
            FinishBattleGuide();
            if (!IsHeldByRoom()) mc.ShowSelctShipPop(null, true);
        }
    }

    void ShowBtnAnimation()
    {
        for (var i = 0; i < MasterControl.BATTLE_PANEL; i++)
        {
            var (button, isCurrent) = (menuList[i], i == m_index);
            Face(button).SpriteName = isCurrent ? Face(button).SpriteName.Replace("_n", "_p") : Face(button).SpriteName.Replace("_p", "_n");
            Text(button, "LabelName").Color = Picture(button, "SpriteIcon").Color = isCurrent ? MENU_SELECT_COLOR : MENU_DEFAULT_COLOR;
            SetTouchable(button, !isCurrent);
        }
        ShowBattleFace();
    }

    void ShowBattleFace()
    {
        var isHome = CheckIsBattle() || m_index < 0;
        var name = Text(btnBattle, "LabelName");
        var battle = isBattleDark ? (BOTTOM_BATTLE + "_d", lockedName) : (BOTTOM_BATTLE, battleName);
        var (face, letters) = isHome ? battle : (BOTTOM_MAIN, mainName);
        Face(btnBattle).SpriteName = face;
        btnBattle.Transform.LocalScale = isHome ? Vector3.One : new(MainScale);
        btnBattle.Transform.LocalPosition = isHome ? battlePlace : mainPlace;
        btnBattle.Transform.Child<SceneObject>("Shine").Active = isHome && !isBattleDark;
        // Enter begins a battle; it doesn't take anybody away from a chat or a list, as Escape does.
        var key = btnBattle.Object.Get<KeyTouch>()!;
        (key.Keys, key.Patience) = isHome ? ("Enter", Pointers.DoubleTime) : ("Escape", 0);
        name.SetText(isHome ? "BATTLE" : "MAIN");
        (name.GradientTop, name.GradientBottom) = letters;
    }

    // Marks

    public void RefreshTip(int which)
    {
        if (which == MasterControl.BATTLE_PANEL) return;
        var count = masterControl.IsLocked(which) ? 0 : which switch
        {
            MasterControl.SHOP_PANEL => One(Owner.daily.pack.free),
            MasterControl.LEGION_PANEL => One(CanRequest) + One(CanTrade) + One(News.Bars.hasNewMsg) + One(News.Challenge.challengeListRefresh),
            MasterControl.HALL_PANEL => One(masterControl.HasLeagueNews(isLegion: false)) + One(masterControl.HasLeagueNews(isLegion: true)),
            _ => One(Owner.CheckCrewOpen(-1) && Owner.CheckCrewHaveFreeGain()),
        };
        Text(menuList[which], "SpriteMark/LabelMark").Text = count > 0 ? Digits(count) : "";
        menuList[which].Transform.Child<SceneObject>("SpriteMark").Active = count > 0;

        static int One(bool isSo) => isSo ? 1 : 0;
    }

    static bool CanRequest =>
        ShipOutsideDB.shipOutside!.arenaRequest[Owner.arena][1] >= 1 && HasPassed(Owner.daily.requestTs, GameConfig.RequestTime);
    static bool CanTrade => HasPassed(Owner.daily.tradeRequestTs, GameConfig.TradeReqTime);
    static bool HasPassed(long since, long wait) => GameTime.getTime() >= since + wait;

    public void HideTip(int which) => menuList[which].Transform.Child<SceneObject>("SpriteMark").Active = false;

    /// <summary>The last lobby's bar goes on to hear it in battle, until the next one's takes its place.</summary>
    public void HasLegionMsg(BatAction ba)
    {
        if (ba.currentOrder == PushEvents.NEW_MSG && !(this.IsAlive() && CheckIsLegion())) News.Bars.hasNewMsg = true;
    }

    // The way in, and the hand

    IEnumerator<Wait> StartTween()
    {
        yield return Wait.Seconds(0.2f);
        TweenPosition.Begin(itemTween.Object, 0.3f, V_END, Easing.EaseIn);
        yield return Wait.Seconds(0.5f);
        var core = GameCore.Instance;
        var first = core.HasInTeam() || core.CheckInChallenge() ? MasterControl.LEGION_PANEL
            : core.CheckInRoom() ? MasterControl.HALL_PANEL : MasterControl.BATTLE_PANEL;
        // Who was quicker is there already; a second press on the home tab would lead into battle.
        if (first != m_index) ForwardMenu(first);
        if (core.HasInTeam()) masterControl.DisableMenus();

        foreach (var frame in Teach(GameConfig.GUIDE_CHEST_OPEN, () => CheckIsBattle() ? null : btnBattle)) yield return frame;
        foreach (var frame in Teach(GameConfig.GUIDE_SHIP_ENHANCE, () => Owner.GetShipEnhanceNum() > 0 ? ToShips : null)) yield return frame;
        foreach (var frame in Teach(GameConfig.GUIDE_BATTLE, () => btnBattle)) yield return frame;
        if (!masterControl.IsLocked(MasterControl.LEGION_PANEL))
            foreach (var frame in Teach(GameConfig.GUIDE_LEGION, () => CheckIsLegion() ? null : btnLegion)) yield return frame;
        if (Owner.CheckCrewOpen(-1))
        {
            if (Owner.crew.CheckHasAllot()) Owner.FinishLesson(GameConfig.GUIDE_CREW);
            foreach (var frame in Teach(GameConfig.GUIDE_CREW, () => ToShips)) yield return frame;
        }
        // Ships are built and upgraded as they come.
        while (!(Knows(GameConfig.GUIDE_SHIP_BUILD) && Knows(GameConfig.GUIDE_SHIP_UPGRADE)))
        {
            var canBuild = Owner.GetNewShipNum() > 0 && !Knows(GameConfig.GUIDE_SHIP_BUILD);
            var canUpgrade = Owner.GetShipUpdateNum() > 0 && !Knows(GameConfig.GUIDE_SHIP_UPGRADE);
            Point(canBuild || canUpgrade ? ToShips : null);
            yield return Wait.NextFrame;
        }
        HideItemGuide();
    }

    /// <summary>The hand points at the button that leads to a lesson, until the player has had it.</summary>
    IEnumerable<Wait> Teach(string lesson, Func<EventTrigger?> way)
    {
        while (!Knows(lesson))
        {
            Point(way());
            yield return Wait.NextFrame;
        }
    }

    EventTrigger? ToShips => CheckIsShip() ? null : btnShip;
    static bool Knows(string lesson) => Owner.CheckGuideFinish(lesson);
    void Point(EventTrigger? button) => ShowItemGuide(button?.Transform, guidePlace);

    public void FinishBattleGuide()
    {
        if (Knows(GameConfig.GUIDE_BATTLE)) return;
        HideItemGuide();
        Owner.FinishLesson(GameConfig.GUIDE_BATTLE);
    }

    public void HideGuideOnMatch() => DisableItemGuide();

    /// <summary>
    /// BATTLE comes up where the last one's table was closed, by the same key too, and a search can't be called off:
    /// for hands that have gone on all the way it stays dark.
    /// </summary>
    IEnumerator<Wait> LightBattle()
    {
        // What was pressed while this was loading is heard first.
        yield return Wait.NextFrame;
        var since = Clock.SeenTime;
        // Until the first tab is open, a press would only open it.
        yield return Wait.Until(() => m_index >= 0 && Stage.Pointers.Rhythm.CanMean(since) && Stage.Keyboard.Rhythm.CanMean(since));
        isBattleDark = false;
        ShowBattleFace();
    }

    /// <summary>While no battle server has answered yet, the way into battle says so.</summary>
    IEnumerator<Wait> CheckNetCanBattle()
    {
        for (; itemNetDis != null;)
        {
            itemNetDis.Active = (CheckIsBattle() || m_index < 0) && RegionServerTestMgr.Instance.IsNeedWait();
            yield return Wait.NextFrame;
        }
    }

    // In a team

    public void DisableBottomMenus()
    {
        DisableSprite(Transform, false);
        for (var i = 0; i < menuList.Count; i++)
        {
            var icon = IconOf(i);
            icon.Grey = false;
            if (i == m_index)
            {
                Face(menuList[i]).Grey = false;
                Text(menuList[i], "LabelName").Color = MENU_SELECT_COLOR;
                continue;
            }
            icon.Color = DISABLE_GRAY_COLOR;
            SetTouchable(menuList[i], false);
        }
    }

    public void EnableBottomMenus()
    {
        RestoreSprite(Transform, false);
        ShowBtnAnimation();
        Face(btnBattle).Color = Color.White;
        SetTouchable(btnBattle, true);
    }

    /// <summary>The large button has no icon but its face.</summary>
    Sprite IconOf(int tab) => tab == MasterControl.BATTLE_PANEL ? Face(btnBattle) : Picture(menuList[tab], "SpriteIcon");

    /// <summary>The answer to a match that was asked for with a ship chosen.</summary>
    public static void IsChangeShipSuccess(JoinMatchRes? joinMatchRes)
    {
        if (joinMatchRes is not { success: true }) return;
        if (joinMatchRes.serverUrl != MatchGame.MatchResult_End) GameCore.Instance.ReadyToBattle();
        else TipTools.Tell(FontDB.WARNING_TITLE, FontDB.BAT_SERVER_FULL);
    }
}
