using Tessarn.Engine.Desktop;
using Tessarn.Game.Lobby.Root;

namespace Tessarn.Workbench.Measure;

/// <summary>What a change of tab costs, drawn: its dearest frame beside the usual one of the dearer of the two tabs.</summary>
static class TabMeasure
{
    const int Changes = 100, Kept = 95, Settled = 24, Width = 1280, Height = 720;
    static readonly string[] tabs = ["BtnShop", "BtnLegion", "BtnGlory", "BtnShip", "BtnBattle"];

    /// <summary>Work in seconds: what 95 changes of a hundred stay below, in the measure of one usual frame.</summary>
    public static (double Dearest, double Usual) Run()
    {
        using var sample = new SampleGame("veteran");
        var game = sample.Game;
        using var window = GameWindow.Hidden(game.Stage, Width, Height);
        window.IsDrawing = false;
        game.Stage.Frame(0);
        sample.Arrive();
        game.Play(3);
        window.IsDrawing = true;
        // Not the time but the work, on all processors: other programs don't count, and neither do the servers between the frames.
        var frames = new List<double>();
        TimeSpan begun = default;
        game.Stage.Input += () => begun = Environment.CpuUsage.TotalTime;
        game.Stage.Present += () =>
        {
            window.Picture.Finish();
            frames.Add((Environment.CpuUsage.TotalTime - begun).TotalSeconds);
        };
        var usual = new double[tabs.Length];
        for (var tab = 0; tab < tabs.Length; tab++)
        {
            Go(tab, Settled);
            usual[tab] = Go(tab, Settled).Order().ElementAt(Settled / 2);
        }
        var dice = new Random(1);
        var shares = new List<double>();
        for (var at = tabs.Length - 1; shares.Count < Changes;)
        {
            var next = (at + 1 + dice.Next(tabs.Length - 1)) % tabs.Length;
            shares.Add(Go(next, Settled).Max() / Math.Max(usual[at], usual[next]));
            at = next;
        }
        return (usual.Max() * shares.Order().ElementAt(Kept - 1), usual.Max());

        List<double> Go(int tab, int count)
        {
            frames.Clear();
            if (game.Stage.FindAny<MasterControl>()!.bottomMenu!.m_index != tab) game.Hand.Tap(tabs[tab]);
            while (frames.Count < count) game.Frame();
            return frames;
        }
    }
}
