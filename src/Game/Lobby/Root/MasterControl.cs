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
}

/// <summary>The camera that goes round the showcased ship.</summary>
public class CameraRotateAround : Component
{
    public Transform? target;
    public bool stillControl;
    public float toRad, toHeight = 6, toFov = 40;
    public float minHeight = 2, maxHeight = 16, zoomMin = 24, zoomMax = 52;
    const float FadeTime = 0.5f;
    double shownAt;

    /// <summary>The ship's length and width.</summary>
    public Vector2 Size { get; set; } = new(20, 4);

    public void Around(float x_add, float y_add)
    {
        if (stillControl) return;
        toRad += x_add * 0.002f;
        toHeight = Math.Clamp(toHeight - y_add * 0.02f, minHeight, maxHeight);
    }

    public void Zoom(float z)
    {
        if (!stillControl) toFov = Math.Clamp(toFov - z * 0.05f, zoomMin, zoomMax);
    }

    protected override void Shown() => shownAt = Clock.Time;

    protected override void LateStep()
    {
        if (target == null || Object.Get<Camera>() is not { } camera) return;
        var (sin, cos) = MathF.SinCos(toRad);
        Transform.Position = target.Position + new Vector3(-sin * Size.X, toHeight, -cos * Size.X);
        Transform.Forward = target.Position + new Vector3(0, Size.X * 0.12f, 0) - Transform.Position;
        (camera.FieldOfView, camera.Darkness) = (toFov, 1 - Math.Clamp((float)(Clock.Time - shownAt) / FadeTime, 0, 1));
    }
}
