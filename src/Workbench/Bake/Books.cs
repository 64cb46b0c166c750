/*
 * Grows four sets of pictures from density grids, with a local routine that adds matter and a Book
 * that records the result. The two fire effects feed matter into a Smoke for the first frames,
 * step it and record its Density and Heat. The water effect moves loose drops instead and gathers
 * them afresh into a grid for each frame, then blurs it and fades its foot before recording. Trees
 * are not simulated: a TreeWood fills one still grid for each kind. The splash and the trees draw
 * from fixed seeds, so adding or moving a random draw changes everything drawn after it.
 */
using System.Numerics;
using Tessarn.Engine.Ocean;
using static Tessarn.Engine.Graphics.Noise;

namespace Tessarn.Workbench.Bake;

/// <summary>The effects that are simulated once and played from pictures.</summary>
static class Books
{
    /// <summary>
    /// Must match the 8 by 8 pages that the three moving effects give their books.
    /// </summary>
    const int Frames = 64;

    /// <summary>A lumpy hot ball that is thrown outwards and rolls up into smoke.</summary>
    public static Book Explosion()
    {
        const int side = 112;
        var book = new Book(128, 128, 8, 8);
        var smoke = new Smoke(side) { Rise = 0.13f, Weight = 0.006f, Swirl = 0.75f, HeatLeft = 0.957f, SpeedLeft = 0.972f, DensityLeft = 0.9982f };
        var middle = new Vector3(side / 2f, side * 0.30f, side / 2f);
        for (var frame = 0; frame < Frames; frame++)
        {
            // Smoke moves ever more slowly: later frames take more steps.
            var steps = frame < 20 ? 1 : frame < 40 ? 2 : 3;
            for (var step = 0; step < steps; step++)
            {
                // Time counts in frames, so frame 20 with two steps visits 20 and 20.5. Altogether
                // the smoke takes 20 + 40 + 72 = 132 steps.
                var time = frame + step / (float)steps;
                // Early frames have one step each, so this runs at times 0 to 4. It comes before
                // the step so that the same step already carries the new smoke along.
                if (time < 5) Throw(time);
                smoke.Step();
            }
            book.Record(frame, new(smoke.Density, smoke.Heat, side, side, side, 0.34f, 0.19f, 0.30f));
        }
        return book;

        // Writes a ball that grows from radius 8 at time 0 to 20.8 at time 4. Cells keep the
        // larger of their old and new density and heat, so repeated throws do not pile up.
        void Throw(float time)
        {
            var radius = 8 + time * 3.2f;
            smoke.Everywhere((i, place) =>
            {
                var from = place - middle;
                // The small addition keeps the division by distance finite at the very middle.
                var distance = from.Length() + 1e-3f;
                // Spares the noise for far cells; the lumpy edge would need a lump above 0.92 to
                // reach this far.
                if (distance > radius * 2.2f) return;
                var way = from / distance;
                // Sampled by direction and not by place, so a whole ray from the middle shares one
                // lump and bulges as one.
                var lump = Rough(way.X * 2.3f + 7, way.Y * 2.3f + time * 0.05f, way.Z * 2.3f, 4);
                var edge = radius * (1 + lump * 1.3f);
                var share = Step(edge, edge * 0.6f, distance);
                if (share <= 0) return;
                var grain = Rough(place.X * 0.16f, place.Y * 0.16f + time * 0.3f, place.Z * 0.16f, 3);
                smoke.Density[i] = MathF.Max(smoke.Density[i], share * Math.Clamp(0.75f + 1.6f * grain, 0.1f, 1.4f));
                smoke.Heat[i] = MathF.Max(smoke.Heat[i], share * 1.75f * Math.Clamp(1 + lump - 3.2f * grain, 0.05f, 2));
                // Grows with distance, so the middle rests and the rim flies fastest. The base
                // falls from 4.6 at time 0 to 2.6 at time 4.
                var speed = (4.6f - time * 0.5f) * (1 + lump * 1.6f) * share * distance / radius;
                smoke.X[i] = float.Lerp(smoke.X[i], way.X * speed, share);
                // The lower half is thrown down at less than half speed, and the added 0.5 lifts
                // the whole ball.
                smoke.Y[i] = float.Lerp(smoke.Y[i], way.Y * speed * (from.Y < 0 ? 0.45f : 1) + 0.5f, share);
                smoke.Z[i] = float.Lerp(smoke.Z[i], way.Z * speed, share);
            });
        }
    }

