/*
 * Shows one ship with its four drawers and lets the player open one of them at a time.
 * RefreshItemUpgrade puts the drawers in order through RefreshDrawer, then the prices, then the
 * upgrade block. The touch handlers and Step share nowSelect and canRetract: the handlers open a
 * drawer or keep it open, and Step shuts it. Both kinds of button end in Ask, with one part for an
 * enhancement and an empty list for an upgrade.
 */
using Tessarn.Engine.Input;
using Tessarn.Engine.Tweens;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;

namespace Tessarn.Game.Lobby.Ships;

// The shown ship, its four parts and its next level.
public sealed partial class ShipModule
{
    const int Parts = Rules.ShipParts;

    public Sprite spriteType = null!, spriteLv = null!;
    public Label labelShipName = null!, labelTypeName = null!, labelCP = null!;
    public Transform gridProp = null!;
    public UpgradeBlock spriteUB = null!;
    /// <summary>The drawer that is open.</summary>
    PartDrawer? nowSelect;
    /// <summary>The next touch may shut it: it is neither the one that has opened it nor one on its button.</summary>
    bool canRetract;
    /// <summary>No drawer moves by itself: the list shows, or a question lies over them.</summary>
    bool stopUpdate = true;

    /// <summary>
    /// Finds the drawer by its place among the children. RefreshDrawer goes by the drawer's own
    /// part instead, so the two have to agree.
    /// </summary>
    PartDrawer Drawer(int part) => gridProp.GetChild(part).Object.Get<PartDrawer>()!;

    public void RefreshItemProp()
    {
        labelShipName.SetText(ShipName(nowIndex));
        labelTypeName.SetText(ShipTypeName(nowIndex));
        spriteType.SpriteName = ShipTypeImg(nowIndex);
        spriteLv.SpriteName = ShipLvImage(nowIndex);
        // Also sets shownPower, from which the next count of the power starts.
        ShowPower(Power);
    }

    public void RefreshItemUpgrade(bool isInit)
    {
        btnShipPack.Object.Active = Ship.CheckShipHasPack();
        RefreshBtnShipReset();
        ShowBtnSell();
        // Another ship starts with no drawer open, and this has to be settled before the drawers
        // compare themselves with nowSelect. With false the open drawer stays open.
        if (isInit) nowSelect = null;
        for (var part = 0; part < Parts; part++) RefreshDrawer(Drawer(part), isInit);
        RefreshCanUpdate();
        RefreshUB();
    }

    void RefreshDrawer(PartDrawer drawer, bool isInit)
    {
        var part = drawer.part;
        // A first showing puts the drawer beyond the edge, and PullTo at the end slides it in from
        // there. The figures are set only here, so that a later refresh does not break into one
        // that is running up.
        if (isInit)
        {
            drawer.Transform.LocalPosition = drawer.Transform.LocalPosition with { X = PartDrawer.Away };
            drawer.disc.Show(nowIndex, part);
            SetShipProgress(drawer.progress, part);
        }
        ShowUpgradeStatus(drawer.Transform, nowIndex, part);
        drawer.ShowDone(Ship.active[part] || ShipStatus(nowIndex) == AtTop);
        // Handlers are added below on each refresh. Without clearing them first they would pile
        // up, and one press would run them several times.
        drawer.Forget();
        drawer.propEffect.Object.Active = false;
        var canEnhance = ShipPropValue(nowIndex, part) == 1 && !Ship.active[part];
        if (canEnhance)
        {
            SetProgressAddEnhance(drawer.progress, part);
            // All drawers that can be enhanced ask for the hand, but PutGuide gives it to the
            // first alone.
            PutGuide(drawer.disc, default, LearnsEnhance);
            drawer.spritePropBB.onPress.Add(() => Select(drawer));
            drawer.spriteArrow.onPress.Add(() => Select(drawer));
            drawer.spritePropEB.onPress.Add(KeepOpen);
            BtnBindChangeEvent(drawer.btnEnhance, () => Ask(UpgradePop.Enhance, [part]));
            drawer.btnEnhance.onPress.Add(KeepOpen);
        }
        else if (drawer == nowSelect) nowSelect = null;
        // Decided after nowSelect has been corrected, so a drawer that was open but can no longer
        // be enhanced goes to Shut.
        drawer.PullTo(drawer == nowSelect ? PartDrawer.Open : canEnhance ? PartDrawer.Ready : PartDrawer.Shut, 0.3f);
    }

    /// <summary>
    /// Guards against the touch that is under way: Step finds false, leaves the drawer open and
    /// sets the flag for the next touch. This needs the press handler to run before Step.
    /// </summary>
    void KeepOpen() => canRetract = false;

    void Select(PartDrawer drawer)
    {
        // Leaves canRetract as it is, so a second press on the open drawer's spritePropBB lets
        // Step shut it.
        if (drawer == nowSelect) return;
        var isFirst = nowSelect == null;
        // The hand on the disc must go before PutGuide below can show it on the button.
        if (isFirst) HideItemGuide();
        else nowSelect!.PullTo(PartDrawer.Ready, 0.1f, Easing.EaseOut);
        AudioTools.Instance.PlayOE("SwitchPage");
        drawer.PullTo(PartDrawer.Open, 0.1f, Easing.EaseIn);
        canRetract = false;
        nowSelect = drawer;
        if (isFirst) PutGuide(drawer.btnEnhance, new(0, 42, 0), LearnsEnhance);
    }

