namespace Tessarn.Workbench.Bake;

/// <summary>
/// Frames of a cloud, each with the light that reaches it from six sides, how much it covers and how hot it is: under any
/// sun the game lights one sprite as a whole cloud. Two pictures hold the eight values of a point.
/// </summary>
sealed class Book(int frameWidth, int frameHeight, int columns, int rows)
{
    readonly byte[] first = new byte[frameWidth * columns * frameHeight * rows * 4], second = new byte[frameWidth * columns * frameHeight * rows * 4];

    /// <summary>What the light of one frame has to pass; looked at along +z.</summary>
    /// <param name="Density">Row by row, layer by layer; y is up.</param>
    /// <param name="Cover">How much a full cell hides.</param>
    /// <param name="Shade">How much a full cell takes from the light behind it.</param>
    /// <param name="Bounce">The share of light that finds its way around.</param>
    public readonly record struct Cloud(float[] Density, float[]? Heat, int Width, int Height, int Depth, float Cover, float Shade, float Bounce);

    public void Record(int frame, Cloud cloud)
    {
        var light = LightFromSixSides(cloud);
        var seen = Look(cloud, light);
        Keep(frame, cloud, seen);
    }

    /// <summary>Right, left, top, bottom, front, back.</summary>
    static float[][] LightFromSixSides(Cloud cloud)
    {
        var (density, width, height, depth) = (cloud.Density, cloud.Width, cloud.Height, cloud.Depth);
        var (row, layer) = (width, width * height);
        var light = new float[6][];
        for (var side = 0; side < 6; side++) light[side] = new float[density.Length];
        Parallel.For(0, depth, z =>
        {
            for (var y = 0; y < height; y++)
            {
                Pass(light[0], z * layer + y * row + width - 1, -1, width);
                Pass(light[1], z * layer + y * row, 1, width);
            }
            for (var x = 0; x < width; x++)
            {
                Pass(light[2], z * layer + (height - 1) * row + x, -row, height);
                Pass(light[3], z * layer + x, row, height);
            }
        });
        Parallel.For(0, height, y =>
        {
            for (var x = 0; x < width; x++)
            {
                Pass(light[4], y * row + x, layer, depth);
                Pass(light[5], (depth - 1) * layer + y * row + x, -layer, depth);
            }
        });
        return light;

        void Pass(float[] to, int from, int step, int count)
        {
            for (var (i, at, passed) = (0, from, 0f); i < count; i++, at += step)
            {
                passed += density[at] / 2;
                to[at] = MathF.Exp(-passed * cloud.Shade) * (1 - cloud.Bounce) + MathF.Exp(-passed * cloud.Shade * 0.22f) * cloud.Bounce;
                passed += density[at] / 2;
            }
        }
    }

    /// <summary>For each column of cells: six lights, heat, cover.</summary>
    static float[] Look(Cloud cloud, float[][] light)
    {
        var seen = new float[cloud.Width * cloud.Height * 8];
        Parallel.For(0, cloud.Height, y =>
        {
            for (var x = 0; x < cloud.Width; x++)
            {
                var to = seen.AsSpan((y * cloud.Width + x) * 8, 8);
                var open = 1f;
                for (var z = 0; z < cloud.Depth && open > 0.003f; z++)
                {
                    var i = (z * cloud.Height + y) * cloud.Width + x;
                    var heat = cloud.Heat?[i] ?? 0;
                    var density = MathF.Max(cloud.Density[i] - 0.012f, 0);
                    if (density <= 0 && heat < 0.05f) continue;
                    var cover = 1 - MathF.Exp(-density * cloud.Cover);
                    for (var side = 0; side < 6; side++) to[side] += open * cover * light[side][i];
                    to[6] += open * heat * heat * 0.06f;
                    open *= 1 - cover;
                }
                to[7] = 1 - open;
            }
        });
        return seen;
    }

    void Keep(int frame, Cloud cloud, float[] seen)
    {
        var (left, top) = (frame % columns * frameWidth, frame / columns * frameHeight);
        var scale = MathF.Max((float)cloud.Width / frameWidth, (float)cloud.Height / frameHeight);
        Parallel.For(0, frameHeight, j =>
        {
            Span<float> value = stackalloc float[8];
            for (var i = 0; i < frameWidth; i++)
            {
                var x = (i + 0.5f - frameWidth / 2f) * scale + cloud.Width / 2f - 0.5f;
                var y = cloud.Height - (j + 0.5f) * scale - 0.5f;
                if (x < 0 || y < 0 || x >= cloud.Width - 1 || y >= cloud.Height - 1) continue;
                var (column, line) = ((int)x, (int)y);
                var at = (line * cloud.Width + column) * 8;
                for (var k = 0; k < 8; k++)
                    value[k] = float.Lerp(
                        float.Lerp(seen[at + k], seen[at + 8 + k], x - column),
                        float.Lerp(seen[at + cloud.Width * 8 + k], seen[at + cloud.Width * 8 + 8 + k], x - column), y - line);
                // What touches the edge of its box fades, or the sprite would show its frame.
                var edge = Math.Clamp(MathF.Min(MathF.Min(x, cloud.Width - 1 - x), MathF.Min(y + 4, cloud.Height - 1 - y)) / 4, 0, 1);
                var whole = value[7] > 1e-4f ? 1 / value[7] : 0;
                var to = ((top + j) * frameWidth * columns + left + i) * 4;
                for (var k = 0; k < 3; k++)
                {
                    first[to + k] = Byte(value[k] * whole);
                    second[to + k] = Byte(value[k + 3] * whole);
                }
                first[to + 3] = Byte(value[7] * edge);
                second[to + 3] = Byte(MathF.Sqrt(MathF.Max(value[6] * edge, 0)));
            }
        });

        static byte Byte(float value) => (byte)(Math.Clamp(value, 0, 1) * 255 + 0.5f);
    }

    public void Save(string path)
    {
        Pictures.SavePng(path + "-1.png", frameWidth * columns, frameHeight * rows, first);
        Pictures.SavePng(path + "-2.png", frameWidth * columns, frameHeight * rows, second);
    }
}
