/*
 * Runs the clan tab: a column of buttons for players with or without a clan, and one page beside
 * it. Init leads to InitView, which is also handed to the clan windows as their action and so must
 * be able to run again on a tab that already stands. Pages change through Select, which has
 * SwitchOff clear the old one first; curPanel and module remember what is open. HideSelf ends the
 * tab.
 */
using Tessarn.Engine.Input;
using Tessarn.Engine.Tweens;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Flow;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Notes;
using Tessarn.Game.Ui;
using Tessarn.Game.Ui.Tweens;
using Tessarn.Game.Ui.Windows;

namespace Tessarn.Game.Lobby.Clan;

public enum ClanPanelType { Chat, Search, Challenge, Clans, Create, None, Blacklist }

/// <summary>The clan's tab: its pages on the left, the chosen one on the right. Who has no clan finds one here, or founds it.</summary>
public sealed class N_ClanPanel : BasePanel
{
    const float SlideTime = 0.3f, HiddenLeft = -330;
    static readonly Vector3 modulePlace = new(162, 0, 0);

    public Transform leftPanel = null!, rightPanel = null!, chatPanelView = null!;
    /// <summary>It takes in what comes also while another page shows.</summary>
    public BasePanel chat = null!;
    public ClanSelector clanBtns = null!, noClanBtns = null!;
    /// <summary>
    /// Select refuses the page that is named here, so SwitchOff has to set it back to None before
    /// the same page can be opened again.
    /// </summary>
    ClanPanelType curPanel = ClanPanelType.None;
    /// <summary>The page that was made when it was chosen.</summary>
    SceneObject? module;

    public override void Init(MasterControl mc)
    {
        masterControl = mc;
        ShowGuide();
        InitView();
    }

    /// <summary>Builds the tab anew for a player with a clan, or without.</summary>
    public override void InitView()
    {
        // The clan windows hold this method and may call it when the tab is already gone.
        if (!this.IsAlive()) return;
        // The chat rests while the halves slide in; the end of the right half's slide turns it on
        // again, if there is a clan.
        chat.Enabled = false;
        // Also resets curPanel. Without that, a rebuild that starts on the page shown before would
        // be turned away by Select.
        SwitchOff();
        if (ClanWindowMag.inst is { } windows)
        {
            windows.ClearWindow();
            windows.SetClanAction(InitView);
        }
        var hasClan = GameCore.Instance.HasClan();
        (clanBtns.Object.Active, noClanBtns.Object.Active) = (hasClan, !hasClan);
        (hasClan ? clanBtns : noClanBtns).Init(Owner, Select);
        if (hasClan)
        {
            News.Bars.hasNewMsg = false;
            GameCore.Instance.SocketConnected(true);
            chat.Init(masterControl!);
        }
        Select(!hasClan ? ClanPanelType.Clans : GameCore.Instance.CheckInChallenge() ? ClanPanelType.Challenge : ClanPanelType.Chat);
        // Both halves are put outside the view first, the left one by 330 and the right one by the
        // canvas's width, and then slide to zero.
        leftPanel.LocalPosition = new(HiddenLeft, 0, 0);
        rightPanel.LocalPosition = new(Stage.Display.Canvas.X, 0, 0);
        NSpringPos.Begin(leftPanel, SlideTime, Vector3.Zero, NSpringTween.TweenType.EaseIn);
        NSpringPos.Begin(rightPanel, SlideTime, Vector3.Zero, 0, () => chat.Enabled = hasClan, NSpringTween.TweenType.EaseIn);
    }

    public override void ForwardSelectMenu(int item) => Select((ClanPanelType)item);

    public void Select(ClanPanelType type)
    {
        var hasClan = GameCore.Instance.HasClan();
        // With a clan there is no finding or founding another, and without one there is no chat. A
        // refused choice leaves page and buttons as they were.
        if (type == curPanel || (hasClan ? type is ClanPanelType.Clans or ClanPanelType.Create : type == ClanPanelType.Chat)) return;
        (hasClan ? clanBtns : noClanBtns).Select(type);
        SwitchOff();
        curPanel = type;
        switch (type)
        {
            case ClanPanelType.Chat:
                chatPanelView.Object.Active = true;
                chat.Show(masterControl!);
                break;
            // Has to stand before the plain Challenge case, as the first match wins: who denies
            // challenges gets the lock instead of the list.
            case ClanPanelType.Challenge when Owner.deniedChallenge: (MakeModule("PanelLock") as LockPanel)?.ShowCloseChallenge(); break;
            case ClanPanelType.Challenge: MakeModule("ChallengeModule")?.Show(masterControl!); break;
            case ClanPanelType.Blacklist: MakeModule("BlacklistModule")?.Show(masterControl!); break;
        }
    }

    /// <summary>
    /// The chat is only hidden, since it lives as long as the tab; a page from MakeModule is
    /// destroyed.
    /// </summary>
    void SwitchOff()
    {
        curPanel = ClanPanelType.None;
        chatPanelView.Object.Active = false;
        module?.Destroy();
        module = null;
    }

    /// <summary>
    /// Gives null when the template can't be opened; module then stays null and the callers skip
    /// Show. Otherwise module holds the page, so that SwitchOff can remove it.
    /// </summary>
    BasePanel? MakeModule(string template)
    {
        if (Open(template, rightPanel) is not { } page) return null;
        module = page.Object;
        module.Name = template;
        page.Transform.LocalPosition = modulePlace;
        return page;
    }

    /// <summary>Explains clans to whoever comes here for the first time.</summary>
    void ShowGuide()
    {
        // Cleared first, so that the early returns below leave it false; it turns true only once
        // the guide has been made.
        News.Clan.isGuideShow = false;
        if (!GameCore.Instance.ClanIsOpen() || !Owner.CheckGuideFinish(GameConfig.GUIDE_SHIP_ENHANCE) || Owner.CheckGuideFinish(GameConfig.GUIDE_LEGION)) return;
        if (ResourceLoader.CreateAndInitObject("RerodeviPrefab/PanelLG", Transform) is not { } guide) return;
        News.Clan.isGuideShow = true;
        var plate = guide.Transform.Child<Transform>("SpriteLock");
        var go = plate.Child<EventTrigger>("BtnContinue");
        plate.Child<Label>("LabelDesc").SetText("LEGION_GUIDE_INFO");
        go.Transform.Child<Label>("LabelBN").SetText("Continue");
        ShowItemGuide(go.Transform, new(0, 35, 0), false);
        BtnBindChangeEvent(go, () =>
        {
            // Stops a second press while the plate fades. The guide is destroyed after the same
            // 0.3 seconds that the fade takes, and the finished lesson keeps it from showing on
            // the next visit.
            go.Object.Get<BoxCollider>()!.Enabled = false;
            TweenAlpha.Begin(plate.Object, SlideTime, 0);
            After(SlideTime, guide.Destroy);
            Owner.FinishLesson(GameConfig.GUIDE_LEGION);
        }, "ClickBtn");
    }

    /// <summary>Another tab was chosen.</summary>
    public override void HideSelf()
    {
        // With the guide's flag set the tab goes at once. Otherwise it is destroyed only when the
        // right half has slid out, or the movement would be cut off.
        if (News.Clan.isGuideShow)
        {
            Object.Destroy();
            return;
        }
        NSpringPos.Begin(leftPanel, SlideTime, new(HiddenLeft, 0, 0), NSpringTween.TweenType.EaseOut);
        NSpringPos.Begin(rightPanel, SlideTime, new(Stage.Display.Canvas.X, 0, 0), 0, Object.Destroy, NSpringTween.TweenType.EaseOut);
    }
}
