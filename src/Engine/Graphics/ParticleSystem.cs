using System.Numerics;

namespace Tessarn.Engine.Graphics;

/// <summary>
/// Something that burns, smokes or sprays for a while. It is told by its age alone, so that it looks the same whenever it is
/// drawn; showing its object starts it anew.
/// </summary>
public abstract class ParticleSystem : SpriteSource
{
    double began = double.NegativeInfinity, stopped = double.PositiveInfinity;

    /// <summary>Of the whole effect, in units.</summary>
    public float Size = 1;
    public bool IsLooping;
    public bool PlaysAtOnce = true;

    /// <summary>How many seconds it gives out something new.</summary>
    protected abstract float Cycle { get; }
    /// <summary>How many seconds stays what came last.</summary>
    protected abstract float Remains { get; }

    protected float Age => (float)(Clock.Time - began);
    /// <summary>Where its chances begin: each start looks a little different.</summary>
    protected int Seed { get; private set; }

    /// <summary>Whether it still gives out something new.</summary>
    public bool IsPlaying => Clock.Time < stopped && (IsLooping || Age < Cycle);
    public bool IsAlive => Clock.Time - Math.Min(stopped, IsLooping ? double.PositiveInfinity : began + Cycle) < Remains;

    public void Play()
    {
        (began, stopped) = (Clock.Time, double.PositiveInfinity);
        Seed = Stage.Random.Next();
        Started();
    }

    /// <summary>Lets what is there fade.</summary>
    public void Stop() { if (IsPlaying) stopped = Clock.Time; }

    protected virtual void Started() { }
    protected abstract void Draw(BillowList list);

    protected internal override void Shown() { if (PlaysAtOnce) Play(); }
    protected internal override void Hidden() => stopped = double.NegativeInfinity;

    public sealed override void Fill(BillowList list) { if (IsAlive) Draw(list); }
}

/// <summary>Smoke, fire or spray that keeps coming and stays behind where its source moves on.</summary>
public abstract class Emitter : ParticleSystem
{
    /// <summary>A bit of it: where and when it came out.</summary>
    protected readonly record struct Puff(Vector3 Place, double Born, int Seed);

    readonly List<Puff> puffs = [];
    double due;

    /// <summary>How many come in a second.</summary>
    protected abstract float Rate { get; }
    protected override float Cycle => 1;

    protected override void Started()
    {
        puffs.Clear();
        due = Clock.Time;
    }

    protected internal override void Step()
    {
        while (puffs.Count > 0 && Clock.Time - puffs[0].Born > Remains) puffs.RemoveAt(0);
        if (!IsPlaying) { due = Clock.Time; return; }
        for (; due <= Clock.Time; due += 1 / Rate) puffs.Add(new(Transform.Position, due, Stage.Random.Next()));
    }

    protected sealed override void Draw(BillowList list)
    {
        foreach (var puff in puffs) DrawPuff(list, puff, (float)(Clock.Time - puff.Born), new(puff.Seed));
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
