/*
 * Computes three pictures from noise and wave sums and stores them as PNG. Foam and ShipWaves
 * first fill whole arrays, because a pixel there needs the rank among all others or the heights of
 * its neighbours; Grain works each pixel out alone. All end in Save, which calls the given
 * function from several threads and clamps each channel to 0 to 1, so the functions may only read
 * what they share and may overshoot.
 */
using System.Numerics;
using Tessarn.Engine.Ocean;
using static Tessarn.Engine.Graphics.Noise;

namespace Tessarn.Workbench.Bake;

/// <summary>Patterns that surfaces are made of.</summary>
static class Textures
{
    /// <summary>
    /// Red is a net of bubbles: where it is above 1 − x, just the share x of the water is covered. Green is its grain.
    /// </summary>
    public static void Foam(string file)
    {
        const int side = 512;
        var (net, grain) = (new float[side * side], new float[side * side]);
        Parallel.For(0, side, row =>
        {
            for (var column = 0; column < side; column++)
            {
                var (x, y) = ((float)column / side, (float)row / side);
                var (u, v) = (x + 0.030f * Hills(x * 8, y * 8, 1.5f, 8), y + 0.030f * Hills(x * 8, y * 8, 7.5f, 8));
                // Depends only on the gap between the two figures that Points gives, with width as
                // the gap over which it changes.
                float Border(int cells, int seed, float width)
                {
                    var (first, second) = Points(u * cells, v * cells, cells, seed);
                    return 1 - Step(0, width, second - first);
                }
                var fine = Border(47, 3, 0.5f);
                var at = row * side + column;
                // Only the order of these sums counts, since ranks replace them below. The weights
                // decide how the patterns mix; scaling all of them alike would leave red as it is.
                net[at] = Border(9, 1, 0.42f) * 0.20f + Border(21, 2, 0.45f) * 0.34f + fine * 0.26f + (0.5f + 0.75f * Rough(x * 5, y * 5, 3, 4, 5)) * 0.42f;
                grain[at] = 0.5f + 0.8f * Rough(x * 24, y * 24, 5, 3, 24) + 0.25f * (fine - 0.5f);
            }
        });
        // A sorted copy turns each value into its rank, while net keeps the places. Rank 196608 of
        // 262144 becomes 0.75, and a quarter of the pixels lie above it, which is the share the
        // summary promises. The search always finds its value, as the copy holds them all.
        var sorted = (float[])net.Clone();
        Array.Sort(sorted);
        Save(file, side, side, (x, y) => new(Array.BinarySearch(sorted, net[y * side + x]) / (float)(side * side), grain[y * side + x], 0, 1));
    }

    /// <summary>What 24 metres of a ship look like close by: steel plates, deck planks, dirt that runs down, blotches.</summary>
    public static void Grain(string file)
    {
        const int side = 1024;
        const float metres = 24;
        Save(file, side, side, (column, row) =>
        {
            // The middle of the pixel in metres; one pixel is about 2.3 cm.
            var (x, y) = ((column + 0.5f) / side * metres, (row + 0.5f) / side * metres);
            return new(Plates(x, y), Planks(x, y), Streaks(x, y), 0.5f + 0.85f * Rough(x / metres * 6, y / metres * 6, 12, 6, 6));
        });

        static float Plates(float x, float y)
        {
            var line = (int)(y / 2);
            // Every second row is shifted by half a plate, 3 m. Its last plate then has number 4,
            // which % 4 below turns into 0, so the halves at the left and right edges get the same
            // shade.
            var along = x / 6 + line % 2 * 0.5f;
            var (u, v) = (Part(along) * 6, Part(y / 2) * 2);
            var seam = MathF.Min(MathF.Min(u, 6 - u), MathF.Min(v, 2 - v));
            var shade = 0.5f + (Cell((int)along % 4, line, 1) - 0.5f) * 0.30f + 0.12f * Rough(x / metres * 10, y / metres * 10, 1.5f, 4, 10);
            // Dark within 5 cm of a plate's edge, a bright rim up to 11 cm, plain beyond.
            return shade * (seam < 0.05f ? 0.62f : seam < 0.11f ? 1.18f : 1);
        }

        static float Planks(float x, float y)
        {
            const float width = 0.3f, length = 6;
            var plank = (int)(x / width);
            // Each plank has its own shift, so the joints don't line up. Four lengths of 6 m fill
            // the 24 m, hence the % 4 below: a length cut by the picture's edge goes on with the
            // same shade.
            var along = (y + Cell(plank, 5) * 7) / length;
            var shade = 0.5f + (Cell(plank, (int)along % 4, 9) - 0.5f) * 0.55f + 0.10f * Rough(x / metres * 60, y / metres * 6, 4.5f, 3, 6);
            // The gap takes 0.14 of 0.3 m, about 4 cm, and the joint 7 cm. Where they cross, both
            // factors apply: 0.33.
            return shade * (Part(x / width) < 0.14f ? 0.55f : 1) * (Part(along) * length < 0.07f ? 0.6f : 1);
        }

        static float Streaks(float x, float y)
        {
            var dirt = 0f;
            for (var size = 0; size < 3; size++)
            {
                // 24, 48 and 96 columns, so the streaks get narrower with each round.
                var across = x / metres * (24 << size);
                var column = (int)across;
                if (Cell(column, size, 23) <= 0.45f) continue;
                var length = 0.2f + 0.5f * Cell(column, size, 22);
                // Grows as y falls from the streak's start, and Part lets it run on over the
                // picture's edge. With a start of 0.5, y at 0.4 of the height and a length of 0.4,
                // down is 0.1 and the strength 0.75, squared 0.56.
                var down = Part(Cell(column, size, 21) - y / metres);
                if (down >= length) continue;
                var strength = 1 - down / length;
                dirt += strength * strength * Step(0, 0.7f, 1 - MathF.Abs(Part(across) - 0.5f) * 2) * (size == 0 ? 0.55f : 0.6f);
            }
            return 1 - Math.Clamp(dirt * 0.9f, 0, 1) + 0.20f * Rough(x / metres * 32, y / metres * 4, 8, 3, 4);
        }
    }

