/*
 * Works out the colour of the sky in one direction at a time. The constructor prepares what
 * depends only on the weather and its sun: a table of sunlight dimmed by air, then the glow and
 * the colours that light the clouds. Look takes the clear air from Clear, lays Veil over it and
 * lets Clouds march through the cloud layer, where Density tells how thick the cloud is and Lit
 * how bright. Nothing here is written after construction, so directions can be asked for in any
 * order.
 */
using System.Globalization;
using System.Numerics;
using Tessarn.Engine.Graphics;
using Tessarn.Engine.Ocean;

namespace Tessarn.Workbench.Bake;

/// <summary>
/// Paints the sky of a weather: light scattered by air and dust, high veils, and clouds that are marched through ray by ray.
/// Distances are kilometres.
/// </summary>
sealed class SkyMaker
{
    const float CloudFloor = 1.1f, CloudRoof = 2.7f;
    /// <summary>
    /// Loss per kilometre at density 1: 50 m of such cloud let exp(-1.7), about 18 % of the light,
    /// through.
    /// </summary>
    const float CloudLoss = 34;
    const float Eye = 0.05f;

    /// <summary>
    /// Filled once and shared by all weathers. Balls raise the floor under the hills: balls of 0.75
    /// give a cut of 0.4, and hills of 0.5 then make (0.4 + 0.5 × 0.6) × 0.95 = 0.665.
    /// </summary>
    static readonly Volume shapes = Volume.Fill(128, static p =>
    {
        var hills = Noise.Rough(p.X * 4, p.Y * 4, p.Z * 4, 5, 4) * 0.9f + 0.5f;
        var balls = (1 - Noise.Points(p.X * 4, p.Y * 4, p.Z * 4, 4).First) * 0.6f
            + (1 - Noise.Points(p.X * 8, p.Y * 8, p.Z * 8, 8, 5).First) * 0.27f
            + (1 - Noise.Points(p.X * 16, p.Y * 16, p.Z * 16, 16, 9).First) * 0.13f;
        var cut = balls - 0.35f;
        return Math.Clamp((cut + hills * (1 - cut)) * 0.95f, 0, 1);
    });
    static readonly Volume lumps = Volume.Fill(64, static p =>
        (1 - Noise.Points(p.X * 4, p.Y * 4, p.Z * 4, 4, 11).First) * 0.55f
        + (1 - Noise.Points(p.X * 8, p.Y * 8, p.Z * 8, 8, 12).First) * 0.3f
        + (1 - Noise.Points(p.X * 16, p.Y * 16, p.Z * 16, 16, 13).First) * 0.15f);

    readonly Weather weather;
    readonly Air air;
    readonly Vector3 sun, evenGlow, sunOnClouds, above, below;
    /// <summary>
    /// 64 rows of height by 256 columns of the sine of the sun's height; SunThrough reads it and
    /// must mirror the constructor's spacing.
    /// </summary>
    readonly Vector3[] sunThrough = new Vector3[64 * 256];
    readonly Vector2 place;

    /// <summary>
    /// The order matters: Clear reads the table and evenGlow, so both must be ready before zenith
    /// and horizon are asked for.
    /// </summary>
    public SkyMaker(Weather weather)
    {
        (this.weather, air, sun) = (weather, new(weather.Haze), weather.SunDirection);
        place = new(weather.Clouds * 0.37f, weather.Clouds * 0.61f);
        for (var i = 0; i < sunThrough.Length; i++)
        {
            // Whole division gives the row. Squaring the height below puts more rows near the
            // ground, where air is densest; columns run from -0.2 to 1.
            var height = i / 256 / 63f;
            sunThrough[i] = air.Through(60 * height * height, i % 256 / 255f * 1.2f - 0.2f);
        }
        // Light that was scattered more than once comes from all sides alike: without it the horizon turns khaki.
        evenGlow = air.Through(2, MathF.Max(sun.Y, 0) + 0.05f) * new Vector3(0.92f, 1.15f, 1.52f) * Noise.Step(-0.12f, 0.45f, sun.Y + 0.1f)
            + new Vector3(0.02f, 0.03f, 0.05f);
        sunOnClouds = air.Through(CloudFloor + 0.5f, sun.Y) * Air.Sun;
        var zenith = Clear(Vector3.Normalize(new(0.1f, 1, 0.1f)));
        // Taken on the side away from the sun, so that its glare doesn't colour the shaded parts
        // of clouds.
        var horizon = Clear(Vector3.Normalize(new(-sun.X, 0.12f, -sun.Z)));
        above = zenith * 0.75f + horizon * 0.25f;
        below = (horizon * 0.35f + zenith * 0.18f) * new Vector3(0.9f, 0.97f, 1);
    }

