using Tessarn.Engine.Widgets;

namespace Tessarn.Game.Battle.Hud;

/// <summary>Finds the interface's root of the present scene.</summary>
public static class UISys
{
    public static SceneObject? SelectRoot(bool createIfMissing)
    {
        var stage = Stage.Current;
        if (stage.FindAny<UiRoot>() is { } root) return root.Object;
        if (!createIfMissing) return null;
        return stage.FindAny<Panel>()?.Object ?? MakeRoot();

        static SceneObject MakeRoot()
        {
            var made = new SceneObject("UI Root");
            made.Add<UiRoot>();
            var camera = new SceneObject("Camera", made.Transform);
            camera.Add<Camera>();
            camera.Add<CanvasCamera>();
            return made;
        }
    }
}
