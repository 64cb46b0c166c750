namespace Tessarn.Game.Battle.World.Effects;

/// <summary>A shell that bursts on steel: fireballs, sparks and smoking fragments.</summary>
public sealed class Explosion : ParticleSystem
{
    static readonly Vector3 soot = new(0.075f, 0.068f, 0.064f);

    public float Heat = 1;
    public int Fragments = 7;
    public int Sparks = 26;

    protected override float Cycle => 0.1f;
    protected override float Remains => 3.1f;

    protected override void Draw(BillowList list)
    {
        var (place, age, dice) = (Middle, Age, new Dice(Seed));
        var frame = age < 0.6f ? age / 0.6f * 20 : 20 + (age - 0.6f) / 2.4f * 42;
        var smoke = new Vector4(soot, Math.Clamp((3.1f - age) / 2.4f, 0, 1));
        // It darkens from its rim, or it would hang in the air like a lantern.
        var heat = Heat * MathF.Exp(-MathF.Max(0, age - 0.4f) * 1.9f);
        var (middle, wide) = (place + new Vector3(0, Size * (0.35f + age * 0.25f), 0) + list.Wind * age, Size * 1.35f);
        list.Add(BillowBook.Explosion, frame, middle, wide, wide, dice.Between(-0.8f, 0.8f), smoke, 14 * heat, 1, dice.Coin);
        if (age < 1.2f)
        {
            (middle, wide) = (place + list.Right * Size * 0.35f + new Vector3(0, Size * 0.1f, 0), Size * 0.85f);
            list.Add(BillowBook.Explosion, frame + 3, middle, wide, wide, dice.Between(-0.6f, 0.6f), smoke, 13 * heat, 0.8f, true);
            (middle, wide) = (place - list.Right * Size * 0.38f + new Vector3(0, Size * 0.05f, 0), Size * 0.75f);
            list.Add(BillowBook.Explosion, frame + 1, middle, wide, wide, dice.Between(-0.6f, 0.6f), smoke, 13 * heat, 0.8f);
        }
        list.Glow(place + new Vector3(0, Size * 0.4f, 0), Size * 3.2f, new Vector3(3.4f, 1.35f, 0.35f) * (MathF.Exp(-age * 3.2f) * 0.75f * Heat));
        if (age < 0.1f) list.Glow(place, Size * 1.5f, new Vector3(30, 22, 14) * (1 - age * 10));
        var flash = new Vector3(30, 12, 3) * (Heat * MathF.Exp(-age * 5));
        if (age < 0.5f && Heat > 0) list.Flashes.Add(new(place + new Vector3(0, Size * 0.5f, 0), 7 * Size, flash));
        // From afar all its sparks and splinters would be confetti.
        const float splintersSeen = 90;
        var isFar = Vector3.Distance(place, list.Eye) > splintersSeen;
        for (var i = 0; i < (isFar ? Sparks / 3 : Sparks); i++) DrawSpark(list, place, age, ref dice);
        for (var i = 0; i < (isFar ? 0 : Fragments); i++) DrawFragment(list, place, age, ref dice);
    }

    void DrawSpark(BillowList list, Vector3 place, float age, ref Dice dice)
    {
        const float drag = 1.6f;
        var way = Vector3.Normalize(dice.Around * new Vector3(1, 0.58f, 1) + new Vector3(0, 0.62f, 0)) * dice.Between(3, 11) * MathF.Sqrt(Size);
        var time = age * dice.Between(0.8f, 1.1f);
        Vector3 At(float t) => place + way * ((1 - MathF.Exp(-drag * t)) / drag) - new Vector3(0, 1.6f * t * t, 0);
        var end = At(time);
        if (end.Y <= 0) return;
        var glow = new Vector3(14, 5.5f, 1.1f) * MathF.Exp(-time * 1.7f);
        list.Streak(At(MathF.Max(0, time - 0.07f)), end, 0.045f * MathF.Sqrt(Size), glow);
    }

