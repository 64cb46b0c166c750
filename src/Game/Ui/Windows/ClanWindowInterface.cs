using Tessarn.Engine.Input;
using Tessarn.Game.Ui.Popups;

namespace Tessarn.Game.Ui.Windows;

/// <summary>A window of <see cref="ClanWindowMag"/>. One object shows all clans, or all players, one after the other.</summary>
public abstract class ClanWindowInterface : BasePop
{
    public EventTrigger nonTouchArea = null!, closeWindowBtn = null!, backWindowBtn = null!;
    /// <summary>What was done here may show in the window below: that one loads anew.</summary>
    protected bool hasChanged;

    /// <summary>The clan or player that was asked for last.</summary>
    public string Id { get; private set; } = "";

    protected override void Wake()
    {
        nonTouchArea.onPress.Add(Back);
        BtnBindChangeEvent(closeWindowBtn, Back);
        BtnBindChangeEvent(backWindowBtn, Back);
    }

    public void OpenView(string id)
    {
        (Id, hasChanged) = (id, false);
        Load();
    }

    /// <summary>Empties the window and asks for what belongs to its id.</summary>
    protected abstract void Load();

    public virtual void ShowIn()
    {
        Object.Active = true;
        backWindowBtn.Object.Active = ClanWindowMag.inst?.isBackable() == true;
        Stage.Keyboard.Listen(this);
        PopAnimation();
    }

    public void ShowOut()
    {
        Stage.Keyboard.Ignore(this);
        Object.Active = false;
    }

    protected override void Back() => ClanWindowMag.inst?.BackWindow(hasChanged);
}
