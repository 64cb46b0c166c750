/*
 * Shows the clan's tab and swaps its pages. InitView builds it for a player with a clan or
 * without; it runs at the start, after founding, and as the action given to ClanWindowMag. Select
 * checks whether a page is allowed, lets SwitchOff put the old one away and OpenPage bring the new
 * one. The chat view is only hidden, forms are kept in a dictionary and hidden, and a module is
 * destroyed when one leaves it.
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

namespace Tessarn.Game.Lobby.Chat;

/// <summary>
/// The numbers matter: ForwardSelectMenu casts an int to this type, and the search form is given
/// the value as an int. A name put in the middle would shift those after it.
/// </summary>
public enum ClanPanelType { Chat, Search, Challenge, Clans, Create, None, Blacklist }

/// <summary>The clan's tab: its pages on the left, the chosen one on the right. Who has no clan finds one here, or founds it.</summary>
public sealed class N_ClanPanel : BasePanel
{
    const float SlideTime = 0.3f, HiddenLeft = -330;
    static readonly Vector3 modulePlace = new(162, 0, 0);

    public Transform leftPanel = null!, rightPanel = null!, chatPanelView = null!;
    public ClanSelector clanBtns = null!, noClanBtns = null!;
    /// <summary>Follows what is said also while another page is open and its view hidden.</summary>
    public BasePanel chat = null!;
    ClanPanelType curPanel = ClanPanelType.None;
    /// <summary>
    /// Set once the guide has been made; HideSelf then drops the tab at once instead of sliding it
    /// out.
    /// </summary>
    bool hasExplained;
    /// <summary>The page that was made when it was chosen.</summary>
    SceneObject? module;
    /// <summary>What was written on these stays while one looks at another page.</summary>
    readonly Dictionary<string, BasePanel> forms = [];

    public override void Init(MasterControl mc)
    {
        ShowGuide();
        InitView();
    }

    /// <summary>Builds the tab anew for a player with a clan, or without.</summary>
    public override void InitView()
    {
        if (!this.IsAlive()) return;
        // The chat takes no steps while the tab is rebuilt and slides in; the end of the right
        // panel's slide switches it on again.
        chat.Enabled = false;
        // Must come before the forms are destroyed, because it still touches each of them. It also
        // resets curPanel, without which the Select below would return early if the page were the
        // same as before.
        SwitchOff();
        foreach (var form in forms.Values) form.Object.Destroy();
        forms.Clear();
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
            // Before Select, which may open the chat page and call its Show.
            chat.Init(masterControl);
        }
        Select(!hasClan ? ClanPanelType.Clans : GameCore.Instance.CheckInChallenge() ? ClanPanelType.Challenge : ClanPanelType.Chat);
        leftPanel.LocalPosition = new(HiddenLeft, 0, 0);
        rightPanel.LocalPosition = new(Stage.Display.Canvas.X, 0, 0);
        NSpringPos.Begin(leftPanel, SlideTime, Vector3.Zero, NSpringTween.TweenType.EaseIn);
        // Asks for the clan again when the slide ends, since that may have changed in the
        // meantime.
        NSpringPos.Begin(rightPanel, SlideTime, Vector3.Zero, 0, () => chat.Enabled = GameCore.Instance.HasClan(), NSpringTween.TweenType.EaseIn);
    }

    public override void ForwardSelectMenu(int item) => Select((ClanPanelType)item);

    public void Select(ClanPanelType type)
    {
        var hasClan = GameCore.Instance.HasClan();
        // With a clan there is nothing to find or found, so Clans and Create are refused; without
        // one, Chat is. Choosing the open page again does nothing, so a module is not built twice.
        if (type == curPanel || (hasClan ? type is ClanPanelType.Clans or ClanPanelType.Create : type == ClanPanelType.Chat)) return;
        (hasClan ? clanBtns : noClanBtns).Select(type);
        SwitchOff();
        // After SwitchOff, which sets it to None.
        curPanel = type;
        OpenPage(type);
    }

    void OpenPage(ClanPanelType type)
    {
        switch (type)
        {
            case ClanPanelType.Chat:
                chatPanelView.Object.Active = true;
                chat.Show(masterControl);
                break;
            // Both pages share one form, so what was written there is kept between them; the
            // number tells it which is meant, 1 for Search and 3 for Clans.
            case ClanPanelType.Search or ClanPanelType.Clans: OpenForm("SearchPanelView")?.Show(masterControl, (int)type); break;
            case ClanPanelType.Create: OpenForm("CreatePanelView")?.Show(masterControl, Founded); break;
            // Has to stand before the plain Challenge case, which would otherwise take this one
            // too.
            case ClanPanelType.Challenge when Owner.deniedChallenge: (MakeModule("PanelLock") as LockPanel)?.ShowCloseChallenge(); break;
            case ClanPanelType.Challenge: MakeModule("ChallengeModule")?.Show(masterControl); break;
            case ClanPanelType.Blacklist: MakeModule("BlacklistModule")?.Show(masterControl); break;
        }
    }

    void SwitchOff()
    {
        curPanel = ClanPanelType.None;
        chatPanelView.Object.Active = false;
        module?.Destroy();
        module = null;
        foreach (var form in forms.Values) form.Object.Active = false;
    }

    BasePanel? MakeModule(string template)
    {
        var page = MakePage(template);
        if (page == null) return null;
        // Remembered so that SwitchOff can destroy it. SwitchOff must have run before, or the
        // former module would stay on screen with nothing referring to it.
        module = page.Object;
        page.Transform.LocalPosition = modulePlace;
        return page;
    }

    BasePanel? OpenForm(string template)
    {
        // A form that could not be made is not stored, so the next choice tries again.
        if (!forms.TryGetValue(template, out var form) && MakePage(template) is { } made) forms[template] = form = made;
        if (form != null) form.Object.Active = true;
        return form;
    }

    BasePanel? MakePage(string template)
    {
        var page = Open(template, rightPanel);
        if (page != null) page.Object.Name = template;
        return page;
    }

    /// <summary>The player has founded a clan.</summary>
    void Founded()
    {
        // HasClan must already be true here, or the tab would be built for a player without a
        // clan. The form that reported the founding is destroyed by this call.
        InitView();
        ShowLabelWarn("You created a new legion");
        News.Hall.hasJoinOrLeaveLegion = true;
        masterControl.CheckChallengeListRefresh();
    }

    /// <summary>Explains clans to whoever comes here for the first time.</summary>
    void ShowGuide()
    {
        if (!GameCore.Instance.ClanIsOpen() || !Owner.IsLessonDue(GameConfig.GUIDE_LEGION)) return;
        if (masterControl.Create("PanelLG", Transform) is not { } guide) return;
        hasExplained = true;
        var plate = guide.Transform.Child<Transform>("SpriteLock");
        var go = plate.Child<EventTrigger>("BtnContinue");
        plate.Child<Label>("LabelDesc").SetText("LEGION_GUIDE_INFO");
        ShowItemGuide(go.Transform, new(0, 35, 0));
        BtnBindChangeEvent(go, () =>
        {
            // Keeps a second press during the fade from finishing the lesson twice.
            go.Object.Get<BoxCollider>()!.Enabled = false;
            TweenAlpha.Begin(plate.Object, SlideTime, 0);
            After(SlideTime, guide.Destroy);
            Owner.FinishLesson(GameConfig.GUIDE_LEGION);
        });
    }

    /// <summary>Another tab was chosen.</summary>
    public override void HideSelf()
    {
        // Either way the tab destroys itself, here at once and below when the right panel has slid
        // out.
        if (hasExplained)
        {
            Object.Destroy();
            return;
        }
        NSpringPos.Begin(leftPanel, SlideTime, new(HiddenLeft, 0, 0), NSpringTween.TweenType.EaseOut);
        NSpringPos.Begin(rightPanel, SlideTime, new(Stage.Display.Canvas.X, 0, 0), 0, Object.Destroy, NSpringTween.TweenType.EaseOut);
    }
}
