using Tessarn.Engine.Widgets;

namespace Tessarn.Game.Ui.Spare;

/// <summary>Two buttons that close it, one after running what the opener set.</summary>
public sealed class PopConfirmWindow : ButtonInterface
{
    public Label titleLabel = null!, msgLabel = null!;
    public Action? confirmCb;

    public override void procTouchUp(SceneObject n)
    {
        if (n.Name == "BtnCancel") DoCancel();
        if (n.Name == "BtnConfirm") DoConfirm();
    }

    public void DoCancel() => Object.Destroy();

    public void DoConfirm()
    {
        confirmCb?.Invoke();
        Object.Destroy();
    }
}
