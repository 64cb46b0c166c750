using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Services;
using Tessarn.Game.Ui.Popups;

namespace Tessarn.Game.Lobby.Home;

/// <summary>No place is free for the chest of the next battle: the player opens one first, or plays anyway.</summary>
public sealed class LimitPop : BasePop
{
    public EventTrigger btnDisable = null!, btnClose = null!, btnConfirm = null!, btnOpen = null!;
    public Sprite spriteChest = null!, ground = null!;
    public Label labelTitle = null!, labelInfo = null!;
    public int c_index, costGem;
    Action? callback;

    public void Show(MasterControl mc, bool onlyChest, Action? ac)
    {
        SetMasterControl(mc, OverTab);
        callback = ac;
        labelTitle.SetText(onlyChest ? "Chest slots full" : "Reward limit reached");
        labelInfo.SetText(onlyChest ? "Cannot receive chest from battle,\nplay anyway?" : "Cannot receive rewards from battle,\nplay anyway?");
        c_index = Choose(Owner.bonus.chests);
        var chest = Owner.bonus.chests[c_index];
        var isReady = chest.IsReady();
        ChestItem.ShowPicture(spriteChest, chest);
        ground.Color = ChestPaint(chest.quality);
        Text("LabelOpen").SetText(isReady ? "OPEN" : "Open now");
        btnOpen.Transform.Child<SceneObject>("TablePrice").Active = !isReady;
        if (isReady) Text("LabelOpen").Transform.LocalPosition = Text("LabelOpen").Transform.LocalPosition with { X = 0 };
        else Run(RefreshPrice(chest));
        BindWaysOut(btnClose, btnDisable);
        BtnBindChangeEvent(btnConfirm, Continue);
        BtnBindChangeEvent(btnOpen, Open);
        PopAnimation();
    }

    Label Text(string path) => btnOpen.Transform.Child<Label>(path);

    /// <summary>A chest that is ready before all others; else the cheapest of those that wait.</summary>
    static int Choose(List<Chest> chests)
    {
        var ready = chests.FindIndex(static chest => chest.IsReady());
        if (ready >= 0) return ready;
        var waiting = Enumerable.Range(0, chests.Count).Where(i => chests[i].ts <= 0).ToList();
        return waiting.Count == 0 ? 0 : waiting.MinBy(i => chests[i].quality);
    }

    IEnumerator<Wait> RefreshPrice(Chest chest)
    {
        for (; ; )
        {
            costGem = RerodeviValue.GetGoldenChestCost(chest, Owner.daily.unitPrice);
            Text("TablePrice/LabelPrice").Text = AutoAddComma(costGem);
            btnOpen.Transform.Child<Table>("TablePrice").Reposition();
            yield return Wait.Seconds(1);
        }
    }

    void Continue()
    {
        masterControl.StartMatch(callback);
        Object.Destroy();
    }

    void Open() => Pay(Currency.Gems, costGem, () => masterControl.OpenChest(c_index, costGem, () => { if (this.IsAlive()) Continue(); }));
}
