using Tessarn.Shared.Protocol.Records;

namespace Tessarn.Shared.Sim;

public enum FighterState { Launch, FlyForward, ReadyBack, FlyBack, Land, None }

/// <summary>
/// An aircraft. Its place follows from the launch record and the frame alone: out to the turning point, and back to
/// wherever its owner is by then.
/// </summary>
public sealed class PhysicsPlaneObj : BaseObject
{
    const int PhaseFrames = 20, TicksPerFrame = 100;
    /// <summary>So long a bomb falls, and an aircraft that was shot down.</summary>
    public const int FallFrames = 10;

    /// <summary>One phase of the flight: its first frame and how many it has.</summary>
    public readonly record struct Phase(int Start, int Count)
    {
        public float Lerp(int frame) => Count > 0 ? Math.Clamp((float)(frame - Start) / Count, 0, 1) : frame >= Start ? 1 : 0;
    }

    public readonly uint firePlayerId;
    public readonly int gun_id, total_fly_frame;
    public readonly TargetableObj owner;
    public readonly Phase launch, flyForward, turn, flyBack, land;
    readonly Vector2 start, end, offset;

    /// <summary>Where the flight ends.</summary>
    public Vector2 back { get; private set; }

    public Vector2 curPos { get; private set; }
    public int cur_fly_frame { get; private set; }
    public FighterState fstate { get; private set; }
    /// <summary>Progress through the present phase.</summary>
    public float flyLerp { get; private set; }
    public PLANE_STATE pstate { get; private set; }
    public bool over, dead, lost;
    /// <summary>Called with the place where the bomb will fall.</summary>
    public Action<Vector3>? bomb;

    public PhysicsPlaneObj(PB_TN_SC_Plane plane, TargetableObj owner)
    {
        id = plane.id;
        this.owner = owner;
        firePlayerId = plane.fire_player_id;
        gun_id = (int)plane.gun_id;
        pstate = plane.state;
        start = new(plane.start_x, plane.start_y);
        end = new(plane.end_x, plane.end_y);
        back = new(plane.back_x, plane.back_y);
        offset = new(plane.offset_x, plane.offset_y);
        cur_fly_frame = (int)plane.cur_fly_frames;
        total_fly_frame = (int)plane.total_fly_frames;

        // Short flights have no room for take-off, turn and landing.
        var phase = total_fly_frame > 3 * PhaseFrames ? PhaseFrames : 0;
        var flying = total_fly_frame - 3 * phase;
        var (half, odd) = (flying / 2, phase > 0 ? flying % 2 : 0);
        land = new(total_fly_frame - phase, phase);
        flyBack = new(land.Start - half, half);
        turn = new(flyBack.Start - phase, phase);
        flyForward = new(turn.Start - half - odd, half + odd);
        launch = new(0, phase);
        MoveTo(cur_fly_frame);
    }

    public void Update(bool isGameover)
    {
        if (over) return;
        if (cur_fly_frame >= total_fly_frame || isGameover)
        {
            over = true;
            return;
        }
        if (pstate == PLANE_STATE.PLANE_NORMAL && !lost) back = owner.GetPos();
        MoveTo(cur_fly_frame + 1);
    }

    void MoveTo(int frame)
    {
        cur_fly_frame = frame;
        (fstate, var phase) = frame > land.Start ? (FighterState.Land, land)
            : frame > flyBack.Start ? (FighterState.FlyBack, flyBack)
            : frame > turn.Start ? (FighterState.ReadyBack, turn)
            : frame > flyForward.Start ? (FighterState.FlyForward, flyForward)
            : (FighterState.Launch, launch);
        flyLerp = phase.Lerp(frame);
        curPos = GetFramePos(frame);
    }

    public void ApplyState(PLANE_STATE st)
    {
        if (st == PLANE_STATE.PLANE_BOMB)
        {
            // The aircraft has flown on for a frame since the servers let the bomb go.
            bomb?.Invoke(Get3DFramePos(cur_fly_frame + FallFrames - 1, 0));
            return;
        }
        pstate = st;
        lost |= st == PLANE_STATE.PLANE_LOST;
        dead |= st == PLANE_STATE.PLANE_DEAD;
    }

    public Vector2 GetFramePos(int frame)
    {
        var half = total_fly_frame / 2;
        var way = Math.Max(total_fly_frame * 0.5f, 1);
        return offset + (frame < half
            ? Vector2.Lerp(start, end, Math.Clamp(frame / way, 0, 1))
            : Vector2.Lerp(end, back, Math.Clamp((frame - half) / way, 0, 1)));
    }

    public Vector3 Get3DFramePos(int frame, float height) => InScene(GetFramePos(frame), height);

    /// <summary>The place between two frames, in milliseconds of the flight.</summary>
    public Vector2 GetTickPos(int tick)
    {
        var frame = tick / TicksPerFrame;
        return Vector2.Lerp(GetFramePos(frame), GetFramePos(Math.Min(frame + 1, total_fly_frame - 1)), (float)(tick % TicksPerFrame) / TicksPerFrame);
    }

    public Vector3 GetCurrentPosition(float height) => InScene(curPos, height);
    public Vector3 GetToEndForward() => InScene(end - start, 0);
    public Vector3 GetToBackForwrd() => InScene(back - end, 0);
    public Vector3 GetFighterForward() => fstate is FighterState.Launch or FighterState.FlyForward ? GetToEndForward() : GetToBackForwrd();

    /// <summary>The flight's direction in the battle plane: out in the first half, back in the second.</summary>
    public Vector2 GetCurForward() => cur_fly_frame < total_fly_frame / 2 ? end - start : back - end;

    static Vector3 InScene(Vector2 at, float height) => new(at.X, height, at.Y);

    /// <summary>0 to 1 on the way out, to 2 in the turn, to 3 on the way back.</summary>
    public float GetDirFlyState()
        => cur_fly_frame > flyBack.Start ? 2 + new Phase(flyBack.Start, flyBack.Count + land.Count).Lerp(cur_fly_frame)
        : cur_fly_frame > turn.Start ? 1 + turn.Lerp(cur_fly_frame)
        : new Phase(launch.Start, launch.Count + flyForward.Count).Lerp(cur_fly_frame);
}
