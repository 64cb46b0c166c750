/*
 * Shows a choice of two as a sliding knob and two labels. Show draws the present state at once and
 * binds a handler that makes the other choice, asks for the state again and slides the knob there.
 */
using Tessarn.Engine.Input;
using Tessarn.Engine.Tweens;
using Tessarn.Engine.Widgets;

namespace Tessarn.Game.Ui;

/// <summary>A choice between two ways: the knob lies under the half that holds, and a press takes the other.</summary>
public sealed class TwoWaySwitch : BasePanel
{
    const float SlideTime = 0.1f;
    static readonly Color other = Color.FromRgb(0xA7A2A5);

    public Label labelOn = null!, labelOff = null!, labelDesc = null!;
    public SceneObject spriteSelect = null!;

    public void Show(Func<bool> isFirst, Action<bool> choose)
    {
        Draw(isFirst(), 0);
        BtnBindChangeEvent(EventTrigger.Get(Object), Color.White, () =>
        {
            choose(!isFirst());
            // isFirst is asked again after choose, so the knob stays where it is if the choice did
            // not take hold.
            Draw(isFirst(), SlideTime);
        });
    }

    void Draw(bool isFirst, float time)
    {
        // A width of 200 gives 50 for the first way and -50 for the other, the middle of each half
        // when measured from the centre.
        var place = new Vector3(Object.Get<Widget>()!.Width / (isFirst ? 4 : -4), 0, 0);
        if (time > 0) TweenPosition.Begin(spriteSelect, time, place);
        else spriteSelect.Transform.LocalPosition = place;
        (labelOn.Color, labelOff.Color) = isFirst ? (Color.White, other) : (other, Color.White);
    }
}
