using ProtoBuf;

namespace Tessarn.Shared.Protocol.Records;

[ProtoContract]
public sealed partial class PB_TN_SC_Payload : BattleRecord
{
    [ProtoMember(1)] public uint frame { get => _frame ?? 0; set => _frame = value; }
    [ProtoMember(2)] public uint id { get => _id ?? 0; set => _id = value; }
    [ProtoMember(3)] public int lock_frames { get => _lock_frames ?? 0; set => _lock_frames = value; }
    [ProtoMember(4)] public PAYLOAD_STATE state { get => _state ?? default; set => _state = Known(value); }
    [ProtoMember(5)] public int left_frames { get => _left_frames ?? 0; set => _left_frames = value; }
    [ProtoMember(6)] public int cur_progress { get => _cur_progress ?? 0; set => _cur_progress = value; }
    [ProtoMember(7)] public int payload_vel { get => _payload_vel ?? 0; set => _payload_vel = value; }
    [ProtoMember(8)] public int team1_player_cnt { get => _team1_player_cnt ?? 0; set => _team1_player_cnt = value; }
    [ProtoMember(9)] public int rope_full_frames { get => _rope_full_frames ?? 0; set => _rope_full_frames = value; }
    [ProtoMember(10)] public int rope_curr_frames { get => _rope_curr_frames ?? 0; set => _rope_curr_frames = value; }
    [ProtoMember(11)] public bool rope_locked { get => _rope_locked ?? false; set => _rope_locked = value; }
    [ProtoMember(12)] public int middle_point { get => _middle_point ?? 0; set => _middle_point = value; }
}

[ProtoContract]
public sealed partial class PB_TN_SC_AssaultPoint : BattleRecord
{
    [ProtoMember(1)] public uint frame { get => _frame ?? 0; set => _frame = value; }
    [ProtoMember(2)] public uint id { get => _id ?? 0; set => _id = value; }
    [ProtoMember(3)] public int lock_frames { get => _lock_frames ?? 0; set => _lock_frames = value; }
    [ProtoMember(4)] public ASSAULT_STATE state { get => _state ?? default; set => _state = Known(value); }
    [ProtoMember(5)] public int left_frames { get => _left_frames ?? 0; set => _left_frames = value; }
    [ProtoMember(6)] public int cur_progress { get => _cur_progress ?? 0; set => _cur_progress = value; }
    [ProtoMember(7)] public int assault_vel { get => _assault_vel ?? 0; set => _assault_vel = value; }
    [ProtoMember(8)] public int team1_player_cnt { get => _team1_player_cnt ?? 0; set => _team1_player_cnt = value; }
    [ProtoMember(9)] public int rope_full_frames { get => _rope_full_frames ?? 0; set => _rope_full_frames = value; }
    [ProtoMember(10)] public int rope_curr_frames { get => _rope_curr_frames ?? 0; set => _rope_curr_frames = value; }
    [ProtoMember(11)] public bool rope_locked { get => _rope_locked ?? false; set => _rope_locked = value; }
    [ProtoMember(12)] public int cur_point { get => _cur_point ?? 0; set => _cur_point = value; }
    [ProtoMember(13)] public int min_progress { get => _min_progress ?? 0; set => _min_progress = value; }
    [ProtoMember(14)] public int max_progress { get => _max_progress ?? 0; set => _max_progress = value; }
    [ProtoMember(15)] public int phase_frames { get => _phase_frames ?? 0; set => _phase_frames = value; }
    [ProtoMember(16)] public float pos_x { get => _pos_x ?? 0; set => _pos_x = value; }
    [ProtoMember(17)] public float pos_y { get => _pos_y ?? 0; set => _pos_y = value; }
    [ProtoMember(18)] public float radian { get => _radian ?? 0; set => _radian = value; }
}

[ProtoContract]
public sealed partial class PB_TN_SC_Airport : BattleRecord
{
    [ProtoMember(1)] public uint frame { get => _frame ?? 0; set => _frame = value; }
    [ProtoMember(2)] public uint id { get => _id ?? 0; set => _id = value; }
    [ProtoMember(3)] public int cur_frame { get => _cur_frame ?? 0; set => _cur_frame = value; }
    [ProtoMember(4)] public int max_frame { get => _max_frame ?? 0; set => _max_frame = value; }
    [ProtoMember(5)] public int max_hp { get => _max_hp ?? 0; set => _max_hp = value; }
    [ProtoMember(6)] public float radian { get => _radian ?? 0; set => _radian = value; }
    [ProtoMember(7)] public int repair { get => _repair ?? 0; set => _repair = value; }
    [ProtoMember(8)] public uint team1_id { get => _team1_id ?? 0; set => _team1_id = value; }
    [ProtoMember(9)] public float team1_pos_x { get => _team1_pos_x ?? 0; set => _team1_pos_x = value; }
    [ProtoMember(10)] public float team1_pos_y { get => _team1_pos_y ?? 0; set => _team1_pos_y = value; }
    [ProtoMember(11)] public float team1_ang { get => _team1_ang ?? 0; set => _team1_ang = value; }
    [ProtoMember(12)] public int team1_hp { get => _team1_hp ?? 0; set => _team1_hp = value; }
    [ProtoMember(13)] public uint team2_id { get => _team2_id ?? 0; set => _team2_id = value; }
    [ProtoMember(14)] public float team2_pos_x { get => _team2_pos_x ?? 0; set => _team2_pos_x = value; }
    [ProtoMember(15)] public float team2_pos_y { get => _team2_pos_y ?? 0; set => _team2_pos_y = value; }
    [ProtoMember(16)] public float team2_ang { get => _team2_ang ?? 0; set => _team2_ang = value; }
    [ProtoMember(17)] public int team2_hp { get => _team2_hp ?? 0; set => _team2_hp = value; }
}

/// <summary>The clock and the scores of a deathmatch. Tag 3 was given up.</summary>
[ProtoContract]
public sealed partial class PB_TN_SC_Teamdeath : BattleRecord
{
    [ProtoMember(1)] public uint frame { get => _frame ?? 0; set => _frame = value; }
    [ProtoMember(2)] public uint id { get => _id ?? 0; set => _id = value; }
    [ProtoMember(4)] public int cur_frame { get => _cur_frame ?? 0; set => _cur_frame = value; }
    [ProtoMember(5)] public int max_frame { get => _max_frame ?? 0; set => _max_frame = value; }
    [ProtoMember(6)] public int team1score { get => _team1score ?? 0; set => _team1score = value; }
    [ProtoMember(7)] public int team2score { get => _team2score ?? 0; set => _team2score = value; }
    [ProtoMember(8)] public int target_score { get => _target_score ?? 0; set => _target_score = value; }
}
