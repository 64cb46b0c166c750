/*
 * Sells chests of new crew and keeps their prices, guarantees and the daily free opening up to
 * date. Show prices each chest as paid, then RefreshFreeGain corrects the free one and starts a
 * countdown if it isn't ready. A purchase runs from Buy through Pay and the server request to
 * Bought, with crewIdx carrying the chest between these steps. After a successful reply the owner
 * is updated, the purchase reported, the reward opened, and the guarantee text and free state
 * drawn again.
 */
using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Platform;
using Tessarn.Game.Services;
using Tessarn.Game.Ui.Popups;

namespace Tessarn.Game.Lobby.Crews;

/// <summary>Four ways to new crew: one or five at a time, for gold or for gems. One of them is free once a day.</summary>
public sealed class CrewGainModules : BasePop
{
    public static readonly Color FREE_COLOR = Color.FromRgb(0xBED62E);

    public Label labelPL = null!, labelPR = null!, labelDesc = null!;
    public Transform gridOpen = null!, gridPL = null!, gridPR = null!;
    /// <summary>
    /// Set by Buy and read by CallbackBuy and Bought, neither of which is given the chest.
    /// </summary>
    public int crewIdx;

    static CrewGainInfo Chest(int chest) => ShipOutsideDB.shipOutside!.shop.gainCrew[chest];
    /// <summary>
    /// A gold price above zero wins; otherwise the gem price is used. Gold 500 gives (500, Gold),
    /// while gold 0 with gem 30 gives (30, Gems).
    /// </summary>
    static (int Amount, Currency Currency) PriceOf(int chest) =>
        Chest(chest) is { gold: > 0 } paid ? (paid.gold, Currency.Gold) : (Chest(chest).gem, Currency.Gems);
    EventTrigger Button(int chest) => gridOpen.GetChild(chest).Child<EventTrigger>("BtnOpen");

    public override void Show(MasterControl mc)
    {
        labelPL.SetText("Probability:");
        labelPR.SetText("Probability:");
        labelDesc.SetText("BUY_CHEST_WARNING");
        ShowChances(gridPL, Chest(0));
        ShowChances(gridPR, Chest(Crew.FreeChest));
        for (var chest = 0; chest < gridOpen.ChildCount; chest++) InitChest(chest);
        RefreshFreeGain();
        Run(ShowGainGuide());
    }

    static void ShowChances(Transform levels, CrewGainInfo chest)
    {
        for (var level = 0; level < levels.ChildCount; level++)
        {
            // The quality array needs at least as many entries as there are cells, since the cells
            // set the number of steps.
            var (cell, chance) = (levels.GetChild(level), chest.quality[level]);
            // Chances are fractions shown as whole percent, and a half rounds to the even number:
            // 0.125 becomes 12.5 and then 12%. A chance of 0.004 shows as 0% but keeps full
            // opacity, because the next line tests the raw value.
            cell.Child<Label>("LabelChance").Text = Digits((int)MathF.Round(chance * 100)) + "%";
            cell.Object.Get<Widget>()!.Alpha = chance > 0 ? 1 : 0.4f;
        }
    }

    void InitChest(int chest)
    {
        RefreshGainDesc(chest);
        var (button, (_, currency)) = (Button(chest), PriceOf(chest));
        button.Child<Sprite>("TablePrice/SpriteGG").SpriteName = GemOrGoldIcon(currency);
        ShowPrice(chest, false);
        BtnBindChangeEvent(button, () => Buy(chest));
    }

    /// <summary>What the chest costs stands on its key; the free one is the one thing to press here.</summary>
    void ShowPrice(int chest, bool isFree)
    {
        var button = Button(chest);
        ShowButton(button, isFree ? "go_n" : "key_n");
        button.Child<SceneObject>("SpriteMark").Active = isFree;
        button.Child<SceneObject>("LabelFree").Active = isFree;
        button.Child<Label>("LabelFree").SetText("Free");
        // The free mark and the price exclude each other, so both sets are switched on every call;
        // the same button goes back and forth between them.
        button.Child<SceneObject>("LabelBN").Active = button.Child<SceneObject>("TablePrice").Active = !isFree;
        button.Child<Label>("LabelBN").SetText("Buy {0} times", Chest(chest).cnt);
        button.Child<Label>("TablePrice/LabelGG").Text = AutoAddComma(PriceOf(chest).Amount);
        button.Child<Table>("TablePrice").Reposition();
    }

