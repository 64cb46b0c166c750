namespace Tessarn.Game.Battle.World.Effects;

/// <summary>The column that a shell throws up when it misses. Its size is its height.</summary>
public sealed class Splash : ParticleSystem
{
    const float Life = 2.6f;

    protected override float Cycle => 0.1f;
    protected override float Remains => 4;

    protected override void Draw(BillowList list)
    {
        var (foot, age, dice) = (Transform.Position with { Y = 0 }, Age, new Dice(Seed));
        list.Rings.Add((new(foot.X, foot.Z), Size * (0.30f + 0.42f * MathF.Sqrt(Math.Clamp(age / 3, 0, 1))), age / 4));
        // One that would fill the view is gone before: it would only hide the battle.
        var cover = Noise.Step(0.8f * Size, 1.5f * Size, Vector3.Distance(foot, list.Eye));
        if (age > Life || cover == 0) return;
        var (frame, below) = (age / Life * 62, foot - new Vector3(0, 0.15f, 0));
        list.Stand(BillowBook.Water, frame, below, Size * 0.383f, Size * 1.1f, 0, new(0.96f, 0.98f, 1, cover), flip: dice.Coin);
        // Two smaller jets make each column different.
        for (var i = 0; i < 2; i++)
        {
            var (sin, cos) = MathF.SinCos(dice.Turn);
            var height = Size * dice.Between(0.45f, 0.72f);
            var moment = frame * dice.Between(0.9f, 1.15f) + 2;
            var (aside, lean) = (below + new Vector3(cos, 0, sin) * Size * 0.07f, dice.Between(-0.22f, 0.22f));
            var foam = new Vector4(0.96f, 0.98f, 1, 0.9f * cover);
            list.Stand(BillowBook.Water, moment, aside, height * 0.40f, height * 1.1f, lean, foam, flip: dice.Coin);
        }
        for (var i = 0; i < 5; i++)
        {
            var (sin, cos) = MathF.SinCos(dice.Turn);
            var away = Size * (0.10f + 0.17f * age / Life);
            var place = foot + new Vector3(cos * away, Size * 0.05f, sin * away);
            var mist = new Vector4(0.95f, 0.97f, 1, 0.30f * cover * Math.Clamp(1.1f - age / Life, 0, 1));
            list.Add(BillowBook.Explosion, dice.Between(30, 60), place, Size * 0.20f, Size * 0.10f, dice.Between(-0.3f, 0.3f), mist);
        }
    }
}

/// <summary>The ring that a gun's blast presses into the water.</summary>
public sealed class PressureRing : ParticleSystem
{
    protected override float Cycle => 0.1f;
    protected override float Remains => 0.9f;

    protected override void Draw(BillowList list)
    {
        var at = Transform.Position;
        list.Rings.Add((new(at.X, at.Z), Size * (0.5f + 1.2f * MathF.Sqrt(Age)), 0.35f + Age * 0.7f));
    }
}

/// <summary>
/// The water that a running stem throws to both sides: low leaning jets in front, mist along the hull. The object stands at
/// the stem on the water line; all sizes are by chance, or they would look like beads.
/// </summary>
public sealed class BowSpray : ParticleSystem
{
    /// <summary>Of the hull, in units.</summary>
    public float Beam = 2, Length = 19;
    /// <summary>From a ship at rest to full speed.</summary>
    public float Speed = 1;

    protected override float Cycle => 1;
    protected override float Remains => 0.5f;

    protected override void Draw(BillowList list)
    {
        const float mistSeen = 60, jetsSeen = 250;
        var away = Vector3.Distance(Transform.Position, list.Eye);
        if (Speed < 0.15f || away > jetsSeen) return;
        var sea = Stage.Scenery.Sea;
        for (var side = -1; side <= 1; side += 2)
        {
            for (var i = 0; i < 12; i++) Jet(list, sea, side, i);
            for (var i = 0; i < 18 && away < mistSeen; i++) Mist(list, sea, side, i);
        }
    }

