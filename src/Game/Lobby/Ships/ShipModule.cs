using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Notes;
using Tessarn.Game.Services;
using Tessarn.Game.Ui.Popups;

namespace Tessarn.Game.Lobby.Ships;

/// <summary>
/// The dock: the whole fleet as a list, one ship in its light with the four parts that make it better, or that ship alone, to be
/// looked at from all sides.
/// </summary>
public sealed partial class ShipModule : BasePop, IKeyTarget
{
    public Transform itemChoose = null!, itemInfo = null!, itemView = null!;
    public EventTrigger btnBackChoose = null!, btnShipReset = null!, btnShipPack = null!, btnSell = null!, btnFull = null!,
        btnBack = null!, widgetView = null!;
    public Table tableButtons = null!;
    /// <summary>The tab's own menu, which makes room for the ship.</summary>
    Transform itemLeft = null!;
    int nowIndex;

    public int NowIndex => nowIndex;
    Ship Ship => Owner.dock.ships[nowIndex];

    public void Show(MasterControl mc, Transform p_itemLeft)
    {
        (itemLeft, nowIndex) = (p_itemLeft, Owner.dock.current);
        News.Ships.isBuildOrUpdate = false;
        itemChoose.Object.Active = true;
        itemInfo.Object.Active = itemView.Object.Active = false;
        RefreshItemChoose();
        WidgetBindAroundView(widgetView, mc);
        btnFull.onPress.Add(AmplifyAnimation);
        BtnBindChangeEvent(btnBack, ShrinkAnimation);
        BtnBindChangeEvent(btnBackChoose, ForwardChoose);
        BtnBindChangeEvent(btnShipReset, AskReset);
        BtnBindChangeEvent(btnShipPack, OfferPack);
        BtnBindChangeEvent(btnSell, AskSell);
        Run(ForwardSpecialPos());
        Stage.Keyboard.Listen(this);
    }

    /// <summary>Escape leads back: from the ship alone to its parts, from there to the list.</summary>
    bool IKeyTarget.KeyDown(Key key, bool repeat)
    {
        if (key != Key.Escape || itemChoose.Object.Active) return false;
        if (repeat) return true;
        if (itemView.Object.Active) ShrinkAnimation();
        else ForwardChoose();
        return true;
    }

    /// <summary>The player's fleet has changed.</summary>
    public void RefreshByShipDataChange()
    {
        if (News.Ships.isBuildOrUpdate) News.Ships.isBuildOrUpdate = false;
        else if (itemChoose.Object.Active) RefreshItemChoose();
        else RefreshItemUpgrade(false);
    }

    void ShowShip(int s_index)
    {
        nowIndex = s_index;
        HideItemGuide();
        ShowList(false);
        masterControl.SetShowCurrentIndex(s_index);
        masterControl.ShowCurrentShip();
        RefreshItemProp();
        RefreshItemUpgrade(true);
    }

    /// <summary>A ship that has just been built comes to life.</summary>
    public void BuildShipAnimation(int s_index)
    {
        RefreshItemChoose();
        ShowShip(s_index);
        masterControl.grayUnlock?.Play();
        AudioTools.Instance.PlayOE("PartLevelUp");
    }

    public void ForwardChoose()
    {
        ShowList(true);
        RefreshItemChoose();
        ShowGuided();
    }

    void ShowList(bool isList)
    {
        stopUpdate = isList;
        StopAnimations();
        itemChoose.Object.Active = itemLeft.Object.Active = isList;
        itemInfo.Object.Active = !isList;
        masterControl.SwitchCamera(!isList);
    }

    /// <summary>Everything makes way for the ship, which can now be turned.</summary>
    public void AmplifyAnimation()
    {
        if (masterControl.around is not { } camera || !camera.CanSwitchControlMode()) return;
        camera.SwitchControlMode(false);
        ShowBars(false);
    }

    public void ShrinkAnimation()
    {
        masterControl.around!.SwitchControlMode(true);
        ShowBars(true);
    }

    void ShowBars(bool isShown)
    {
        itemView.Object.Active = !isShown;
        foreach (var part in (ReadOnlySpan<SceneObject?>)[itemInfo.Object, masterControl.topInfo?.Object, masterControl.bottomMenu?.Object])
            if (part?.Get<Panel>() is { } panel) panel.Alpha = isShown ? 1 : 0;
    }

    protected override void Destroyed() { if (itemView.Object.Active && masterControl.IsAlive()) ShowBars(true); }

    void OfferPack() => OpenOverTab<ShipPackPop>("PopShipPack")?.Show(masterControl, nowIndex, null);

    public void RefreshBtnShipReset() => btnShipReset.Object.Active = Owner.clientConfig.enableResetShip && Ship.level > 0;

    void AskReset()
    {
        if (Owner.dock.ships.Count(static ship => ship.level > 0) < 2) ShowLabelWarn("TESSARN_RESET_WARNING");
        else OpenOverTab<ShipResetPop>("PopShipReset")?.Show(masterControl, nowIndex, ForwardChoose);
    }

    void ShowBtnSell()
    {
        btnSell.Object.Active = ShipPropOverNum(nowIndex) > 0;
        tableButtons.Reposition();
    }

    /// <summary>Parts that no level takes any more are worth gold.</summary>
    void AskSell()
    {
        var (ship, parts) = (nowIndex, ShipPropOverNum(nowIndex));
        var price = GameDB.gameBase.OVERFLOW_PRICE[ShipQuality(ship)];
        var question = TextTool.Instance.Text("Sell {0} parts, {1} gold per part, total {2} gold",
            AutoAddComma(parts), AutoAddComma(price), AutoAddComma(parts * price));
        AskToConfirm("Sell Excess Parts", question, () => RerodeviIO.SellModuleMsg(Sold, Owner.id, ship), isLoss: false);
    }

    void Sold(UpgradeShipRes reply)
    {
        if (!reply.success) return;
        Owner.UpdateSellModule(reply);
        masterControl.topInfo?.RefreshGold([btnSell.Transform.Position]);
        if (this.IsAlive()) ShowBtnSell();
    }

    /// <summary>A popup over this tab.</summary>
    T? OpenOverTab<T>(string name) where T : BasePop => Open<T>(name, masterControl.activeMP!.Transform);

    /// <summary>The first that is due gets the hand.</summary>
    void PutGuide(Component at, Vector3 offset, bool isDue) { if (isDue && !isGuideShow) ShowItemGuide(at.Transform, offset); }

    static bool IsLearnt(string lesson) => Owner.CheckGuideFinish(lesson);
    /// <summary>The lessons follow one another: open a chest, enhance a part, build a ship, upgrade one.</summary>
    static bool LearnsEnhance => Owner.IsLessonDue(GameConfig.GUIDE_SHIP_ENHANCE);
    static bool LearnsBuild => Owner.IsLessonDue(GameConfig.GUIDE_SHIP_BUILD);
    static bool LearnsUpgrade => Owner.IsLessonDue(GameConfig.GUIDE_SHIP_UPGRADE);
}