    void DrawFragment(BillowList list, Vector3 place, float age, ref Dice dice)
    {
        const int puffs = 9;
        var way = Vector3.Normalize(dice.Around * new Vector3(1, 0.4f, 1) + new Vector3(0, 0.9f, 0)) * dice.Between(4.5f, 7.5f) * MathF.Sqrt(Size);
        for (var i = 1; i <= puffs; i++)
        {
            var time = age * i / puffs;
            var at = place + way * (time * (1 - 0.25f * time)) - new Vector3(0, 2.2f * time * time, 0);
            var (turn, old) = (dice.Turn, age - time);
            if (at.Y < 0.1f) continue;
            var radius = Size * (0.10f + 0.24f * old);
            var smoke = new Vector4(0.16f, 0.15f, 0.14f, 0.30f * MathF.Max(0, 1 - 0.6f * old));
            list.Add(BillowBook.Explosion, 24 + old * 30, at, radius, radius, turn, smoke, 0, 0.4f);
            if (i == puffs) list.Glow(at, 0.14f * Size, new Vector3(9, 3.5f, 0.7f) * MathF.Exp(-age * 2.5f));
        }
    }
}

/// <summary>A gun that fires along its object's way: a jet of fire, then smoke that drifts off.</summary>
public sealed class GunBlast : ParticleSystem
{
    protected override float Cycle => 0.1f;
    protected override float Remains => 1.6f;

    protected override void Draw(BillowList list)
    {
        var (place, way, age, dice) = (Middle, Transform.Forward, Age, new Dice(Seed));
        var length = 8.5f * Size;
        var smoke = new Vector4(0.50f, 0.455f, 0.41f, MathF.Pow(Math.Clamp(1.05f - age / 1.5f, 0, 1), 1.6f) * 0.95f);
        var frame = MathF.Pow(Math.Clamp(age / 1.6f, 0, 1), 0.8f) * 62;
        var begin = place - way * length * 0.06f + list.Wind * age * 0.6f;
        list.Along(BillowBook.Blast, frame, begin, way * length, length / 2, smoke, 26, 0.7f, dice.Coin);
        if (age < 0.12f)
        {
            var bright = 1 - age / 0.12f;
            list.Glow(place + way * 1.1f * Size, 4.2f * Size, new Vector3(2.6f, 1.05f, 0.28f) * (bright * 0.55f));
            list.Glow(place + way * 0.9f * Size, 1.1f * Size, new Vector3(16, 8, 2.6f) * bright);
            list.Streak(place - way * 0.1f, place + way * dice.Between(2.8f, 3.8f) * Size, 0.42f * Size, new Vector3(26, 12, 3.5f) * bright);
            for (var i = 0; i < 5; i++)
            {
                var tongue = Vector3.Normalize(way + dice.Around * 0.5f) * dice.Between(1.3f, 2.5f) * Size;
                list.Streak(place, place + tongue, 0.22f * Size, new Vector3(16, 7, 1.8f) * bright);
            }
            list.Flashes.Add(new(place + way * 1.2f, 9 * Size, new Vector3(26, 12, 3.6f) * (bright * Size)));
            return;
        }
        for (var i = 0; i < 6; i++)
        {
            var spark = Vector3.Normalize(way + dice.Around * 0.3f);
            var at = place + spark * (2 + 7 * age) * Size;
            list.Streak(at, at + spark * 0.5f, 0.035f, new Vector3(9, 4, 1) * MathF.Max(0, 1 - age * 2));
        }
    }
}

/// <summary>A shell on its way, in the colour of its side, with its core white.</summary>
public sealed class Tracer : BillowSource
{
    public Color Color = Color.White;
    public float Size = 1;
    double shown;

    protected override void Shown() => shown = Clock.Time;

    public override void Fill(BillowList list)
    {
        var (head, way) = (Transform.Position, Transform.Forward);
        // It does not reach back behind the muzzle that it comes from.
        var length = MathF.Min(1, (float)(Clock.Time - shown) * 12);
        var color = Color.ToLinear();
        list.Streak(head - way * 1.9f * Size * length, head, 0.10f * Size, color * 16);
        list.Streak(head - way * 0.85f * Size * length, head, 0.05f * Size, new(30));
        list.Glow(head, 0.55f * Size, color * 2.2f);
        list.Streak(head - way * 9 * Size * length, head - way * 1.1f * Size * length, 0.07f * Size, new Vector3(0.32f, 0.33f, 0.34f), 0.25f);
    }
}

/// <summary>Flames that stand on a burning deck and light what is around.</summary>
public sealed class Flames : ParticleSystem
{
    public int Count = 10;

    protected override float Cycle => 1;
    protected override float Remains => 0.8f;

