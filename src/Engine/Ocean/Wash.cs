using System.Numerics;

namespace Tessarn.Engine.Ocean;

/// <summary>Foam and waves that a hull leaves behind along the path it has run.</summary>
public sealed class Wash : Component
{
    /// <summary>In lengths of the ship.</summary>
    const float Reach = 6.2f;
    const float StepsPerLength = 11;
    /// <summary>How far the baked picture of a ship's waves reaches to each side and aft, in lengths of the ship too.</summary>
    public const float WavesAside = 3.2f, WavesAft = 6.4f;

    readonly List<Vector2> path = [];

    public float Length = 19;
    public float Beam = 2;
    /// <summary>From a ship at rest to one at full speed.</summary>
    public float Strength = 1;

    /// <summary>Points of the path behind the ship, the newest first.</summary>
    public IReadOnlyList<Vector2> Path => path;
    public Vector2 Here => new(Transform.Position.X, Transform.Position.Z);
    public Vector2 Heading => Vector2.Normalize(new(Transform.Forward.X, Transform.Forward.Z));

    protected internal override void Wake() => Stage.Scenery.Washes.Add(this);
    protected internal override void Destroyed() => Stage.Scenery.Washes.Remove(this);
    protected internal override void Shown() => path.Clear();

    protected internal override void LateStep()
    {
        var step = Length / StepsPerLength;
        if (path.Count == 0 || Vector2.Distance(path[0], Here) > Length) { Restart(); return; }
        while (Vector2.Distance(path[0], Here) >= step) path.Insert(0, path[0] + Vector2.Normalize(Here - path[0]) * step);
        var longest = (int)(Reach * StepsPerLength);
        if (path.Count > longest) path.RemoveRange(longest, path.Count - longest);
    }

    /// <summary>A ship that comes into sight has been under way for long.</summary>
    void Restart()
    {
        path.Clear();
        for (var i = 0; i < Reach * StepsPerLength; i++) path.Add(Here - Heading * (i * Length / StepsPerLength));
    }
}
