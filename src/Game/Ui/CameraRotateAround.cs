using Tessarn.Engine.Tweens;

namespace Tessarn.Game.Ui;

/// <summary>One view of a ship: where the camera stands around it, and how far it moves aside once it looks there.</summary>
public sealed class ShipCameraSet
{
    /// <summary>Degrees.</summary>
    public float ang, fov;
    public float height;
    public Vector3 offset;
}

/// <summary>
/// The camera of the ship showcase. On most tabs it follows a clip; on the ship's own screen it stands still for each ship, or
/// goes round it under the player's hand.
/// </summary>
public sealed class CameraRotateAround : Component
{
    const float ToRadians = MathF.PI / 180, SmoothTime = 0.3f, FadeTime = 0.5f, FreeHeight = 5, FreeFov = 60, Tallest = 0.9f;
    /// <summary>The ship that the clip's places are meant for.</summary>
    const float ClipLength = 25;

    public Camera? targetCam;
    public Transform target = null!;
    public Clip? anim;

    public float defaultHeight = 5, sizeScale = 0.33f, minHeight = 1, maxHeight = 10, zoomMin = 30, zoomMax = 60;
    public Vector2 farDis = new(0, 10), baseSize = new(20, 4), stillSize = new(25, 4);
    /// <summary>The still view, in lengths of the ship: how far off, how high, how far towards the bow, the height that it looks at.</summary>
    public float viewDistance = 1.56f, viewHeight = 0.157f, viewAhead = 0.35f, viewAim = 0.105f, viewFov = 36, clipFov = 45;

    /// <summary>For trying views: the camera glides to these values instead. The angle in degrees.</summary>
    public bool debugMode;
    public float debugRad, debugHeight = 5, debugFov = 60;
    public Vector3 debugOffset;

    /// <summary>The first for any ship, then one for each.</summary>
    public List<ShipCameraSet> shipSets = [];

    Vector2 size = Vector2.One;
    float curRad, toRad, radVel, curHeight, toHeight, heightVel, curFov = FreeFov, toFov = FreeFov, fovVel, curDis, toDis, disVel;
    Vector3 curOffset, toOffset, offsetVel;
    int shipId;
    bool animMode = true, targetAnimMode = true, stillControl, switching;

    protected override void Wake()
    {
        targetCam ??= Object.Get<Camera>();
        anim ??= Object.Get<Clip>();
        curHeight = toHeight = defaultHeight;
        if (shipSets.Count == 0) shipSets = [ViewOf(stillSize), .. ShipDB.pros.Select(ship => ViewOf(new(ship.length, ship.width)))];
        Size = stillSize;
        SetCamera(0, true);
    }

    /// <summary>Length and width of the shown ship.</summary>
    public Vector2 Size
    {
        set
        {
            size = value;
            maxHeight = Tallest * Math.Max(value.X, value.Y);
            toHeight = Math.Clamp(toHeight, minHeight, maxHeight);
            if (Transform.Parent != null) Transform.Parent.LocalScale = new(value.X / ClipLength);
        }
    }

    public int ShipId
    {
        set
        {
            shipId = value + 1 < shipSets.Count ? value + 1 : 0;
            SetCamera(shipId, true);
        }
    }

    /// <summary>Takes a preset view: at once, or as a goal to glide to.</summary>
    public void SetCamera(int i, bool forceSet)
    {
        if (anim == null) animMode = false;
        if (i < 0 || animMode || i >= shipSets.Count) return;
        var view = shipSets[i];
        stillControl = true;
        (toRad, toHeight, toFov, toOffset) = (view.ang * ToRadians, view.height, view.fov, view.offset);
        curRad = MathSP.ClampRadian(curRad);
        if (forceSet) (curRad, curHeight, curFov, curOffset) = (toRad, toHeight, toFov, toOffset);
    }

    /// <summary>Follows the clip, or stands still for the ship. Of several wishes during a change the last one counts.</summary>
    public void SwitchAnimMode(bool isOpen)
    {
        targetAnimMode = isOpen;
        if (!switching) Run(SwitchAnim());
    }

