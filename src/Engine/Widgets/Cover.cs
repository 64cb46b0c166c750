using System.Numerics;

namespace Tessarn.Engine.Widgets;

/// <summary>Grows a picture until it covers the whole canvas, in its own proportions.</summary>
public sealed class Cover : CanvasFollower
{
    Vector2 natural;

    protected internal override void Wake()
    {
        natural = Object.Get<Widget>()?.Size ?? Display.Design;
        base.Wake();
    }

    protected override void Fit()
    {
        var growth = Stage.Display.Canvas / natural;
        if (Object.Get<Widget>() is { } widget) widget.Size = natural * Math.Max(growth.X, growth.Y);
    }
}
