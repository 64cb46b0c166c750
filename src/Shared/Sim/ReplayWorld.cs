using Tessarn.Shared.Protocol.Records;

namespace Tessarn.Shared.Sim;

/// <summary>A battle in which nobody is ahead: every ship follows the commands that were passed on. Replays and the server run it.</summary>
public sealed class ReplayWorld(IEnumerable<PB_TN_SC_PlayerInfo> players, int totalFrames, Action? setGameIsOver = null)
    : RemoteWorld(players, totalFrames, setGameIsOver)
{
    /// <summary>Whoever watches a recording is on no side.</summary>
    public override bool Shows(PhysicsShipObj ship) => !ship.IsDead();

    protected override void SetSleep(bool active, bool isSelf)
    {
        if (isSelf) return;
        foreach (var ship in ships) ship.SetSleep(active);
        foreach (var torpedo in torpedosObj) torpedo.SetSleep(active);
    }

    protected override bool NeedMove(PhysicsShipObj ship) => !ship.IsDead();
}
