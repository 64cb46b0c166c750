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
        if (foot != null) foot.LocalPosition = foot.LocalPosition with { Y = -paper.Height };
    }

    /// <summary>What is written from the right is laid out from there.</summary>
    public void Face()
    {
        if (labelContent != null && TextDirection.RunsToLeft(labelContent.Text)) Mirror(Transform, Object.Get<Widget>()!.Width);
    }

    /// <param name="width">Of what begins at the whole's own place; 0 where that is the middle.</param>
    public static void Mirror(Transform whole, float width = 0)
    {
        foreach (var part in whole.Children)
        {
            part.LocalPosition = part.LocalPosition with { X = width - part.LocalPosition.X };
            if (part.Object.Get<Label>() is { } label)
            {
                label.Pivot = label.Pivot with { X = 1 - label.Pivot.X };
                label.Align = label.Align switch { Align.Left => Align.Right, Align.Right => Align.Left, var same => same };
            }
            if (part.Name == "Postmark") part.Object.Get<Sprite>()!.FlipX = true;
            // A key keeps its face.
            if (part.Object.Get<BoxCollider>() == null) Mirror(part);
            if (part.Object.Get<Table>() is not { } table) continue;
            table.Side = 1 - table.Side;
            table.Reposition();
        }
    }

    /// <summary>Sheets slide up to their places one after another.</summary>
    public void SlideIn(int index)
    {
        var place = Transform.LocalPosition;
        Transform.LocalPosition -= new Vector3(0, Way, 0);
        TweenPosition.Begin(Object, SlideTime, place, Easing.EaseOut).Delay = index * Apart;
    }
}
