namespace Tessarn.Shared.Sim.Spare;

/// <summary>Shared sighting at less cost than <see cref="RemoteWorld.Shows"/>: one team-mate looks out at a time.</summary>
public sealed class RayCastHandle(RemoteWorld world)
{
    const int CALC_FRAME = 10;

    /// <summary>The enemies that show: whom nobody has seen while all looked out once is taken off.</summary>
    public readonly HashSet<PhysicsShipObj> needShowUI = [];
    readonly HashSet<PhysicsShipObj> rayShips = [];
    int tempFrame, shipIndex;

    public void Update()
    {
        if (++tempFrame < CALC_FRAME) return;
        tempFrame = 0;
        if (shipIndex < world.selfTeam.Count)
        {
            LookOut(world.selfTeam[shipIndex++]);
            return;
        }
        needShowUI.RemoveWhere(enemy => !rayShips.Contains(enemy) || enemy.IsDead());
        rayShips.Clear();
        shipIndex = 0;
    }

    void LookOut(PhysicsShipObj mate)
    {
        if (mate.IsDead()) return;
        var seen = world.emyTeam.Where(enemy => !enemy.IsDead() && mate.Notices(enemy)).ToList();
        needShowUI.UnionWith(seen);
        rayShips.UnionWith(seen);
    }
}
