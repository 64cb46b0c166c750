using System.Diagnostics;
using Tessarn.Engine.Input;
using Tessarn.Engine.Resources;
using Tessarn.Engine.Scenes;
using Tessarn.Engine.Timing;
using Tessarn.Game.Flow;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Notes;
using Tessarn.Game.Services;
using Tessarn.Shared.Base;
using Tessarn.Shared.Protocol.Links;

namespace Tessarn.Workbench;

/// <summary>
/// The whole game without a window, on a clock that moves only with its frames: minutes pass in moments, but never ahead of
/// an answer that is on its way. One in a process at a time.
/// </summary>
public sealed class DrivenGame
{
    /// <summary>Only what would never come takes so long.</summary>
    static readonly TimeSpan longestAwaited = TimeSpan.FromMinutes(1);

    readonly float frameTime;

    public DrivenGame(LaunchSettings settings, int seed = 1, int fps = 30, DateTime? start = null, Content? content = null)
    {
        frameTime = 1f / fps;
        Singletons.Forget();
        LaunchSettings.Current = settings;
        Floors.Register();
        Stage = new Stage(Clock.Driven(start ?? DateTime.UtcNow), content ?? Content.Default(), new Random(seed))
        {
            OnFault = (fault, where) => Faults.Add($"{where}: {fault}"),
        };
        Stage.Content.OnProblem = problem => Faults.Add(problem.ToString());
        Hand = new(Stage, frameTime);
        Stage.LoadScene(settings.scene);
    }

    public Stage Stage { get; }
    public Hand Hand { get; }
    /// <summary>The root of the lobby in which the player is.</summary>
    public MasterControl Lobby =>
        Stage.FindAny<MasterControl>() ?? throw new InvalidOperationException($"The game is in {Stage.SceneName}, not in the lobby");
    /// <summary>Every exception that a callback let out, and every fault in a template. A sound game has none.</summary>
    public List<string> Faults { get; } = [];

    /// <summary>The lobby that has just opened tells nothing of the day: its windows would lie over what is to be pressed or seen.</summary>
    public void SkipNotices()
    {
        News.Home.isLogin = false;
        TessarnFileMgr.Instance.SaveHasGuideLevel(true);
        TessarnFileMgr.Instance.SaveHasGuideRudder(true);
    }

    public void Frame()
    {
        Stage.Frame(frameTime);
        (Network.Default as MemoryNetwork)?.Advance(frameTime * 1000);
    }

    public void Play(float seconds)
    {
        for (var end = Stage.Clock.RealTime + seconds; Stage.Clock.RealTime < end;) Frame();
    }

    /// <summary>Plays until the condition holds; false when it does not in so many seconds of the game.</summary>
    public bool PlayUntil(Func<bool> condition, float seconds = 60)
    {
        for (var end = Stage.Clock.RealTime + seconds; !condition();)
        {
            if (Stage.Clock.RealTime > end) return false;
            Frame();
        }
        return true;
    }

    /// <summary>Asks the lobby and plays until it has answered; null when no reply reaches the caller.</summary>
    public T? Ask<T>(Action<Action<T>> request) where T : class
    {
        T? answer = null;
        request(reply => answer = reply);
        PlayUntil(() => answer != null);
        return answer;
    }

    /// <summary>Plays at the real pace until something comes from other players; false when nothing does.</summary>
    public bool Await(Func<bool> condition)
    {
        var begun = Stage.Clock.RealTime;
        for (var watch = Stopwatch.StartNew(); !condition();)
        {
            if (watch.Elapsed > longestAwaited) return false;
            Frame();
            // Nobody tells the clock what is about to be pushed: ahead of the servers' time, the game would miss it.
            var ahead = Stage.Clock.RealTime - begun - watch.Elapsed.TotalSeconds;
            if (ahead > 0) Thread.Sleep(TimeSpan.FromSeconds(ahead));
        }
        return true;
    }
}