    protected override void Draw(BillowList list)
    {
        var place = Transform.Position;
        var strength = Math.Clamp(Age / 0.6f, 0, 1) * Fading;
        for (var i = 0; i < Count; i++)
        {
            // Each tongue lives for a moment, then another takes its place.
            var turn = Age * 1.6f + i / (float)Count;
            var (life, dice) = (turn - MathF.Floor(turn), new Dice(Seed + i * 977 + (int)MathF.Floor(turn) * 131));
            var at = place + new Vector3(dice.Between(-0.6f, 0.6f), dice.Between(0.3f, 0.8f) + life * 0.5f, dice.Between(-0.6f, 0.6f)) * Size;
            var fade = MathF.Sin(life * MathF.PI) * strength;
            var (wide, high, lean) = (Size * dice.Between(0.32f, 0.60f), Size * dice.Between(0.7f, 1.4f), dice.Between(-0.22f, 0.30f));
            var soot = new Vector4(0.05f, 0.045f, 0.045f, 0.8f * fade);
            list.Add(BillowBook.Explosion, 6 + life * 8, at, wide, high, lean, soot, dice.Between(1.1f, 2.3f), 0.3f, dice.Coin);
        }
        var flicker = (0.85f + 0.3f * Noise.Hills(Age * 5, Seed % 97, 0)) * strength;
        list.Glow(place + new Vector3(0, Size * 0.4f, 0), Size * 3, new Vector3(2.4f, 0.85f, 0.18f) * 0.45f * flicker);
        // By day a fire hardly shows on the water: it would look like rust.
        const float evening = 0.44f;
        var dusk = MathF.Min(1, (Stage.Scenery.Sea?.Weather.Exposure ?? evening) / evening);
        list.Flashes.Add(new(place + new Vector3(0, Size, 0), 6 * Size, new Vector3(14, 5.4f, 1.2f) * (flicker * dusk * dusk)));
    }
}

/// <summary>Smoke that rises and leans with the wind. Few solid billows, so that each keeps its own light and shade.</summary>
public sealed class Smoke : Emitter
{
    public Vector3 Color = new(0.036f, 0.036f, 0.037f);
    public float Opacity = 0.97f;
    /// <summary>Seconds that a billow lasts.</summary>
    public float Life = 7;
    public float Rise = 1.9f;
    /// <summary>How many come in a second.</summary>
    public float Density = 4;
    /// <summary>What a billow glows with when it leaves the fire.</summary>
    public float Heat;

    protected override float Rate => Density;
    protected override float Remains => Life;

    protected override void DrawPuff(BillowList list, in Puff puff, float age, Dice dice)
    {
        // Some last longer than others: the plume thins out instead of ending.
        var life = Life * dice.Between(0.7f, 1);
        if (age > life) return;
        var share = age / life;
        var at = puff.Place + new Vector3(0, Rise * (1 - MathF.Exp(-age * 0.30f)) / 0.30f, 0) + list.Wind * MathF.Pow(age, 1.35f) * 0.55f
            + dice.Around * new Vector3(1, 0.6f, 1) * Size * (0.10f + 0.62f * share);
        // A small ship at speed runs from under its smoke: the billows are wider and softer, or they would lie in a row like beads.
        var drawn = Noise.Step(3, 10, puff.Speed.Length() / Size);
        var radius = Size * (0.55f + 0.35f * drawn + 1.9f * MathF.Pow(share, 0.75f)) * dice.Between(0.75f, 1.2f);
        var young = Heat > 0 ? 1 : Noise.Step(0, 0.04f, share);
        // What drifts into the camera would only smear the picture.
        var clear = Noise.Step(6, 18, Vector3.Distance(at, list.Eye));
        var cover = young * (1 - Noise.Step(0.55f, 1, share)) * clear * Opacity * (1 - 0.45f * drawn);
        if (cover < 0.01f) return;
        var cooled = Heat > 0 ? MathF.Min(1, age * 1.1f) : 1;
        var old = dice.Between(20, 33) + 12 * drawn + share * 16;
        var turn = dice.Between(-0.7f, 0.7f) * (1 + 3 * drawn);
        var smoke = new Vector4(Color * (1 + 1.6f * share), cover);
        var frame = float.Lerp(7, old, cooled);
        list.Add(BillowBook.Explosion, frame, at, radius, radius, turn, smoke, Heat * (1 - cooled), MathF.Min(1, radius * 0.4f), dice.Coin);
    }
}
