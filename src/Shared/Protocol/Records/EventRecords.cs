/*
 * Defines the protobuf messages that report battle happenings: ships going down, props, footholds
 * and experience. The records with a frame are also IFrameStamped, so they wait in a queue until
 * the battle reaches that frame. PB_TN_SC_BattleEventInfo and PB_TN_SC_ExpEvent have no frame and
 * travel inside the lists of a record that does, which gives them their time. On the wire a value
 * is known by its ProtoMember number and not by its name, so both ends must agree on the numbers.
 */
using ProtoBuf;

namespace Tessarn.Shared.Protocol.Records;

[ProtoContract]
public sealed partial class PB_TN_SC_BattleEventInfo : BattleRecord
{
    /// <summary>
    /// Signed, while dst_pid of the enclosing event is unsigned. C# compares the two as long, so a
    /// negative src_pid never equals a dst_pid.
    /// </summary>
    [ProtoMember(1)] public partial int src_pid { get; set; }
    [ProtoMember(2)] public partial uint type_mask { get; set; }
    [ProtoMember(3)] public partial uint cnt { get; set; }
    [ProtoMember(4)] public partial uint reward { get; set; }
    [ProtoMember(5)] public partial float reward_rate { get; set; }
}

/// <summary>A ship went down: by whom, with what reward, and when it comes back.</summary>
[ProtoContract]
public sealed partial class PB_TN_SC_BattleEvent : BattleRecord
{
    [ProtoMember(1)] public partial uint frame { get; set; }
    [ProtoMember(2)] public partial uint dst_pid { get; set; }
    [ProtoMember(3)] public partial uint reborn_secs { get; set; }
    [ProtoMember(4)] public partial uint dying_secs { get; set; }
    /// <summary>
    /// Created with the record and without a setter, so it is never null and protobuf-net adds
    /// decoded entries to this list. An empty list writes nothing, so a reader can't tell it from a
    /// missing one.
    /// </summary>
    [ProtoMember(5)] public List<PB_TN_SC_BattleEventInfo> infos { get; } = [];
}

[ProtoContract]
public sealed partial class PB_TN_SC_PropInfo : BattleRecord
{
    [ProtoMember(1)] public partial uint frame { get; set; }
    /// <summary>
    /// The record has an id but is marked only IFrameStamped, so code that selects records through
    /// IIdentified passes it by.
    /// </summary>
    [ProtoMember(2)] public partial uint id { get; set; }
    [ProtoMember(3)] public partial PROP_STATE state { get; set; }
    [ProtoMember(4)] public partial PROP_TYPE type { get; set; }
    [ProtoMember(5)] public partial float x { get; set; }
    [ProtoMember(6)] public partial float y { get; set; }
    [ProtoMember(7)] public partial uint pid { get; set; }
    [ProtoMember(8)] public partial int value { get; set; }
}

[ProtoContract]
public sealed partial class PB_TN_SC_Foothold : BattleRecord
{
    [ProtoMember(1)] public partial uint frame { get; set; }
    [ProtoMember(2)] public partial uint id { get; set; }
    [ProtoMember(3)] public partial string name { get; set; }
    [ProtoMember(4)] public partial EFFECT_TYPE type { get; set; }
    [ProtoMember(5)] public partial float pos_x { get; set; }
    [ProtoMember(6)] public partial float pos_y { get; set; }
    [ProtoMember(7)] public partial float radian { get; set; }
    [ProtoMember(8)] public partial int lock_frames { get; set; }
    [ProtoMember(9)] public partial FOOTHOLD_STATE state { get; set; }
    [ProtoMember(10)] public partial int full { get; set; }
    [ProtoMember(11)] public partial int current { get; set; }
    [ProtoMember(12)] public partial int vel { get; set; }
    [ProtoMember(13)] public partial int team1_player_cnt { get; set; }
    [ProtoMember(14)] public partial int team2_player_cnt { get; set; }
    [ProtoMember(15)] public partial FOOTHOLD_SCORE_STATE score_state { get; set; }
    /// <summary>
    /// From number 16 on, the field key takes two bytes: 15 * 8 + 7 = 127 still fits in one varint
    /// byte, 16 * 8 = 128 does not.
    /// </summary>
    [ProtoMember(16)] public partial int score_full_frames { get; set; }
    [ProtoMember(17)] public partial int score_overtime_frames { get; set; }
    [ProtoMember(18)] public partial int team1_score_frames { get; set; }
    [ProtoMember(19)] public partial int team2_score_frames { get; set; }
    [ProtoMember(20)] public partial int rope_full_frames { get; set; }
    [ProtoMember(21)] public partial int rope_curr_frames { get; set; }
    [ProtoMember(22)] public partial bool rope_locked { get; set; }
    /// <summary>
    /// Each entry is itself IFrameStamped and so has its own frame beside that of the foothold.
    /// </summary>
    [ProtoMember(23)] public List<PB_TN_SC_PlayerEffect> effect_players { get; } = [];
}

[ProtoContract]
public sealed class PB_TN_SC_ExpEvent : BattleRecord
{
    /// <summary>
    /// IsRequired makes protobuf-net write the value even when it is 0; otherwise it leaves out a
    /// plain zero.
    /// </summary>
    [ProtoMember(1, IsRequired = true)] public uint pid;
    [ProtoMember(2, IsRequired = true)] public uint exp;
}

/// <summary>Battle experience so far, per player.</summary>
[ProtoContract]
public sealed partial class PB_TN_SC_ExpEvents : BattleRecord
{
    [ProtoMember(1)] public partial uint frame { get; set; }
    [ProtoMember(2)] public List<PB_TN_SC_ExpEvent> events { get; } = [];
}