    void Jet(BillowList list, Sea? sea, int side, int index)
    {
        var (life, dice) = Moment(index * 2 + side, 1.3f);
        var back = 0.004f + 0.10f * MathF.Pow((index + dice.Between(0, 1)) / 12, 1.3f) + life * 0.03f;
        var rise = MathF.Sin(MathF.PI * MathF.Min(1, 0.25f + life * 0.75f));
        var height = Beam * Speed * Size * (0.70f - 4.8f * back) * dice.Between(0.55f, 1.25f) * rise;
        if (height <= 0.02f) return;
        var lean = Vector3.Dot(Transform.Right * side, list.Right) * dice.Between(0.5f, 1);
        var foot = Place(sea, side, back, Beam * (0.02f + 1.5f * back) * dice.Between(0.4f, 1.4f)) - new Vector3(0, 0.06f, 0);
        var width = height * dice.Between(0.45f, 0.7f);
        var foam = new Vector4(0.80f, 0.83f, 0.86f, dice.Between(0.5f, 0.85f));
        list.Stand(BillowBook.Water, 11 + life * 21, foot, width, height, lean, foam, 0.2f, dice.Coin);
    }

    void Mist(BillowList list, Sea? sea, int side, int index)
    {
        var (life, dice) = Moment(index * 2 + side + 1000, 0.9f);
        var back = 0.01f + 0.26f * dice.Between(0, 1) + life * 0.05f;
        var size = Beam * Speed * Size * dice.Between(0.07f, 0.20f) * (1.3f - back * 3.6f);
        if (size <= 0.01f) return;
        var place = Place(sea, side, back, Beam * (0.05f + 1.3f * back) * dice.Between(0.3f, 1.5f)) + new Vector3(0, size * 0.35f, 0);
        list.Add(BillowBook.Explosion, 34 + life * 27, place, size * dice.Between(1.2f, 2.4f), size * 0.8f, dice.Turn,
            new(0.94f, 0.97f, 1, dice.Between(0.10f, 0.24f) * MathF.Sin(life * MathF.PI)), 0, 0.35f);
    }

    (float Life, Dice Dice) Moment(int index, float rate)
    {
        var turn = Age * rate + Noise.Cell(index, Seed);
        return (turn - MathF.Floor(turn), new(Seed + index * 977 + (int)MathF.Floor(turn) * 131));
    }

    /// <summary>A point on the water beside the hull.</summary>
    /// <param name="back">Behind the stem, as a share of the length.</param>
    /// <param name="off">Away from the side.</param>
    Vector3 Place(Sea? sea, int side, float back, float off)
    {
        var half = Beam / 2 * (1 - MathF.Pow(1 - MathF.Min(back / 0.42f, 1), 1.75f));
        var at = Transform.Position + Transform.Right * (side * (half + off)) - Transform.Forward * (back * Length);
        return at with { Y = sea?.HeightAt(at) ?? 0 };
    }
}

/// <summary>The sea boils where a hull goes down: jets of air and foam all along it.</summary>
public sealed class SinkingWater : ParticleSystem
{
    /// <summary>Half the length and half the width over which it boils.</summary>
    public float Along = 10, Across = 1.5f;

    protected override float Cycle => 1;
    protected override float Remains => 3;

    protected override void Draw(BillowList list)
    {
        var scale = Transform.WorldScale;
        var fade = IsPlaying ? MathF.Min(1, Age / 1.5f) : 0.5f;
        for (var i = 0; i < 9; i++)
        {
            var turn = Age * 0.45f + i / 9f;
            var (life, dice) = (turn - MathF.Floor(turn), new Dice(Seed + i * 977 + (int)MathF.Floor(turn) * 131));
            var (along, across) = (dice.Between(-1, 1) * Along * scale.Z, dice.Between(-1, 1) * Across * scale.X);
            var at = Transform.Position + Transform.Forward * along + Transform.Right * across;
            var height = dice.Between(0.8f, 2.4f) * Size * fade;
            list.Rings.Add((new(at.X, at.Z), height * (0.9f + life), life));
            var (lean, foam) = (dice.Between(-0.2f, 0.2f), new Vector4(0.95f, 0.98f, 1, 0.9f));
            list.Stand(BillowBook.Water, life * 62, at with { Y = -0.1f }, height * 0.45f, height, lean, foam, flip: dice.Coin);
        }
    }
}
