namespace Tessarn.Shared.Sim;

/// <summary>Shared sighting: an enemy shows while any team-mate sees it. One team-mate looks out at a time.</summary>
sealed class RayCastHandle(RemoteWorld world)
{
    const int CALC_FRAME = 10;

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
        foreach (var enemy in world.emyTeam) enemy.needShowUI &= rayShips.Contains(enemy) && !enemy.IsDead();
        rayShips.Clear();
        shipIndex = 0;
    }

    void LookOut(PhysicsShipObj mate)
    {
        if (mate.IsDead()) return;
        foreach (var enemy in world.emyTeam)
        {
            if (enemy.IsDead() || !mate.Notices(enemy)) continue;
            enemy.needShowUI = true;
            rayShips.Add(enemy);
        }
    }
}
