namespace Tessarn.Engine.Widgets;

/// <summary>A picture of its own: a file, or what a camera sees.</summary>
public sealed class Picture : Widget
{
    public string Path { get; set => Set(ref field, value ?? ""); } = "";
    public RenderTarget? Target { get; set => Set(ref field, value); }
    public bool FlipY { get; set => Set(ref field, value); }
    public Color? GradientTop { get; set => Set(ref field, value); }
    public Color? GradientBottom { get; set => Set(ref field, value); }
    /// <summary>Shows what this camera sees, in a picture of the widget's own size.</summary>
    public Camera? From;

    protected internal override void Wake()
    {
        if (From == null) return;
        var pixels = Size * Stage.Display.PixelsPerUnit;
        From.Target = Target = new((int)pixels.X, (int)pixels.Y);
    }

    protected internal override void Destroyed() { if (From != null) Target?.Release(); }

    protected internal override void Build(Quads to, IPictures pictures)
    {
        var image = Target != null ? pictures.Picture(Target) : Path.Length > 0 ? pictures.Picture(Path, Size) : null;
        if (image == null) return;
        var uv = image.Uv;
        if (FlipY) (uv.Y, uv.W) = (uv.W, uv.Y);
        to.Add(Min, Max, uv, image.Page, Tint * (GradientBottom ?? Color.White), Tint * (GradientTop ?? Color.White));
    }
}