    IEnumerator<Wait> SwitchAnim()
    {
        switching = true;
        while (targetAnimMode != animMode)
        {
            anim?.Stop();
            if (targetAnimMode && anim != null)
            {
                anim.Rewind();
                anim.Play();
                animMode = true;
                continue;
            }
            animMode = targetAnimMode = false;
            SetCamera(shipId, true);
            foreach (var share in Clock.Through(FadeTime))
            {
                targetCam!.Darkness = 1 - share;
                yield return Wait.NextFrame;
            }
        }
        switching = false;
    }

    public bool CanSwitchControlMode() => !animMode;

    /// <summary>Still for the ship, or free under the player's hand.</summary>
    public void SwitchControlMode(bool isOpen)
    {
        if (animMode || isOpen == stillControl) return;
        if (isOpen) SetCamera(shipId, false);
        else (toFov, toHeight, toRad, toOffset) = (FreeFov, FreeHeight, MathF.PI / 2, Vector3.Zero);
        stillControl = isOpen;
    }

    public void Around(float x_add, float y_add)
    {
        if (stillControl) return;
        toRad += 0.002f * x_add;
        toHeight = Math.Clamp(toHeight - 0.02f * y_add, minHeight, maxHeight);
    }

    public void Zoom(float z) { if (!stillControl) toFov = Math.Clamp(toFov - 0.05f * z, zoomMin, zoomMax); }

    protected override void LateStep()
    {
        if (animMode)
        {
            if (anim == null) animMode = false;
            else if (!anim.IsPlaying && !switching) anim.Play();
            targetCam!.FieldOfView = clipFov * Widening;
            return;
        }
        if (targetCam is not { IsRunning: true }) return;
        toDis = stillControl ? 0 : 1;
        Place(Clock.Delta);
    }

    void Place(float dt)
    {
        var (rad, high, fov, offset) = debugMode ? (debugRad * ToRadians, debugHeight, debugFov, debugOffset) : (toRad, toHeight, toFov, toOffset);
        curDis = MathSP.SmoothDamp(curDis, toDis, ref disVel, SmoothTime, dt);
        curRad = MathSP.SmoothDamp(curRad, rad, ref radVel, SmoothTime, dt);
        curHeight = MathSP.SmoothDamp(curHeight, high, ref heightVel, SmoothTime, dt);
        curFov = MathSP.SmoothDamp(curFov, fov, ref fovVel, SmoothTime, dt);
        curOffset = MathSP.SmoothDamp(curOffset, offset, ref offsetVel, SmoothTime, dt);
        var at = target.Position + Orbit(size, curRad, curHeight, curDis);
        // The height is absolute, whatever the ship's place.
        at.Y = curHeight;
        Transform.Position = at;
        Transform.Forward = target.Position - at;
        Transform.Position = at + curOffset;
        targetCam!.FieldOfView = curFov * Widening;
    }

    /// <summary>In a narrow window the whole ship stays in view.</summary>
    float Widening => Math.Max(1, 1 / targetCam!.Aspect / GameConfig.baseAsp);

    /// <summary>A place on the ellipse around a ship: the higher, the nearer. A quarter turn is the side that the sun shines on.</summary>
    /// <param name="free">0 as if the ship had the still view's length, 1 by its own.</param>
    Vector3 Orbit(Vector2 ship, float rad, float height, float free)
    {
        var still = stillSize.X / ship.X;
        var length = ship.X + farDis.X - (baseSize.Y - ship.Y) / 2;
        var far = length * (still + (1 - still) * Math.Clamp(free, 0, 1));
        var near = Math.Min(Math.Max(sizeScale * far, 1), far);
        var distance = near + (far - near) * (1 - Math.Clamp((height - minHeight) / (maxHeight - minHeight), 0, 1));
        var stretch = (farDis.Y - (baseSize.X - ship.X) / 2) / length;
        var (sin, cos) = MathF.SinCos(rad);
        return new(sin * distance * stretch, height, cos * distance);
    }

    /// <summary>Broadside with the bow to the right. The camera's way to its place there goes into the offset.</summary>
    ShipCameraSet ViewOf(Vector2 ship)
    {
        const float broadside = 90;
        var slope = (viewHeight - viewAim) / viewDistance;
        var low = Orbit(ship, broadside * ToRadians, 0, 0);
        var height = slope * low.X;
        var wanted = new Vector3(viewDistance, viewHeight, viewAhead) * ship.X;
        return new() { ang = broadside, height = height, fov = viewFov, offset = wanted - (low with { Y = height }) };
    }
}
