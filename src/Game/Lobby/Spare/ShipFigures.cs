using Tessarn.Game.Lobby.Ships;

namespace Tessarn.Game.Lobby.Spare;

/// <summary>What the ship in the dock can do, each figure by a name of its own.</summary>
public static class ShipFigures
{
    extension(ShipModule dock)
    {
        public int ShipArmor => ShipModule.Figure(dock.NowIndex, 0).Now;
        public int ShipMDPS => ShipModule.Figure(dock.NowIndex, 1).Now;
        public int ShipSDPS => ShipModule.Figure(dock.NowIndex, 2).Now;
        public int ShipDF => ShipModule.Figure(dock.NowIndex, 3).Now;
        public int ShipArmorUp => ShipModule.Figure(dock.NowIndex, 0).Next;
        public int ShipMDPSUp => ShipModule.Figure(dock.NowIndex, 1).Next;
        public int ShipSDPSUp => ShipModule.Figure(dock.NowIndex, 2).Next;
        public int ShipDFUp => ShipModule.Figure(dock.NowIndex, 3).Next;
        public int ShipArmorEnhance => ShipModule.Figure(dock.NowIndex, 0).Enhance;
        public int ShipMDPSEnhance => ShipModule.Figure(dock.NowIndex, 1).Enhance;
        public int ShipSDPSEnhance => ShipModule.Figure(dock.NowIndex, 2).Enhance;
        public int ShipDFEnhance => ShipModule.Figure(dock.NowIndex, 3).Enhance;
        public int ShipArmorMax => ShipModule.Figure(dock.NowIndex, 0).Max;
        public int ShipMDPSMax => ShipModule.Figure(dock.NowIndex, 1).Max;
        public int ShipSDPSMax => ShipModule.Figure(dock.NowIndex, 2).Max;
        public int ShipDFMax => ShipModule.Figure(dock.NowIndex, 3).Max;
    }
}
