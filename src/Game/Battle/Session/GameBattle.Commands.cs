using Tessarn.Game.Services;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;

namespace Tessarn.Game.Battle.Session;

/// <summary>What the player orders in each step: steering, shots and dives.</summary>
partial class GameBattle
{
    PB_TN_UserCmd? CreateUserCmd()
    {
        var ship = remoteWorld!.selfShip;
        if (pc.GetUserCmd(ship, camFllow.curRotAngle) is not { } cmd) return null;
        AddFireCmd(cmd, ship);
        AddAbilityCmd(cmd, ship);
        return cmd;
    }

    /// <summary>In a step in which no main gun fires the secondary guns may.</summary>
    void AddFireCmd(PB_TN_UserCmd cmd, PhysicsShipObj ship)
    {
        if (viWorld.Shoot(ship, out var refuse) is { } salvo)
        {
            cmd.fire_cmds.AddRange(salvo);
            var hasTorpedo = salvo.Exists(static fire => fire.type == GUN_TYPE.GUN_TORPEDO);
            if (viWorld.isFriendlyFire && !hasTorpedo) batUI.ShowMsgHint(FontDB.TEAMMATES_SAFE, false);
            return;
        }
        if (viWorld.ShootSecondary(ship, out var subRefuse, out var isOutOfRange) is { } shots) cmd.fire_cmds.AddRange(shots);
        if (isOutOfRange) batUI.ShowMsgHint("Target is Out of turrets' range", true);
        TellRefusal(subRefuse == FireRef.NONE ? refuse : subRefuse, ship);
    }

    void TellRefusal(FireRef refuse, PhysicsShipObj ship)
    {
        switch (refuse)
        {
            case FireRef.CD:
                batUI.ShowMsgHint(ShipProperty.CheckHasPlaneSkill(ship.property.basePro.weapon) ? "Aircraft not ready" : "Reloading...", false);
                break;
            case FireRef.OH:
                batUI.ShowMsgHint("Turrets Overheat", false);
                AudioTools.Instance.PlaySE("overHeat");
                break;
            case FireRef.ANGLE when ship.viewObj is { } seen:
                batUI.ShowMsgHint(seen.GetTorpedoFarwardWarnTip(), false);
                break;
        }
    }

    static void AddAbilityCmd(PB_TN_UserCmd cmd, PhysicsShipObj ship)
    {
        if (!ship.CheckHasDiveSkill() || ship.viewObj is not { currentDiveAction: not DiveAction.NONE and var action } seen) return;
        seen.currentDiveAction = DiveAction.NONE;
        cmd.ability_cmds.Add(new() { type = ABILITY_TYPE.ABILITY_DIVING, param = (int)action });
    }
}