    /// <summary>A touch anywhere else shuts the open drawer.</summary>
    protected override void Step()
    {
        // Goes on only in the frame in which a touch begins, with a drawer open and nothing
        // holding the drawers still.
        if (stopUpdate || nowSelect is not { } drawer || !Stage.Pointers.BeganNow) return;
        if (canRetract)
        {
            if (LearnsEnhance) HideItemGuide();
            drawer.PullTo(PartDrawer.Ready, 0.1f, Easing.EaseOut);
            PutGuide(drawer.disc, default, LearnsEnhance);
            nowSelect = null;
        }
        // The touch that opened the drawer ends here without shutting it. The next one finds true
        // and shuts it, unless a handler has set false again.
        canRetract = true;
    }

    public void SetShipProgress(StatBar progress, int p_index)
    {
        var figure = Figure(p_index);
        // An enhanced part already counts its share of the way to the next level: 100 now with 20
        // from the enhancement shows 120.
        var value = figure.Now + (Ship.active[p_index] ? figure.Enhance : 0);
        progress.labelName.SetText(ShipPropName(nowIndex, p_index));
        progress.labelAdd.Text = "";
        // Set to the same share as the bar in front, so no gain looks out from behind it.
        progress.progressAdd.Value = (float)value / figure.Max;
        progress.spriteTween.Active = false;
        // Writes to the bar of the part's own drawer, so progress has to be that same bar.
        ShowFigure(p_index, value);
    }

    public void SetProgressAddEnhance(StatBar progress, int p_index)
    {
        var figure = Figure(p_index);
        progress.ShowGain(figure.Enhance, (float)(figure.Now + figure.Enhance) / figure.Max, new(0, 0.9372549f, 0.35686275f));
    }

    public void SetProgressAddUpgrade(StatBar progress, int p_index)
    {
        var figure = Figure(p_index);
        // The enhancement is already in the shown figure and is taken off the gain. With 100 now,
        // 150 next and 20 from enhancing, the label says +30, and the bar behind reaches 150 of
        // the maximum.
        progress.ShowGain(figure.Next - figure.Now - figure.Enhance, (float)figure.Next / figure.Max, new(1, 0.8509804f, 0.011764706f));
    }

    public void RefreshCanUpdate()
    {
        // At the top there is no next level to price or to preview.
        if (ShipStatus(nowIndex) == AtTop) return;
        for (var part = 0; part < Parts; part++)
        {
            var drawer = Drawer(part);
            drawer.labelPrice.Text = AutoAddComma(ShipUpgradeGold(nowIndex));
            drawer.tablePrice.Reposition();
            // Only when all parts are enhanced does the gain of the upgrade take the place of the
            // label's former text, as its sum relies on the enhancement being there.
            if (Owner.dock.GetActiveCount(nowIndex) == Parts) SetProgressAddUpgrade(drawer.progress, part);
        }
    }

    public void RefreshUB()
    {
        var enhanced = Owner.dock.GetActiveCount(nowIndex);
        // The top is asked first, since the count of enhanced parts no longer matters there.
        if (ShipStatus(nowIndex) == AtTop) spriteUB.ShowTop();
        else if (enhanced < Parts) spriteUB.ShowCount(enhanced, Parts);
        else
        {
            spriteUB.ShowPrice(AutoAddComma(ShipUpgradeGold(nowIndex)));
            BtnBindChangeEvent(spriteUB.btnUpgrade, () => Ask(UpgradePop.Upgrade, []));
            PutGuide(spriteUB.btnUpgrade, new(0, 35, 0), LearnsUpgrade);
        }
    }
}

/// <summary>
/// How far the ship is from its next level: a lamp for each enhanced part;
/// when all burn, the button that upgrades it takes their place.
/// </summary>
public sealed class UpgradeBlock : Component
{
    static readonly Color lit = Color.Palette["amber"], dark = Color.Palette["ink"];

    public SceneObject itemCanUp = null!, itemNotUp = null!;
    public Transform lamps = null!;
    public Label labelDesc = null!, labelNum = null!, labelTop = null!, labelUpgrade = null!, labelPrice = null!;
    public Table tablePrice = null!;
    public EventTrigger btnUpgrade = null!;
    public Clip upgradeEffect = null!;

    public void ShowTop()
    {
        // ShowTop and ShowCount use the same side of the block, so each clears or hides what the
        // other has put there.
        Show(canUpgrade: false);
        (labelDesc.Text, labelNum.Text) = ("", "");
        lamps.Object.Active = false;
        labelTop.SetText("Reach max level");
    }

    public void ShowCount(int enhanced, int all)
    {
        Show(canUpgrade: false);
        labelTop.Text = "";
        labelDesc.SetText("Parts Enhanced:");
        labelNum.Text = $"{BasePanel.Digits(enhanced)}/{BasePanel.Digits(all)}";
        lamps.Object.Active = true;
        // Lamps burn by number, not by part: with two enhanced, the first two are lit whichever
        // parts those are.
        for (var i = 0; i < lamps.ChildCount; i++) lamps.GetChild(i).Object.Get<Sprite>()!.Color = i < enhanced ? lit : dark;
    }

    public void ShowPrice(string price)
    {
        Show(canUpgrade: true);
        labelUpgrade.SetText("Upgrade Ship");
        labelPrice.Text = price;
        tablePrice.Reposition();
        // Rewound first, so the effect starts from its beginning each time the price is shown.
        upgradeEffect.Rewind();
        upgradeEffect.Play();
    }

    void Show(bool canUpgrade) => (itemCanUp.Active, itemNotUp.Active) = (canUpgrade, !canUpgrade);
}
