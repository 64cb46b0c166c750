using System.Numerics;

namespace Tessarn.Engine.Widgets;

/// <summary>Auto stretches the middle of a picture that has slices and the whole of any other.</summary>
public enum SpriteMode { Auto, Simple, Tiled, Filled }

public enum FillKind { Horizontal, Vertical, Radial }

/// <summary>A picture from an atlas. A name that the atlas does not hold draws nothing.</summary>
public sealed class Sprite : Widget
{
    public string Atlas { get; set => Set(ref field, value); } = "Common";
    public string SpriteName { get; set => Set(ref field, value ?? ""); } = "";
    public SpriteMode Mode { get; set => Set(ref field, value); }
    public FillKind Fill { get; set => Set(ref field, value); }
    /// <summary>How much of a filled picture shows. Kept as it is given; drawn between 0 and 1.</summary>
    public float FillAmount { get; set => Set(ref field, value); } = 1;
    /// <summary>Fills from the right, the top or against the clock.</summary>
    public bool FillFromEnd { get; set => Set(ref field, value); }
    public bool FlipX { get; set => Set(ref field, value); }
    public bool FlipY { get; set => Set(ref field, value); }
    public bool Grey { get; set => Set(ref field, value); }
    /// <summary>Blurs what lies behind its panel and lays its colour over it, in place of the picture's own.</summary>
    public bool Blurs { get; set => Set(ref field, value); }
    public Color? GradientTop { get; set => Set(ref field, value); }
    public Color? GradientBottom { get; set => Set(ref field, value); }

    /// <summary>Cuts the picture into equal parts and fills them from the left; what is not filled shows in <see cref="FillColor"/>.</summary>
    public bool IsSimpleFill { get; set => Set(ref field, value); }
    public int TiledX { get; set => Set(ref field, value); } = 1;
    /// <summary>The gap between two parts.</summary>
    public float OffsetX { get; set => Set(ref field, value); }
    public Color FillColor { get; set => Set(ref field, value); }

    public SpriteImage? Image => Stage.Interface.Pictures.Sprite(Atlas, SpriteName);

    /// <summary>Takes the picture's own size.</summary>
    public void MakePixelPerfect() { if (Image is { } image) Size = image.Size; }

    protected internal override void Build(Quads to, IPictures pictures)
    {
        if (SpriteName.Length == 0 || pictures.Sprite(Atlas, SpriteName) is not { } image) return;
        to.Grey = Grey;
        var (high, low) = (Tint * (GradientTop ?? Color.White), Tint * (GradientBottom ?? Color.White));
        var uv = image.Uv;
        if (FlipX) (uv.X, uv.Z) = (uv.Z, uv.X);
        if (FlipY) (uv.Y, uv.W) = (uv.W, uv.Y);
        var amount = Math.Clamp(FillAmount, 0, 1);
        if (Blurs) to.Add(Min, Max, uv, UiVertex.Behind, low, high);
        else if (IsSimpleFill) Segments(to, image, uv, amount, low, high, FillColor);
        else if (Mode == SpriteMode.Filled && Fill == FillKind.Radial) Sector(to, image.Page, uv, amount, low, high);
        else if (Mode == SpriteMode.Filled) Part(to, image, uv, amount, low, high);
        else if (Mode == SpriteMode.Tiled) Tiles(to, image, uv, low, high);
        else if (Mode == SpriteMode.Auto && image.IsSliced) Sliced(to, image, uv, Min, Max, low, high);
        else to.Add(Min, Max, uv, image.Page, low, high);
    }

    void Segments(Quads to, SpriteImage image, Vector4 uv, float amount, Color low, Color high, Color rest)
    {
        var count = Math.Max(1, TiledX);
        var width = (Size.X - OffsetX * (count - 1)) / count;
        var edge = Min.X + Size.X * amount;
        for (var i = 0; i < count; i++)
        {
            var left = Min.X + i * (width + OffsetX);
            var right = left + width;
            var cut = Math.Clamp(edge, left, right);
            var uvCut = uv.X + (uv.Z - uv.X) * (cut - left) / width;
            if (cut > left) to.Add(new(left, Min.Y), new(cut, Max.Y), uv with { Z = uvCut }, image.Page, low, high);
            if (cut < right && rest.A > 0) to.Add(new(cut, Min.Y), new(right, Max.Y), uv with { X = uvCut }, image.Page, rest, rest);
        }
    }

    void Part(Quads to, SpriteImage image, Vector4 uv, float amount, Color low, Color high)
    {
        if (amount <= 0) return;
        var (min, max) = (Min, Max);
        if (Fill == FillKind.Horizontal)
        {
            // A bar with round ends keeps them while there is room.
            var width = Size.X * amount;
            if (FillFromEnd) min.X = max.X - width; else max.X = min.X + width;
            if (image.IsSliced && width >= image.Slice.X + image.Slice.Z) { Sliced(to, image, uv, min, max, low, high); return; }
            if (FillFromEnd) uv.X = uv.Z - (uv.Z - uv.X) * amount; else uv.Z = uv.X + (uv.Z - uv.X) * amount;
        }
        else if (FillFromEnd) { min.Y = max.Y - Size.Y * amount; uv.W = uv.Y + (uv.W - uv.Y) * amount; }
        else { max.Y = min.Y + Size.Y * amount; uv.Y = uv.W - (uv.W - uv.Y) * amount; }
        to.Add(min, max, uv, image.Page, low, high);
    }

