/*
 * Keeps a scene's windows as a path of names: opening a window hides the current one and adds its
 * name at the end, and going back takes names off until one leads to a window again. Wake gives
 * each listed window its index as a code, which the window passes along with each event key.
 * windowQueue holds the path and curWindow the window on show, so the two have to change together,
 * with Leave before the old window goes and Enter for the new one.
 */
using Tessarn.Game.Ui.Drag;

namespace Tessarn.Game.Ui.Spare;

/// <summary>A window of a scene that is opened by the name of its object.</summary>
public abstract class WindowBase : NDragPanel
{
    string _regCode = "";
    public string regCode => _regCode;

    public virtual void ResetWindow() { }
    public virtual void RegisterWindow() { }
    public virtual void UnRegisterWindow() { }
    public virtual void ShowIN() => Object.Active = true;
    public virtual void ShowOUT() => Object.Active = false;

    /// <summary>
    /// The code is set before RegisterWindow runs, because RegEvent reads it; UnRegister clears it
    /// only at the end, since UnRegEvent needs the same code.
    /// </summary>
    public void Register(string code) { _regCode = code; RegisterWindow(); }
    public void UnRegister() { UnRegisterWindow(); _regCode = ""; }

    protected void RegEvent(string key, int level, Action act, bool appendAction) => EventManage.SetEvent(key, regCode, act, level, appendAction);
    protected void UnRegEvent(string key) => EventManage.RemoveEvent(key, regCode);
    protected void ProcEvent(string key) => EventManage.ProcessEvent(key, regCode);
}

/// <summary>Opens the windows of a scene one over the other and finds the way back.</summary>
public sealed class WindowManage : ButtonInterface
{
    static WindowManage? _inst;
    public List<WindowBase> windowPanels = [];
    public WindowBase? curWindow;
    /// <summary>
    /// A name stands here at most once, since OpenWindow adds one only after CloseToWindow failed
    /// to find it.
    /// </summary>
    readonly List<string> windowQueue = [];

    public static WindowManage? inst => _inst.OrNull() ?? (_inst = Stage.Current.FindAny<WindowManage>());

    protected override void Wake()
    {
        for (var i = 0; i < windowPanels.Count; i++) windowPanels[i].Register(i.ToString(System.Globalization.CultureInfo.InvariantCulture));
        _inst = this;
    }

    public void Dispose() => windowPanels.ForEach(static w => w.UnRegister());

    public T? OpenWindow<T>(string name, Transform? parent = null, Vector3 position = default) where T : WindowBase
    {
        if (CloseToWindow(name))
        {
            curWindow?.ResetWindow();
            return curWindow as T;
        }
        // Checked before anything changes: a wrong name or type leaves the path and the window on
        // show as they were.
        if (GetWindowPanel(name) is not T window)
        {
            Outlog.Debug("wb is null Or wb is not T", Object);
            return null;
        }
        windowQueue.Add(name);
        curWindow?.ShowOUT();
        window.ResetWindow();
        Enter(window);
        return window;
    }

    public void BackWindow()
    {
        // With A, X, C on the path and no window named X, the first round drops C and finds
        // nothing, the second drops X and enters A. On an empty path it only hides curWindow.
        do
        {
            if (windowQueue.Count > 0) windowQueue.RemoveAt(windowQueue.Count - 1);
            Leave();
            if (GetWindowPanel(GetLastWindowQueue()) is not { } before) continue;
            Enter(before);
            return;
        }
        while (windowQueue.Count > 0);
    }

    public bool CloseToWindow(string name)
    {
        var place = windowQueue.IndexOf(name);
        if (place < 0) return false;
        Leave();
        // Cuts what was opened after the name: with A, B, C and B asked for, place is 1 and one
        // name goes, from index 2.
        windowQueue.RemoveRange(place + 1, windowQueue.Count - place - 1);
        if (GetWindowPanel(name) is { } window) Enter(window);
        return true;
    }

    public void ClearWindow()
    {
        Leave();
        windowQueue.Clear();
    }

    public string? GetLastWindowQueue() => windowQueue.Count == 0 ? null : windowQueue[^1];
    public WindowBase? GetWindowPanel(string? name) => string.IsNullOrEmpty(name) ? null : windowPanels.Find(w => w.Name == name);

    void Enter(WindowBase window)
    {
        curWindow = window;
        window.ShowIN();
    }

    void Leave()
    {
        curWindow?.ShowOUT();
        curWindow = null;
    }
}

/// <summary>A sample: three buttons, each with its event.</summary>
public sealed class ExWindow : WindowBase
{
    public override void RegisterWindow()
    {
        RegEvent("Btn1Act", 1, Act1, false);
        RegEvent("Btn2Act", 1, Act2, false);
        RegEvent("Btn3Act", 1, Act3, false);
    }

    public override void UnRegisterWindow()
    {
        UnRegEvent("Btn1Act");
        UnRegEvent("Btn2Act");
        UnRegEvent("Btn3Act");
    }

    public override void procTouchUp(SceneObject n)
    {
        // The name makes the key: Btn1 raises Btn1Act, so it must match what RegisterWindow set.
        if (n.Name is "Btn1" or "Btn2" or "Btn3") ProcEvent(n.Name + "Act");
    }

    public void Act1() => Outlog.Debug("Process Act1" + regCode, Object);
    public void Act2() => Outlog.Debug("Process Act2" + regCode, Object);
    public void Act3() => Outlog.Debug("Process Act3" + regCode, Object);
}

public sealed class WindowPanel : Component
{
    public void ProBtn1() { }
    public void ProBtn2() { }
}
