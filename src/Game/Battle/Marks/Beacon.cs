namespace Tessarn.Game.Battle.Marks;

/// <summary>A thin column of light over a point, as high and as bright over a small ring as over a large one.</summary>
public sealed class Beacon : BillowSource
{
    /// <summary>A column is brightest a little above its end, so that lies under water.</summary>
    const float Top = 130, Foot = -38;
    const float LeastWidth = 0.3f, WidthByDistance = 0.007f, Brightness = 14, Whiteness = 0.12f;
    /// <summary>A dark rim holds the light together before sun, ice and clouds.</summary>
    const float RimWidth = 2.6f, RimCover = 0.85f;
    /// <summary>Whoever is this near has found it, and wants to see ships.</summary>
    const float GoneAt = 20, WholeAt = 70;

    public Color Color = Color.White;

    public override void Fill(BillowList list)
    {
        var place = Transform.Position;
        var distance = Vector2.Distance(new(place.X, place.Z), new(list.Eye.X, list.Eye.Z));
        var strength = Math.Clamp((distance - GoneAt) / (WholeAt - GoneAt), 0, 1);
        if (strength == 0) return;
        var (top, foot, width) = (place + new Vector3(0, Top, 0), place + new Vector3(0, Foot, 0), LeastWidth + distance * WidthByDistance);
        list.Streak(top, foot, width * RimWidth, Vector3.Zero, RimCover * strength);
        list.Streak(top, foot, width, Vector3.Lerp(Color.ToLinear(), Vector3.One, Whiteness) * Brightness * strength, strength);
    }
}
