using Tessarn.Game.Battle.World;
using Tessarn.Game.Flow;
using Tessarn.Game.Lobby.Match;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;

namespace Tessarn.Game.Lobby.Root;

/// <summary>The lobby's root: the current tab, the popups over it and the ship showcase.</summary>
public class MasterControl : ButtonInterface
{
    public Player? player;
    /// <summary>Where the showcased ship lies.</summary>
    public Transform? modelShip;
    public CameraRotateAround? around;
    public GrayUnlock? grayUnlock;
    /// <summary>The current tab.</summary>
    public BasePanel? activeMP;
    /// <summary>The popup over the tab, the one over that, and the currency shortfall over both.</summary>
    public SceneObject? activeOP, activeSP, activeTP;
    ShipBody? ship;

    protected override string GetChildPoolName() => "MasterControl";

    protected override void Wake()
    {
        player = GameCore.Instance.pd;
        AudioTools.Instance.PlayBgm("HomeBg");
        RegionServerTestMgr.Instance.StartTest(null);
        GameCore.Instance.SetSwitchMenuUIListenner(static _ => { }, static _ => { }, ShowMatchPop);
        AutoDebug.Instance.SetMasterControl(this);
    }

    protected override void Start() => ShowCurrentShip();

    void ShowCurrentShip()
    {
        if (modelShip == null || player?.dock is not { } dock || dock.current < 0 || dock.current >= ShipDB.pros.Count) return;
        var table = ShipDB.pros[dock.current];
        ship = ShipBody.Build(table, true, modelShip);
        ship.ShowSide(true);
        ship.ShowFlag(player.region);
        if (around != null) around.Size = new(table.length, table.width);
    }

    protected override void Step() => ship?.Lie(modelShip!.Position, modelShip.EulerAngles);

    public override void procTouchUp(SceneObject n) { if (n.Name == "BtnBattle") ShowMatchPop(); }

    /// <summary>Looks for a battle.</summary>
    public void ShowMatchPop() { if (this.IsAlive()) ResourceLoader.CreateAndInitObject("RerodeviPrefab/PopMatch", Transform)?.Get<MatchPop>()?.Show(this); }

    /// <summary>Offers the way out when gems (3) are short, or gold (4) that so many gems make up for.</summary>
    public void ShowNotEnough(int which, int gem, Action? ac) =>
        ResourceLoader.CreateAndInitObject("RerodeviPrefab/PopNotEnough", Transform)?.Get<NotEnoughPop>()?.Show(this, which, gem, ac);
}
