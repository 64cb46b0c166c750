using Tessarn.Game.Core;
using Tessarn.Game.Lobby.Server;
using Tessarn.Game.Ui;

namespace Tessarn.Game.Lobby.Shell;

/// <summary>The lobby's root: the current tab, the popups over it and the ship showcase.</summary>
public class MasterControl : ButtonInterface
{
    public Player? player;
    public CameraRotateAround? around;
    /// <summary>The current tab.</summary>
    public BasePanel? activeMP;
    /// <summary>The popup over the tab, the one over that, and the currency shortfall over both.</summary>
    public SceneObject? activeOP, activeSP, activeTP;

    protected override void Wake()
    {
        player = GameCore.Instance.pd;
        AudioTools.Instance.PlayBgm("HomeBg");
        AutoDebug.Instance.SetMasterControl(this);
    }
}

/// <summary>Turns the lobby's camera round the showcased ship.</summary>
public class CameraRotateAround : Component
{
    public bool stillControl;
    public float toRad, toHeight = 6, toFov = 40;
    public float minHeight = 2, maxHeight = 16, zoomMin = 24, zoomMax = 52;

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
}
