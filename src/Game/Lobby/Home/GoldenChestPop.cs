/*
 * One popup with three views of a chest: ready to start, waiting for another, or unlocking.
 * ShowUnlock, ShowLock and ShowWait go through Begin, which stores the index and the two actions,
 * resets the price and picks the view. Unlock asks the server and OpenNow takes gems; both end in
 * Finish, which calls callback and closes, while Back calls show instead. ChangeLockToUnlock turns
 * an open lock view into the starting view.
 */
using System.Globalization;
using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;
using Tessarn.Game.Ui.Popups;

namespace Tessarn.Game.Lobby.Home;

/// <summary>Tells what a chest holds, and begins its unlocking or opens it at once for gems.</summary>
public sealed class GoldenChestPop : BasePop
{
    public EventTrigger btnDisable = null!, btnClose = null!;
    public Transform itemUnlock = null!, itemLock = null!, itemWait = null!;
    public ChestContents contents = null!;
    public Label labelChest = null!;
    public Sprite spriteChest = null!, ground = null!;
    public Transform spriteFestivalValue = null!;
    /// <summary>
    /// The chest's position in Owner.bonus.chests, and the price last shown, with -1 for none yet.
    /// </summary>
    public int w_index, w_price;
    /// <summary>Closed without a deed, and after one.</summary>
    Action? show, callback;

    /// <summary>
    /// Looked up on each use, so it gives whatever chest the list holds at w_index now.
    /// </summary>
    Chest Chest => Owner.bonus.chests[w_index];

    public void ShowUnlock(MasterControl mc, int index, Action closed, Action done)
    {
        Begin(mc, itemUnlock, index, closed, done);
        ShowUnlock();
        if (!Owner.CheckGuideFinish(GameConfig.GUIDE_CHEST_UNLOCK)) ShowItemGuide(itemUnlock.Child<Transform>("BtnUnlock"), new(0, 30, 0));
    }

    /// <summary>Another chest is being unlocked: this one must wait for it, or be paid for.</summary>
    public void ShowLock(MasterControl mc, int index, Action done)
    {
        Begin(mc, itemLock, index, null, done);
        Text(itemLock, "LabelWarn").SetText("Another unlock is still in progress!");
        BindOpenNow(itemLock);
        // The price is worked out again each second for as long as the popup stays in this view.
        Run(RefreshPrice());
    }

    public void ShowWait(MasterControl mc, int index, Chest chest, Action closed, Action done)
    {
        Begin(mc, itemWait, index, closed, done);
        Text(itemWait, "TableTime/LabelWarn").SetText("Unlocking Takes:");
        BindOpenNow(itemWait);
        Run(CountDown(chest));
    }

    /// <summary>The chest that was in the way is ready.</summary>
    public void ChangeLockToUnlock()
    {
        // Ends RefreshPrice, which would otherwise go on pricing the hidden lock view.
        StopAll();
        Choose(itemUnlock);
        ShowUnlock();
    }

    void Begin(MasterControl mc, Transform view, int index, Action? closed, Action done)
    {
        SetMasterControl(mc, OverTab);
        (w_index, w_price, show, callback) = (index, -1, closed, done);
        Choose(view);
        ShowChest();
        BindWaysOut(btnClose, btnDisable);
        PopAnimation();
    }

    void ShowChest()
    {
        var (chest, festival) = (Chest, Chest.festival);
        labelChest.SetText(ChestName(chest.quality));
        ChestItem.ShowPicture(spriteChest, chest);
        ground.Color = ChestPaint(chest.quality);
        contents.Show(chest.quality, chest.arena, chest.mvp, festival?.plus ?? 1);
        spriteFestivalValue.Object.Active = !string.IsNullOrEmpty(festival?.name);
        if (!spriteFestivalValue.Object.Active) return;
        spriteFestivalValue.Child<Label>("LabelNum").Text = "x" + festival!.plus.ToString(CultureInfo.InvariantCulture);
        spriteFestivalValue.Child<Label>("LabelValue").SetText(festival.name);
    }

    void Choose(Transform view) { foreach (var one in new[] { itemUnlock, itemLock, itemWait }) one.Object.Active = one == view; }

    Label Text(Transform view, string path) => view.Child<Label>(path);
    EventTrigger Button(Transform view, string name) => EventTrigger.Get(view.Child<SceneObject>(name));

    protected override void Back()
    {
        // Nothing is called for a locked chest, as ShowLock passes null: the hand was not hidden
        // when that popup opened, so it need not be brought back.
        show?.Invoke();
        Object.Destroy();
    }

    void ShowUnlock()
    {
        Text(itemUnlock, "BtnUnlock/LabelUnlock").SetText("Start Unlock");
        // Its colours are for dark grounds.
        Text(itemUnlock, "BtnUnlock/LabelTime").Text = Markup.Strip(RerodeviValue.GetGoldChestTime(Chest.quality, Chest.arena == 0));
        BtnBindChangeEvent(Button(itemUnlock, "BtnUnlock"), Unlock);
    }

    void Unlock()
    {
        HideItemGuide();
        RerodeviIO.SignChestMsg(reply =>
        {
            // After a refusal the popup stays open and the button can be pressed again.
            if (!reply.success) return;
            // Comes before Finish, whose callback redraws the chest places from the owner's data.
            Owner.UpdateChestInfo(reply);
            Finish();
        }, Owner.id, w_index);
    }

    void BindOpenNow(Transform view)
    {
        Text(view, "BtnOpen/LabelOpen").SetText("Open now");
        BtnBindChangeEvent(Button(view, "BtnOpen"), OpenNow, "ChestOpen");
    }

    /// <summary>
    /// The sum passed on is w_price, which ShowPrice keeps equal to the label, so the player pays
    /// what is on show.
    /// </summary>
    void OpenNow() => Pay(Currency.Gems, w_price, () =>
    {
        masterControl.OpenChest(w_index, w_price);
        // Ends the price or time loop before the places are redrawn and the popup goes.
        StopAll();
        Finish();
    });

    void Finish()
    {
        callback?.Invoke();
        // The callback runs unknown code that may already have closed this popup, so it is checked
        // before being destroyed.
        if (this.IsAlive()) Object.Destroy();
    }

    IEnumerator<Wait> RefreshPrice()
    {
        // Has no end of its own; ChangeLockToUnlock and OpenNow stop it through StopAll.
        for (; ; )
        {
            ShowPrice(itemLock, Chest);
            yield return Wait.Seconds(1);
        }
    }

    IEnumerator<Wait> CountDown(Chest chest)
    {
        while (RerodeviValue.TimeLeft(chest) is { Length: > 0 } left)
        {
            Text(itemWait, "TableTime/LabelTime").Text = Markup.Strip(left);
            itemWait.Child<Table>("TableTime").Reposition();
            ShowPrice(itemWait, chest);
            yield return Wait.Seconds(1);
        }
        // The time has run out, so there is nothing left to pay for. No action is called here,
        // because the panel's own countdown redraws the places.
        Object.Destroy();
    }

    void ShowPrice(Transform view, Chest chest)
    {
        var price = RerodeviValue.GetGoldenChestCost(chest, Owner.daily.unitPrice);
        // Skips the text and the layout when nothing has changed. Begin's reset to -1 makes sure
        // that a first price of 0 gets through.
        if (price == w_price) return;
        w_price = price;
        Text(view, "BtnOpen/TablePrice/LabelPrice").Text = AutoAddComma(price);
        view.Child<Table>("BtnOpen/TablePrice").Reposition();
    }
}
