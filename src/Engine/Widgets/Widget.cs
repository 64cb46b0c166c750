using System.Numerics;

namespace Tessarn.Engine.Widgets;

/// <summary>Something of the interface that has a place and a size. Sizes are interface units, y goes up.</summary>
public abstract class Widget : Component
{
    Color color = Color.White;

    public virtual Vector2 Size { get; set => Set(ref field, value); } = new(100, 100);
    public float Width { get => Size.X; set => Size = Size with { X = value }; }
    public float Height { get => Size.Y; set => Size = Size with { Y = value }; }
    /// <summary>Which point of the widget its place means: (0, 0) lower left, (1, 1) upper right.</summary>
    public Vector2 Pivot { get; set => Set(ref field, value); } = new(0.5f, 0.5f);

    public Color Color
    {
        get => color;
        set
        {
            if (color == value) return;
            // The alpha is laid over what is built, so that a fade builds nothing anew.
            if (color with { A = value.A } != value) Changed();
            color = value;
        }
    }

    /// <summary>Dims this widget and all that hangs below it.</summary>
    public float Alpha { get => color.A; set => color = color with { A = value }; }
    /// <summary>Higher ones cover lower ones of the same panel.</summary>
    public int Depth { get; set { if (field == value) return; field = value; if (HasOwner) Stage.Interface.Changed(Object); } }

    /// <summary>The corner from which the widget is drawn, in its own measure.</summary>
    public Vector2 Min => -Size * Pivot;
    public Vector2 Max => Min + Size;

    /// <summary>Counts what changes how it looks, so that it is built anew only then.</summary>
    internal int Version { get; private set; } = 1;

    protected void Changed() => Version++;

    /// <summary>For properties that are seen. Tells whether the value is a new one.</summary>
    protected bool Set<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return false;
        field = value;
        Changed();
        return true;
    }

    /// <summary>The colour without its alpha.</summary>
    protected Color Tint => color with { A = 1 };

    /// <summary>Letters are drawn anew for the size at which they show; pictures are stretched.</summary>
    protected internal virtual bool FollowsZoom => false;

    /// <summary>Builds what is seen, in the widget's own measure and undimmed.</summary>
    protected internal abstract void Build(Quads to, IPictures pictures);
}
