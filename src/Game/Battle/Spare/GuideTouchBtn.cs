using Tessarn.Engine.Widgets;
using Tessarn.Game.Ui;
using Tessarn.Game.Ui.Spare;

namespace Tessarn.Game.Battle.Spare;

/// <summary>A button that asks to be touched once.</summary>
public sealed class GuideTouchBtn : ButtonInterface
{
    public Sprite? GuideIcon;
    public Action? GuideAction;
    public Btn buttonFace = null!;

    public void SetAllowTouch(bool isEnable) => buttonFace.SetEnable(isEnable);

    public override void procTouchUp(SceneObject n)
    {
        GuideAction?.Invoke();
        Object.Active = false;
    }
}
