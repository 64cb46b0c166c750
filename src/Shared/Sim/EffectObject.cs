using Tessarn.Shared.Protocol.Records;

namespace Tessarn.Shared.Sim;

/// <summary>Something that lasts a while on a ship. A payload's shot or repair and a dive change the ship, the others are only shown.</summary>
public sealed class EffectObject
{
    readonly float diveSpeed;

    public PB_TN_SC_PlayerEffect effect { get; private set; }
    public int leftFrames { get; private set; }
    public float diveDepth { get; private set; }

    public EffectObject(PB_TN_SC_PlayerEffect eff, PhysicsShipObj ship)
    {
        effect = eff;
        leftFrames = eff.left_frames;
        if (eff.type == EFFECT_TYPE.EFFECT_DIVING) (diveDepth, diveSpeed) = (eff.param1, eff.param2);
        if (eff.type != EFFECT_TYPE.EFFECT_PAYLOAD) return;
        var points = (int)eff.param2;
        if (points > 0) ship.AddHp(points, true);
        else ship.KillHp(-points);
    }

    public bool IsOver() => leftFrames <= 0;

    /// <summary>A newer record of the same kind only gives the effect more time.</summary>
    public void ChangeState(PB_TN_SC_PlayerEffect eff) => (effect, leftFrames) = (eff, eff.left_frames);

    public void Update()
    {
        leftFrames--;
        if (effect.type == EFFECT_TYPE.EFFECT_DIVING) diveDepth += effect.param2;
    }

    public DiveStatus GetDiveState() => (IsOver(), diveSpeed > 0) switch
    {
        (true, true) => DiveStatus.CAN_UP,
        (true, false) => DiveStatus.CAN_DOWN,
        (false, true) => DiveStatus.DOWN_PROGRESS,
        (false, false) => DiveStatus.UP_PROGRESS,
    };
}