    /// <summary>What of a weather its sky is made of: all that stands in this class behind <c>weather</c>.</summary>
    public static string SourceOf(Weather weather) => string.Create(CultureInfo.InvariantCulture,
        $"sun {weather.SunHeight} {weather.SunBearing}, haze {weather.Haze}, clouds {weather.Clouds} {weather.Cover}, veil {weather.Veil}");

    /// <summary>What comes from a direction.</summary>
    /// <param name="offset">From 0 to 1: where the march begins, so that neighbours don't show the same steps.</param>
    public Vector3 Look(Vector3 direction, float offset)
    {
        // Each layer covers the one before. The veil's strength only begins to rise at 0.02, so
        // its limit leaves no seam.
        var sky = Clear(direction);
        if (direction.Y > 0.02f) sky = Veil(direction, sky);
        return direction.Y > 0 ? Clouds(direction, sky, offset) : sky;
    }

    /// <summary>
    /// Adds up light along the ray to a height of 60 km. The direction must have length 1, as its
    /// product with the sun is used as a cosine.
    /// </summary>
    Vector3 Clear(Vector3 direction)
    {
        const int steps = 28;
        // Directions below the horizon are marched as if just above it, so the ray still leaves
        // the air.
        var up = MathF.Max(direction.Y, 0.0005f);
        var way = Air.WayTo(Eye, up, 60);
        var towardsSun = Vector3.Dot(direction, sun);
        var gasShare = 3 / (16 * MathF.PI) * (1 + towardsSun * towardsSun);
        const float g = 0.78f;
        // Dust throws light strongly forwards: about 530 times as much straight towards the sun as
        // straight away from it.
        var dustShare = 3 / (8 * MathF.PI) * (1 - g * g) * (1 + towardsSun * towardsSun) / ((2 + g * g) * MathF.Pow(1 + g * g - 2 * g * towardsSun, 1.5f));
        var (light, loss, from) = (Vector3.Zero, Vector3.Zero, 0f);
        for (var i = 1; i <= steps; i++)
        {
            // Finer near the eye, where most happens.
            var to = way * i * i / (steps * steps);
            // Samples the middle of each step. The first step is 1/784 of the way, the last
            // 55/784.
            var (at, step) = ((from + to) / 2, to - from);
            from = to;
            var height = Air.HeightAfter(Eye, up, at);
            var here = air.Loss(height) * step;
            var gas = Air.Gas * Air.GasAt(height);
            var dust = new Vector3(air.Dust * Air.DustAt(height));
            // The sun's height over the sample's own horizon, on a globe of 6360 km radius. With
            // the sun on the horizon, 200 km towards it gives about 0.03 instead of 0.
            var sunUp = ((6360 + Eye) * sun.Y + at * towardsSun) / (6360 + height);
            var glow = SunThrough(height, sunUp) * (gas * gasShare + dust * dustShare) + evenGlow * (gas + dust) / (4 * MathF.PI);
            // Half of the step's own loss counts, since its light starts on average from the
            // middle; the whole is added afterwards for the next step.
            light += Vector3.Exp(-(loss + here / 2)) * glow * step;
            loss += here;
        }
        return light * Air.Sun;
    }