    /// <summary>A jet from a barrel that points up.</summary>
    public static Book Blast()
    {
        const int side = 96, mouth = 16;
        var book = new Book(128, 128, 8, 8);
        var smoke = new Smoke(side) { Rise = 0.012f, HeatLeft = 0.905f, SpeedLeft = 0.968f, DensityLeft = 0.997f };
        for (var frame = 0; frame < Frames; frame++)
        {
            // Full swirl while the jet is young, then 0.45 at frame 16, fading to about 0.14 at
            // frame 36.
            smoke.Swirl = frame < 16 ? 1 : 0.45f * MathF.Exp((16 - frame) * 0.06f);
            var steps = frame is >= 14 and < 36 ? 1 : 2;
            for (var step = 0; step < steps; step++)
            {
                var time = frame + step / (float)steps;
                // These frames have two steps each, so the jet is fed nine times, at 0, 0.5 and on
                // to 4.
                if (time < 4.5f) Blow(time);
                smoke.Step();
            }
            book.Record(frame, new(smoke.Density, smoke.Heat, side, side, side, float.Lerp(0.30f, 0.10f, Step(4, 40, frame)), 0.17f, 0.30f));
        }
        return book;

        // Refills the cells below the mouth with a cone whose radius widens from 3.2 at the bottom
        // to 8.3 at height 15. The upward speed weakens from 8.2 to 3.8 over the nine calls,
        // before noise.
        void Blow(float time) => smoke.Everywhere((i, place) =>
        {
            if (place.Y >= mouth) return;
            var (x, z) = (place.X - side / 2f, place.Z - side / 2f);
            var distance = MathF.Sqrt(x * x + z * z);
            var radius = 3.2f + place.Y * 0.34f;
            var gust = Rough(place.X * 0.2f + 3, place.Y * 0.1f - time * 0.9f, place.Z * 0.2f, 3);
            // The second factor fades the jet in over the lowest layers.
            var share = Step(radius * (1 + gust), radius * 0.4f, distance) * Step(1, 4, place.Y);
            if (share <= 0) return;
            var grain = Rough(place.X * 0.35f + 3, place.Y * 0.25f - time * 2, place.Z * 0.35f, 3);
            smoke.Density[i] = MathF.Max(smoke.Density[i], share * Math.Clamp(0.6f + 2.6f * grain, 0.05f, 1.3f));
            smoke.Heat[i] = MathF.Max(smoke.Heat[i], share * 2.1f);
            smoke.Y[i] = float.Lerp(smoke.Y[i], (8.2f - time * 1.1f) * (1 + gust * 1.5f + grain * 0.8f), share);
            // Sideways speed is added to what is there, while upward speed is blended towards a
            // target. The 0.1 keeps the division finite on the axis.
            smoke.X[i] += share * x / (distance + 0.1f) * (0.7f + 4.5f * gust);
            smoke.Z[i] += share * z / (distance + 0.1f) * (0.7f + 4.5f * grain);
        });
    }

