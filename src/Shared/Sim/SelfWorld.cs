using Tessarn.Shared.Protocol.Records;

namespace Tessarn.Shared.Sim;

/// <summary>
/// The own ship, ahead of the server: it answers the player's command in the step in which the command is sent.
/// </summary>
public sealed class SelfWorld(RemoteWorld rWorld, int totalFrame)
{
    /// <summary>Seconds between one salvo and the next of the same step, and between the barrels of one.</summary>
    public const float SalvoStagger = 0.1f;

    /// <summary>The frame that the next command is for.</summary>
    public int frame;
    public int totalFrame = totalFrame;
    /// <summary>Asks the player for the command of a step. Nobody steers in a replay.</summary>
    public Func<PB_TN_UserCmd?>? getUserCmd;
    /// <summary>Sends a command to the server, every so often with the ship's whole state.</summary>
    public Action<PB_TN_UserCmd, PB_TN_MoveState?>? sendCommand;
    int tempFrame;
    PB_TN_UserCmd? preCmd;

    public bool GameIsOver() => frame >= totalFrame;

    public void Update()
    {
        if (rWorld.selfShip.IsDead()) rWorld.selfShip.Move(preCmd, XBox2D.DT, true);
        else
        {
            rWorld.updateCd?.Invoke(frame);
            SendUserCmd();
        }
        tempFrame++;
        frame++;
    }

    void SendUserCmd()
    {
        if (getUserCmd?.Invoke() is not { } cmd) return;
        var ship = rWorld.selfShip;
        (cmd.frame, cmd.section) = ((uint)frame, ship.section);
        PB_TN_MoveState? pose = null;
        if (tempFrame >= GameConfig.MOVESTATE_FRAME)
        {
            tempFrame = 0;
            pose = ship.CreateMoveState();
        }
        ShowSalvos(cmd, ship);
        preCmd = cmd;
        ship.Move(cmd, XBox2D.DT, false);
        sendCommand?.Invoke(cmd, pose);
    }

    void ShowSalvos(PB_TN_UserCmd cmd, PhysicsShipObj ship)
    {
        var salvo = 0;
        foreach (var fire in cmd.fire_cmds)
        {
            rWorld.addBullet?.Invoke(fire, ship, fire.type == GUN_TYPE.GUN_SUB_GUN ? 0 : salvo++ * SalvoStagger);
            // The server launches all that a mount holds along one direction.
            if (fire.type.IsLaunched && fire.bullets.Count > 1) fire.bullets.RemoveRange(1, fire.bullets.Count - 1);
        }
    }
}
