namespace Tessarn.Engine.Widgets;

/// <summary>Fills a sprite by its value. The value is kept as it is given and drawn between 0 and 1.</summary>
public sealed class ProgressBar : Component
{
    public Sprite? Foreground;
    float value;

    public float Value
    {
        get => value;
        set { this.value = value; Show(); }
    }

    protected internal override void Wake()
    {
        if (Foreground == null) foreach (var child in Transform.Children) Foreground ??= child.Object.Get<Sprite>();
        Show();
    }

    void Show()
    {
        if (Foreground == null) return;
        if (!Foreground.IsSimpleFill) Foreground.Mode = SpriteMode.Filled;
        Foreground.FillAmount = Math.Clamp(value, 0, 1);
    }
}
