using System.Numerics;

namespace Tessarn.Engine.Ocean;

/// <summary>The straight line of bubbles behind a torpedo.</summary>
public sealed class Trail : Component
{
    /// <summary>How many seconds its bubbles last.</summary>
    const float Life = 4;

    readonly Queue<(Vector2 Place, double Time)> past = [];

    /// <summary>Its glow on the water tells whose it is.</summary>
    public Color Color = Color.White;

    /// <summary>Where it begins and where it ends.</summary>
    public (Vector2 Head, Vector2 Tail) Ends
    {
        get
        {
            var head = new Vector2(Transform.Position.X, Transform.Position.Z);
            return (head, past.Count > 0 ? past.Peek().Place : head);
        }
    }

    protected internal override void Wake() => Stage.Scenery.Trails.Add(this);
    protected internal override void Destroyed() => Stage.Scenery.Trails.Remove(this);
    protected internal override void Shown() => past.Clear();

    protected internal override void LateStep()
    {
        past.Enqueue((new(Transform.Position.X, Transform.Position.Z), Clock.Time));
        while (past.Peek().Time < Clock.Time - Life) past.Dequeue();
    }
}
