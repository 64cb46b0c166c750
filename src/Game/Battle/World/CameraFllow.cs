using Tessarn.Game.Battle.Session;
using Tessarn.Game.Battle.World.Models;
using Tessarn.Shared.Sim;

namespace Tessarn.Game.Battle.World;

/// <summary>
/// The battle's eyes. They follow the own ship from behind, further off the faster it goes, turn with the player's hand, give way
/// to land behind them, and are shaken by what explodes near.
/// </summary>
public sealed class CameraFllow : Component, IBattleCamera
{
    const float StandardLength = 30, FactorScale = 16, NearestView = 0.85f;
    const float fireTime = 1, shakeTime = 1, blurTime = 0.3f;
    /// <summary>Where the view goes once the battle is over.</summary>
    const float overDis = 0, overHeight = 100, overView = -25;
    /// <summary>What is left, after a second, of the way on which the view follows the hand: a tenth goes in each sixtieth.</summary>
    static readonly float TurnLeft = MathF.Pow(0.9f, 60);
    /// <summary>From so many times the height of the own mast, the sea where targets are lies above its top.</summary>
    const float OverMast = 1.15f;

    /// <summary>Over the speed from 0 to 1: distance, pitch in degrees, height and vertical view in degrees.</summary>
    public Curve distanceCurve = new(new KeyFrame(0, 0.975f), new KeyFrame(1, 1.425f));
    public Curve viewCurve = new(new KeyFrame(0, 8.7f), new KeyFrame(1, 9.6f));
    public Curve heightCurve = new(new KeyFrame(0, 0.92f), new KeyFrame(1, 0.97f));
    public Curve fovCurve = new(new KeyFrame(0, 42), new KeyFrame(1, 46));
    /// <summary>Over the time from 0 to 1: how a salvo lifts the view, and how an explosion swings it.</summary>
    public Curve fireCurve = new(new KeyFrame(0, 0), new KeyFrame(0.08f, 1), new KeyFrame(1, 0));
    public Curve YshakeCurve = new(
        new KeyFrame(0, 0), new KeyFrame(0.06f, 0.16f), new KeyFrame(0.2f, -0.11f),
        new KeyFrame(0.42f, 0.06f), new KeyFrame(0.7f, -0.02f), new KeyFrame(1, 0));
    public Curve ZshakeCurve = new(
        new KeyFrame(0, 0), new KeyFrame(0.1f, -0.12f), new KeyFrame(0.28f, 0.09f), new KeyFrame(0.55f, -0.04f), new KeyFrame(1, 0));
    public Curve BlurCurve = new(new KeyFrame(0, 0.5f), new KeyFrame(1, 0));
    public Vector3 replayView = new(50, -90, 0);
    public float replayHeight { get; set; } = 90;
    public float replayFov = 60;

    Transform? target;
    Camera cam = null!;
    /// <summary>Of the own ship.</summary>
    float g_baseLength = 20, g_baseHeight = 5, mastTop;
    float dis = 30, curView = 15, curHeight = 12, curFov = 35;
    float disVel, viewVel, heightVel, fovVel;
    float fireCount, shakeCount, blurCount, firePower, shakePower;
    bool isFire, isShake, isGameover;
    Overlook overlook = new();
    /// <summary>How far out the view is, on its way from over the own mast to where it belongs, and how high it stands there.</summary>
    float reach = 1, reachVel, eyeHeight;

    public float curRotAngle { get; private set; }
    public float targetRotAngle { get; private set; }
    public Vector2 Position => new(Transform.Position.X, Transform.Position.Z);

    protected override void Wake() => cam = Object.Get<Camera>()!;

    public void Follow(PhysicsShipObj ownShip)
    {
        target = (ownShip.viewObj as ViewShipObj)?.shipTrans;
        (g_baseLength, g_baseHeight) = (ownShip.property.size.Y, ownShip.property.basePro.height);
        mastTop = ShipModels.Of(ownShip.property.basePro).Hull is { Vertices.Length: > 0 } hull ? hull.Box.High.Y : 0;
        if (Stage.Scenery.Sea is { } sea) (sea.Focus, sea.FocusReach) = (target, g_baseLength * 0.9f);
    }

    /// <summary>Height over width. Screens squarer than 16:9 see more to all sides.</summary>
    static float Ratio => (float)Stage.Current.Display.Height / Stage.Current.Display.Width;
    public static float AspectFactor => MathF.Max(1, Ratio / GameConfig.baseAsp);

    float Smooth(float from, float to, ref float velocity, float time) => MathSP.SmoothDamp(from, to, ref velocity, time, Clock.Delta);

