using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Ui.Popups;

namespace Tessarn.Game.Ui;

/// <summary>
/// The base of the lobby's tabs, bars and popups: steers the ship showcase and shows the pointing hand. How buttons are wired, and
/// how ships, chests and currencies are told, stands in the other parts of this class.
/// </summary>
public abstract partial class BasePanel : ButtonInterface
{
    /// <summary>The lobby that this stands in. A battle has none, and a late answer finds it gone: both ask first whether it <c>IsAlive</c>.</summary>
    public MasterControl masterControl { get => field ??= Stage.FindAny<MasterControl>()!; set; }
    public Transform? itemGuide;
    public bool multiTouch;
    public float touchDistance;
    /// <summary>A step of the wheel zooms as fingers do that move so many pixels apart.</summary>
    const float WheelSpread = 60;

    // Screens open one another through these: none needs to know another's class.

    /// <summary>A tab comes on.</summary>
    public virtual void Init(MasterControl mc) { }
    public virtual void Show(MasterControl mc) => Object.Report($"{GetType().Name} stays empty: it can't be shown this way");
    /// <param name="isLogin">It opens by itself after the sign-in.</param>
    public virtual void Show(MasterControl mc, bool isLogin) => Show(mc);
    public virtual void Show(MasterControl mc, int page) => Show(mc);
    public virtual void Show(MasterControl mc, Action? closed) => Show(mc);
    /// <summary>Goes to one of the tab's pages.</summary>
    public virtual void ForwardSelectMenu(int item) { }
    /// <summary>Draws the tab for what the player is now.</summary>
    public virtual void InitView() { }
    /// <summary>Counts anew what waits on the pages of its menu.</summary>
    public virtual void RefreshMenuMark() { }

    /// <inheritdoc cref="MasterControl.Open"/>
    protected T? Open<T>(string name, Transform? under = null) where T : class => masterControl.Open<T>(name, under);
    /// <summary>The same, for a screen that takes no more than one of the forms of <c>Show</c> above.</summary>
    protected BasePanel? Open(string name, Transform? under = null) => Open<BasePanel>(name, under);

    /// <summary>Asks before something is done that can't be taken back.</summary>
    protected void AskToConfirm(string title, string question, Action deed, bool isLoss = true) =>
        Open<CrewConfirmPop>("PopCrewConfirm")?.Show(masterControl, title, question, deed, isLoss);

    /// <summary>Buys what the player can pay, and offers the way out otherwise. Gems can make up for gold: then it is bought too.</summary>
    protected void Pay(Currency currency, int price, Action buy)
    {
        var missing = price - (currency == Currency.Gems ? Owner.gem : Owner.gold);
        if (missing <= 0) buy();
        else if (masterControl.IsAlive()) masterControl.ShowNotEnoughMark(currency, currency == Currency.Gems ? 0 : missing, buy);
    }

    /// <summary>Nobody looks for a battle from within a room or a challenge: who sits in one is told so.</summary>
    protected bool IsHeldByRoom()
    {
        var isHeld = MasterControl.IsInRoom;
        if (isHeld) ShowLabelWarn("ROOM_MATCH_ERROR");
        return isHeld;
    }

    /// <summary>Hands go on for a moment with what was there before: what can't be taken back waits until they can mean it.</summary>
    protected void OnceSeen(Action then)
    {
        Run(Look());

        IEnumerator<Wait> Look()
        {
            // What was pressed while this was loading is heard first.
            yield return Wait.NextFrame;
            var since = Clock.SeenTime;
            yield return Wait.Seconds(Pointers.LookTime);
            yield return Wait.Until(() => Stage.Pointers.Rhythm.CanMean(since));
            then();
        }
    }

    /// <summary>The player leaves this tab: it moves out and destroys itself.</summary>
    public virtual void HideSelf() { }
    /// <summary>Called once a second while this is the current tab.</summary>
    public virtual void ShowCountDown() { }
    /// <summary>Draws anew what the account has changed on this tab: chests, parts, ships. The purse in the top bar follows by itself.</summary>
    public virtual void RefreshGoldOrGemStatus() { }

    /// <summary>One finger turns the lobby's showcase, two or the wheel zoom it.</summary>
    public void WidgetBindAroundView(EventTrigger etr, MasterControl mc)
    {
        etr.onPress.Add(() =>
        {
            var down = Stage.Pointers.Touches.Count;
            if (!multiTouch && down > 1) (multiTouch, touchDistance) = (true, Spread());
            else if (multiTouch && down <= 1) (multiTouch, touchDistance) = (false, 0);
        });
        etr.onDrag.Add(() =>
        {
            if (!multiTouch)
            {
                var delta = Stage.Pointers.Current?.Delta ?? default;
                mc.around?.Around(delta.X, delta.Y);
            }
            else if (Stage.Pointers.Touches.Count > 1)
            {
                var spread = Spread();
                mc.around?.Zoom(spread - touchDistance);
                touchDistance = spread;
            }
            else (multiTouch, touchDistance) = (false, 0);
        });
        etr.onScroll.Add(steps => mc.around?.Zoom(steps * WheelSpread));

        float Spread() => Vector2.Distance(Stage.Pointers.Touches[0].Position, Stage.Pointers.Touches[1].Position);
    }

    // The hand that shows newcomers what to press. Each screen has one.

    const int GuideDepth = 999;

    public bool isGuideShow => itemGuide.IsAlive();

    /// <summary>The hand points at this and at nothing else; null takes it away. Screens may say so in each frame.</summary>
    protected void ShowItemGuide(Transform? at, Vector3 place = default)
    {
        at = at.OrNull();
        if (at == itemGuide.OrNull()?.Parent) return;
        HideItemGuide();
        if (at == null) return;
        itemGuide = ResourceLoader.CreateAndInitObject("RerodeviPrefab/ItemGuide", at)?.Transform;
        if (itemGuide == null) return;
        itemGuide.LocalPosition = place;
        // Over the bars and what surrounds its button, but under the next popup, which would seem to be meant.
        itemGuide.Object.Get<Panel>()!.Depth = Math.Max(GuideDepth, at.Object.GetAbove<Panel>()!.Depth + 50);
    }

    public void HideItemGuide() => itemGuide?.Object.Destroy();
    /// <summary>It stays where it is, unseen.</summary>
    public void DisableItemGuide() { if (itemGuide.IsAlive()) itemGuide.Object.Active = false; }
}
