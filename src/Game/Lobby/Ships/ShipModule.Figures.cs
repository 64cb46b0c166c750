namespace Tessarn.Game.Lobby.Ships;

// What the shown ship can do, and what its next step brings.
public sealed partial class ShipModule
{
    static int Gain(int now, int next) => (int)MathF.Ceiling((next - now) * Rules.EnhancedShare);

    /// <summary>The figure that a part is there for. Beyond the top level nothing changes any more.</summary>
    public static (int Now, int Next, int Enhance, int Max) Figure(int ship, int part)
    {
        var (levels, level) = (ShipOutsideDB.shipOutside!.allSD[ship], ShipLv(ship));
        var (now, next) = (Value(levels[level]), Value(levels[Math.Min(level + 1, levels.Count - 1)]));
        return (now, next, Gain(now, next), GetShipPropMax(ship, part));

        int Value(ShipData data) => part switch { 0 => data.armor, 1 => data.mDPS, 2 => data.sDPS, _ => data.DF };
    }

    (int Now, int Next, int Enhance, int Max) Figure(int part) => Figure(nowIndex, part);
}
