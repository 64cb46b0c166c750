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