    Vector3 SunThrough(float height, float up)
    {
        // The root undoes the squared spacing: 15 km gives 0.5 × 63 = 31.5, halfway between two
        // rows. Height must not be negative.
        var (x, y) = (Math.Clamp((up + 0.2f) / 1.2f, 0, 1) * 255, Math.Clamp(MathF.Sqrt(height / 60), 0, 1) * 63);
        // Stopping one short of the last column and row keeps at + 257 within the table; at the
        // far edge the fraction becomes 1 instead.
        var (column, row) = (Math.Min((int)x, 254), Math.Min((int)y, 62));
        var at = row * 256 + column;
        return Vector3.Lerp(
            Vector3.Lerp(sunThrough[at], sunThrough[at + 1], x - column),
            Vector3.Lerp(sunThrough[at + 256], sunThrough[at + 257], x - column), y - row);
    }

    /// <summary>Ice far above, drawn out by the wind.</summary>
    Vector3 Veil(Vector3 direction, Vector3 sky)
    {
        // The 0.06 keeps the distance finite near the horizon: the scale is 0.4 overhead and 5.3
        // at a height of 0.02.
        var far = 8.5f / (direction.Y + 0.06f) * 0.05f;
        var (x, z) = (direction.X * far + place.X * 8, direction.Z * far);
        var bend = Noise.Rough(x * 0.7f + 5, z * 0.7f, 3.3f, 3);
        // Much finer across z than along x, which draws the noise out into threads; bend keeps
        // them from being straight.
        var threads = Noise.Rough(x * 0.9f + bend * 1.3f, z * 3.2f + bend * 1.1f, 1.7f, 6) + 0.25f * Noise.Rough(x * 0.5f, z * 0.5f, 9, 2);
        var strength = Noise.Step(-0.05f, 0.45f, threads - 0.06f) * weather.Veil * Noise.Step(0.02f, 0.22f, direction.Y);
        var light = air.Through(8, sun.Y) * Air.Sun * (Forward(0.6f, Vector3.Dot(direction, sun)) * 0.10f + 0.10f) + above * 0.6f;
        return Vector3.Lerp(sky, light, Math.Clamp(strength * 0.75f, 0, 1));
    }

    Vector3 Clouds(Vector3 direction, Vector3 sky, float offset)
    {
        var up = MathF.Max(direction.Y, 0.004f);
        var from = Air.WayTo(Eye, up, CloudFloor);
        // Flat rays would stay in the layer very long, so the march ends after 18 km.
        var to = MathF.Min(Air.WayTo(Eye, up, CloudRoof), from + 18);
        if (from > 90) return sky;
        // About 230 steps straight up, nearing 420 towards the horizon, where the way is longer.
        var step = (to - from) / (int)float.Lerp(230, 420, 1 - up);
        var towardsSun = Vector3.Dot(direction, sun);
        var scatter = (Forward(0.62f, towardsSun) * 0.55f + Forward(-0.25f, towardsSun) * 0.45f) / (4 * MathF.PI);
        var (open, light, distances, weights, near) = (1f, Vector3.Zero, 0f, 0f, 0);
        for (var way = from + step * offset; way < to && open > 0.01f; way += step)
        {
            var at = direction * way;
            // Height follows the curved sea, not the straight ray.
            at.Y = Air.HeightAfter(Eye, up, way);
            if (near <= 0)
            {
                // Long steps through empty air, then one back to where the cloud begins.
                if (Density(at, false) <= 0) { way += step * 3; continue; }
                near = 9;
                // The last empty sample was four steps back. Going there and letting the loop add
                // one resumes just behind it, never before the layer.
                way = MathF.Max(way - step * 4, from);
                continue;
            }
            var density = Density(at, true);
            // After nine empty fine steps in a row the march returns to long ones.
            if (density <= 0) { near--; continue; }
            near = 9;
            var taken = 1 - MathF.Exp(-density * CloudLoss * step);
            light += Lit(at, density, scatter, towardsSun) * (open * taken);
            distances += way * open * taken;
            weights += open * taken;
            open *= 1 - taken;
        }
        // Also keeps the division below from meeting a zero.
        if (weights < 0.001f) return sky;
        var lost = 1 - MathF.Exp(-distances / weights * 0.021f);
        // Haze draws only the covered share towards the sky's colour, so a cloud lost entirely
        // leaves exactly the sky.
        return sky * open + Vector3.Lerp(light, sky * (1 - open), lost);
    }

