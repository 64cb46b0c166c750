using Tessarn.Shared.Protocol.Records;

namespace Tessarn.Shared.Sim;

/// <summary>One ship of the battle, the player's own and every other alike. This half is its motion.</summary>
public sealed partial class PhysicsShipObj : TargetableObj
{
    /// <summary>One unit of the sea is ten metres; a knot is 1852 metres an hour.</summary>
    const float Knots = 10f * 60 * 60 / 1852;

    public readonly ShipProperty property;
    /// <summary>Where the guns point.</summary>
    public readonly PlayerViewObject viewPort = new();
    readonly PlayerPhysicalObject rPhy;
    /// <summary>The ship that the player sees.</summary>
    public IViewShip? viewObj;

    float curPitchLerp, curRollLerp, lastAngularLerp;
    bool pitchUp, rollRight;

    /// <exception cref="InvalidDataException">The ship is in no table.</exception>
    public PhysicsShipObj(PB_TN_SC_PlayerInfo pinfo)
        : base(pinfo.prepare_info!.team, pinfo.prepare_info.is_you, TargetType.TARGETTYPE_SHIP)
    {
        var told = pinfo.static_info ?? throw new InvalidDataException($"Nothing is known of the ship of player {pinfo.player_id}");
        id = pinfo.player_id;
        isFirstTime = told.is_first_time;
        playerVoice = pinfo.prepare_info.voice_chat;
        property = new(told);
        rPhy = new(told.ship_data.speed);
        box2d = new(property.drag, property.angularDrag, property.size, this);
        shipPosQueue = new();
        state = ObjectState.DEAD;
    }

    /// <summary>Steers the ship for one step. A sunk ship goes on with its last command, a gear lower each time.</summary>
    public void Move(PB_TN_UserCmd? cmds, float dt, bool isDead)
    {
        if (cmds == null) return;
        viewPort.ApplyCmd(cmds.view_cmd);
        if (isDead)
        {
            if (cmds.mode == USERCMD_MODE.USERCMD_MODE_1) cmds.forward = Lower(cmds.forward);
            else cmds.rho = Lower(cmds.rho);
        }
        if (cmds.mode == USERCMD_MODE.USERCMD_MODE_1) rPhy.ApplyCmd1(cmds.forward, cmds.turn, dt, box2d, property.crewData.speed, GetCaptainCrewAddition());
        else rPhy.ApplyCmd(cmds.rho, cmds.theta, viewPort.angle, dt, box2d, property.crewData.speed, GetCaptainCrewAddition());

        static int Lower(int gear) => gear > 1 ? gear - 1 : Math.Min(gear, 0);
    }

    public float GetMaxSpeed() => rPhy.GetMaxSpeed(box2d, property.crewData.speed, GetCaptainCrewAddition());
    public float GetMaxAngular() => rPhy.GetMaxAngular(box2d, property.crewData.speed, GetCaptainCrewAddition());
    public float GetLinearSpeed() => box2d.GetLinearSpeed();
    public float GetAngularVel() => rPhy.angularVelocity;
    public float GetVelLerp() => Math.Clamp(GetSpeedFillAmount(), 0, 1);
    /// <summary>Speed as a share of the top speed; above 1 after a push.</summary>
    public float GetSpeedFillAmount() => GetMaxSpeed() is > 0 and var top ? GetLinearSpeed() / top : 0;
    public float GetNauticalMile() => GetLinearSpeed() * Knots;

    public float GetViewAngle() => viewPort.angle;
    /// <summary>The aim in the presentation's sense, clockwise.</summary>
    public float GetDisplayAngle() => -viewPort.angle;

    public void SetMoveState(PB_TN_MoveState m)
    {
        box2d.SetTransform1(new(m.x, m.y), m.ang);
        box2d.SetAngularVelocity(m.ang_vel);
        box2d.SetLinearVelocity(new(m.line_vel_x, m.line_vel_y));
        viewPort.ResetView(m.view_ang);
    }

    /// <summary>How the ship lies and moves, and where it aims.</summary>
    public PB_TN_MoveState CreateMoveState()
    {
        var (at, velocity) = (box2d.GetPosition(), box2d.GetLinearVelocity());
        return new()
        {
            x = at.X, y = at.Y, ang = box2d.GetAngle(), view_ang = GetViewAngle(),
            line_vel_x = velocity.X, line_vel_y = velocity.Y, ang_vel = box2d.GetAngularVelocitys(),
        };
    }

    /// <summary>How the hull lies in the swell: pitch, roll, and the lean of a turn.</summary>
    /// <param name="step">Seconds of rocking since the last call.</param>
    public Vector3 GetRockPos(bool reset, float step = Clock.FixedDelta)
    {
        if (reset)
        {
            curPitchLerp = curRollLerp = 0;
            return Vector3.Zero;
        }
        // Longer steps would throw the hull out of its swing for good.
        step = MathF.Min(step, 1);
        var table = property.basePro;
        var turning = GetMaxAngular() is > 0 and var fastest ? box2d.GetAngularVelocitys() / fastest : 0;
        lastAngularLerp += (turning - lastAngularLerp) * step;

        curPitchLerp += Swing(curPitchLerp, pitchUp) * (pitchUp ? GameConfig.RockPitchUpDamp : GameConfig.RockPitchDownDamp);
        if (MathF.Abs(curPitchLerp) > 0.9f) pitchUp = curPitchLerp < 0;
        curRollLerp += Swing(curRollLerp, rollRight) * GameConfig.RockRollDamp;
        if (MathF.Abs(curRollLerp) > 0.9f) rollRight = curRollLerp < 0;

        var reach = curPitchLerp >= 0 ? table.pitchUp : table.pitchDown;
        var pitch = Math.Min(MathF.Abs(curPitchLerp), 1);
        var roll = Math.Clamp(curRollLerp, -1, 1);
        var speed = GetSpeedFillAmount() * 0.5f;
        return new(
            Math.Max(speed, GameConfig.defRockPitch) * reach[0] * pitch,
            GameConfig.defRockRoll * (1 - MathF.Abs(lastAngularLerp)) * table.rollAng * roll + 0.5f * lastAngularLerp * table.rollAng,
            Math.Max(speed, GameConfig.defRockPitchheight) * reach[1] * pitch);

        float Swing(float at, bool rising) => step * (rising ? 1 - at * at : at * at - 1);
    }
}
