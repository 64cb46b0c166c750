using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;

namespace Tessarn.Game.Ui.Dialogs;

/// <summary>Blocks touches and keys from its first moment and shows itself only when the wait gets long.</summary>
public sealed class ShowLoading : Component, IKeyTarget
{
    const int DIS = 0, READY = 1, SHOW = 2;
    const float Patience = 0.5f;

    public SceneObject obj = null!, touchMask = null!;
    public float time;
    public int state = DIS;

    protected override void Start() => Object.KeepAcrossScenes();

    public bool IsShow() => state != DIS;

    public void Show()
    {
        if (!IsShow()) Stage.Keyboard.Listen(this);
        state = READY;
        touchMask.Active = true;
        time = 0;
    }

    // A dialog that opens later is asked before.
    bool IKeyTarget.KeyDown(Key key, bool repeat) => IsShow();
    bool IKeyTarget.Typed(char letter) => IsShow();

    public void dis()
    {
        state = DIS;
        touchMask.Active = false;
        obj.Active = false;
    }

    protected override void Step()
    {
        if (state != READY) return;
        time += Clock.Delta;
        if (time < Patience) return;
        obj.Active = true;
        state = SHOW;
    }
}

/// <summary>A ring of sprites round which a light runs, fading behind its head.</summary>
public sealed class LoadingPan : Component
{
    public List<Sprite> pans = [];
    public float rotTime = 2;
    public Gradient rotGrad = new();
    public bool rotDir = true;
    public float rotCount;

    protected override void Step()
    {
        rotCount = (rotCount + Clock.Delta) % rotTime;
        var n = pans.Count;
        if (n == 0) return;
        var head = (int)(rotCount / rotTime * n);
        for (var i = 0; i < n; i++)
        {
            var k = (head - i + n) % n;
            pans[rotDir ? k : n - 1 - k].Color = rotGrad.At((float)i / n);
        }
    }
}
