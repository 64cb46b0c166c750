using System.Numerics;

namespace Tessarn.Engine.Widgets;

/// <summary>
/// Small pictures that fly out of the middle and fade: where coins arrive, chests open, prizes shine. They are told by their age
/// alone, and showing the object starts them anew.
/// </summary>
public sealed class Sparks : Widget
{
    public string Atlas { get; set => Set(ref field, value); } = "Common";
    public string SpriteName { get; set => Set(ref field, value); } = "dot";
    public int Count { get; set => Set(ref field, value); } = 16;
    /// <summary>Seconds from the first to the last.</summary>
    public float Duration { get; set => Set(ref field, value); } = 0.8f;
    public bool IsLooping { get; set => Set(ref field, value); }
    /// <summary>How far they fly.</summary>
    public float Reach { get; set => Set(ref field, value); } = 90;
    /// <summary>How much they fall meanwhile.</summary>
    public float Fall { get; set => Set(ref field, value); }
    /// <summary>How large they begin.</summary>
    public float Grain { get; set => Set(ref field, value); } = 14;
    /// <summary>From the beginning of each to its end.</summary>
    public Gradient Colors { get; set => Set(ref field, value); } = new((0, Color.White), (1, Color.White with { A = 0 }));

    double began;
    int seed;
    bool isOver = true;

    protected internal override void Shown()
    {
        (began, seed, isOver) = (Clock.Time, Stage.Random.Next(), false);
        Changed();
    }

    protected internal override void LateStep()
    {
        if (isOver) return;
        isOver = !IsLooping && Clock.Time - began > Duration;
        Changed();
    }

    protected internal override void Build(Quads to, IPictures pictures)
    {
        if (isOver || pictures.Sprite(Atlas, SpriteName) is not { } image) return;
        to.Free = true;
        var age = (float)(Clock.Time - began) / Duration;
        for (var i = 0; i < Count; i++)
        {
            var dice = new Dice(seed + i);
            var (turn, reach, delay) = (dice.Turn, dice.Between(0.3f, 1), dice.Between(0, IsLooping ? 1 : 0.35f));
            var share = IsLooping ? (age + delay) % 1 : (age - delay) / (1 - delay);
            if (share is < 0 or >= 1) continue;
            var (sin, cos) = MathF.SinCos(turn);
            var place = new Vector2(cos, sin) * (Reach * reach * share * (2 - share)) - new Vector2(0, Fall * share * share);
            var half = new Vector2(Grain * dice.Between(0.5f, 1) * (1 - share * 0.6f) / 2);
            var color = Colors.At(share) * Tint;
            to.Add(place - half, place + half, image.Uv, image.Page, color, color);
        }
    }
}
