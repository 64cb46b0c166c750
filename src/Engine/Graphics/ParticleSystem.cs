using System.Numerics;

namespace Tessarn.Engine.Graphics;

/// <summary>
/// Something that burns, smokes or sprays for a while. It is told by its age alone, so that it looks the same whenever it is
/// drawn; showing its object starts it anew.
/// </summary>
public abstract class ParticleSystem : BillowSource
{
    double began = double.NegativeInfinity, stopped = double.NegativeInfinity;

    /// <summary>Of the whole effect, in units.</summary>
    public float Size = 1;
    public bool IsLooping;
    public bool PlaysAtOnce = true;
    /// <summary>The speed of the ship on which it burst, forgotten when it is hidden.</summary>
    public Vector3 Momentum;

    /// <summary>How many seconds it gives out something new.</summary>
    protected abstract float Cycle { get; }
    /// <summary>How many seconds stays what came last.</summary>
    protected abstract float Remains { get; }

    protected float Age => (float)(Clock.Time - began);
    /// <summary>Where its chances begin: each start looks a little different.</summary>
    protected int Seed { get; private set; }

    /// <summary>Where it has come to: fire clings to its ship, the smoke is left behind bit by bit.</summary>
    protected Vector3 Middle
    {
        get
        {
            const float clings = 0.4f, drag = 1.2f;
            var free = MathF.Max(0, Age - clings);
            return Transform.Position + Momentum * (MathF.Min(Age, clings) + (1 - MathF.Exp(-drag * free)) / drag);
        }
    }

    /// <summary>Whether it still gives out something new.</summary>
    public bool IsPlaying => Clock.Time >= began && Clock.Time < stopped && (IsLooping || Age < Cycle);
    /// <summary>The last of it has faded.</summary>
    public bool IsOver => SinceEnd >= Remains;
    /// <summary>From 1 to 0 while the last of it fades.</summary>
    protected float Fading => Math.Clamp((float)(1 - SinceEnd / Remains), 0, 1);
    double SinceEnd => Clock.Time - Math.Min(stopped, IsLooping ? double.PositiveInfinity : began + Cycle);

    /// <param name="delay">Seconds until it begins.</param>
    public void Play(float delay = 0)
    {
        (began, stopped) = (Clock.Time + delay, double.PositiveInfinity);
        Seed = Stage.Random.Next();
        Started();
    }

    /// <summary>Lets what is there fade.</summary>
    public void Stop() { if (IsPlaying) stopped = Clock.Time; }

    protected virtual void Started() { }
    protected abstract void Draw(BillowList list);

    protected internal override void Shown() { if (PlaysAtOnce) Play(); }
    protected internal override void Hidden() => (stopped, Momentum) = (double.NegativeInfinity, Vector3.Zero);

    public sealed override void Fill(BillowList list) { if (!IsOver && Age >= 0) Draw(list); }
}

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
