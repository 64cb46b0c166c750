/*
 * Prints what frames cost in two places, a battle of ten and the lobby. The outer Tell calls the
 * inner one for each place, which brings a sample game there undrawn, measures it without drawing,
 * and then measures each quality with and without the interface. Each does the measuring: it warms
 * up, then averages over a fixed number of frames.
 */
using System.Diagnostics;
using Tessarn.Engine.Desktop;
using Tessarn.Engine.Desktop.Drawing;
using Tessarn.Engine.Graphics;
using Tessarn.Shared.Base;

namespace Tessarn.Workbench.Measure;

/// <summary>What a frame of a ten-ship battle and one of the lobby's sea cost at each quality: read by people, so nothing here can fail.</summary>
static class SceneMeasure
{
    /// <summary>
    /// Warm frames are played before each measurement and left out of it, so what a change of
    /// quality or cameras sets off at first weighs less.
    /// </summary>
    const int Width = 1280, Height = 720, Warm = 30, Frames = 40;
    const float IntoBattle = 45, IntoLobby = 3;

    public static void Tell()
    {
        Console.WriteLine($"{Width} x {Height}: frame, without the interface; work of all processors, draw calls, triangles, new bytes a frame; "
            + "the game without drawing");
        Tell("a battle of ten", "capture", static game => new Helmsman(game).Play(IntoBattle));
        Tell("the lobby", "", static game => game.Play(IntoLobby));
    }

    static void Tell(string place, string battle, Action<DrivenGame> settle)
    {
        using var sample = new SampleGame("regular", battle, seed: 1);
        var game = sample.Game;
        using var window = GameWindow.Hidden(game.Stage, Width, Height);
        // Arriving and settling go undrawn; drawing starts only after the game alone has been
        // measured.
        window.IsDrawing = false;
        game.Stage.Frame(0);
        sample.Arrive();
        settle(game);
        Console.WriteLine(place);
        // Without a window Each skips Finish, and drawing is still off, so this is the time of the
        // game by itself.
        var still = Each(game, null).Seconds;
        window.IsDrawing = true;
        foreach (var detail in Enum.GetValues<SceneDetail>().Reverse())
        {
            GameConfig.SetQuality(detail);
            var whole = Each(game, window);
            // Running orthographic cameras count as the interface. The list is kept so that
            // exactly these are switched on again; a camera that was already off stays off.
            var surface = game.Stage.Cameras.Where(static camera => camera.Orthographic && camera.IsRunning).ToList();
            foreach (var camera in surface) camera.Enabled = false;
            var bare = Each(game, window);
            foreach (var camera in surface) camera.Enabled = true;
            Console.WriteLine($"{detail,-7} {whole.Seconds * 1e3,6:0.0} ms {bare.Seconds * 1e3,6:0.0} ms {whole.Work * 1e3,6:0.0} ms "
                + $"{whole.Calls,5} calls {whole.Triangles,8:#,0} triangles {whole.Bytes,8:#,0} bytes {still * 1e3,5:0.0} ms");
        }
    }

    /// <summary>
    /// Seconds is elapsed time, Work the processor time of the whole process. Work can be the
    /// larger: 10 ms during which three processors are busy make 30 ms of work.
    /// </summary>
    static (double Seconds, double Work, int Calls, long Triangles, long Bytes) Each(DrivenGame game, GameWindow? window)
    {
        Play(Warm);
        DrawCount.Reset();
        // The servers run between the frames and are not the player's.
        var (begun, bytes) = (0L, 0L);
        // Bytes are summed from Input to Present of each frame, and only those allocated on this
        // thread.
        void Begin() => begun = GC.GetAllocatedBytesForCurrentThread();
        void End() => bytes += GC.GetAllocatedBytesForCurrentThread() - begun;
        game.Stage.Input += Begin;
        game.Stage.Present += End;
        var worked = Environment.CpuUsage.TotalTime;
        var watch = Stopwatch.StartNew();
        Play(Frames);
        var seconds = watch.Elapsed.TotalSeconds / Frames;
        var work = (Environment.CpuUsage.TotalTime - worked).TotalSeconds / Frames;
        // Each runs many times on one game, so handlers left behind would pile up and count the
        // same bytes again.
        game.Stage.Input -= Begin;
        game.Stage.Present -= End;
        // Whole numbers are divided, so fractions fall away: 1,239 calls in 40 frames are told as
        // 30.
        return (seconds, work, DrawCount.Calls / Frames, DrawCount.Triangles / Frames, bytes / Frames);

        void Play(int frames)
        {
            for (var i = 0; i < frames; i++)
            {
                game.Frame();
                // Finish lies inside the timed loop, so what it takes belongs to the frame's cost.
                window?.Picture.Finish();
            }
        }
    }
}
