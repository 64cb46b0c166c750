using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Ui.Popups;

namespace Tessarn.Game.Ui.Spare;

/// <summary>A page of text that scrolls.</summary>
public sealed class PagePop : BasePop
{
    public EventTrigger btnClose = null!;
    public ScrollView scrollView = null!;
    public Label labelTitle = null!, labelInfo = null!;
    Action? closed;

    public void Show(string title, string info, int limit, float value, Action? callback)
    {
        labelTitle.SetText(title);
        labelInfo.SetText(info);
        // The empty lines let the last words scroll clear of the frame.
        labelInfo.Text += new string('\n', limit);
        scrollView.Value = value;
        closed = callback;
        BtnBindChangeEvent(btnClose, Back);
        Stage.Keyboard.Listen(this);
    }

    protected override void Back()
    {
        closed?.Invoke();
        base.Back();
    }
}