    /// <summary>Drops thrown up by a shell that falls into the sea: a tall column, a low crown, and mist that stays.</summary>
    public static Book Water()
    {
        const int width = 128, height = 192, drops = 900_000;
        // Chosen so that a drop launched at gravity * 35 would, without drag, climb 1.02 times the
        // height in 35 frames: about 0.32 a frame squared and 11.2 cells a frame.
        const float gravity = 2 * height * 1.02f / (35 * 35);
        var book = new Book(160, 240, 8, 8);
        var (places, speeds) = (new Vector3[drops], new Vector3[drops]);
        var (starts, weights, drags) = (new float[drops], new float[drops], new float[drops]);
        var random = new Random(5);
        for (var i = 0; i < drops; i++)
        {
            // The root spreads drops evenly over the disc: a draw of 0.25 gives 0.5, so a quarter
            // of them lie within half the radius.
            var (bearing, out_) = (random.NextSingle() * MathF.Tau, MathF.Sqrt(random.NextSingle()));
            var isCrown = i % 4 == 0;
            var (x, z) = (MathF.Cos(bearing), MathF.Sin(bearing));
            var sheet = Rough(x * 1.7f + 4, z * 1.7f, out_ * 1.3f + (isCrown ? 9 : 0), 3);
            var thread = Rough(x * 6 + 4, z * 6, out_ * 5, 2);
            // A share of the full launch speed. Climb goes with its square, so the cap of 0.97
            // peaks at 0.97 * 0.97 * 1.02 = 0.96 of the height and stays in the grid. The last
            // factor slows drops down to 0.3 of that, which fills the column from foot to top.
            var speed = gravity * 35 * (isCrown ? 0.36f + 0.45f * sheet : MathF.Min(0.97f, 0.78f - 0.40f * out_ * out_ + 0.50f * sheet + 0.60f * thread))
                * (1 - 0.70f * MathF.Pow(random.NextSingle(), 1.7f));
            // The angle from upright in radians; the crown leans out far more than the column.
            var tilt = isCrown ? 0.22f + 0.22f * random.NextSingle() + 0.1f * sheet : out_ * 0.13f + 0.07f * sheet + 0.12f * thread;
            speeds[i] = new Vector3(x * MathF.Sin(tilt), MathF.Cos(tilt), z * MathF.Sin(tilt)) * speed;
            places[i] = new(width / 2f + x * out_ * 5.4f, 1, width / 2f + z * out_ * 5.4f);
            // A product of two draws crowds the starts near 0, so most drops leave early and a few
            // trail behind.
            starts[i] = random.NextSingle() * random.NextSingle() * (isCrown ? 3 : 8);
            weights[i] = 0.4f + random.NextSingle();
            // Fine drops are slowed most.
            drags[i] = random.NextSingle() < 0.35f ? 0.035f + 0.05f * random.NextSingle() : 0.004f + 0.012f * random.NextSingle();
        }
        var (density, blurred) = (new float[width * height * width], new float[width * height * width]);
        for (var frame = 0; frame < Frames; frame++)
        {
            var now = frame;
            // Each part owns its own 56,250 drops, and Fly touches just the drop it is given, so
            // no lock is needed.
            Parallel.For(0, 16, part =>
            {
                for (var i = part * drops / 16; i < (part + 1) * drops / 16; i++) if (now >= starts[i]) Fly(i, now);
            });
            Array.Clear(density);
            // Stays on one thread because neighbouring drops add to the same cells.
            for (var i = 0; i < drops; i++) if (now >= starts[i]) Add(places[i], weights[i] * 0.0275f);
            // More rounds in later frames turn separate drops into soft mist.
            for (var round = frame < 6 ? 1 : frame < 20 ? 2 : frame < 36 ? 3 : 5; round > 0; round--) Blur();
            // Comes after the blur, which would otherwise carry density back down into the faded
            // foot.
            Sink();
            book.Record(frame, new(density, null, width, height, width, 0.9f, 0.24f, 0.42f));
        }
        return book;

        // Moves one drop by a frame in two halves, each with half the gravity, drag and way. Later
        // a drift of noise is added that grows until frame 30.
        void Fly(int i, int frame)
        {
            for (var half = 0; half < 2; half++)
            {
                speeds[i].Y -= gravity / 2;
                speeds[i] *= 1 - drags[i] / 2;
                places[i] += speeds[i] / 2;
            }
            if (frame <= 8) return;
            // Taking 0.02 a frame from a height scaled by 0.04 makes the noise itself rise by half
            // a cell a frame.
            var (x, y, z) = (places[i].X * 0.055f, places[i].Y * 0.04f - frame * 0.02f, places[i].Z * 0.055f);
            speeds[i] += new Vector3(Hills(x, y, z), 0.4f * Hills(x + 7, y, z), Hills(x, y + 5, z)) * (0.13f * Step(8, 30, frame));
        }

        // Shares one drop's weight among the eight cells around it, so that it glides between
        // cells without flicker. A drop outside the grid adds nothing but goes on flying.
        void Add(Vector3 at, float weight)
        {
            if (at.Y < 0 || at.X < 1 || at.X >= width - 2 || at.Y >= height - 2 || at.Z < 1 || at.Z >= width - 2) return;
            var (x, y, z) = ((int)at.X, (int)at.Y, (int)at.Z);
            var (u, v, w) = (at.X - x, at.Y - y, at.Z - z);
            for (var k = 0; k < 8; k++)
            {
                // The three bits of k choose a corner: 5 is right, not up, and far, and gets u *
                // (1 - v) * w. The eight shares add up to 1.
                var (right, up, far) = (k & 1, k >> 1 & 1, k >> 2);
                density[((z + far) * height + y + up) * width + x + right] +=
                    weight * (right == 0 ? 1 - u : u) * (up == 0 ? 1 - v : v) * (far == 0 ? 1 - w : w);
            }
        }

        // It rises out of the foam: a straight foot would float on the waves.
        void Sink() => Parallel.For(0, width, z =>
        {
            for (var x = 0; x < width; x++)
            {
                var depth = 16 + 16 * Hills(x * 0.09f, 3, z * 0.09f);
                // The factor is 0 at the bottom, an eighth half way up and nearly 1 at the top of
                // the foot.
                for (var y = 0; y < depth; y++) density[(z * height + y) * width + x] *= MathF.Pow(y / depth, 3);
            }
        });

        // Reads one grid and writes the other, so threads never see half-blurred neighbours, then
        // swaps the two. After a call density names a different array, so read it anew. The
        // outermost cells are skipped because they lack neighbours.
        void Blur()
        {
            const int row = width, layer = width * height;
            Parallel.For(1, width - 1, z =>
            {
                for (var y = 1; y < height - 1; y++)
                    for (var x = 1; x < width - 1; x++)
                    {
                        var i = z * layer + y * row + x;
                        // The weights, 0.4 and six times 0.1, add up to 1, so blurring spreads the
                        // water without making more of it.
                        blurred[i] = density[i] * 0.4f + 0.1f * (density[i - 1] + density[i + 1]
                            + density[i - row] + density[i + row] + density[i - layer] + density[i + layer]);
                    }
            });
            (density, blurred) = (blurred, density);
        }
    }

