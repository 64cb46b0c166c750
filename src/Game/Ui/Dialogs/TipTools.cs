using Tessarn.Engine.Widgets;

namespace Tessarn.Game.Ui.Dialogs;

/// <summary>The messages that must work everywhere: on the login road, during a load and in battle too.</summary>
public static class TipTools
{
    const string Normal = "KTD-dailog", Single = "KTDM-dailog";
    const int AboveAll = 9999;

    static SceneObject? camera, loading, tempLoading, debugToolsDailog;

    public static void init()
    {
        if (!camera.IsAlive()) camera = ResourceLoader.CreateAndInitObject("TL-Prefabs/DialogCamera", null);
    }

    /// <summary>Title and text are text keys, and values fill the text's places. "OK" closes the message, and does what comes then.</summary>
    /// <param name="singleMode">It says why the game can't go on: all other dialogs are dropped.</param>
    public static void Tell(string title, string text, Action? then = null, bool singleMode = false, params object?[] values) =>
        ShowDailog(title, text, true, null, null, then, singleMode, true, values);

    /// <summary>"NO" closes the question, and nothing has happened.</summary>
    public static void Ask(string title, string text, Action yes, params object?[] values) =>
        ShowDailog(title, text, true, yes, null, null, false, true, values);

    /// <summary>With a yes there are two buttons, otherwise one that runs sure.</summary>
    public static void ShowDailog(
        string title, string txt, bool modal, Action? yes, Action? no, Action? sure, bool singleMode = false, bool autodis = true, params object?[] otx)
    {
        if (Find(Single) != null) return;
        if (singleMode) ClearDailog();
        Create(singleMode ? Single : Normal)?.ShowDailog(title, txt, modal, yes, no, sure, autodis, otx);
    }

    /// <summary>An empty single-mode dialog, for a caller that fills and shows it itself.</summary>
    public static BaseDailog? CreatDailog() => Create(Single);

    /// <summary>A dialog already says why the game can't go on.</summary>
    public static bool HasEnded => Find(Single) != null;
    public static bool HasDailog() => Find(Normal) != null || Find(Single) != null;
    public static void ClearDailog() { foreach (var it in Stage.Current.Roots.ToArray()) if (it.Name == Normal) it.DestroyNow(); }
    public static void CloseKTDMDailog() => Find(Single)?.Destroy();

    public static void Reset()
    {
        CloseKTDMDailog();
        ClearDailog();
        CloseMaskLoading();
    }

    public static void ShowTip(string txt, float time) => Place("Tips", "Tips")?.Get<BaseTips>()?.ShowTip(txt, time);

    /// <summary>Blocks touches at once and shows the spinner when it takes longer.</summary>
    public static void ShowLoading()
    {
        if (!loading.IsAlive()) loading = CreateLoading();
        loading?.Get<ShowLoading>()?.Show();
    }

    public static void DisLoading() => loading.OrNull()?.Get<ShowLoading>()?.dis();

    public static void ShowMaskLoading()
    {
        if (tempLoading.IsAlive()) return;
        tempLoading = CreateLoading();
        tempLoading?.Get<ShowLoading>()?.Show();
    }

    public static void CloseMaskLoading()
    {
        tempLoading.OrNull()?.DestroyNow();
        tempLoading = null;
    }

    public static SceneObject? CreateLoading() => Place("loading", "loading");

    public static void ShowDebugToolsDailog()
    {
        if (GameConfig.GAME_CONFIG_MODE == GameConfigMode.RELEASE) return;
        debugToolsDailog = Place("DebugToolsDailog", "debugTools");
        if (debugToolsDailog != null) Front(debugToolsDailog);
    }

    public static void DisposeDebugToolsDailog() => debugToolsDailog.OrNull()?.Destroy();

    static SceneObject? Find(string name) => Stage.Current.Find(name);

    static BaseDailog? Create(string name)
    {
        if (Place("Dailog", name) is not { } dialog) return null;
        Front(dialog);
        return dialog.Get<BaseDailog>();
    }

    /// <summary>Beside every canvas, and as large as if it lay on one.</summary>
    static SceneObject? Place(string template, string name)
    {
        if (ResourceLoader.CreateAndInitObject("TL-Prefabs/" + template, null) is not { } made) return null;
        made.Name = name;
        (made.Transform.LocalPosition, made.Transform.LocalScale) = (Vector3.Zero, new(UiRoot.UnitInWorld));
        return made;
    }

    static void Front(SceneObject it) { if (it.Get<Panel>() is { } panel) panel.SortingOrder = AboveAll; }
}
