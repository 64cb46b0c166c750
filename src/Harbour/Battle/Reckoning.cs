using System.Numerics;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;

namespace Tessarn.Harbour.Battle;

/// <summary>Where a player says that his ship is, and how far he is believed.</summary>
sealed class Reckoning(Seat seat)
{
    /// <summary>
    /// Units that a player's ship may be ahead of where it can have sailed, and how much faster than others it may seem: no two games count alike.
    /// </summary>
    const float MostLeeway = 20, SpeedMargin = 1.1f;
    /// <summary>The line's fault: it is made good at once.</summary>
    const float SmallGap = 0.5f;
    /// <summary>A leap to the told place would throw whoever lies beside.</summary>
    const int GlideTime = 8;
    /// <summary>After a break it takes so long until a game has heard that it was put right.</summary>
    const int HearingFrames = 30;
    /// <summary>What a blow gives a small ship.</summary>
    const float FastestTurn = 6;

    /// <summary>How far the ship may still get ahead of what it can sail.</summary>
    float leeway;
    /// <summary>Where the ship was in the last frame, and how it lay.</summary>
    Vector3 was;
    /// <summary>What the ship has still to glide and to turn to the pose that was told, and in how many frames.</summary>
    Vector3 gap;
    int glideFrames;
    /// <summary>The player's game has been put right, and may not have heard of it before this frame.</summary>
    int deafUntil;

    /// <summary>Counts in each frame what the ship has made beyond its top speed and its tightest turn, however it came by that.</summary>
    public void Follow()
    {
        var (body, before) = (seat.Body, was);
        was = new(body.GetPos(), body.box2d.GetAngle());
        var way = was - before;
        var ahead = new Vector2(way.X, way.Y).Length() - body.GetMaxSpeed() * SpeedMargin * XBox2D.DT
            + Math.Max(0, MathF.Abs(way.Z) - body.GetMaxAngular() * SpeedMargin * XBox2D.DT) * body.property.size.Y / 2;
        // A longer leap is the server's own doing, as when a ship returns.
        if (ahead < MostLeeway) leeway = Math.Min(MostLeeway, leeway - ahead);
    }

    /// <summary>The pose that the ship takes by its player's word; null when that changes nothing.</summary>
    /// <param name="told">What he says in this frame.</param>
    public PB_TN_MoveState? Settle(PB_TN_MoveState? told, int frame)
    {
        if (seat.Body.IsDead()) glideFrames = 0;
        else if (told != null) return Check(told, frame);
        return glideFrames > 0 ? Glide(seat.Body.CreateMoveState()) : null;
    }

    /// <summary>Takes the player's pose when it is possible, and otherwise puts him right.</summary>
    PB_TN_MoveState Check(PB_TN_MoveState told, int frame)
    {
        var body = seat.Body;
        var at = new Vector2(told.x, told.y);
        var distance = Vector2.Distance(at, body.GetPos());
        var isNear = distance < MostLeeway && leeway > 0 && float.IsFinite(told.ang + told.view_ang)
            && new Vector2(told.line_vel_x, told.line_vel_y).Length() < body.GetMaxSpeed() * 1.5f + 1 && MathF.Abs(told.ang_vel) < FastestTurn;
        if (isNear && !XBox2D.RayCastByUserData([XBox2D.NORMAL_WALL_DEF, XBox2D.AIR_WALL_DEF], body.GetPos(), at))
        {
            var turn = MathF.IEEERemainder(told.ang - body.box2d.GetAngle(), MathF.Tau);
            gap = new(at - body.GetPos(), turn);
            glideFrames = distance < SmallGap ? 1 : GlideTime;
            return Glide(told);
        }
        glideFrames = 0;
        var right = seat.Body.CreateMoveState();
        if (frame < deafUntil) return right;
        deafUntil = frame + HearingFrames;
        seat.Send(new PB_TN_SC_PlayerInfo
        {
            frame = (uint)frame, player_id = seat.Id, status = PLAYER_STATUS_TYPE.CORRECT_PLAYER_STATUS,
            dynamic_info = new() { frame = (uint)frame, section = body.section, ms = right },
        });
        return right;
    }

    /// <summary>One step of the way to the told place.</summary>
    PB_TN_MoveState Glide(PB_TN_MoveState pose)
    {
        var step = gap / glideFrames--;
        gap -= step;
        (pose.x, pose.y, pose.ang) = (seat.Body.GetPos().X + step.X, seat.Body.GetPos().Y + step.Y, seat.Body.box2d.GetAngle() + step.Z);
        return pose;
    }
}
