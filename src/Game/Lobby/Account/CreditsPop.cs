using Tessarn.Engine.Input;
using Tessarn.Engine.Tweens;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Services;
using Tessarn.Game.Ui.Popups;

namespace Tessarn.Game.Lobby.Account;

/// <summary>Who made the game: the lines pass once, then the roll closes.</summary>
public sealed class CreditsPop : BasePop
{
    const float Begin = 260, Beyond = 1000, Speed = 80;

    public EventTrigger btnHide = null!;
    public Label labelInfo = null!, labelEnd = null!;

    public void Show()
    {
        (labelInfo.Text, labelEnd.Text) = ShipOutsideDB.shipOutside!.GetCredits(static entry => TextTool.Instance.LanguageForUI(entry));
        WidgetBindHideSelf(btnHide, Object);
        Stage.Keyboard.Listen(this);
        var half = (int)labelInfo.Height >> 1;
        labelInfo.Transform.LocalPosition = new(0, Begin - half, 0);
        var way = TweenPosition.Begin(labelInfo.Object, (half + Beyond) / Speed, new(0, half + Beyond, 0));
        way.Delay = 0.1f;
        way.OnFinished = Object.Destroy;
    }
}
