using Tessarn.Engine.Widgets;

namespace Tessarn.Game.Battle.Hud;

/// <summary>A line of the battle's news: who sank whom, or what somebody said.</summary>
public sealed class UIKillTip : Component
{
    const float baseLabelOffset = -20, LeastWidth = 400, WidestTalk = 550;

    public Label KillLabel = null!, TargetLabel = null!, talkLabel = null!;
    public Sprite KillIcon = null!, backDrop = null!;

    /// <param name="target">Who was sunk; null for talk, which then stands in the other text.</param>
    public void SetKill(string? target, string killer)
    {
        var isKill = target != null;
        KillLabel.Object.Active = TargetLabel.Object.Active = KillIcon.Object.Active = isKill;
        talkLabel.Object.Active = !isKill;
        if (isKill) ShowKill(killer, target!);
        else ShowTalk(killer);
    }

    /// <summary>From the right edge: victim, icon, victor.</summary>
    void ShowKill(string killer, string target)
    {
        (KillLabel.Text, TargetLabel.Text) = (killer, target);
        TargetLabel.Transform.LocalPosition = new(baseLabelOffset, 0, 0);
        var at = baseLabelOffset - TargetLabel.Width - KillIcon.Width;
        KillIcon.Transform.LocalPosition = new(at + KillIcon.Width / 2 - 5, 0, 0);
        KillLabel.Transform.LocalPosition = new(at - 10, 0, 0);
        backDrop.Width = MathF.Max(LeastWidth, KillLabel.Width + TargetLabel.Width + KillIcon.Width + 50);
    }

    void ShowTalk(string text)
    {
        talkLabel.Fit = LabelFit.Grow;
        talkLabel.Text = text;
        var isLong = talkLabel.Width >= WidestTalk;
        if (isLong) (talkLabel.Fit, talkLabel.Width) = (LabelFit.Wrap, WidestTalk);
        talkLabel.Align = isLong ? Align.Left : Align.Right;
        talkLabel.Transform.LocalPosition = new(baseLabelOffset, 0, 0);
        (backDrop.Width, backDrop.Height) = (talkLabel.Width + 100, MathF.Max(backDrop.Height, talkLabel.Height + 8));
    }
}