    /// <param name="rotAngle">How far the view was dragged: 1000 is an eighth of a circle.</param>
    /// <param name="velLerp">The ship's speed as a share of its best.</param>
    /// <param name="specialHeight">How deep a submarine lies: the view draws back, and rises to look down on it through the water.</param>
    public void RefreshCam(float rotAngle, float velLerp, float specialHeight)
    {
        if (!target.IsAlive()) return;
        var scale = g_baseLength / StandardLength;
        var fallout = scale * (specialHeight > 0 ? specialHeight / curHeight * 1.5f + 1 : 1);
        if (isGameover)
        {
            Rise();
            ApplyPosition();
            return;
        }

        dis = Smooth(dis, GetMaxViewDis(distanceCurve.At(velLerp) * FactorScale * fallout + g_baseLength / 2), ref disVel, 0.5f);
        var flatter = Ratio > GameConfig.baseAsp ? GameConfig.baseAsp / Ratio * 0.5f + 0.5f : 1;
        curView = Smooth(curView, viewCurve.At(velLerp) * flatter, ref viewVel, 0.5f);
        curFov = Smooth(curFov, fovCurve.At(velLerp), ref fovVel, 0.5f);
        targetRotAngle += rotAngle / GameConfig.screenOffset * (MathF.PI / 4);
        curRotAngle = targetRotAngle - (targetRotAngle - curRotAngle) * MathF.Pow(TurnLeft, Clock.Delta);
        AdjustHeight(g_baseHeight * scale, fallout, specialHeight);
        var toBow = OnPlane(target.Forward) * (g_baseLength * 0.3f);
        overlook.Update(ShipPlace, Back * dis, toBow, curHeight, curView, AspectFactor * curFov, Clock.Delta);
        ApplyPosition();
        ShakeRefresh(fallout);
    }

    /// <summary>The battle is over: the view rises over the sea.</summary>
    void Rise()
    {
        curFov = Smooth(curFov, fovCurve.At(1), ref fovVel, 1);
        curHeight = Smooth(curHeight, overHeight, ref heightVel, 1);
        curView = Smooth(curView, overView * AspectFactor, ref viewVel, 1);
        dis = Smooth(dis, overDis, ref disVel, 1);
        overlook.Settle(Clock.Delta);
    }

    /// <summary>Land behind the ship pushes the view closer.</summary>
    float GetMaxViewDis(float wanted)
    {
        var share = XBox2D.FreeShare(ShipPlace, ShipPlace + Back * wanted, static hit => hit.Tag == XBox2D.NORMAL_WALL_DEF);
        // With land right behind, it is better to look over the ship than into its decks.
        return MathF.Max(wanted * share, g_baseLength * NearestView);
    }

    void AdjustHeight(float height, float fallout, float rise)
    {
        var (low, high) = (heightCurve.At(0), heightCurve.At(1));
        var span = MathF.Abs(low - high) * FactorScale * fallout;
        var near = MathF.Min(low, high) * FactorScale * fallout + g_baseLength;
        var share = span > 0 ? Math.Clamp((dis - near) / span, 0, 1) : 0;
        var wanted = MathF.Max(heightCurve.At(share) * height * 1.5f, mastTop * OverMast);
        curHeight = Smooth(curHeight, wanted * AspectFactor + rise * 0.4f, ref heightVel, 0.5f);
    }

    Vector2 ShipPlace => new(target!.Position.X, target.Position.Z);
    Vector2 Back => new(-MathF.Sin(curRotAngle), -MathF.Cos(curRotAngle));

    void ApplyPosition()
    {
        var (way, height) = (Back * dis, curHeight + overlook.Rise);
        var overMast = MathF.Min(mastTop * OverMast, height);
        ComeNearer(way, overMast, height);
        var place = ShipPlace + way * reach;
        eyeHeight = float.Lerp(overMast, height, reach);
        cam.FieldOfView = AspectFactor * curFov + overlook.View * reach;
        Transform.Position = new(place.X, 0, place.Y);
        ClearHulls();
        // Half of what would keep the ship where it is in the picture: the horizon is to be seen too.
        var down = MathSP.RadianToDegree(MathF.Atan2(Transform.Position.Y - eyeHeight, dis)) / 2;
        Transform.EulerAngles = new(curView + overlook.Pitch * reach + down, MathSP.RadianToDegree(MathSP.ClampRadian(curRotAngle)), 0);
    }

