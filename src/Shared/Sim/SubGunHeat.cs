namespace Tessarn.Shared.Sim;

/// <summary>How hot secondary guns run. The game goes by it, and the servers hold back who fires as if his never did.</summary>
public static class SubGunHeat
{
    /// <summary>The heat that silences the guns, without what a crew adds to it.</summary>
    public const int S_MAX_POWER = 100;
    /// <summary>Heat added by a shot, and taken away by each drain.</summary>
    public const int expend = 5, rePower = 5;
    /// <summary>Seconds from shot to shot, then to the first drain, or to that of guns that were too hot, and from drain to drain.</summary>
    public const float fireDT = 0.5f, resetDT = 0.6f, coolDownDT = 2, rePowerDT = 1;

    public static int Steps(float seconds) => (int)(seconds * GameConfig.PHYSIC_FRAME);
}
