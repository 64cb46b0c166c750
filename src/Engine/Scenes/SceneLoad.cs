namespace Tessarn.Engine.Scenes;

/// <summary>A scene that is made ready behind the present one.</summary>
public sealed class SceneLoad
{
    readonly Stage stage;
    readonly Task prepared;

    internal SceneLoad(Stage stage, string name)
    {
        this.stage = stage;
        Name = name;
        var work = stage.Completions.Begin();
        prepared = Task.Run(() => stage.Content.Prepare("Scenes/" + name));
        // Only when the task itself says so: a driven clock would run on for seconds in between.
        prepared.ContinueWith(_ => work.Dispose(), TaskScheduler.Default);
    }

    public string Name { get; }
    /// <summary>Rises to 0.9 and stays there until the scene may come.</summary>
    public float Progress => prepared.IsCompleted ? 0.9f : 0.4f;

    /// <summary>Lets the scene come when the frame is over, unless another one was asked for since.</summary>
    public void Activate() => stage.Activate(this);
}
