/*
 * Reveals a caption by moving the panel's clip offset from 800 to 0, and hides it by moving it
 * back. The object's active flag is the state: Wake clears it, Show sets it, and RollIn clears it
 * once the roll ends.
 */
using Tessarn.Engine.Widgets;
using Tessarn.Game.Ui.Popups;

namespace Tessarn.Game.Ui.Spare;

/// <summary>A bubble of explanation that rolls out beside what it explains; any touch rolls it in.</summary>
public sealed class CaptionPop : BasePop
{
    const float Rolled = 800, RollStep = 100;

    public Sprite spriteCaption = null!;
    public Label labelCaption = null!;
    Panel? panel;

    Panel Clip => panel ??= Object.Get<Panel>()!;

    protected override void Wake() => Object.Active = false;

    public void Show(Vector3 pos, string caption)
    {
        // Still active while rolling in, so a new caption is dropped until that ends.
        if (Object.Active) return;
        Object.Active = true;
        // Set before placing, which reads the label's height.
        labelCaption.SetText(caption);
        SetCaptionPos(pos);
        Restart(RollOut(), "roll");
    }

    public void SetCaptionPos(Vector3 pos)
    {
        Transform.Position = new(0, pos.Y, 0);
        Transform.LocalPosition += new Vector3(0, -170, 0);
        var bubble = spriteCaption.Transform;
        bubble.Position = bubble.Position with { X = pos.X };
        // A height of 150 gives y 0, and 250 gives -50.
        bubble.LocalPosition = new(Math.Clamp(bubble.LocalPosition.X, -680, 680), -(labelCaption.Height - 150) * 0.5f, 0);
    }

    public void Hide() { if (Object.Active) Restart(RollIn(), "roll"); }

    protected override void Step() { if (Stage.Pointers.BeganNow) Hide(); }

    IEnumerator<Wait> RollOut()
    {
        Clip.ClipOffset = new(0, Rolled);
        while (Clip.ClipOffset.Y > 0)
        {
            yield return Wait.NextFrame;
            Clip.ClipOffset -= new Vector2(0, RollStep);
        }
    }

    IEnumerator<Wait> RollIn()
    {
        // Starts from the current offset: hidden at 300, it needs five steps.
        while (Clip.ClipOffset.Y < Rolled)
        {
            yield return Wait.NextFrame;
            Clip.ClipOffset += new Vector2(0, RollStep);
        }
        Object.Active = false;
    }
}
