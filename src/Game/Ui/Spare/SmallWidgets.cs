/*
 * Small components that work independently of one another, most of them driven by Step. The two
 * larger ones are state machines: CoinRot speeds up, slows down and snaps to a face, and
 * NSpriteAnimation turns elapsed time into a picture number. Both can run a callback once at their
 * end.
 */
using System.Globalization;
using Tessarn.Engine.Widgets;

namespace Tessarn.Game.Ui.Spare;

/// <summary>Keeps a marker at the edge of a bar's filling.</summary>
public sealed class FollowSpriteFill : Component
{
    public Sprite fillSprite = null!;
    /// <summary>
    /// NaN equals nothing, so the first Step places the marker whatever the fill is.
    /// </summary>
    public float fill = float.NaN;

    protected override void Wake() => Step();

    protected override void Step()
    {
        if (fillSprite.FillAmount == fill) return;
        fill = fillSprite.FillAmount;
        // X is measured from the middle of the bar: width 200 at fill 0.75 gives 50.
        Transform.LocalPosition = Transform.LocalPosition with { X = fillSprite.Width * (Math.Clamp(fill, 0, 1) - 0.5f) };
    }
}

/// <summary>Holds a widget's colour, or its alpha alone, against all who change it.</summary>
public sealed class SpriteColorSet : Component
{
    public Color col = Color.White;
    public Sprite? setObj;
    public Widget? setWidget;
    public bool onlyAlpha;

    protected override void Start() => setObj ??= Object.Get<Sprite>();

    protected override void Step()
    {
        // Written again in each step, so a change made elsewhere lasts only until the next one.
        Pin(setObj);
        Pin(setWidget);
    }

    void Pin(Widget? widget)
    {
        if (!widget.IsAlive()) return;
        if (onlyAlpha) widget.Alpha = col.A;
        else widget.Color = col;
    }
}

/// <summary>A gradient that all sparks below it share.</summary>
public sealed class GradientContainer : Component
{
    public Gradient gradientColor = new();

    /// <summary>
    /// Reaches only the sparks that exist below this object at Wake.
    /// </summary>
    protected override void Wake() { foreach (var sparks in Object.AllBelow<Sparks>()) sparks.Colors = gradientColor; }
}

/// <summary>Spins a coin, then stops it with the wanted face up.</summary>
public sealed class CoinRot : Component
{
    const float StopAngle = 3;

    public Transform? rotTrans;
    public Vector3 faceVec = Vector3.UnitY;
    public float rotAcer = 500, maxRotSpeed = 1500, minRotSpeed = 180, stopResist = 1500;
    public Vector2 rotDir = Vector2.One;
    public float curRotSpeed;
    public bool isRot, isStopping, stopFace = true;
    public Action? end;

    protected override void Wake() => rotTrans ??= Transform;

    public void StartRot(Action? atEnd, float sec, bool win)
    {
        end = atEnd;
        (isRot, isStopping) = (true, false);
        // A win stops on the reverse of faceVec, a loss on faceVec itself.
        stopFace = !win;
        // Ends the timer of an earlier spin, which would otherwise stop this one too soon.
        // curRotSpeed is kept, so a coin still turning goes on from its present speed.
        Stop("stop");
        Run(StopLater(), "stop");
        IEnumerator<Wait> StopLater() { yield return Wait.Seconds(sec); StopRot(); }
    }

    public void StopRot() => (isRot, isStopping) = (false, true);

    protected override void Step()
    {
        var dt = Clock.Delta;
        if (isRot)
        {
            curRotSpeed = Math.Min(maxRotSpeed, curRotSpeed + rotAcer * dt);
            Turn(dt);
        }
        if (!isStopping) return;
        // The floor keeps the coin turning until it reaches the face. From 1500 down to 180 at a
        // resist of 1500 takes 0.88 seconds.
        curRotSpeed = Math.Max(minRotSpeed, curRotSpeed - stopResist * dt);
        var goal = stopFace ? faceVec : -faceVec;
        // The angle in degrees between the coin's up and the goal. Rounding can push the dot
        // product just past 1, where Acos would give NaN, hence the clamp.
        var between = MathF.Acos(Math.Clamp(Vector3.Dot(rotTrans!.Up, Vector3.Normalize(goal)), -1, 1)) * 180 / MathF.PI;
        // Turns on while still braking, or while the goal is at least StopAngle away and this step
        // would not pass it. At 180 degrees a second, a 0.1 second frame turns 18 degrees, so with
        // 10 left the coin snaps instead.
        if (curRotSpeed > minRotSpeed + 0.01f || between >= StopAngle && dt * curRotSpeed <= between) { Turn(dt); return; }
        isStopping = false;
        // The wanted face to the goal, lying straight.
        rotTrans.EulerAngles = Angles.ToEuler(Angles.Towards(Vector3.Cross(rotTrans.Right, goal), goal)) with { Y = 0 };
        end?.Invoke();
        end = null;
    }

    /// <summary>
    /// Speed is in degrees a second. rotDir gives the X and Z of the axis and must not be zero,
    /// since normalizing it would give NaN.
    /// </summary>
    void Turn(float dt) =>
        rotTrans!.LocalRotation *= Quaternion.CreateFromAxisAngle(Vector3.Normalize(new(rotDir.X, 0, rotDir.Y)), curRotSpeed * dt * MathF.PI / 180);
}

