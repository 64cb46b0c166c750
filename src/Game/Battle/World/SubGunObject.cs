using static Tessarn.Shared.Sim.SubGunHeat;

namespace Tessarn.Game.Battle.World;

/// <summary>The heat that all secondary guns of a ship share. Overheated, they are silent until the meter is empty.</summary>
public sealed class SubGunObject(ViewShipObj ship)
{
    public const int MAXPOWER = 0, READY = 1, FIREING = 3, REPOWER = 4, COOLDOWN = 5;

    int tempFrame;
    bool stopFire;

    public int state { get; private set; } = MAXPOWER;
    public int usePower { get; private set; }
    /// <summary>The fire button is held.</summary>
    public bool needFire;
    /// <summary>The last decision fired a shot.</summary>
    public bool isFire { get; private set; }

    public int GetMaxPower()
    {
        var byCrew = ship.GetCrewSubgunReload() * S_MAX_POWER * ship.GetCaptainCrewAddition() * GameConfig.CREW_ADD_FACTOR;
        return S_MAX_POWER + (int)byCrew;
    }

    public bool IsCoolDown() => state == COOLDOWN || stopFire;
    public bool IsRePower() => state != FIREING;
    /// <summary>Heat in a second, as a share of the most that the guns bear.</summary>
    public float GetFireCost() => (expend / fireDT + expend) / GetMaxPower();
    public float GetRePowerCost() => (rePower / rePowerDT + rePower) / GetMaxPower();

    /// <summary>Decides once a step whether the guns fire.</summary>
    public void Fire()
    {
        isFire = !stopFire && needFire && state is MAXPOWER or READY or REPOWER;
        if (!isFire) return;
        usePower += expend;
        (state, tempFrame) = (FIREING, Steps(fireDT));
        if (usePower < GetMaxPower()) return;
        (state, tempFrame, usePower, stopFire) = (COOLDOWN, Steps(coolDownDT), GetMaxPower(), true);
    }

    /// <summary>Once a step, before the decision.</summary>
    public void Update()
    {
        if (state == MAXPOWER || tempFrame-- != 1) return;
        if (state == FIREING)
        {
            (state, tempFrame) = (READY, Steps(resetDT));
            return;
        }
        usePower -= rePower;
        if (usePower > 0)
        {
            (state, tempFrame) = (REPOWER, Steps(rePowerDT));
            return;
        }
        (state, usePower, stopFire) = (MAXPOWER, 0, false);
    }

    public void ResetSubGun() => (tempFrame, isFire, stopFire, needFire, state, usePower) = (0, false, false, false, READY, 0);
}
