/*
 * Puts widgets made from templates under the stage's root and moves transforms to screen
 * positions. CreateT and CreateSprite get their parent from SelectRoot, which may build one.
 * CameraOf climbs from a transform to its UiRoot and takes the camera below it; without one,
 * SetScrPos moves nothing.
 */
using Tessarn.Engine.Widgets;

namespace Tessarn.Game.Ui;

/// <summary>Finds the interface's root of the present scene, and puts widgets there.</summary>
public static class UISys
{
    public static SceneObject? SelectRoot(bool createIfMissing)
    {
        var stage = Stage.Current;
        if (stage.FindAny<UiRoot>() is { } root) return root.Object;
        if (!createIfMissing) return null;
        // A Panel stands in for a missing UiRoot, but just for callers that allow creation; the
        // others get null on the same stage.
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

    /// <summary>A new instance of a widget's template under the root.</summary>
    public static T? CreateT<T>(string? name) where T : Component
    {
        // The name is tested first, so an empty one leaves no new root behind.
        if (string.IsNullOrEmpty(name) || SelectRoot(true) is not { } root) return null;
        return ResourceLoader.CreateAndInitObject(ResourceLoader.UI_PATH + name, root.Transform)?.Get<T>();
    }

    public static Sprite? CreateSprite(string name) => CreateT<Sprite>(name);

    public static Camera? CameraOf(Transform trans) => trans.Object.GetAbove<UiRoot>()?.Object.GetBelow<Camera>();

    public static void SetScrPos(Transform trans, Vector3 scrPos)
    {
        if (CameraOf(trans) is { } camera) trans.Position = camera.ScreenToWorld(scrPos);
    }
}
