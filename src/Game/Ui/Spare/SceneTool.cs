namespace Tessarn.Game.Ui.Spare;

/// <summary>Loads a scene behind a loading screen of the caller's choice.</summary>
public sealed class SceneTool : KVSingleton<SceneTool>
{
    LoadingTools? loading;
    LoadingUI? loadingUI;
    SceneObject? loadingObj;

    public void ShowLoadingScene(string name)
    {
        loadingObj = ResourceLoader.CreateAndInitObject(name, null);
        loadingUI = loadingObj?.Get<LoadingUI>();
        loading = ResourceLoader.CreateAndInitObject("TL-Prefabs/LoadingTool", null)?.Get<LoadingTools>();
    }

    public void LoadSceneAsync(string name) => loading?.StartLoad(name, progress => loadingUI?.RefreshUI(progress));
}

/// <summary>The base of screens that show how far a load has come.</summary>
public class LoadingUI : Component
{
    public virtual void RefreshUI(float progress) { }
}

/// <summary>Loads a scene while a bar fills steadily, and lets it in a second after the bar is full.</summary>
public sealed class LoadingTools : Component
{
    const float BarStep = 0.02f;

    /// <summary>−1 idle, 0 loading, 1 ready, 2 full, 3 let in.</summary>
    public int state = -1;
    Action<float>? progressCallback;
    SceneLoad? aop;
    float cacheLoading, tempTime;

    public void StartLoad(string name, Action<float>? cb)
    {
        progressCallback = cb;
        (cacheLoading, tempTime, state) = (0, 0, 0);
        aop = Stage.LoadSceneInBackground(name);
    }

    protected override void Step()
    {
        switch (state)
        {
            case 0:
                cacheLoading = Math.Max(cacheLoading, Math.Min(cacheLoading + BarStep, aop!.Progress));
                if (aop.Progress >= 0.9f) state = 1;
                break;
            case 1:
                cacheLoading = Math.Min(1, cacheLoading + BarStep);
                if (cacheLoading == 1) state = 2;
                break;
            case 2:
                tempTime += Clock.Delta;
                if (tempTime < 1) break;
                state = 3;
                ActiveScene();
                return;
            default: return;
        }
        progressCallback?.Invoke(cacheLoading);
    }

    public void ActiveScene() => aop!.Activate();
}
