namespace Tessarn.Shared.Protocol.Records;

partial class PB_TN_SC_BattleEventInfo
{
    int? _src_pid;
    public bool src_pidSpecified { get => _src_pid.HasValue; set => _src_pid = value ? _src_pid ?? 0 : null; }
    public bool ShouldSerializesrc_pid() => _src_pid.HasValue;
    public void Resetsrc_pid() => _src_pid = null;

    uint? _type_mask;
    public bool type_maskSpecified { get => _type_mask.HasValue; set => _type_mask = value ? _type_mask ?? 0 : null; }
    public bool ShouldSerializetype_mask() => _type_mask.HasValue;
    public void Resettype_mask() => _type_mask = null;

    uint? _cnt;
    public bool cntSpecified { get => _cnt.HasValue; set => _cnt = value ? _cnt ?? 0 : null; }
    public bool ShouldSerializecnt() => _cnt.HasValue;
    public void Resetcnt() => _cnt = null;

    uint? _reward;
    public bool rewardSpecified { get => _reward.HasValue; set => _reward = value ? _reward ?? 0 : null; }
    public bool ShouldSerializereward() => _reward.HasValue;
    public void Resetreward() => _reward = null;

    float? _reward_rate;
    public bool reward_rateSpecified { get => _reward_rate.HasValue; set => _reward_rate = value ? _reward_rate ?? 0 : null; }
    public bool ShouldSerializereward_rate() => _reward_rate.HasValue;
    public void Resetreward_rate() => _reward_rate = null;
}

partial class PB_TN_SC_BattleEvent
{
    uint? _frame;
    public bool frameSpecified { get => _frame.HasValue; set => _frame = value ? _frame ?? 0 : null; }
    public bool ShouldSerializeframe() => _frame.HasValue;
    public void Resetframe() => _frame = null;

    uint? _dst_pid;
    public bool dst_pidSpecified { get => _dst_pid.HasValue; set => _dst_pid = value ? _dst_pid ?? 0 : null; }
    public bool ShouldSerializedst_pid() => _dst_pid.HasValue;
    public void Resetdst_pid() => _dst_pid = null;

    uint? _reborn_secs;
    public bool reborn_secsSpecified { get => _reborn_secs.HasValue; set => _reborn_secs = value ? _reborn_secs ?? 0 : null; }
    public bool ShouldSerializereborn_secs() => _reborn_secs.HasValue;
    public void Resetreborn_secs() => _reborn_secs = null;

    uint? _dying_secs;
    public bool dying_secsSpecified { get => _dying_secs.HasValue; set => _dying_secs = value ? _dying_secs ?? 0 : null; }
    public bool ShouldSerializedying_secs() => _dying_secs.HasValue;
    public void Resetdying_secs() => _dying_secs = null;
}

partial class PB_TN_SC_PropInfo
{
    uint? _frame;
    public bool frameSpecified { get => _frame.HasValue; set => _frame = value ? _frame ?? 0 : null; }
    public bool ShouldSerializeframe() => _frame.HasValue;
    public void Resetframe() => _frame = null;

    uint? _id;
    public bool idSpecified { get => _id.HasValue; set => _id = value ? _id ?? 0 : null; }
    public bool ShouldSerializeid() => _id.HasValue;
    public void Resetid() => _id = null;

    PROP_STATE? _state;
    public bool stateSpecified { get => _state.HasValue; set => _state = value ? _state ?? default : null; }
    public bool ShouldSerializestate() => _state.HasValue;
    public void Resetstate() => _state = null;

    PROP_TYPE? _type;
    public bool typeSpecified { get => _type.HasValue; set => _type = value ? _type ?? default : null; }
    public bool ShouldSerializetype() => _type.HasValue;
    public void Resettype() => _type = null;

    float? _x;
    public bool xSpecified { get => _x.HasValue; set => _x = value ? _x ?? 0 : null; }
    public bool ShouldSerializex() => _x.HasValue;
    public void Resetx() => _x = null;

    float? _y;
    public bool ySpecified { get => _y.HasValue; set => _y = value ? _y ?? 0 : null; }
    public bool ShouldSerializey() => _y.HasValue;
    public void Resety() => _y = null;

    uint? _pid;
    public bool pidSpecified { get => _pid.HasValue; set => _pid = value ? _pid ?? 0 : null; }
    public bool ShouldSerializepid() => _pid.HasValue;
    public void Resetpid() => _pid = null;

    int? _value;
    public bool valueSpecified { get => _value.HasValue; set => _value = value ? _value ?? 0 : null; }
    public bool ShouldSerializevalue() => _value.HasValue;
    public void Resetvalue() => _value = null;
}

partial class PB_TN_SC_Foothold
{
    uint? _frame;
    public bool frameSpecified { get => _frame.HasValue; set => _frame = value ? _frame ?? 0 : null; }
    public bool ShouldSerializeframe() => _frame.HasValue;
    public void Resetframe() => _frame = null;

    uint? _id;
    public bool idSpecified { get => _id.HasValue; set => _id = value ? _id ?? 0 : null; }
    public bool ShouldSerializeid() => _id.HasValue;
    public void Resetid() => _id = null;

    string? _name;
    public bool nameSpecified { get => _name != null; set => _name = value ? _name ?? "" : null; }
    public bool ShouldSerializename() => _name != null;
    public void Resetname() => _name = null;

    EFFECT_TYPE? _type;
    public bool typeSpecified { get => _type.HasValue; set => _type = value ? _type ?? default : null; }
    public bool ShouldSerializetype() => _type.HasValue;
    public void Resettype() => _type = null;

    float? _pos_x;
    public bool pos_xSpecified { get => _pos_x.HasValue; set => _pos_x = value ? _pos_x ?? 0 : null; }
    public bool ShouldSerializepos_x() => _pos_x.HasValue;
    public void Resetpos_x() => _pos_x = null;

