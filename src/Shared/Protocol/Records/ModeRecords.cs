/*
 * Defines the protobuf messages that carry the state of four battle modes: payload, assault,
 * airport and deathmatch. All four have frame and id and are both IFrameStamped and IIdentified,
 * so each applies at its frame and sets one object of the battle. Every value also has presence
 * members, so a sender can leave a value out and a receiver can tell that from 0. The ProtoMember
 * numbers are the wire format and must stay as they are.
 */
using ProtoBuf;

namespace Tessarn.Shared.Protocol.Records;

[ProtoContract]
public sealed partial class PB_TN_SC_Payload : BattleRecord
{
    [ProtoMember(1)] public partial uint frame { get; set; }
    [ProtoMember(2)] public partial uint id { get; set; }
    [ProtoMember(3)] public partial int lock_frames { get; set; }
    [ProtoMember(4)] public partial PAYLOAD_STATE state { get; set; }
    [ProtoMember(5)] public partial int left_frames { get; set; }
    [ProtoMember(6)] public partial int cur_progress { get; set; }
    /// <summary>
    /// Plain int is sent as an ordinary varint, so a negative value takes ten bytes, while one from
    /// 0 to 127 takes one.
    /// </summary>
    [ProtoMember(7)] public partial int payload_vel { get; set; }
    [ProtoMember(8)] public partial int team1_player_cnt { get; set; }
    [ProtoMember(9)] public partial int rope_full_frames { get; set; }
    [ProtoMember(10)] public partial int rope_curr_frames { get; set; }
    [ProtoMember(11)] public partial bool rope_locked { get; set; }
    /// <summary>
    /// Numbers 1 to 11 match those of PB_TN_SC_AssaultPoint in order and kind, but 12 is cur_point
    /// there. The right type must be chosen before decoding, as the bytes don't reveal a mix-up.
    /// </summary>
    [ProtoMember(12)] public partial int middle_point { get; set; }
}

[ProtoContract]
public sealed partial class PB_TN_SC_AssaultPoint : BattleRecord
{
    [ProtoMember(1)] public partial uint frame { get; set; }
    [ProtoMember(2)] public partial uint id { get; set; }
    [ProtoMember(3)] public partial int lock_frames { get; set; }
    [ProtoMember(4)] public partial ASSAULT_STATE state { get; set; }
    [ProtoMember(5)] public partial int left_frames { get; set; }
    [ProtoMember(6)] public partial int cur_progress { get; set; }
    [ProtoMember(7)] public partial int assault_vel { get; set; }
    [ProtoMember(8)] public partial int team1_player_cnt { get; set; }
    [ProtoMember(9)] public partial int rope_full_frames { get; set; }
    [ProtoMember(10)] public partial int rope_curr_frames { get; set; }
    [ProtoMember(11)] public partial bool rope_locked { get; set; }
    [ProtoMember(12)] public partial int cur_point { get; set; }
    [ProtoMember(13)] public partial int min_progress { get; set; }
    [ProtoMember(14)] public partial int max_progress { get; set; }
    [ProtoMember(15)] public partial int phase_frames { get; set; }
    /// <summary>
    /// Costs six bytes when sent: the key 16 * 8 + 5 = 133 needs two and the float four.
    /// </summary>
    [ProtoMember(16)] public partial float pos_x { get; set; }
    [ProtoMember(17)] public partial float pos_y { get; set; }
    [ProtoMember(18)] public partial float radian { get; set; }
}

[ProtoContract]
public sealed partial class PB_TN_SC_Airport : BattleRecord
{
    [ProtoMember(1)] public partial uint frame { get; set; }
    [ProtoMember(2)] public partial uint id { get; set; }
    [ProtoMember(3)] public partial int cur_frame { get; set; }
    [ProtoMember(4)] public partial int max_frame { get; set; }
    /// <summary>
    /// Shared by both teams, as are radian and repair; only id, position, angle and hp come per
    /// team.
    /// </summary>
    [ProtoMember(5)] public partial int max_hp { get; set; }
    [ProtoMember(6)] public partial float radian { get; set; }
    [ProtoMember(7)] public partial int repair { get; set; }
    [ProtoMember(8)] public partial uint team1_id { get; set; }
    [ProtoMember(9)] public partial float team1_pos_x { get; set; }
    [ProtoMember(10)] public partial float team1_pos_y { get; set; }
    [ProtoMember(11)] public partial float team1_ang { get; set; }
    [ProtoMember(12)] public partial int team1_hp { get; set; }
    /// <summary>
    /// Each team2 number is the team1 number plus 5: team1_id is 8 and team2_id 13, team1_hp is 12
    /// and team2_hp 17.
    /// </summary>
    [ProtoMember(13)] public partial uint team2_id { get; set; }
    [ProtoMember(14)] public partial float team2_pos_x { get; set; }
    [ProtoMember(15)] public partial float team2_pos_y { get; set; }
    [ProtoMember(16)] public partial float team2_ang { get; set; }
    [ProtoMember(17)] public partial int team2_hp { get; set; }
}

/// <summary>The clock and the scores of a deathmatch. Tag 3 was given up.</summary>
[ProtoContract]
public sealed partial class PB_TN_SC_Teamdeath : BattleRecord
{
    [ProtoMember(1)] public partial uint frame { get; set; }
    [ProtoMember(2)] public partial uint id { get; set; }
    /// <summary>
    /// The numbers jump from 2 to 4 here. Giving 3 to a new value would let a peer that still knows
    /// the old one misread it; the next free number is 9.
    /// </summary>
    [ProtoMember(4)] public partial int cur_frame { get; set; }
    [ProtoMember(5)] public partial int max_frame { get; set; }
    [ProtoMember(6)] public partial int team1score { get; set; }
    [ProtoMember(7)] public partial int team2score { get; set; }
    [ProtoMember(8)] public partial int target_score { get; set; }
}
