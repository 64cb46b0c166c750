/*
 * Makes reward icons under a shared container, scatters them around the starting point and sends
 * each to the goal with an NSpringPos that destroys it on arrival. The public forms differ in the
 * prefab, the dressing and the followed object, and end in Show. Show needs a template, a
 * container and a camera, and makes no icon if one is missing. instRevRes keeps the container
 * between calls, and Container makes a new one once the old is gone.
 */
using System.Globalization;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Ui.Tweens;

namespace Tessarn.Game.Ui;

/// <summary>
/// Rewards that fly into their counter: icons burst out around the place where the reward came from, wait a moment and
/// fly on. The radius is in pixels of a screen 1920 wide; each icon waits two to five times the delay.
/// </summary>
public static class UIRevRes
{
    static SceneObject? instRevRes;

    public static void ShowGoldRev(int n, Vector3 from, Vector3 to, float expRad, float time, float radDelay) =>
        Show("GoldItem", n, from, to, expRad, time, radDelay);
    public static void ShowGemRev(int n, Vector3 from, Vector3 to, float expRad, float time, float radDelay) =>
        Show("GemItem", n, from, to, expRad, time, radDelay);
    public static void ShowTrophiesRev(int n, Vector3 from, Vector3 to, float expRad, float time, float radDelay) =>
        Show("TroItem", n, from, to, expRad, time, radDelay);
    public static void ShowDebirsRev(int n, Vector3 from, Vector3 to, float expRad, float time, float radDelay) =>
        Show("DebirsItem", n, from, to, expRad, time, radDelay);

    public static void ShowTradeRev(int n, int quality, Vector3 from, Vector3 to, float expRad, float time, float radDelay) =>
        Show("TradeItem", n, from, to, expRad, time, radDelay, dress: item => Picture(item.Transform.Find("Icon"), "s_tt_", quality));

    /// <summary>These icons die with the object that they fly for.</summary>
    public static void ShowLivenessRev(int n, Vector3 from, Vector3 to, SceneObject? followObj, float expRad, float time, float radDelay) =>
        Show("LivenessItem", n, from, to, expRad, time, radDelay, followObj);

    internal static void Picture(Transform? at, string name, int quality)
    {
        // Quality 3 with the name s_tt_ gives the sprite s_tt_3.
        if (at?.Object.Get<Sprite>() is { } sprite) sprite.SpriteName = name + quality.ToString(CultureInfo.InvariantCulture);
    }

    internal static void Show(string item, int count, Vector3 from, Vector3 to, float expRad, float time, float radDelay,
        SceneObject? followObj = null, Action<SceneObject>? dress = null)
    {
        if (count <= 0 || ResourceLoader.loadTemplate("RerodeviPrefab/" + item) is not { } template) return;
        if (Container() is not { } container || UISys.SelectRoot(false)?.GetBelow<Camera>() is not { } camera) return;
        var stage = Stage.Current;
        var start = camera.WorldToScreen(from);
        var end = camera.WorldToScreen(to);
        // Goes through the screen and back, then sets the depth to 0 as for the icons, so that
        // they fly in one plane.
        var goal = camera.ScreenToWorld(new(end.X, end.Y, 0)) with { Z = 0 };
        // On a display 960 wide a radius of 100 becomes 50.
        var widest = stage.Display.Width / 1920f * expRad;
        for (var i = 0; i < count; i++)
        {
            // A failure ends the loop, and the icons made before it still fly.
            if (ResourceLoader.InitSceneObject(template, container.Transform) is not { } icon) return;
            dress?.Invoke(icon);
            var (sin, cos) = MathF.SinCos((stage.Random.NextSingle() * 2 - 1) * MathF.PI);
            // Drawn evenly along the radius and not over the area, so icons lie denser near the
            // middle.
            var radius = stage.Random.NextSingle() * widest;
            icon.Transform.Position = camera.ScreenToWorld(new(start.X + radius * sin, start.Y + radius * cos, 0)) with { Z = 0 };
            // Comes after the icon is placed, since moving the icon would carry a child target
            // along. UIRandomMove later springs its target from here to local zero, which makes
            // the burst.
            icon.Get<UIRandomMove>()?.SetPos(@from with { Z = 0 });
            // With a radDelay of 0.1, a draw of 0.5 gives 0.35.
            var delay = radDelay * (2 + 3 * stage.Random.NextSingle());
            NSpringPos.TempBegin(icon.Transform, time, goal, delay, null, NSpringTween.TweenType.EaseIn, true, followObj);
        }
    }

    static SceneObject? Container()
    {
        // The field outlives its object, so a container that has been destroyed is replaced here
        // and not handed out.
        if (instRevRes.IsAlive()) return instRevRes;
        if (UISys.SelectRoot(false) is { } root) instRevRes = ResourceLoader.CreateAndInitObject("RerodeviPrefab/RevRes", root.Transform);
        else Outlog.Debug("Can't Find UI Root");
        if (!instRevRes.IsAlive()) Outlog.Debug("Can't generate RevRes");
        return instRevRes.OrNull();
    }
}
