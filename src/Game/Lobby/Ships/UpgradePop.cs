using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Notes;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;
using Tessarn.Game.Ui.Popups;

namespace Tessarn.Game.Lobby.Ships;

/// <summary>Asks before gold is spent on enhancing parts or on a ship's next level.</summary>
public sealed class UpgradePop : BasePop
{
    /// <summary>What it asks about: parts, or the ship's next level.</summary>
    public const string Enhance = "Enhance", Upgrade = "Upgrade";
    /// <summary>At the button's bow: above its middle stands what the player gets.</summary>
    public static readonly Vector3 GUIDE_POS = new(196, 35, 0);

    public EventTrigger btnDisable = null!, btnClose = null!, btnConfirm = null!;
    public Label labelTitle = null!, labelInfo = null!, labelDeed = null!, labelCost = null!, labelName = null!, labelNow = null!, labelNext = null!;
    public Table tableCost = null!, tableGain = null!;
    public PartDisc disc = null!;
    public Sprite spriteLv = null!;
    public string which = "", effect = "";
    public bool hasUpgrade;
    public Action<string, bool>? callback;
    int ship;
    List<int> parts = [];

    /// <param name="module">The parts to enhance; none for an upgrade.</param>
    public void Show(MasterControl mc, int s_index, string p_which, List<int> module, Action<string, bool>? ac)
    {
        SetMasterControl(mc, OverTab);
        (ship, which, parts, callback) = (s_index, p_which, module, ac);
        effect = which == Upgrade ? "PartLevelUp" : "ChestOpenCardsStengthen";
        labelTitle.SetText(which);
        labelInfo.SetText($"Confirm to {which}?");
        labelDeed.SetText(which);
        labelCost.Text = AutoAddComma(ShipUpgradeGold(ship));
        tableCost.Reposition();
        ShowGain();
        if (IsTaught()) ShowItemGuide(btnConfirm.Transform, GUIDE_POS);
        BtnBindChangeEvent(btnConfirm, Confirm);
        BindWaysOut(btnClose, btnDisable);
        PopAnimation();
    }

    /// <summary>What is bought: the part's figure before and after, or the whole ship's power.</summary>
    void ShowGain()
    {
        var isPart = parts.Count > 0;
        (disc.Object.Active, spriteLv.Object.Active) = (isPart, !isPart);
        int now, next;
        if (isPart)
        {
            var figure = ShipModule.Figure(ship, parts[0]);
            (now, next) = (figure.Now, figure.Now + figure.Enhance);
            disc.Show(ship, parts[0]);
            labelName.SetText(ShipPropName(ship, parts[0]));
        }
        else
        {
            var level = ShipLv(ship);
            (now, next) = (GetCurrentShipPower(Owner.dock.ships[ship].active, ship, level), ShipPower(ship, level + 1));
            spriteLv.SpriteName = ShipLvImage(ship, level + 1);
            labelName.SetText(ShipName(ship));
        }
        (labelNow.Text, labelNext.Text) = (Digits(now), Digits(next));
        tableGain.Reposition();
    }

    bool IsTaught() => which == Upgrade
        ? Owner.IsLessonDue(GameConfig.GUIDE_SHIP_UPGRADE) && Owner.CheckGuideFinish(GameConfig.GUIDE_LEGION)
        : Owner.IsLessonDue(GameConfig.GUIDE_SHIP_ENHANCE);

    void Confirm()
    {
        HideItemGuide();
        Pay(Currency.Gold, ShipUpgradeGold(ship) * (which == Upgrade ? 1 : parts.Count), Send);
    }

    void Send()
    {
        if (which == Upgrade) RerodeviIO.UpgradeShipMsg(UpgradeShip, Owner.id, ship);
        else RerodeviIO.UpgradeModuleMsg(UpgradeShip, Owner.id, parts, ship);
    }

    public void UpgradeShip(UpgradeShipRes upgradeShipRes)
    {
        if (!upgradeShipRes.success) return;
        Owner.UpdateShipInfo(upgradeShipRes);
        Owner.FinishLesson(which == Upgrade ? GameConfig.GUIDE_SHIP_UPGRADE : GameConfig.GUIDE_SHIP_ENHANCE);
        // Who has left the question finds the dock drawn anew.
        if (!this.IsAlive()) return;
        News.Ships.isBuildOrUpdate = hasUpgrade = true;
        Object.Destroy();
        AudioTools.Instance.PlayOE(effect);
    }

    protected override void Destroyed() => callback?.Invoke(which, hasUpgrade);
}
