using Tessarn.Engine.Widgets;

namespace Tessarn.Game.Core;

/// <summary>Frames a second and the length of the last one, on the label beside it. Green is smooth, red is not.</summary>
public sealed class DebugScreen : Component
{
    static long mLastFps;
    long mFrameCount;
    double mLastFrameTime;

    protected override void Step()
    {
        mFrameCount++;
        var passed = Clock.RealTime - mLastFrameTime;
        if (passed < 1) return;
        mLastFps = (long)(mFrameCount / passed);
        (mFrameCount, mLastFrameTime) = (0, Clock.RealTime);
        if (Object.Get<Label>() is not { } label) return;
        label.Text = $"fps: {mLastFps}\ndeltaTime: {Clock.RealDelta:0.00}";
        label.Color = mLastFps switch { > 50 => new(0, 1, 0), <= 40 => new(1, 0, 0), _ => new(1, 1, 0) };
    }
}
