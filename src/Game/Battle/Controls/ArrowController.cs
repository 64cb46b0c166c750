using Tessarn.Engine.Widgets;

namespace Tessarn.Game.Battle.Controls;

/// <summary>
/// Four keys: ahead, slower, port and starboard. Held, each changes the command by a step in 0.1 s. One hand may turn while the
/// other drives or brakes; two keys against each other do nothing.
/// </summary>
public sealed class ArrowController : Steering
{
    const int speedBorderheight = 300, speedHeightInterval = 7;
    const float MAXSHIPSPEED = 12;

    readonly Sprite move, stop, left, right, speed, speedBorder;

    public ArrowController(Transform panel)
    {
        (move, stop) = (panel.Child<Sprite>("move"), panel.Child<Sprite>("stop"));
        (left, right) = (panel.Child<Sprite>("left"), panel.Child<Sprite>("right"));
        (speed, speedBorder) = (panel.Child<Sprite>("powerbar/powerfront"), panel.Child<Sprite>("powerbar"));
        speed.Alpha = speed.Height = speedBorder.Height = 0;
    }

    int Gear => Way(DOWN, UP);

    protected override void Hold(int key, bool isHeld)
    {
        base.Hold(key, isHeld);
        var (face, look) = key switch { LEFT => (left, "lrarrow"), RIGHT => (right, "lrarrow"), UP => (move, "uparrow"), _ => (stop, "downarrow") };
        face.SpriteName = look + (isHeld ? "_p" : "_n");
    }

    /// <summary>The key that works; of one for the gear and one for the turn, the first.</summary>
    public override int GetArwState() => (Gear, Turn) switch { (1, _) => UP, (-1, _) => DOWN, (_, -1) => LEFT, (_, 1) => RIGHT, _ => FREE };

    public override void Update(float share, float maxSpeed)
    {
        ChangeSpeed(share, maxSpeed);
        SteerByKeys();
        // A ship turns only under way, so a turn drives it too, unless the other hand sees to the gear.
        var gear = IsHeld(UP) || IsHeld(DOWN) ? Gear : IsHeld(LEFT) || IsHeld(RIGHT) ? 1 : 0;
        btnY = Math.Clamp(btnY + gear, 0, MAX_GEARS);
    }

    /// <summary>A bar as long as the ship is fast, filled by how fast it goes.</summary>
    public override void ChangeSpeed(float share, float maxSpeed)
    {
        var top = share > 1 ? maxSpeed * share : maxSpeed;
        speedBorder.Height = Length(top);
        var filled = Length(MathF.Min(share, 1) * top) - speedHeightInterval;
        (speed.Alpha, speed.Height) = (filled < 5 ? 0 : 1, filled);

        static int Length(float knots)
        {
            var part = Math.Clamp(knots / MAXSHIPSPEED, 0, 1);
            // Slow speeds would hardly show otherwise.
            var shown = MathF.Max(part - 0.5f, 0) + 0.5f * MathF.Sqrt(2 * MathF.Min(part, 0.5f));
            return (int)MathF.Round(shown * speedBorderheight, MidpointRounding.ToEven);
        }
    }
}