    float? _pos_y;
    public bool pos_ySpecified { get => _pos_y.HasValue; set => _pos_y = value ? _pos_y ?? 0 : null; }
    public bool ShouldSerializepos_y() => _pos_y.HasValue;
    public void Resetpos_y() => _pos_y = null;

    float? _radian;
    public bool radianSpecified { get => _radian.HasValue; set => _radian = value ? _radian ?? 0 : null; }
    public bool ShouldSerializeradian() => _radian.HasValue;
    public void Resetradian() => _radian = null;

    int? _lock_frames;
    public bool lock_framesSpecified { get => _lock_frames.HasValue; set => _lock_frames = value ? _lock_frames ?? 0 : null; }
    public bool ShouldSerializelock_frames() => _lock_frames.HasValue;
    public void Resetlock_frames() => _lock_frames = null;

    FOOTHOLD_STATE? _state;
    public bool stateSpecified { get => _state.HasValue; set => _state = value ? _state ?? default : null; }
    public bool ShouldSerializestate() => _state.HasValue;
    public void Resetstate() => _state = null;

    int? _full;
    public bool fullSpecified { get => _full.HasValue; set => _full = value ? _full ?? 0 : null; }
    public bool ShouldSerializefull() => _full.HasValue;
    public void Resetfull() => _full = null;

    int? _current;
    public bool currentSpecified { get => _current.HasValue; set => _current = value ? _current ?? 0 : null; }
    public bool ShouldSerializecurrent() => _current.HasValue;
    public void Resetcurrent() => _current = null;

    int? _vel;
    public bool velSpecified { get => _vel.HasValue; set => _vel = value ? _vel ?? 0 : null; }
    public bool ShouldSerializevel() => _vel.HasValue;
    public void Resetvel() => _vel = null;

    int? _team1_player_cnt;
    public bool team1_player_cntSpecified { get => _team1_player_cnt.HasValue; set => _team1_player_cnt = value ? _team1_player_cnt ?? 0 : null; }
    public bool ShouldSerializeteam1_player_cnt() => _team1_player_cnt.HasValue;
    public void Resetteam1_player_cnt() => _team1_player_cnt = null;

    int? _team2_player_cnt;
    public bool team2_player_cntSpecified { get => _team2_player_cnt.HasValue; set => _team2_player_cnt = value ? _team2_player_cnt ?? 0 : null; }
    public bool ShouldSerializeteam2_player_cnt() => _team2_player_cnt.HasValue;
    public void Resetteam2_player_cnt() => _team2_player_cnt = null;

    FOOTHOLD_SCORE_STATE? _score_state;
    public bool score_stateSpecified { get => _score_state.HasValue; set => _score_state = value ? _score_state ?? default : null; }
    public bool ShouldSerializescore_state() => _score_state.HasValue;
    public void Resetscore_state() => _score_state = null;

    int? _score_full_frames;
    public bool score_full_framesSpecified { get => _score_full_frames.HasValue; set => _score_full_frames = value ? _score_full_frames ?? 0 : null; }
    public bool ShouldSerializescore_full_frames() => _score_full_frames.HasValue;
    public void Resetscore_full_frames() => _score_full_frames = null;

    int? _score_overtime_frames;
    public bool score_overtime_framesSpecified { get => _score_overtime_frames.HasValue; set => _score_overtime_frames = value ? _score_overtime_frames ?? 0 : null; }
    public bool ShouldSerializescore_overtime_frames() => _score_overtime_frames.HasValue;
    public void Resetscore_overtime_frames() => _score_overtime_frames = null;

    int? _team1_score_frames;
    public bool team1_score_framesSpecified { get => _team1_score_frames.HasValue; set => _team1_score_frames = value ? _team1_score_frames ?? 0 : null; }
    public bool ShouldSerializeteam1_score_frames() => _team1_score_frames.HasValue;
    public void Resetteam1_score_frames() => _team1_score_frames = null;

    int? _team2_score_frames;
    public bool team2_score_framesSpecified { get => _team2_score_frames.HasValue; set => _team2_score_frames = value ? _team2_score_frames ?? 0 : null; }
    public bool ShouldSerializeteam2_score_frames() => _team2_score_frames.HasValue;
    public void Resetteam2_score_frames() => _team2_score_frames = null;

    int? _rope_full_frames;
    public bool rope_full_framesSpecified { get => _rope_full_frames.HasValue; set => _rope_full_frames = value ? _rope_full_frames ?? 0 : null; }
    public bool ShouldSerializerope_full_frames() => _rope_full_frames.HasValue;
    public void Resetrope_full_frames() => _rope_full_frames = null;

    int? _rope_curr_frames;
    public bool rope_curr_framesSpecified { get => _rope_curr_frames.HasValue; set => _rope_curr_frames = value ? _rope_curr_frames ?? 0 : null; }
    public bool ShouldSerializerope_curr_frames() => _rope_curr_frames.HasValue;
    public void Resetrope_curr_frames() => _rope_curr_frames = null;

    bool? _rope_locked;
    public bool rope_lockedSpecified { get => _rope_locked.HasValue; set => _rope_locked = value ? _rope_locked ?? false : null; }
    public bool ShouldSerializerope_locked() => _rope_locked.HasValue;
    public void Resetrope_locked() => _rope_locked = null;
}

partial class PB_TN_SC_ExpEvents
{
    uint? _frame;
    public bool frameSpecified { get => _frame.HasValue; set => _frame = value ? _frame ?? 0 : null; }
    public bool ShouldSerializeframe() => _frame.HasValue;
    public void Resetframe() => _frame = null;
}
