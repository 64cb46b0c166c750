namespace Tessarn.Shared.Sim;

/// <summary>Shared sighting: an enemy shows while any team-mate sees it. One team-mate looks out at a time.</summary>
sealed class RayCastHandle(RemoteWorld world)
{
    const int CALC_FRAME = 10;
    static readonly string[] walls = [XBox2D.LOW_WALL_DEF, XBox2D.NORMAL_WALL_DEF, XBox2D.AIR_WALL_DEF];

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
            if (enemy.IsDead() || Vector2.Distance(mate.GetPos(), enemy.GetPos()) >= GameConfig.LockDis) continue;
            if (XBox2D.RayCastByUserData(walls, mate.GetPos(), enemy.GetPos())) continue;
            enemy.needShowUI = true;
            rayShips.Add(enemy);
        }
    }
}
