using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;

namespace Tessarn.Game.Lobby.Clan;

/// <summary>A value between two arrows.</summary>
public sealed class StepRow : Component
{
    public Label labelValue = null!;
    public EventTrigger less = null!, more = null!;
    Action<int> step = static _ => { };
    int held;
    bool isFresh;

    /// <param name="step">Hears 1 or −1.</param>
    /// <param name="runsOn">The value goes on while an arrow is held.</param>
    public void Bind(Action<int> step, bool runsOn)
    {
        this.step = step;
        Wire(less, -1);
        Wire(more, 1);

        void Wire(EventTrigger arrow, int way)
        {
            Ui.BasePanel.Unbind(arrow);
            Services.AudioTools.Instance.Ready("ClickBtn");
            arrow.onPress.Add(() =>
            {
                Services.AudioTools.Instance.PlayOE("ClickBtn");
                step(way);
                (held, isFresh) = (runsOn ? way : 0, true);
            });
            arrow.onRelease.Add(() => held = 0);
        }
    }

    public void ShowEnds(bool isLowest, bool isHighest)
    {
        Ui.BasePanel.BtnEnable(less, !isLowest);
        Ui.BasePanel.BtnEnable(more, !isHighest);
    }

    protected override void Hidden() => held = 0;

    /// <summary>A short click is one step, however it falls between two of the clock's.</summary>
    protected override void FixedStep()
    {
        if (held != 0 && !isFresh) step(held);
        isFresh = false;
    }
}