    /// <summary>All trees on one page, as <see cref="TreeBook"/> tells.</summary>
    public static Book Trees()
    {
        const int side = 128;
        var book = new Book(128, 128, TreeBook.Columns, TreeBook.Rows);
        for (var kind = 0; kind < TreeBook.Count; kind++)
        {
            // The kind serves as seed, as choice between palm and crown, and as page number. Land
            // plants trees by the same numbers.
            var wood = new TreeWood(side, kind);
            var isPalm = kind >= TreeBook.FirstPalm;
            if (isPalm) wood.GrowPalm();
            else wood.GrowCrown();
            book.Record(kind, new(wood.Density, null, side, side, side, Cover: 1.2f, Shade: isPalm ? 0.10f : 0.11f, Bounce: 0.30f));
        }
        return book;
    }
}

/// <summary>A tree made of stems and balls of leaves.</summary>
sealed class TreeWood(int side, int kind)
{
    /// <summary>
    /// Seeded by kind, so a kind looks the same in each bake and differs from its neighbours.
    /// </summary>
    readonly Random random = new(kind * 17 + 3);
    /// <summary>
    /// A cell lies at (z * side + y) * side + x, with y pointing up.
    /// </summary>
    public float[] Density { get; } = new float[side * side * side];

    /// <summary>
    /// A stem, one large ball of leaves and 7 to 11 smaller ones around it. Sizes and heights are
    /// in cells and do not follow side; just the middle does.
    /// </summary>
    public void GrowCrown()
    {
        var middle = side / 2f;
        Stem(new(middle, 0, middle), new(middle + Between(-4, 4), 46, middle), 3.2f, 2.2f);
        var balls = 7 + random.Next(5);
        var width = Between(24, 34);
        Leaves(new(middle, 66, middle), new(width, width * 0.8f * Between(0.8f, 1.15f), width));
        for (var i = 0; i < balls; i++)
        {
            var (bearing, away, size) = (Between(0, MathF.Tau), Between(12, 30), Between(11, 20));
            // Balls further out sit lower, by up to 10.5 cells at a distance of 30, which rounds
            // the crown into a dome.
            var place = new Vector3(middle + MathF.Cos(bearing) * away, Between(54, 94) - away * 0.35f, middle + MathF.Sin(bearing) * away);
            Leaves(place, new(size, size * Between(0.7f, 0.95f), size));
        }
    }

