/*
 * Dismisses crew by whole levels in one request. Each row of gridLevel has an entry at the same
 * index in allLevelKeys, which Toggle fills or clears and the detail pop-up receives for a finer
 * choice. Chosen turns an entry into counts by key, and the labels, the price and the request are
 * all derived from it, so they agree with each other. After a successful reply, Sold updates the
 * owner, tells the opener through the callback and closes the pop-up.
 */
using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Services;
using Tessarn.Game.Ui.Popups;

namespace Tessarn.Game.Lobby.Crews;

/// <summary>Lets many of the crew go at once, by level. Whoever stands on a deck stays.</summary>
public sealed class CrewBatchPop : BasePop
{
    const string LEVEL_ICON_PREFIX = "sell_sailor_lv";

    public Label labelTitle = null!, labelDesc = null!;
    public EventTrigger btnDisable = null!, btnClose = null!, btnBatchSale = null!;
    public Transform gridLevel = null!;
    /// <summary>Null for a level that isn't chosen; else its kinds of crew, with null for each that the player keeps.</summary>
    public readonly List<List<string?>?> allLevelKeys = [];
    Action? callback;

    public override void Show(MasterControl mc, Action? changed)
    {
        SetMasterControl(mc, OverTab);
        callback = changed;
        labelTitle.SetText("Mass redundancy");
        labelDesc.SetText("The operation will not dismiss the crew that has been assigned.");
        // The rows must be set up in rising order: InitLevel appends to allLevelKeys, and the new
        // entry's index has to equal its level. The price refresh inside it therefore sums just
        // the levels added so far.
        for (var level = 0; level < gridLevel.ChildCount; level++) InitLevel(level);
        btnBatchSale.Child<Label>("TablePrice/LabelDesc").SetText("Redundancy obtained");
        BtnBindChangeEvent(btnBatchSale, Sell);
        BindWaysOut(btnClose, btnDisable);
        PopAnimation();
    }

    void InitLevel(int level)
    {
        allLevelKeys.Add(null);
        var row = gridLevel.GetChild(level);
        var details = row.Child<Transform>("SpriteDetailFrame");
        details.Child<Label>("BtnDetail/LabelDetail").SetText("Details");
        row.Child<Sprite>("SpriteLevel").SpriteName = LEVEL_ICON_PREFIX + Digits(level + 1);
        row.Child<SceneObject>("SpriteQuality").Active = IsRare(level);
        row.Child<Label>("SpriteQuality/LabelQuality").SetText("Rare");
        row.Child<Label>("LabelLevel").SetText("Crew Level {0}", level + 1);
        OnPress(row.Child<EventTrigger>("SpriteBg"), () => Toggle(level));
        OnPress(details.Child<EventTrigger>("BtnDetail"), () => ShowDetails(level));
        RefreshLevel(level);
    }

    /// <summary>
    /// The list itself is passed, not a copy, so a key set to null there is left out by Chosen once
    /// RefreshLevel runs. The entry can't be null here as long as the button is reached through
    /// SpriteDetailFrame, which is active for non-empty lists alone.
    /// </summary>
    void ShowDetails(int level) =>
        Open<CrewSaleDetailPop>("PopCrewSaleDetail")?.Show(masterControl, allLevelKeys[level]!, level, RefreshLevel);

    bool IsRare(int level) => level == gridLevel.ChildCount - 1;

    void Toggle(int level)
    {
        // A second press sets the entry to null, which also drops any exceptions made in the
        // details; a third press starts again from the full list.
        allLevelKeys[level] = allLevelKeys[level] == null ? [.. Owner.GetSelectLevelCrew(level)] : null;
        RefreshLevel(level);
    }

    /// <summary>How many of a level would leave, and what they bring.</summary>
    void RefreshLevel(int level)
    {
        var (row, keys) = (gridLevel.GetChild(level), allLevelKeys[level]);
        // Three states: null hides both frames, an empty list shows SpriteFrame, and a non-empty
        // one shows the detail frame. Null items count here, so the details stay open to the
        // player even when everybody in the list is kept.
        row.Child<SceneObject>("SpriteDetailFrame").Active = keys is { Count: > 0 };
        row.Child<SceneObject>("SpriteFrame").Active = keys is { Count: 0 };
        var count = Chosen(level).Values.Sum();
        row.Child<Label>("LabelQuantity").SetText("Total {0}", count);
        row.Child<Label>("LabelSellAll").SetText(count < Owner.GetSelectLevelCrew(level).Count ? "Redundancy" : "Redundancy all");
        RefreshPrice();
    }

    /// <summary>Who of a level would leave, with how many of each.</summary>
    Dictionary<string, int> Chosen(int level)
    {
        // An unchosen level gives an empty dictionary, and null or empty keys are skipped. The
        // remaining keys must be distinct, since ToDictionary throws on a repeated one.
        var free = Owner.GetViewCrewDic();
        var keys = (allLevelKeys[level] ?? []).Where(static key => !string.IsNullOrEmpty(key));
        return keys.ToDictionary(static key => key!, key => Owner.GetViewCrewQuality(key!, free));
    }

    void RefreshPrice()
    {
        var prices = ShipOutsideDB.shipOutside!.crewPriceInfo;
        // Prices use the same zero-based level as the rows. If level 0 pays 10 and has 3 leaving,
        // and level 1 pays 20 and has 2, the sum is 30 + 40 = 70; an unchosen level adds 0.
        var price = Enumerable.Range(0, allLevelKeys.Count).Sum(level => prices[level].destroy * Chosen(level).Values.Sum());
        btnBatchSale.Child<Label>("TablePrice/LabelPrice").Text = AutoAddComma(price);
        btnBatchSale.Child<Table>("TablePrice").Reposition();
    }

    void Sell()
    {
        var leaving = Enumerable.Range(0, allLevelKeys.Count).SelectMany(Chosen).ToDictionary();
        if (leaving.Count == 0)
        {
            // An empty result has two causes, told apart here: no level is chosen at all, or the
            // chosen ones hold nobody who can leave.
            var hasChosen = allLevelKeys.Exists(static keys => keys != null);
            ShowLabelWarn(hasChosen ? "No crew can be redundancy" : "Please select the level of crew to be redundancy");
        }
        else if (leaving.Keys.Any(key => IsRare(CrewDB.crewDic[key].level)))
        {
            // Levels count from 0 inside and from 1 on screen, so ChildCount is the number shown
            // for the rare level: with 5 rows, IsRare is true for index 4 and the text says 5.
            var warning = TextTool.Instance.Text("{0} level crew is very valuable, please consider carefully", gridLevel.ChildCount);
            AskToConfirm("Mass redundancy", warning, Send);
        }
        else Send();

        void Send() => RerodeviIO.DestroyCrewMsg(Sold, Owner.id, leaving, Owner.crew.decks);
    }

    void Sold(CrewDealRes reply)
    {
        if (!reply.success) return;
        // The owner is updated before the IsAlive test, because the crew has gone even if the
        // player closed this pop-up while waiting. A failed reply returns earlier and leaves the
        // choice as it was.
        Owner.UpdateCrewDealInfo(reply);
        masterControl.topInfo?.RefreshDebirs();
        if (!this.IsAlive()) return;
        callback?.Invoke();
        Object.Destroy();
    }
}
