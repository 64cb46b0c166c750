using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Flow;
using Tessarn.Game.Ui;

namespace Tessarn.Game.Battle.Hud;

/// <summary>Asks whether to leave the battle, which goes on meanwhile.</summary>
public sealed class SettingBorder : BasePanel
{
    public EventTrigger widgetHide = null!, btnCancel = null!, btnConfirm = null!;
    public Label labelTitle = null!, labelInfo = null!;

    public void Init(Action quit, Action stay)
    {
        labelTitle.SetText("Quit Battle");
        labelInfo.SetText(GameCore.Instance.pd is { IsNewcomer: true } ? "QUIT_TRAINING" : "You will lose all rewards on quiting\n Are you sure?");
        BtnBindChangeEvent(btnCancel, stay);
        BtnBindChangeEvent(btnConfirm, quit);
        // A shot is no answer.
        ShowButton(btnConfirm, "key_d");
        OnceSeen(() =>
        {
            ShowButton(btnConfirm, "key_danger_n");
            widgetHide.onPress.Add(stay);
        });
    }
}
