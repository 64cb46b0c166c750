namespace Tessarn.Shared.Protocol.Records;

/// <summary>A record of the server that applies at one frame of the battle. Until then it waits in a queue of <see cref="Sim.RemoteWorld"/>.</summary>
public interface IFrameStamped
{
    uint frame { get; }
}

/// <summary>A record that sets an object of the battle.</summary>
public interface IIdentified
{
    uint id { get; }
}

partial class PB_TN_SC_PlayerEffect : IFrameStamped;
partial class PB_TN_SC_Explosion : IFrameStamped;
partial class PB_TN_SC_GameOver : IFrameStamped;
partial class PB_TN_SC_OutOfBounds : IFrameStamped;
partial class PB_TN_SC_Torpedos : IFrameStamped;
partial class PB_TN_SC_TorpedoState : IFrameStamped;
partial class PB_TN_SC_Planes : IFrameStamped;
partial class PB_TN_SC_PlaneState : IFrameStamped;
partial class PB_TN_SC_BattleEvent : IFrameStamped;
partial class PB_TN_SC_PropInfo : IFrameStamped;
partial class PB_TN_SC_Foothold : IFrameStamped, IIdentified;
partial class PB_TN_SC_Payload : IFrameStamped, IIdentified;
partial class PB_TN_SC_ExpEvents : IFrameStamped;
partial class PB_TN_SC_DepthBomb : IFrameStamped;
partial class PB_TN_SC_AssaultPoint : IFrameStamped, IIdentified;
partial class PB_TN_SC_Airport : IFrameStamped, IIdentified;
partial class PB_TN_SC_Teamdeath : IFrameStamped, IIdentified;
