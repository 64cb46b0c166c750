using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Battle.Session;
using Tessarn.Game.Flow;
using Tessarn.Game.Ui.Popups;

namespace Tessarn.Game.Battle.Hud;

/// <summary>Plays a recording at either speed, tells how far it is, and moves the view over the sea.</summary>
public sealed class ReplayToolbarModules : BasePop
{
    const int MIN_SPEED = 1, MAX_SPEED = 2;

    public EventTrigger widgetDrag = null!, btnUp = null!, btnDown = null!, btnClose = null!;
    public Label labelSpeed = null!, labelTime = null!;
    public ProgressBar progressTime = null!;
    GameReplay? gameReplay;
    int speed = MIN_SPEED, shownTime = -1;
    string total = "";
    float shownFrame;

    public void Show(GameReplay replay)
    {
        gameReplay = replay;
        total = "/" + ScoreTotalPop.GetSpecialTimeFormat(replay.GetReplayTotalTime());
        SetSpeed(MIN_SPEED);
        BtnBindChangeEvent(btnUp, () => SetSpeed(speed + 1));
        BtnBindChangeEvent(btnDown, () => SetSpeed(speed - 1));
        BtnBindChangeEvent(btnClose, GameCore.Instance.ToRerOdevi);
        widgetDrag.onDrag.Add(() => replay.dragDelta += Stage.Pointers.Current?.Delta ?? default);
        widgetDrag.onScroll.Add(replay.Zoom);
    }

    void SetSpeed(int wanted)
    {
        speed = Math.Clamp(wanted, MIN_SPEED, MAX_SPEED);
        Enable(btnUp, speed < MAX_SPEED);
        Enable(btnDown, speed > MIN_SPEED);
        labelSpeed.Text = Digits(speed) + "x";
        Clock.Scale = speed;

        static void Enable(EventTrigger button, bool isEnabled)
        {
            button.Enabled = isEnabled;
            if (button.Object.Get<Widget>() is { } face) face.Alpha = isEnabled ? 1 : 0.5f;
        }
    }

    protected override void LateStep()
    {
        if (gameReplay?.remoteWorld is not { } world) return;
        var now = gameReplay.GetReplayNowTime();
        if (now != shownTime) labelTime.Text = ScoreTotalPop.GetSpecialTimeFormat(now) + total;
        shownTime = now;
        // Between two frames of the battle the bar glides on.
        shownFrame = MathF.Max(world.frame - 1, MathF.Min(shownFrame + Clock.Delta / Clock.FixedDelta, world.frame));
        progressTime.Value = gameReplay.endFrame > 0 ? shownFrame / gameReplay.endFrame : 0;
    }

    protected override void Destroyed() => Clock.Scale = 1;
}
