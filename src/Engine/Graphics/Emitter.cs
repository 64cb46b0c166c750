using System.Numerics;

namespace Tessarn.Engine.Graphics;

/// <summary>Smoke, fire or spray that keeps coming and stays behind where its source moves on.</summary>
public abstract class Emitter : ParticleSystem
{
    /// <summary>A bit of it: where and when it came out.</summary>
    protected readonly record struct Puff(Vector3 Place, double Born, int Seed, Vector3 Speed);

    /// <summary>Puffs of a source that moves lie no further apart than this, in sizes.</summary>
    const float Apart = 0.9f;
    /// <summary>What a puff keeps of its source's speed, and how quickly the air takes it.</summary>
    const float Carried = 0.6f, Drag = 1.2f;
    /// <summary>Nothing that smokes is faster, in units a second: its object was put elsewhere. One that was out of sight has sailed on.</summary>
    const float Fastest = 100;

    readonly List<Puff> puffs = [];
    Vector3 lastPlace;
    double lastTime;
    float owed;

    /// <summary>How many come in a second.</summary>
    protected abstract float Rate { get; }
    protected override float Cycle => 1;

    protected override void Started()
    {
        puffs.Clear();
        (lastPlace, lastTime, owed) = (Transform.Position, Clock.Time, 1);
    }

    protected internal override void Step()
    {
        while (puffs.Count > 0 && Clock.Time - puffs[0].Born > Remains) puffs.RemoveAt(0);
        var (from, since, here, now) = (lastPlace, lastTime, Transform.Position, Clock.Time);
        (lastPlace, lastTime) = (here, now);
        var way = here - from;
        if (!IsPlaying || now <= since) return;
        if (way.Length() > Fastest * (now - since)) (from, way) = (here, Vector3.Zero);
        var come = MathF.Max((float)(now - since) * Rate, way.Length() / (Apart * Size));
        var speed = way / (float)(now - since) * Carried;
        for (owed += come; owed >= 1; owed--)
        {
            // Between the last place and this one, where it would have left.
            var share = Math.Clamp(1 - (owed - 1) / MathF.Max(come, 1e-4f), 0, 1);
            puffs.Add(new(from + way * share, since + (now - since) * share, Stage.Random.Next(), speed));
        }
    }

    protected sealed override void Draw(BillowList list)
    {
        foreach (var puff in puffs)
        {
            var age = (float)(Clock.Time - puff.Born);
            DrawPuff(list, puff with { Place = puff.Place + puff.Speed * ((1 - MathF.Exp(-Drag * age)) / Drag) }, age, new(puff.Seed));
        }
    }

    protected abstract void DrawPuff(BillowList list, in Puff puff, float age, Dice dice);
}

/// <summary>A row of chances that is the same each time it is begun.</summary>
public struct Dice(int seed)
{
    int next;

    public float Between(float low, float high) => low + (high - low) * Noise.Cell(next++, seed);
    public bool Coin => Between(0, 1) < 0.5f;
    public float Turn => Between(0, MathF.Tau);
    public Vector3 Around => new(Between(-1, 1), Between(-1, 1), Between(-1, 1));
}
