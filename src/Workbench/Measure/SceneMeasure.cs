using System.Diagnostics;
using Tessarn.Engine.Desktop;
using Tessarn.Engine.Graphics;
using Tessarn.Shared.Base;

namespace Tessarn.Workbench.Measure;

/// <summary>What a frame of a ten-ship battle costs at each quality: read by people, so nothing here can fail.</summary>
static class SceneMeasure
{
    const int Width = 1280, Height = 720, Warm = 30, Frames = 40;
    const float IntoBattle = 45;

    public static void Tell()
    {
        using var sample = new SampleGame("regular", "capture");
        var game = sample.Game;
        using var window = GameWindow.Hidden(game.Stage, Width, Height);
        window.IsDrawing = false;
        game.Stage.Frame(0);
        sample.Arrive();
        var captain = new Captain(game);
        game.PlayUntil(() => { captain.Play(); return false; }, IntoBattle);
        Console.WriteLine($"a battle of ten, {Width} x {Height}: frame, without the interface; draw calls, triangles, new bytes a frame; the game without drawing");
        var still = Each(game, null).Seconds;
        window.IsDrawing = true;
        foreach (var detail in Enum.GetValues<SceneDetail>().Reverse())
        {
            GameConfig.SetQuality(detail);
            var whole = Each(game, window);
            var surface = game.Stage.Cameras.Where(static camera => camera.Orthographic && camera.IsRunning).ToList();
            foreach (var camera in surface) camera.Enabled = false;
            var bare = Each(game, window);
            foreach (var camera in surface) camera.Enabled = true;
            Console.WriteLine($"{detail,-7} {whole.Seconds * 1e3,6:0.0} ms {bare.Seconds * 1e3,6:0.0} ms {whole.Calls,5} calls {whole.Triangles,8:#,0} triangles {whole.Bytes,8:#,0} bytes {still * 1e3,5:0.0} ms");
        }
    }

    static (double Seconds, int Calls, long Triangles, long Bytes) Each(DrivenGame game, GameWindow? window)
    {
        Play(Warm);
        DrawCount.Reset();
        // The servers run between the frames and are not the player's.
        var (begun, bytes) = (0L, 0L);
        void Begin() => begun = GC.GetAllocatedBytesForCurrentThread();
        void End() => bytes += GC.GetAllocatedBytesForCurrentThread() - begun;
        game.Stage.Input += Begin;
        game.Stage.Present += End;
        var watch = Stopwatch.StartNew();
        Play(Frames);
        var seconds = watch.Elapsed.TotalSeconds / Frames;
        game.Stage.Input -= Begin;
        game.Stage.Present -= End;
        return (seconds, DrawCount.Calls / Frames, DrawCount.Triangles / Frames, bytes / Frames);

        void Play(int frames)
        {
            for (var i = 0; i < frames; i++)
            {
                game.Play(1e-4f);
                window?.Picture.Finish();
            }
        }
    }
}
