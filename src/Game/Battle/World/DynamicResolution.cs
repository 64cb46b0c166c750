using Tessarn.Game.Services;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;

namespace Tessarn.Game.Battle.World;

/// <summary>
/// Draws the world smaller when frames take too long, and larger again once they have been quick for a while. A battle that
/// crawls gives up its detail at once; what one battle has shown decides with how much detail the next one begins.
/// </summary>
public sealed class DynamicResolution : Component
{
    const float updateTime = 0.5f, watchTime = 2, flowFps = 7.5f, baseFps = 30;
    const int samplingCount = 10, defSteadyTime = 5, crawlCount = 3;
    const float crawl = 12;
    static readonly float[] resolutionTier = [1, 0.8333f, 0.667f, 0.5f, 0.444f];
    const string DETAIL = "sceneDetail";

    /// <summary>The detail with which the next battle begins: what this machine bears is learnt once.</summary>
    static SceneDetail Next
    {
        get => Enum.TryParse<SceneDetail>(TessarnFileMgr.Instance.LoadByKey(DETAIL), out var known) && Enum.IsDefined(known) ? known
            // On a driven clock no frame comes late.
            : Stage.Current.Platform.DrawsByProcessor && !Stage.Current.Clock.IsDriven ? SceneDetail.Low : SceneDetail.Full;
        set => TessarnFileMgr.Instance.SaveKeyValue(DETAIL, value.ToString());
    }

    /// <summary>Whether this scene tells how much a battle may cost.</summary>
    public bool IsBattle = true;
    readonly List<float> fpsList = [], averages = [];
    double lastTime, watchUntil;
    int frameCount, curTier, steadyCount, steadyTime = defSteadyTime;
    bool steadyTry;
    float whole = 1;
    bool isTraining;

    protected override void Wake()
    {
        isTraining = ReadyGameData.Instance.gameInfo is { mode: GAME_MODE.GM_Guide };
        Begin(Next);
    }

    void Begin(SceneDetail detail)
    {
        GameConfig.SetQuality(detail);
        (whole, curTier) = (Stage.Scenery.Resolution, 0);
        Settle();
    }

    /// <summary>A battle that had to be drawn much smaller wants less detail instead; one that ran with ease bears more.</summary>
    protected override void Destroyed()
    {
        const int muchSmaller = 2;
        const float withEase = 57;
        if (!IsBattle || averages.Count == 0) return;
        averages.Sort();
        var (detail, usual) = (Next, averages[averages.Count / 2]);
        if ((curTier >= muchSmaller || usual < baseFps - flowFps / 2) && detail > SceneDetail.Low) Next = detail - 1;
        // Two ships in an empty sea run well everywhere, and so does the end of every battle.
        else if (curTier == 0 && averages[0] > withEase && !isTraining && detail < SceneDetail.Full) Next = detail + 1;
    }

    void Settle() => watchUntil = Clock.RealTime + watchTime;

    protected override void Step()
    {
        var now = Clock.RealTime;
        if (now < watchUntil)
        {
            fpsList.Clear();
            (frameCount, lastTime) = (0, now);
            return;
        }
        frameCount++;
        if (now <= lastTime + updateTime) return;
        fpsList.Add((float)(frameCount / (now - lastTime)));
        (frameCount, lastTime) = (0, now);
        if (IsBattle && Stage.Scenery.Detail > SceneDetail.Low && fpsList.Count >= crawlCount && fpsList.TakeLast(crawlCount).Max() < crawl)
        {
            // Each change of detail stops the picture for a moment: one step goes all the way, and none leads back in this battle.
            Begin(Next = SceneDetail.Low);
            return;
        }
        if (fpsList.Count < samplingCount) return;
        var average = fpsList.Average();
        averages.Add(average);
        var step = Evaluate(average);
        Outlog.Debug($"[DynamicResolution] {average:0.0} frames a second, {Stage.Scenery.Detail} detail at {Stage.Scenery.Resolution:0.00}");
        fpsList.Clear();
        if (step == 0) return;
        curTier = Math.Clamp(curTier - step, 0, resolutionTier.Length - 1);
        // Smaller still, a distant ship could not be told from the waves.
        Stage.Scenery.Resolution = MathF.Max(whole * resolutionTier[curTier], resolutionTier[^1]);
        Settle();
    }

    /// <summary>-1 for a smaller picture, 1 for a larger one. One that had to be taken back is tried later next time.</summary>
    int Evaluate(float fps)
    {
        if (baseFps - fps > flowFps)
        {
            steadyCount = 0;
            if (steadyTry) (steadyTry, steadyTime) = (false, steadyTime * 2);
            return -1;
        }
        // A larger picture that holds is no longer on trial.
        if (steadyTry) (steadyTry, steadyTime) = (false, defSteadyTime);
        if (baseFps - fps >= flowFps / 2 || curTier == 0) return 0;
        if (++steadyCount < steadyTime) return 0;
        (steadyTry, steadyCount) = (true, 0);
        return 1;
    }
}
