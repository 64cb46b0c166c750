using ProtoBuf;

namespace Tessarn.Shared.Protocol.Records;

[ProtoContract]
public sealed partial class PB_TN_SC_BattleEventInfo : BattleRecord
{
    [ProtoMember(1)] public int src_pid { get => _src_pid ?? 0; set => _src_pid = value; }
    [ProtoMember(2)] public uint type_mask { get => _type_mask ?? 0; set => _type_mask = value; }
    [ProtoMember(3)] public uint cnt { get => _cnt ?? 0; set => _cnt = value; }
    [ProtoMember(4)] public uint reward { get => _reward ?? 0; set => _reward = value; }
    [ProtoMember(5)] public float reward_rate { get => _reward_rate ?? 0; set => _reward_rate = value; }
}

/// <summary>A ship went down: by whom, with what reward, and when it comes back.</summary>
[ProtoContract]
public sealed partial class PB_TN_SC_BattleEvent : BattleRecord
{
    [ProtoMember(1)] public uint frame { get => _frame ?? 0; set => _frame = value; }
    [ProtoMember(2)] public uint dst_pid { get => _dst_pid ?? 0; set => _dst_pid = value; }
    [ProtoMember(3)] public uint reborn_secs { get => _reborn_secs ?? 0; set => _reborn_secs = value; }
    [ProtoMember(4)] public uint dying_secs { get => _dying_secs ?? 0; set => _dying_secs = value; }
    [ProtoMember(5)] public List<PB_TN_SC_BattleEventInfo> infos { get; } = [];
}

[ProtoContract]
public sealed partial class PB_TN_SC_PropInfo : BattleRecord
{
    [ProtoMember(1)] public uint frame { get => _frame ?? 0; set => _frame = value; }
    [ProtoMember(2)] public uint id { get => _id ?? 0; set => _id = value; }
    [ProtoMember(3)] public PROP_STATE state { get => _state ?? default; set => _state = Known(value); }
    [ProtoMember(4)] public PROP_TYPE type { get => _type ?? default; set => _type = Known(value); }
    [ProtoMember(5)] public float x { get => _x ?? 0; set => _x = value; }
    [ProtoMember(6)] public float y { get => _y ?? 0; set => _y = value; }
    [ProtoMember(7)] public uint pid { get => _pid ?? 0; set => _pid = value; }
    [ProtoMember(8)] public int value { get => _value ?? 0; set => _value = value; }
}

[ProtoContract]
public sealed partial class PB_TN_SC_Foothold : BattleRecord
{
    [ProtoMember(1)] public uint frame { get => _frame ?? 0; set => _frame = value; }
    [ProtoMember(2)] public uint id { get => _id ?? 0; set => _id = value; }
    [ProtoMember(3)] public string name { get => _name ?? ""; set => _name = value; }
    [ProtoMember(4)] public EFFECT_TYPE type { get => _type ?? default; set => _type = Known(value); }
    [ProtoMember(5)] public float pos_x { get => _pos_x ?? 0; set => _pos_x = value; }
    [ProtoMember(6)] public float pos_y { get => _pos_y ?? 0; set => _pos_y = value; }
    [ProtoMember(7)] public float radian { get => _radian ?? 0; set => _radian = value; }
    [ProtoMember(8)] public int lock_frames { get => _lock_frames ?? 0; set => _lock_frames = value; }
    [ProtoMember(9)] public FOOTHOLD_STATE state { get => _state ?? default; set => _state = Known(value); }
    [ProtoMember(10)] public int full { get => _full ?? 0; set => _full = value; }
    [ProtoMember(11)] public int current { get => _current ?? 0; set => _current = value; }
    [ProtoMember(12)] public int vel { get => _vel ?? 0; set => _vel = value; }
    [ProtoMember(13)] public int team1_player_cnt { get => _team1_player_cnt ?? 0; set => _team1_player_cnt = value; }
    [ProtoMember(14)] public int team2_player_cnt { get => _team2_player_cnt ?? 0; set => _team2_player_cnt = value; }
    [ProtoMember(15)] public FOOTHOLD_SCORE_STATE score_state { get => _score_state ?? default; set => _score_state = Known(value); }
    [ProtoMember(16)] public int score_full_frames { get => _score_full_frames ?? 0; set => _score_full_frames = value; }
    [ProtoMember(17)] public int score_overtime_frames { get => _score_overtime_frames ?? 0; set => _score_overtime_frames = value; }
    [ProtoMember(18)] public int team1_score_frames { get => _team1_score_frames ?? 0; set => _team1_score_frames = value; }
    [ProtoMember(19)] public int team2_score_frames { get => _team2_score_frames ?? 0; set => _team2_score_frames = value; }
    [ProtoMember(20)] public int rope_full_frames { get => _rope_full_frames ?? 0; set => _rope_full_frames = value; }
    [ProtoMember(21)] public int rope_curr_frames { get => _rope_curr_frames ?? 0; set => _rope_curr_frames = value; }
    [ProtoMember(22)] public bool rope_locked { get => _rope_locked ?? false; set => _rope_locked = value; }
    [ProtoMember(23)] public List<PB_TN_SC_PlayerEffect> effect_players { get; } = [];
}

[ProtoContract]
public sealed class PB_TN_SC_ExpEvent : BattleRecord
{
    [ProtoMember(1, IsRequired = true)] public uint pid;
    [ProtoMember(2, IsRequired = true)] public uint exp;
}

/// <summary>Battle experience so far, per player.</summary>
[ProtoContract]
public sealed partial class PB_TN_SC_ExpEvents : BattleRecord
{
    [ProtoMember(1)] public uint frame { get => _frame ?? 0; set => _frame = value; }
    [ProtoMember(2)] public List<PB_TN_SC_ExpEvent> events { get; } = [];
}
