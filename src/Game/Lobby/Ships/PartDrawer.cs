using Tessarn.Engine.Input;
using Tessarn.Engine.Tweens;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Ui;

namespace Tessarn.Game.Lobby.Ships;

/// <summary>One of the ship's four parts: a drawer in the right edge of the screen, with what the part does and what enhancing it costs.</summary>
public sealed class PartDrawer : Component
{
    /// <summary>How far the drawer has been pulled out: not at all, a little when there is something to do, all the way when it is chosen.</summary>
    public const float Shut = 0, Ready = -48, Open = -240;
    /// <summary>New drawers come in from beyond the edge.</summary>
    public const float Away = 560;

    /// <summary>Which of the ship's parts lies in it.</summary>
    public int part;
    public EventTrigger spritePropBB = null!, spritePropEB = null!, spriteArrow = null!, btnEnhance = null!;
    public PartDisc disc = null!;
    public SceneObject spriteOpen = null!, spriteDone = null!, spriteInfoBack = null!;
    public Label labelPrice = null!, labelLvInfo = null!;
    public Table tablePrice = null!;
    public ProgressBar progressProp = null!;
    public Clip propEffect = null!;
    public StatBar progress = null!;

    /// <summary>It no longer answers to touches.</summary>
    public void Forget()
    {
        spritePropBB.onPress.Clear();
        spriteArrow.onPress.Clear();
        spritePropEB.onPress.Clear();
        BasePanel.Unbind(btnEnhance);
    }

    /// <summary>A part that needs no more, for now or for good, has its check in the place of the count.</summary>
    public void ShowDone(bool isDone)
    {
        (spriteDone.Active, spriteInfoBack.Active) = (isDone, !isDone);
        if (isDone) (progressProp.Value, progressProp.Foreground!.Color) = (1, Color.Palette["ice"]);
    }

    /// <summary>Something about the part has just become better.</summary>
    public void Burst() => propEffect.Object.Restart();

    public void PullTo(float x, float seconds, Easing easing = Easing.Linear)
    {
        spriteOpen.Active = x == Open;
        spriteArrow.Object.Active = x == Ready;
        TweenPosition.Begin(Object, seconds, Transform.LocalPosition with { X = x }, easing);
    }
}

/// <summary>One figure of a ship: the bar fills up to what it is now, and behind it shows what the next step adds.</summary>
public sealed class StatBar : Component
{
    public ProgressBar progressNow = null!, progressAdd = null!;
    public Label labelName = null!, labelValue = null!, labelAdd = null!;
    public SceneObject spriteTween = null!;

    /// <param name="reached">The figure with the gain in it, as a share of the full bar.</param>
    public void ShowGain(int gain, float reached, Color color)
    {
        progressAdd.Foreground!.Color = labelAdd.Color = color;
        progressAdd.Value = reached;
        labelAdd.Text = "+" + BasePanel.Digits(gain);
    }
}
