using Tessarn.Engine.Widgets;

namespace Tessarn.Game.Battle.Controls;

/// <summary>Turns a picture to an angle within a second.</summary>
public sealed class AutoRotation : Component
{
    public float toAngle, curAngle, speed, stepAngle;
    /// <summary>Turns along, by a share of the angle.</summary>
    public Sprite? arrow;

    public void Reset(Sprite? follower, float share)
    {
        (arrow, stepAngle, toAngle, speed) = (follower, share, 0, 0);
        Turn(0);
    }

    public void SetAngle(float angle)
    {
        if (-angle == toAngle) return;
        toAngle = -angle;
        speed = toAngle - curAngle;
    }

    public int GetAngle() => (int)curAngle;

    protected override void Step()
    {
        if (curAngle == toAngle) return;
        var angle = curAngle + speed * Clock.Delta;
        Turn(speed > 0 ? MathF.Min(angle, toAngle) : MathF.Max(angle, toAngle));
    }

    void Turn(float angle)
    {
        curAngle = angle;
        Transform.LocalEulerAngles = new(0, 0, curAngle);
        if (arrow != null) arrow.Transform.EulerAngles = new(0, 0, curAngle * stepAngle);
    }
}
