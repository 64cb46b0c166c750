
namespace Tessarn.Game.Lobby.Ships;

// What the shown ship can do, and what its next step brings.
public sealed partial class ShipModule
{
    /// <summary>Enhancing a part brings its figure most of the way to the next level; the upgrade adds the rest.</summary>
    const float EnhanceShare = 0.8f;

    public int ShipArmor => Figure(0).Now;
    public int ShipMDPS => Figure(1).Now;
    public int ShipSDPS => Figure(2).Now;
    public int ShipDF => Figure(3).Now;
    public int ShipArmorUp => Figure(0).Next;
    public int ShipMDPSUp => Figure(1).Next;
    public int ShipSDPSUp => Figure(2).Next;
    public int ShipDFUp => Figure(3).Next;
    public int ShipArmorEnhance => Figure(0).Enhance;
    public int ShipMDPSEnhance => Figure(1).Enhance;
    public int ShipSDPSEnhance => Figure(2).Enhance;
    public int ShipDFEnhance => Figure(3).Enhance;
    public int ShipArmorMax => Figure(0).Max;
    public int ShipMDPSMax => Figure(1).Max;
    public int ShipSDPSMax => Figure(2).Max;
    public int ShipDFMax => Figure(3).Max;

    static int Gain(int now, int next) => (int)MathF.Ceiling((next - now) * EnhanceShare);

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