    /// <summary>Land that can't be looked over brings the view in, beginning a little before the view turns to it.</summary>
    void ComeNearer(Vector2 way, float from, float to)
    {
        const int feelers = 2;
        const float apart = 0.1f;
        var free = Overlook.FreeShare(ShipPlace, way, from, to);
        var wanted = free;
        for (var i = -feelers; i <= feelers; i++)
        {
            if (i == 0) continue;
            var aside = Overlook.FreeShare(ShipPlace, Vector2.Transform(way, Matrix3x2.CreateRotation(i * apart)), from, to);
            wanted = MathF.Min(wanted, float.Lerp(aside, 1, MathF.Abs(i) / (feelers + 1f)));
        }
        reach = Smooth(reach, wanted, ref reachVel, wanted < reach ? 0.1f : 0.4f);
        if (reach > free) (reach, reachVel) = (free, 0);
    }

    /// <summary>Other ships come and go under the view, also while the own one lies on the ground.</summary>
    public void ClearHulls()
    {
        var place = Transform.Position;
        Transform.Position = place with { Y = MathF.Max(eyeHeight, Overlook.OverHulls(new(place.X, place.Z), target)) };
    }

    void ShakeRefresh(float fallout)
    {
        if (!isFire && !isShake) return;
        var turn = Transform.EulerAngles;
        if (isFire && (fireCount += Clock.Delta) <= fireTime) turn.X -= firePower * fireCurve.At(fireCount / fireTime) * fallout;
        else isFire = false;
        if (isShake && (shakeCount += Clock.Delta) <= shakeTime)
        {
            turn.Y += YshakeCurve.At(shakeCount / shakeTime) * shakePower * fallout;
            turn.Z += ZshakeCurve.At(shakeCount / shakeTime) * shakePower * fallout;
            if (blurCount >= 0 && (blurCount += Clock.Delta) > blurTime) (blurCount, cam.Blur) = (-1, 0);
            else if (blurCount >= 0) cam.Blur = BlurCurve.At(blurCount / blurTime);
        }
        else isShake = false;
        Transform.EulerAngles = turn;
    }

    public void ShakeCamera(float power, bool fireCmd, bool disableBlur)
    {
        if (fireCmd)
        {
            (fireCount, isFire, firePower) = (0, true, power);
            return;
        }
        (shakeCount, isShake, shakePower) = (0, true, power);
        if (power > GameConfig.ExplosionBlurPower && !disableBlur && GameConfig.GAME_SETTING == GameConfig.HI_DEVICE) blurCount = 0;
    }

    public void ResetCamera(float cameraX, float baseLength, float baseHeight)
    {
        isFire = isShake = isGameover = false;
        (fireCount, shakeCount, blurCount) = (0, 0, -1);
        (cam.Blur, cam.Grey) = (0, 0);
        curRotAngle = targetRotAngle = cameraX;
        (overlook, reach) = (new(), 1);
        (dis, curView) = (distanceCurve.At(0) * baseLength * 0.6f, viewCurve.At(0));
        (curHeight, curFov) = (heightCurve.At(0) * baseHeight, fovCurve.At(0));
        if (target.IsAlive()) ApplyPosition();
    }

    public void UpdateCameraGray(bool isGray)
    {
        cam.Grey = isGray ? 1 : 0;
        if (isGray) cam.Blur = 0;
    }

    public void SetBlurFx(bool blurred)
    {
        (isShake, shakeCount, blurCount) = (false, 0, -1);
        cam.Blur = blurred ? 1 : 0;
    }

    public void SetGameOver() => isGameover = true;
    public void ActiveCamera(bool active) => cam.Enabled = active;

    /// <summary>The view's way over the sea.</summary>
    public Vector2 GetCameraPlaneForward() => OnPlane(Transform.Forward);
    public Vector2 GetCameraPlaneRight() => OnPlane(Transform.Right);

    static Vector2 OnPlane(Vector3 way)
    {
        var flat = new Vector2(way.X, way.Z);
        return flat.Length() > 1e-5f ? Vector2.Normalize(flat) : Vector2.Zero;
    }

    public void RefreshReplayCamera(Vector2 pos)
    {
        if (isGameover)
        {
            curView = Smooth(curView, overView * AspectFactor, ref viewVel, 1);
            Transform.EulerAngles = Transform.EulerAngles with { X = curView };
        }
        else
        {
            curView = replayView.X;
            Transform.EulerAngles = replayView;
        }
        cam.FieldOfView = replayFov * AspectFactor;
        Transform.Position = new(pos.X, replayHeight, pos.Y);
        if (cam.Ear is { } ears) ears.Position = Transform.Position with { Y = 0 };
    }

    public void ListenFromAbove() => cam.Ear = new SceneObject("Ears", Transform).Transform;
}
