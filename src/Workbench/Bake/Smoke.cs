/*
 * Simulates gas on a cubic grid, one Step at a time. A step adds forces to the speeds X, Y and Z,
 * makes the flow free of divergence in Balance, and only then carries density, heat and the speeds
 * themselves along with it. Fields are flat arrays in which a cell lies at x + y * row + z *
 * layer. The passes share the spare arrays as scratch space and swap them with the fields, so
 * their order in Step matters.
 */
using System.Numerics;

namespace Tessarn.Workbench.Bake;

/// <summary>A box of gas that is pushed, rises with its heat, swirls and cools. Lengths are cells, times are steps.</summary>
sealed class Smoke
{
    const int PressureRounds = 24;

    readonly int side, row, layer;
    /// <summary>
    /// Spread holds how much more leaves a cell than enters it, spin the strength of its whirl. The
    /// outermost cells of both are never written and stay zero.
    /// </summary>
    readonly float[] pressure, spread, spin, carriedOn, carriedBack;
    /// <summary>
    /// Nothing in here outlives the pass that wrote it. Step trades these arrays for the fields, so
    /// an array taken from X or Density before a step may be scratch space after it.
    /// </summary>
    readonly float[][] spare;

    public Smoke(int side)
    {
        (this.side, row, layer) = (side, side, side * side);
        // Thirteen arrays of this size are made, 52 bytes for each cell: a side of 128 takes about
        // 109 MB.
        var count = side * side * side;
        float[] Cells() => new float[count];
        (X, Y, Z, Density, Heat) = (Cells(), Cells(), Cells(), Cells(), Cells());
        (pressure, spread, spin, carriedOn, carriedBack) = (Cells(), Cells(), Cells(), Cells(), Cells());
        spare = [Cells(), Cells(), Cells()];
    }

    public float[] X { get; private set; }
    public float[] Y { get; private set; }
    public float[] Z { get; private set; }
    public float[] Density { get; private set; }
    public float[] Heat { get; private set; }

    public float Rise, Weight, Swirl;
    /// <summary>What is left of each after a step.</summary>
    public float HeatLeft = 1, SpeedLeft = 1, DensityLeft = 1;

    public void Step()
    {
        for (var i = 0; i < Y.Length; i++) Y[i] += Rise * Heat[i] - Weight * Density[i];
        if (Swirl > 0) KeepSwirling();
        Balance();
        Density = CarrySharply(Density, DensityLeft);
        Heat = CarrySharply(Heat, HeatLeft);
        // All three speeds are carried by the old ones and swapped afterwards. Swapping x at once
        // would move y and z with a flow that is already half new.
        var (x, y, z) = (X, Y, Z);
        Carry(x, spare[0], 1, SpeedLeft);
        Carry(y, spare[1], 1, SpeedLeft);
        Carry(z, spare[2], 1, SpeedLeft);
        (X, Y, Z, spare[0], spare[1], spare[2]) = (spare[0], spare[1], spare[2], x, y, z);
    }

    /// <summary>Gives back the small whirls that coarse cells swallow.</summary>
    void KeepSwirling()
    {
        Inside(1, i => spin[i] = SpinAt(i).Length());
        // The pushes go to spare first, because SpinAt reads the speeds of neighbours that other
        // threads may be working on. The margin is 2 since the neighbours' spin is known only from
        // margin 1 on.
        Inside(2, i =>
        {
            if (spin[i] < 1e-4f) return;
            var towards = new Vector3(spin[i + 1] - spin[i - 1], spin[i + row] - spin[i - row], spin[i + layer] - spin[i - layer]);
            // Points across the way to stronger spin, so the push turns the whirl further. The
            // small number keeps the division finite where spin is even.
            var push = Vector3.Cross(towards / (towards.Length() + 1e-4f), SpinAt(i)) * Swirl;
            (spare[0][i], spare[1][i], spare[2][i]) = (push.X, push.Y, push.Z);
        });
        Inside(2, i =>
        {
            // Must be the same test as above: cells skipped there still have old values in spare.
            if (spin[i] < 1e-4f) return;
            X[i] += spare[0][i];
            Y[i] += spare[1][i];
            Z[i] += spare[2][i];
        });
    }

    /// <summary>
    /// The curl of the speeds, from the differences between the neighbours on both sides. It needs
    /// a margin of at least 1.
    /// </summary>
    Vector3 SpinAt(int i) => new Vector3(
        Z[i + row] - Z[i - row] - Y[i + layer] + Y[i - layer],
        X[i + layer] - X[i - layer] - Z[i + 1] + Z[i - 1],
        Y[i + 1] - Y[i - 1] - X[i + row] + X[i - row]) / 2;