    public void GrowPalm()
    {
        const int joints = 10, fronds = 13, leaflets = 34;
        var (middle, lean) = (side / 2f, Between(-14, 14));
        // The lean grows with the square of t: half way up the trunk has moved by just a quarter
        // of it.
        Vector3 Trunk(float t) => new(middle + lean * t * t, 84 * t, middle);
        // Each joint starts 0.2 thicker than the one below ends (2.1, then 2.3), which leaves
        // rings on the trunk.
        for (var i = 0; i < joints; i++) Stem(Trunk(i / (float)joints), Trunk((i + 1f) / joints), 2.4f - i / (float)joints, 2.2f - (i + 1f) / joints);
        for (var i = 0; i < fronds; i++)
        {
            // Fronds stand 0.48 radians apart and stray by 0.2 at most, so neighbours never change
            // places.
            var bearing = MathF.Tau * i / fronds + Between(-0.2f, 0.2f);
            var (rise, length) = (Between(0.1f, 0.95f), Between(34, 44));
            var way = new Vector3(MathF.Cos(bearing), 0, MathF.Sin(bearing));
            var across = Vector3.Cross(way, Vector3.UnitY);
            for (var k = 0; k < leaflets; k++)
            {
                var t = k / (leaflets - 1f);
                // The frond first rises and then droops with the square of t; its tip ends about
                // 17 to 23 cells below the top of the trunk.
                var at = Trunk(1) + way * (length * t) + new Vector3(0, rise * 24 * t - 34 * t * t * (0.7f + 0.5f * rise), 0);
                // Leaflets are widest near the middle of the frond and almost vanish at its tip.
                var width = 7.5f * MathF.Sin(MathF.PI * MathF.Min(1, t * 0.9f + 0.08f));
                var hang = way * 2 - new Vector3(0, width * 0.55f, 0);
                Stem(at, at + across * width + hang, 0.75f, 0.45f);
                Stem(at, at - across * width + hang, 0.75f, 0.45f);
            }
        }
    }

    /// <summary>
    /// An ellipsoid with half axes of size, its surface shifted by noise. The box of 1.5 sizes
    /// leaves room for bulges; what would reach beyond it is cut off.
    /// </summary>
    void Leaves(Vector3 middle, Vector3 size) => Fill(middle - size * 1.5f, middle + size * 1.5f, place =>
    {
        var rough = Rough(place.X * 0.11f + kind * 9, place.Y * 0.11f, place.Z * 0.11f, 4)
            + Hills(place.X * 0.42f, place.Y * 0.42f, place.Z * 0.42f) * 0.45f;
        return Step(1.02f, 0.90f, ((place - middle) / size).Length() + rough * 0.9f) * 1.2f;
    });

    /// <summary>
    /// A row of overlapping balls, less than half a cell apart. The 2 extra steps keep the division
    /// valid even when both ends meet.
    /// </summary>
    void Stem(Vector3 from, Vector3 to, float thick, float thin)
    {
        var steps = (int)((to - from).Length() * 2) + 2;
        for (var i = 0; i <= steps; i++)
        {
            var (middle, radius) = (Vector3.Lerp(from, to, i / (float)steps), float.Lerp(thick, thin, i / (float)steps));
            Fill(middle - new Vector3(radius + 1), middle + new Vector3(radius + 1), place =>
                Step(radius + 0.7f, radius - 0.3f, (place - middle).Length()) * 1.5f);
        }
    }

    /// <summary>
    /// Clips the box to the grid, so shapes may stick out or lie wholly outside. A cell keeps its
    /// highest density, so overlaps do not add up and the order of shapes does not matter.
    /// </summary>
    void Fill(Vector3 low, Vector3 high, Func<Vector3, float> density)
    {
        (low, high) = (Vector3.Max(low, Vector3.Zero), Vector3.Min(high, new(side - 1)));
        for (var z = (int)low.Z; z <= high.Z; z++)
            for (var y = (int)low.Y; y <= high.Y; y++)
                for (var x = (int)low.X; x <= high.X; x++)
                {
                    ref var cell = ref Density[(z * side + y) * side + x];
                    cell = MathF.Max(cell, density(new(x, y, z)));
                }
    }

    float Between(float low, float high) => low + (high - low) * random.NextSingle();
}