    /// <summary>
    /// The waves that a hull draws behind it, seen from above, measured in its lengths. Red and green are the slopes around the
    /// middle, blue is the height, opacity the crests that break.
    /// </summary>
    public static void ShipWaves(string file)
    {
        const int width = 256, height = 1024, count = 900;
        const float wide = Wash.WavesAside, far = Wash.WavesAft, stern = 0.95f;
        var (angles, numbers, strengths) = (new float[count], new float[count], new float[count]);
        for (var i = 0; i < count; i++)
        {
            // Ends at about 88.7 degrees, since the secant grows without bound towards 90.
            angles[i] = MathF.PI / 2 * 0.985f * ((i + 0.5f) / count);
            var secant = 1 / MathF.Cos(angles[i]);
            // Waves that run more aslant are shorter: 2π / 9.1 is 0.69 hull lengths straight aft,
            // and a quarter of that at 60 degrees. The exponential below removes those too fine
            // for the picture: at 80 degrees the number is about 302 and the factor about 1e-8.
            numbers[i] = 9.1f * secant * secant;
            strengths[i] = MathF.Pow(secant, 1.6f) * MathF.Exp(-numbers[i] * numbers[i] * 0.0002f);
        }
        var surface = new float[width * height];
        Parallel.For(0, height, row =>
        {
            var aft = (row + 0.5f) / height * far;
            for (var column = 0; column < width; column++)
            {
                var aside = (column + 0.5f) / width * wide;
                var sum = 0f;
                for (var i = 0; i < count; i++)
                {
                    var (sin, cos) = MathF.SinCos(angles[i]);
                    // Adding each wave and its mirror image makes both sides of the wake alike, so
                    // the picture needs only one half, from the middle outwards.
                    foreach (var side in (ReadOnlySpan<float>)[-aside, aside])
                    {
                        sum += strengths[i] * MathF.Sin(numbers[i] * (aft * cos + side * sin) + 0.4f);
                        // The stern sends out a second, weaker set with the opposite sign, felt
                        // only behind it.
                        if (aft > stern) sum -= 0.55f * strengths[i] * MathF.Sin(numbers[i] * ((aft - stern) * cos + side * sin));
                    }
                }
                var inside = Step(0.44f, 0.33f, aside / MathF.Max(aft, 0.02f)) * Step(0, 0.12f, aft);
                surface[row * width + column] = sum / count * inside / (1 + 0.22f * MathF.Sqrt(aside * aside + aft * aft));
            }
        });
        Save(file, width, height, (x, y) =>
        {
            // Repeats the edge pixels. At the middle line this is exact, because the column left
            // of 0 would mirror column 0.
            float At(int column, int row) => surface[Math.Clamp(row, 0, height - 1) * width + Math.Clamp(column, 0, width - 1)];
            // The difference spans two pixels, so it is divided by their size in hull lengths to
            // become a slope.
            var slope = new Vector2((At(x + 1, y) - At(x - 1, y)) * width / (2 * wide), (At(x, y + 1) - At(x, y - 1)) * height / (2 * far)) * 0.045f;
            var crest = Step(0.25f, 0.9f, At(x, y)) * Step(0.30f, 0.5f, slope.Length() * 3);
            // Flat water is 0.5 in the first three channels; blue holds heights from −2 to 2.
            return new(slope.X + 0.5f, slope.Y + 0.5f, At(x, y) / 4 + 0.5f, crest);
        });
    }

    /// <summary>
    /// Also right below zero, where a cast would not be: −0.25 gives 0.75.
    /// </summary>
    static float Part(float value) => value - MathF.Floor(value);

    static unsafe void Save(string file, int width, int height, Func<int, int, Vector4> color)
    {
        var pixels = new byte[width * height * 4];
        Parallel.For(0, height, y =>
        {
            for (var x = 0; x < width; x++)
            {
                var value = color(x, y);
                for (var i = 0; i < 4; i++) pixels[(y * width + x) * 4 + i] = (byte)(Math.Clamp(value[i], 0, 1) * 255 + 0.5f);
            }
        });
        Pictures.SavePng(file, width, height, pixels);
    }
}
