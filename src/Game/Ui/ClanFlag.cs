using Tessarn.Engine.Widgets;
using Tessarn.Game.Services;

namespace Tessarn.Game.Ui;

/// <summary>
/// The sign of a clan: its region's flag in the wind. It is hoisted from below when the region is known. It is drawn anew in each
/// frame, so it hangs in a panel of its own.
/// </summary>
public sealed class ClanFlag : Widget
{
    const int Strips = 24;
    const float HoistTime = 0.4f, Light = 0.24f, Shadow = 0.36f;

    string region = "";
    double hoistedAt;

    public string Region
    {
        get => region;
        set
        {
            if (!Set(ref region, value)) return;
            hoistedAt = Clock.Time;
        }
    }

    protected override void Step() => Changed();

    protected override void Build(Quads to, IPictures pictures)
    {
        if (region.Length == 0 || pictures.Sprite("Common", "white") is not { } white) return;
        if (pictures.Picture("art/Flags#" + GameConfig.FlagUIFilter("Flag", region), Size) is not { } cloth) return;
        to.Free = true;
        var hoisted = Math.Clamp((float)(Clock.Time - hoistedAt) / HoistTime, 0, 1);
        var drop = (1 - hoisted * (2 - hoisted)) * Size.Y;
        for (var i = 0; i < Strips; i++)
        {
            float left = (float)i / Strips, right = (float)(i + 1) / Strips;
            Strip(cloth, left, right, static _ => Color.White);
            Strip(white, left, right, Shine);
        }

        void Strip(SpriteImage image, float left, float right, Func<float, Color> tint)
        {
            var (a, b) = (Sink(left) + drop, Sink(right) + drop);
            float u(float share) => image.Uv.X + (image.Uv.Z - image.Uv.X) * share;
            var (first, last) = (Quads.Pack(tint(left)), Quads.Pack(tint(right)));
            to.Add(At(left, Min.Y - a), At(right, Min.Y - b), At(right, Max.Y - b), At(left, Max.Y - a),
                new(u(left), image.Uv.W), new(u(right), image.Uv.W), new(u(right), image.Uv.Y), new(u(left), image.Uv.Y),
                image.Page, first, last, last, first);
        }
        Vector3 At(float share, float y) => new(Min.X + Size.X * share, y, 0);
        float Sink(float share) => Size.X / 30 * MathF.Pow(Slack(share), 1.2f) * MathF.Sin(8.5f * share + 0.5f - 2.4f * Seconds);
        Color Shine(float share)
        {
            var light = MathF.Cos(8.5f * share + 1 - 2.4f * Seconds) * Slack(share);
            return light > 0 ? Color.White with { A = light * Light } : Color.Palette["ink"] with { A = -light * Shadow };
        }
    }

    float Seconds => (float)(Clock.Time % 1000);
    /// <summary>At the mast the cloth hangs tight.</summary>
    static float Slack(float share) => Math.Min(1, share / 0.35f);
}