    Vector3 Lit(Vector3 at, float density, float scatter, float towardsSun)
    {
        // Six growing steps reach 1.65 km towards the sun; only the three nearest pay for fine
        // detail.
        var (depth, step, towards) = (0f, 0.05f, at);
        for (var i = 0; i < 6; i++)
        {
            towards += sun * step;
            depth += Density(towards, i < 3) * step * CloudLoss;
            step *= 1.7f;
        }
        var straight = MathF.Exp(-depth) * scatter;
        // Weaker loss stands in for light bounced around inside: at a depth of 8 the straight part
        // is 0.0003, while exp(-8 / 4) is still 0.14.
        var bounced = MathF.Exp(-depth / 4) * 0.45f * (scatter / 2 + 0.04f) + MathF.Exp(-depth / 16) * 0.18f * 0.07f;
        // Thin edges that face the sun are darker than what lies behind them, except against the light.
        var edge = 1 - MathF.Exp(-(density * CloudLoss * 0.16f + depth * 0.30f));
        edge = float.Lerp(edge, 1, Math.Clamp(towardsSun / 2 + 0.5f, 0, 1) * 0.6f + 0.15f);
        var height = Math.Clamp((at.Y - CloudFloor) / (CloudRoof - CloudFloor), 0, 1);
        return sunOnClouds * (straight + bounced) * edge * 3.1f + Vector3.Lerp(below, above, Noise.Step(0, 0.8f, height)) * (0.5f + 0.35f * height);
    }

    /// <summary>
    /// The coarse answer is never below the fine one at the same point, so long steps don't take
    /// carved cloud for empty air.
    /// </summary>
    float Density(Vector3 at, bool fine)
    {
        var height = (at.Y - CloudFloor) / (CloudRoof - CloudFloor);
        if (height is <= 0 or >= 1) return 0;
        const float tile = 1 / 14f;
        var (x, y, z) = (at.X * tile, at.Y * tile, at.Z * tile);
        // Clouds gather in groups with blue between them.
        var crowd = Math.Clamp((shapes.At(x * 0.55f + place.X, 0.3f, z * 0.55f + place.Y) - 0.30f) * 1.8f, 0, 1);
        // A Cover of 0.5 becomes 0.15 between the groups and 0.725 inside them.
        var cover = Math.Clamp(weather.Cover * (0.30f + 1.15f * crowd), 0, 1);
        // Soft at the floor; tops end at 35 % of the layer where crowd is 0 and rise with it.
        var profile = Noise.Step(0, 0.08f, height) * Noise.Step(1, 0.35f, height / (0.35f + 0.75f * crowd));
        // Only what exceeds 1 - cover is cloud, stretched back to 1: a shape of 0.7 with cover 0.6
        // gives 0.5.
        var density = (shapes.At(x * 2.6f + place.X, y * 2.6f, z * 2.6f + place.Y) * profile - (1 - cover)) / cover;
        if (density <= 0) return 0;
        var carving = 0.20f;
        if (fine)
        {
            // The carving makes the cauliflower: without it clouds are pillows.
            var lump = lumps.At(x * 11 + place.X, y * 11, z * 11) * 0.62f + lumps.At(x * 37 + place.Y, y * 37, z * 37) * 0.38f;
            carving = 0.20f + 0.85f * (1 - Math.Clamp((lump - 0.34f) * 2.6f, 0, 1));
        }
        // Thin parts are carved fully and dense cores hardly at all, so edges fray while the body
        // holds.
        density -= carving * 0.55f * (1 - Math.Clamp(density * 0.95f, 0, 1)) + (fine ? 0.01f : 0);
        // Times 5 makes edges firm, as 0.2 is already full; cloud is thicker towards the roof.
        return Math.Clamp(density * 5, 0, 1) * (0.55f + 0.7f * height);
    }

    /// <summary>How much more light goes on forwards than to the sides.</summary>
    static float Forward(float focus, float towards) => (1 - focus * focus) / MathF.Pow(1 + focus * focus - 2 * focus * towards, 1.5f);
}