public enum SpriteAnimMode { Once, Loop, PingPong }

/// <summary>Plays pictures whose names end in a number.</summary>
public sealed class NSpriteAnimation : Component
{
    public int fps = 30;
    public Curve curve = new();
    public string prefix = "";
    public SpriteAnimMode mode;
    public bool snap = true;
    public int fromIndex, toIndex;
    public bool curveMode, playInStart;
    public float loopWait = 2;
    public bool isForward = true;
    public Sprite? sprite;
    public float animCount;
    public bool isPlaying;
    public float delay;
    Action? onceFinishCallBack;
    (string Prefix, int Picture) shown;

    public void Play() => isPlaying = true;

    public void Play(int from, int to)
    {
        (fromIndex, toIndex) = (from, to);
        ResetPlay();
    }

    public void Play(string name, int from, int to) { prefix = name; Play(from, to); }
    /// <summary>
    /// Leaves delay and the finish callback as they are.
    /// </summary>
    public void ResetPlay() => (isPlaying, isForward, animCount) = (true, true, 0);
    public void Stop() => isPlaying = false;

    /// <summary>Runs the action at a picture on the way and plays on to the last.</summary>
    public void PlayOnCB(Action act, int cbIndex, int from, int to)
    {
        // Plays the first leg up to cbIndex; the callback then starts the second. It runs from
        // Finish, which only the Once mode reaches.
        Play(from, cbIndex);
        onceFinishCallBack = () => { act(); Play(cbIndex, to); };
    }

    protected override void Wake()
    {
        sprite ??= Object.Get<Sprite>();
        if (snap) sprite?.MakePixelPerfect();
        if (playInStart) isPlaying = true;
    }

    protected override void Step()
    {
        if (!sprite.IsAlive() || prefix.Length == 0 || !isPlaying) return;
        if (curveMode) StepCurve(Clock.Delta);
        else StepFrames(Clock.Delta);
    }

    void StepFrames(float dt)
    {
        if (fps <= 0) return;
        if (delay > 0) { delay -= dt; return; }
        // Seconds for one way: pictures 0 to 29 at 30 fps take 29/30. It is 0 when both ends are
        // the same picture.
        var pass = (float)Math.Abs(fromIndex - toIndex) / fps;
        animCount += dt;
        if (animCount > pass)
        {
            // A long frame may skip whole passes; the next one begins at its start.
            var flips = pass > 0 && (int)(animCount / pass) % 2 == 1;
            // Time below zero is the wait between passes, counted up to 0 by later steps.
            animCount = -loopWait;
            if (mode == SpriteAnimMode.PingPong && flips) isForward = !isForward;
            // Putting the time back to the full pass makes the code below show the end picture
            // rather than treat it as a wait.
            if (mode == SpriteAnimMode.Once) { isPlaying = false; animCount = pass; }
        }
        var isBack = mode == SpriteAnimMode.PingPong && !isForward;
        // On the way back the ends swap. After a flip, first is the end just reached, so PingPong
        // rests on it during the wait.
        var (first, last) = isBack ? (toIndex, fromIndex) : (fromIndex, toIndex);
        if (pass <= 0) Show(toIndex);
        else if (animCount >= 0 && animCount < pass) Show((int)(first + (last + 1 - first) * animCount / pass));
        else Show(mode == SpriteAnimMode.PingPong ? first : last);
        if (!isPlaying) Finish();
    }

    void StepCurve(float dt)
    {
        var length = curve.Length;
        if (length <= 0) return;
        // Drops a negative wait left over from playing by frames.
        animCount = Math.Max(0, animCount) + dt;
        if (animCount < length)
        {
            // The curve's value is itself the picture number, cut to a whole one; the way back
            // reads it from the end.
            Show((int)curve.At(mode == SpriteAnimMode.PingPong && !isForward ? length - animCount : animCount));
            return;
        }
        // An odd number of lengths passed turns the direction, an even one does not: 2.3 lengths
        // leave it alone.
        if (mode == SpriteAnimMode.PingPong && (int)(animCount / length) % 2 == 1) isForward = !isForward;
        animCount = 0;
        if (mode != SpriteAnimMode.Once) return;
        isPlaying = false;
        Finish();
    }

    void Show(int picture)
    {
        // The sprite is written only when prefix or number changes, so a name set from outside
        // stays until the next change.
        if (shown == (prefix, picture)) return;
        shown = (prefix, picture);
        sprite!.SpriteName = prefix + picture.ToString(CultureInfo.InvariantCulture);
    }

    void Finish()
    {
        // Cleared before it runs, so a callback that sets a new one does not lose it.
        var callback = onceFinishCallBack;
        onceFinishCallBack = null;
        callback?.Invoke();
    }
}

/// <summary>A badge on another thing: a sprite of its atlas, or nothing when the atlas has none of that name.</summary>
public class SpriteModelSet : Component
{
    public Sprite sprite = null!;

    public void SetFlag(string flagName) => sprite.SpriteName = flagName;
}

public sealed class AtlasTexture : SpriteModelSet;

/// <summary>Keeps its object alive when the next scene comes.</summary>
public sealed class DoNotDis : Component
{
    protected override void Start() => Object.KeepAcrossScenes();
}
