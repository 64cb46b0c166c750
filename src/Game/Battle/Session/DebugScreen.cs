using Tessarn.Engine.Widgets;

namespace Tessarn.Game.Battle.Session;

public static class Profiler
{
    static bool _SHOWPROFILER;

    extension(GameConfig)
    {
        /// <summary>Figures over the battle, in builds for developers.</summary>
        public static bool SHOWPROFILER
        {
            get => _SHOWPROFILER && GameConfig.GAME_CONFIG_MODE != GameConfigMode.RELEASE;
            set
            {
                if (GameConfig.GAME_CONFIG_MODE == GameConfigMode.RELEASE || value == _SHOWPROFILER) return;
                _SHOWPROFILER = value;
                DebugScreen.Show(value);
            }
        }
    }
}

/// <summary>
/// The developers' figures over whatever plays: frames a second, the length of the last one, and what the battle tells. Green is smooth,
/// red is not.
/// </summary>
public sealed class DebugScreen : Component
{
    static SceneObject? shown;
    static long mLastFps;

    public Label label = null!;
    long mFrameCount;
    double mLastFrameTime;

    public static void Show(bool isOn)
    {
        shown.OrNull()?.Destroy();
        shown = isOn ? ResourceLoader.CreateAndInitObject("TL-Prefabs/DebugScreen", null) : null;
    }

    protected override void Start() => mLastFrameTime = Clock.RealTime;

    protected override void Step()
    {
        mFrameCount++;
        var passed = Clock.RealTime - mLastFrameTime;
        if (passed < 1) return;
        mLastFps = (long)(mFrameCount / passed);
        (mFrameCount, mLastFrameTime) = (0, Clock.RealTime);
        label.Text = $"fps: {mLastFps}\ndeltaTime: {Clock.RealDelta:0.00}{ShowFps.instance.OrNull()?.dumpText()}";
        label.Color = mLastFps switch { > 50 => new(0, 1, 0), <= 40 => new(1, 0, 0), _ => new(1, 1, 0) };
    }
}