    /// <summary>A sector from twelve o'clock, as a fan of corners on the picture's edge. Its end is softened over one unit.</summary>
    void Sector(Quads to, int page, Vector4 uv, float amount, Color low, Color high)
    {
        if (amount <= 0) return;
        const int Steps = 8;
        to.Free = true;
        var count = (int)MathF.Ceiling(Steps * amount);
        var middle = (Min + Max) / 2;
        var previous = Edge(0);
        for (var i = 1; i <= count; i++)
        {
            var next = Edge(Math.Min((float)i / Steps, amount));
            Corner(middle, previous, next, next, 1);
            previous = next;
        }
        if (amount >= 1) return;
        var along = Vector2.Normalize(previous - middle);
        var beyond = FillFromEnd ? new Vector2(-along.Y, along.X) : new Vector2(along.Y, -along.X);
        Corner(middle, previous, previous + beyond, middle + beyond, 0);

        void Corner(Vector2 a, Vector2 b, Vector2 c, Vector2 d, float end) => to.Add(
            new(a, 0), new(b, 0), new(c, 0), new(d, 0), Uv(a), Uv(b), Uv(c), Uv(d), page, Tint(a, 1), Tint(b, 1), Tint(c, end), Tint(d, end));

        Vector2 Edge(float turn)
        {
            var (x, y) = MathF.SinCos(turn * MathF.Tau);
            if (FillFromEnd) x = -x;
            var reach = 0.5f / Math.Max(MathF.Abs(x), MathF.Abs(y));
            return middle + new Vector2(x, y) * reach * Size;
        }
        Vector2 Uv(Vector2 at)
        {
            var share = (at - Min) / Size;
            return new(uv.X + (uv.Z - uv.X) * share.X, uv.W + (uv.Y - uv.W) * share.Y);
        }
        uint Tint(Vector2 at, float alpha) => Quads.Pack(Color.Lerp(low, high, (at.Y - Min.Y) / Size.Y).Fade(alpha));
    }

    void Tiles(Quads to, SpriteImage image, Vector4 uv, Color low, Color high)
    {
        if (image.Size.X < 1 || image.Size.Y < 1) return;
        for (var y = Min.Y; y < Max.Y; y += image.Size.Y)
            for (var x = Min.X; x < Max.X; x += image.Size.X)
            {
                var end = Vector2.Min(new(x + image.Size.X, y + image.Size.Y), Max);
                // The last ones show only their beginning.
                var share = (end - new Vector2(x, y)) / image.Size;
                var part = uv with { Z = uv.X + (uv.Z - uv.X) * share.X, Y = uv.W - (uv.W - uv.Y) * share.Y };
                to.Add(new(x, y), end, part, image.Page, low, high);
            }
    }

    void Sliced(Quads to, SpriteImage image, Vector4 uv, Vector2 min, Vector2 max, Color low, Color high)
    {
        var slice = image.Slice;
        if (FlipX) (slice.X, slice.Z) = (slice.Z, slice.X);
        if (FlipY) (slice.Y, slice.W) = (slice.W, slice.Y);
        // Edges that do not fit shrink together.
        var shrink = Math.Min(1, Math.Min((max.X - min.X) / Math.Max(1, slice.X + slice.Z), (max.Y - min.Y) / Math.Max(1, slice.Y + slice.W)));
        Span<float> xs = [min.X, min.X + slice.X * shrink, max.X - slice.Z * shrink, max.X];
        Span<float> ys = [min.Y, min.Y + slice.W * shrink, max.Y - slice.Y * shrink, max.Y];
        Span<float> us = [uv.X, uv.X + (uv.Z - uv.X) * slice.X / image.Size.X, uv.Z - (uv.Z - uv.X) * slice.Z / image.Size.X, uv.Z];
        Span<float> vs = [uv.W, uv.W - (uv.W - uv.Y) * slice.W / image.Size.Y, uv.Y + (uv.W - uv.Y) * slice.Y / image.Size.Y, uv.Y];
        for (var row = 0; row < 3; row++)
        {
            if (ys[row + 1] <= ys[row]) continue;
            var from = Color.Lerp(low, high, (ys[row] - min.Y) / (max.Y - min.Y));
            var till = Color.Lerp(low, high, (ys[row + 1] - min.Y) / (max.Y - min.Y));
            for (var column = 0; column < 3; column++)
            {
                if (xs[column + 1] <= xs[column]) continue;
                var part = new Vector4(us[column], vs[row + 1], us[column + 1], vs[row]);
                to.Add(new(xs[column], ys[row]), new(xs[column + 1], ys[row + 1]), part, image.Page, from, till);
            }
        }
    }
}
