using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Tables;

namespace Tessarn.Shared.Sim;

/// <summary>The ship that team 1 escorts. It stands on a point of the map's escort route; its progress is that point's number.</summary>
public sealed class PhysicsPayloadObj : BasePhysicsObject, IModeObject<PB_TN_SC_Payload>
{
    /// <summary>Whoever is so near escorts it, or holds it up.</summary>
    public const float EscortRadius = 50;

    readonly List<Vector2> path;
    int ropeFullFrame;

    public int lockFrame { get; private set; }
    /// <summary>Points of the route for each frame.</summary>
    public int vel { get; private set; }
    public PAYLOAD_STATE payloadState { get; private set; }
    public int team1Count { get; private set; }
    public bool locked { get; private set; }
    public int leftFrame { get; private set; }
    public int ropeCurFrame { get; private set; }
    public int middlepoint { get; private set; }
    public int m_curProgress { get; private set; }
    public int m_totalProgress => path.Count;

    uint IModeObject<PB_TN_SC_Payload>.id => id;

    public PhysicsPayloadObj(PB_TN_SC_Payload info)
    {
        path = BattleContext.Current.Escorts ?? [];
        var table = ShipDB.GetBaseProById(ShipDB.Payload) ?? throw new InvalidDataException($"The ship table has no payload ({ShipDB.Payload})");
        box2d = new(new(table.width, table.length), this);
        Refresh(info);
    }

    public void Refresh(PB_TN_SC_Payload info)
    {
        id = info.id;
        lockFrame = info.lock_frames;
        payloadState = info.state;
        leftFrame = info.left_frames;
        m_curProgress = info.cur_progress;
        vel = info.payload_vel;
        team1Count = info.team1_player_cnt;
        middlepoint = info.middle_point;
        ropeFullFrame = info.rope_full_frames;
        ropeCurFrame = info.rope_curr_frames;
        locked = info.rope_locked;
        updatePos();
    }

    public void Update(int remoteFrame)
    {
        if (payloadState == PAYLOAD_STATE.PAYLOAD_STATE_LOCK) lockFrame--;
        else
        {
            var progress = Math.Clamp(m_curProgress + vel, 0, m_totalProgress);
            if (progress != m_curProgress)
            {
                m_curProgress = progress;
                updatePos();
            }
            leftFrame = Math.Max(leftFrame - 1, 0);
        }
        if (!locked) ropeCurFrame = Math.Max(ropeCurFrame - 1, 0);
    }

    void updatePos()
    {
        if (path.Count == 0) return;
        var at = Math.Clamp(m_curProgress, 0, path.Count - 1);
        var angle = at + 1 < path.Count ? getAngBetween(path[at], path[at + 1]) : box2d.GetAngle();
        box2d.SetTransform1(path[at], angle);
    }

    /// <summary>The body angle that points from one place to another.</summary>
    public static float getAngBetween(Vector2 from, Vector2 to) => MathF.Atan2(to.Y - from.Y, to.X - from.X) - MathF.PI / 2;

    /// <summary>Unlike a ship the payload tells its place after every step, moved or not.</summary>
    public override void CreatePosInQueue(float dt) => (shipPosQueue ??= new()).Enqueue(new(GetPos(), GetRotation(), dt));

    public float GetRopePercent() => Math.Clamp(MathSP.Share(ropeCurFrame, ropeFullFrame), 0, 1);
}
