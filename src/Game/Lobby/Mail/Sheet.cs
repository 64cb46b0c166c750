using Tessarn.Engine.Tweens;
using Tessarn.Engine.Widgets;

namespace Tessarn.Game.Lobby.Mail;

/// <summary>A sheet of paper as high as what is written on it. What belongs to its lower edge hangs in the foot.</summary>
public sealed class Sheet : Component
{
    const float SlideTime = 0.3f, Apart = 0.04f, Way = 60;

    public Label? labelContent;
    public Transform? foot;
    /// <summary>Room below the text, and the least height of the whole sheet.</summary>
    public float Below = 40, Least = 150;

    public void Fit()
    {
        var paper = Object.Get<Widget>()!;
        if (labelContent != null) paper.Height = MathF.Max(Least, labelContent.Height - labelContent.Transform.LocalPosition.Y + Below);
        if (foot != null) foot.LocalPosition = new(0, -paper.Height, 0);
    }

    /// <summary>Sheets slide up to their places one after another.</summary>
    public void SlideIn(int index)
    {
        var place = Transform.LocalPosition;
        Transform.LocalPosition -= new Vector3(0, Way, 0);
        TweenPosition.Begin(Object, SlideTime, place, Easing.EaseOut).Delay = index * Apart;
    }
}