    /// <summary>Gas can't pile up: pressure pushes it on until as much leaves a cell as enters.</summary>
    void Balance()
    {
        Array.Clear(pressure);
        Inside(1, i => spread[i] = (X[i + 1] - X[i - 1] + Y[i + row] - Y[i - row] + Z[i + layer] - Z[i - layer]) / 2);
        // Both arrays start at zero and their edges are never written, so the pressure outside the
        // inner cells stays zero in every round.
        var (now, next) = (pressure, spare[0]);
        Array.Clear(next);
        for (var round = 0; round < PressureRounds; round++)
        {
            // Each round reads one array and writes the other, so the threads never see
            // half-finished pressure. After the swap, now holds the latest.
            var (from, to) = (now, next);
            Parallel.For(1, side - 1, z =>
            {
                var width = Vector<float>.Count;
                var sixth = new Vector<float>(1 / 6f);
                for (var y = 1; y < side - 1; y++)
                {
                    var i = z * layer + y * row + 1;
                    var end = i + side - 2;
                    // Takes as many cells at once as the processor can, and the loop below does
                    // the rest. With a side of 64 and 8 floats, 62 inner cells make 7 vectors and
                    // 6 single cells.
                    for (; i + width <= end; i += width)
                        ((new Vector<float>(from, i - 1) + new Vector<float>(from, i + 1) + new Vector<float>(from, i - row) + new Vector<float>(from, i + row)
                            + new Vector<float>(from, i - layer) + new Vector<float>(from, i + layer) - new Vector<float>(spread, i)) * sixth).CopyTo(to, i);
                    for (; i < end; i++)
                        to[i] = (from[i - 1] + from[i + 1] + from[i - row] + from[i + row] + from[i - layer] + from[i + layer] - spread[i]) / 6;
                }
            });
            (now, next) = (next, now);
        }
        Inside(1, i =>
        {
            X[i] -= (now[i + 1] - now[i - 1]) / 2;
            Y[i] -= (now[i + row] - now[i - row]) / 2;
            Z[i] -= (now[i + layer] - now[i - layer]) / 2;
        });
    }

    /// <summary>Moves a field with the gas, forth and back, and adds what the way there and back has lost.</summary>
    float[] CarrySharply(float[] field, float left)
    {
        Carry(field, carriedOn, 1, 1);
        // What comes back from the round trip differs from the field by about twice the loss of
        // one way. With 1.0 before, 0.8 back and 0.5 carried on, the result is 0.5 + 0.1 = 0.6.
        Carry(carriedOn, carriedBack, -1, 1);
        var result = spare[2];
        Everywhere((i, place) =>
        {
            var from = Vector3.Clamp(place - new Vector3(X[i], Y[i], Z[i]), Vector3.Zero, new(side - 1.001f));
            var corner = (int)from.Z * layer + (int)from.Y * row + (int)from.X;
            var (low, high) = (float.MaxValue, float.MinValue);
            // The bits of k choose the corner: 5 is one cell on in x and in z. Staying within the
            // eight values keeps the correction from making new peaks or negative density.
            for (var k = 0; k < 8; k++)
            {
                var value = field[corner + (k & 1) + (k >> 1 & 1) * row + (k >> 2) * layer];
                (low, high) = (MathF.Min(low, value), MathF.Max(high, value));
            }
            result[i] = left * Math.Clamp(carriedOn[i] + (field[i] - carriedBack[i]) / 2, low, high);
        });
        spare[2] = field;
        return result;
    }

    /// <summary>
    /// Looks back to where the gas came from, using the speed half way there. At an even speed of
    /// 2, cell 10 asks at 9 and takes the value from 8. The target must be neither the field nor a
    /// speed, as both are read meanwhile.
    /// </summary>
    void Carry(float[] field, float[] to, float time, float left) => Everywhere((i, place) =>
    {
        var half = place - new Vector3(X[i], Y[i], Z[i]) * (time / 2);
        to[i] = left * At(field, place - new Vector3(At(X, half), At(Y, half), At(Z, half)) * time);
    });

    float At(float[] field, Vector3 place)
    {
        // Stops just short of the last cell, so that the neighbour one further on exists: with a
        // side of 64, x ends at 62.999 and reads cells 62 and 63.
        place = Vector3.Clamp(place, Vector3.Zero, new(side - 1.001f));
        var (x, y, z) = ((int)place.X, (int)place.Y, (int)place.Z);
        var (u, v, w) = (place.X - x, place.Y - y, place.Z - z);
        var i = z * layer + y * row + x;
        var near = float.Lerp(float.Lerp(field[i], field[i + 1], u), float.Lerp(field[i + row], field[i + row + 1], u), v);
        i += layer;
        return float.Lerp(near, float.Lerp(float.Lerp(field[i], field[i + 1], u), float.Lerp(field[i + row], field[i + row + 1], u), v), w);
    }

    /// <summary>
    /// Layers run on several threads, so work should write only to its own cell and read nothing
    /// that the same pass writes elsewhere.
    /// </summary>
    void Inside(int margin, Action<int> work) => Parallel.For(margin, side - margin, z =>
    {
        for (var y = margin; y < side - margin; y++)
            for (var x = margin; x < side - margin; x++) work(z * layer + y * row + x);
    });

    public void Everywhere(Action<int, Vector3> work) => Parallel.For(0, side, z =>
    {
        for (var y = 0; y < side; y++)
            for (var x = 0; x < side; x++) work(z * layer + y * row + x, new(x, y, z));
    });
}