    /// <summary>The small chests hold good crew every few times, the large ones always.</summary>
    void RefreshGainDesc(int chest)
    {
        var (lowest, highest) = Crew.SureLevels(chest);
        // Levels count from 0 in the data and from 1 on screen: (2, 4) reads "3~5 level".
        var levels = TextTool.Instance.Text("{0}~{1} level", lowest + 1, highest + 1);
        var text = gridOpen.GetChild(chest).Child<Label>("LabelDesc");
        if (chest == 0) text.SetText("Buy again {0} times, must get {1} crew", Owner.crew.GetLowerTimes(), levels);
        else if (chest == Crew.FreeChest) text.SetText("Buy again {0} times, must get {1} crew", Owner.crew.GetHigherTimes(), levels);
        else text.SetText("Must get {0} crew", levels);
    }

    static bool CheckHasFree() => Owner.CheckCrewHaveFreeGain();

    void RefreshFreeGain()
    {
        var isFree = CheckHasFree();
        ShowPrice(Crew.FreeChest, isFree);
        var wait = gridOpen.GetChild(Crew.FreeChest).Child<Transform>("ItemFree");
        wait.Object.Active = !isFree;
        // This method and the countdown hand over to each other: the countdown runs while the
        // opening isn't free, then calls back here to show the free button. Once the free opening
        // is used, Bought comes here and starts it anew.
        if (!isFree) Restart(FreeCrewCountdown(wait), nameof(FreeCrewCountdown));
    }

    IEnumerator<Wait> FreeCrewCountdown(Transform wait)
    {
        var time = wait.Child<Label>("LabelCountdown");
        time.Color = FREE_COLOR;
        // The condition is tested again after each one-second wait, so the button can turn free
        // about a second late.
        while (!CheckHasFree())
        {
            time.SetText("Free in {0}", RerodeviValue.Until(Owner.daily.crewTs));
            yield return Wait.Seconds(1);
        }
        RefreshFreeGain();
    }

    void Buy(int chest)
    {
        crewIdx = chest;
        var (price, currency) = PriceOf(chest);
        // A free opening also goes through Pay, with a price of 0, so both kinds reach the server
        // by the same callback.
        Pay(currency, chest == Crew.FreeChest && CheckHasFree() ? 0 : price, CallbackBuy);
    }

    void CallbackBuy() => RerodeviIO.BuyCrewMsg(Bought, Owner.id, crewIdx);

    void Bought(CrewBuyRes reply)
    {
        if (!reply.success) return;
        // The balances are taken before the update overwrites them, because the report needs the
        // amounts from before and after.
        var (gold, gem) = (Owner.gold, Owner.gem);
        Owner.UpdateCrewBuyInfo(reply);
        var (price, currency) = PriceOf(crewIdx);
        TalkingDataReport.Instance.PlayerBuyCrewRecord(Owner.id, Owner.name, gold, gem, Owner.gold, Owner.gem,
            (int)currency, price, Digits(crewIdx), TalkingDataReport.BUY_SUCCESS);
        // The answer may come when a battle has begun.
        if (!masterControl.IsAlive()) return;
        Open<CrewRewardPop>("PopCrewReward")?.Show(masterControl, reply.crewContent!);
        // The reward needs the lobby alone, so it opens even if the player has left this page; the
        // labels below belong to the page and need it alive.
        if (!this.IsAlive()) return;
        RefreshGainDesc(crewIdx);
        RefreshFreeGain();
    }

    IEnumerator<Wait> ShowGainGuide()
    {
        yield return Wait.Seconds(0.5f);
        while (!Owner.CheckGuideFinish(GameConfig.GUIDE_CREW))
        {
            // Worked out anew each frame, so the pointer goes as soon as the player has the guide
            // crew or the free opening is used up.
            var isWanted = !Owner.CheckHasGuideCrew() && CheckHasFree();
            // On the button's bow: further up the hand hides what the player gets.
            ShowItemGuide(isWanted ? Button(Crew.FreeChest).Transform : null, new(144, -30, 0));
            yield return Wait.NextFrame;
        }
    }
}
