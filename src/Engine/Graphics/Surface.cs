namespace Tessarn.Engine.Graphics;

/// <summary>
/// What a surface is made of: <c>model.fs</c> gives each its own light, dirt and soot. Baked models keep its number, so a new one comes last.
/// </summary>
public enum Surface
{
    /// <summary>Painted steel, in the grey that tells own ships from enemies.</summary>
    Paint,
    Planks,
    SteelDeck,
    /// <summary>A row of panes; the texture point runs along the row in metres and from 0 to 1 up.</summary>
    Windows,
    /// <summary>Small things in one colour.</summary>
    Fitting,
    /// <summary>The side of a hull; the texture point is metres along and metres above the deck's edge.</summary>
    HullSide,
    /// <summary>Shows the side's colour, whatever its own.</summary>
    SideColor,
    FlightDeck,
    /// <summary>Shines by itself.</summary>
    Lamp,
    /// <summary>A round wire. From afar it is drawn a pixel wide, or it would break into dots.</summary>
    Wire,
}
