namespace Tessarn.Shared.Protocol.Records;

partial class PB_TN_SC_HittedPlayer
{
    uint? _hitted_player_id;
    public bool hitted_player_idSpecified { get => _hitted_player_id.HasValue; set => _hitted_player_id = value ? _hitted_player_id ?? 0 : null; }
    public bool ShouldSerializehitted_player_id() => _hitted_player_id.HasValue;
    public void Resethitted_player_id() => _hitted_player_id = null;

    uint? _hitted_point;
    public bool hitted_pointSpecified { get => _hitted_point.HasValue; set => _hitted_point = value ? _hitted_point ?? 0 : null; }
    public bool ShouldSerializehitted_point() => _hitted_point.HasValue;
    public void Resethitted_point() => _hitted_point = null;

    uint? _max_point;
    public bool max_pointSpecified { get => _max_point.HasValue; set => _max_point = value ? _max_point ?? 0 : null; }
    public bool ShouldSerializemax_point() => _max_point.HasValue;
    public void Resetmax_point() => _max_point = null;

    GUN_TYPE? _type;
    public bool typeSpecified { get => _type.HasValue; set => _type = value ? _type ?? default : null; }
    public bool ShouldSerializetype() => _type.HasValue;
    public void Resettype() => _type = null;
}

partial class PB_TN_SC_PlayerEffect
{
    uint? _frame;
    public bool frameSpecified { get => _frame.HasValue; set => _frame = value ? _frame ?? 0 : null; }
    public bool ShouldSerializeframe() => _frame.HasValue;
    public void Resetframe() => _frame = null;

    uint? _player_id;
    public bool player_idSpecified { get => _player_id.HasValue; set => _player_id = value ? _player_id ?? 0 : null; }
    public bool ShouldSerializeplayer_id() => _player_id.HasValue;
    public void Resetplayer_id() => _player_id = null;

    uint? _src_player_id;
    public bool src_player_idSpecified { get => _src_player_id.HasValue; set => _src_player_id = value ? _src_player_id ?? 0 : null; }
    public bool ShouldSerializesrc_player_id() => _src_player_id.HasValue;
    public void Resetsrc_player_id() => _src_player_id = null;

    EFFECT_TYPE? _type;
    public bool typeSpecified { get => _type.HasValue; set => _type = value ? _type ?? default : null; }
    public bool ShouldSerializetype() => _type.HasValue;
    public void Resettype() => _type = null;

    float? _param1;
    public bool param1Specified { get => _param1.HasValue; set => _param1 = value ? _param1 ?? 0 : null; }
    public bool ShouldSerializeparam1() => _param1.HasValue;
    public void Resetparam1() => _param1 = null;

    float? _param2;
    public bool param2Specified { get => _param2.HasValue; set => _param2 = value ? _param2 ?? 0 : null; }
    public bool ShouldSerializeparam2() => _param2.HasValue;
    public void Resetparam2() => _param2 = null;

    int? _left_frames;
    public bool left_framesSpecified { get => _left_frames.HasValue; set => _left_frames = value ? _left_frames ?? 0 : null; }
    public bool ShouldSerializeleft_frames() => _left_frames.HasValue;
    public void Resetleft_frames() => _left_frames = null;

    int? _total_frames;
    public bool total_framesSpecified { get => _total_frames.HasValue; set => _total_frames = value ? _total_frames ?? 0 : null; }
    public bool ShouldSerializetotal_frames() => _total_frames.HasValue;
    public void Resettotal_frames() => _total_frames = null;

    EFFECT_EVENT? _events;
    public bool eventsSpecified { get => _events.HasValue; set => _events = value ? _events ?? default : null; }
    public bool ShouldSerializeevents() => _events.HasValue;
    public void Resetevents() => _events = null;
}

partial class PB_TN_SC_Explosion
{
    uint? _frame;
    public bool frameSpecified { get => _frame.HasValue; set => _frame = value ? _frame ?? 0 : null; }
    public bool ShouldSerializeframe() => _frame.HasValue;
    public void Resetframe() => _frame = null;

    uint? _fire_player_id;
    public bool fire_player_idSpecified { get => _fire_player_id.HasValue; set => _fire_player_id = value ? _fire_player_id ?? 0 : null; }
    public bool ShouldSerializefire_player_id() => _fire_player_id.HasValue;
    public void Resetfire_player_id() => _fire_player_id = null;

    float? _x;
    public bool xSpecified { get => _x.HasValue; set => _x = value ? _x ?? 0 : null; }
    public bool ShouldSerializex() => _x.HasValue;
    public void Resetx() => _x = null;

    float? _y;
    public bool ySpecified { get => _y.HasValue; set => _y = value ? _y ?? 0 : null; }
    public bool ShouldSerializey() => _y.HasValue;
    public void Resety() => _y = null;

    GUN_TYPE? _type;
    public bool typeSpecified { get => _type.HasValue; set => _type = value ? _type ?? default : null; }
    public bool ShouldSerializetype() => _type.HasValue;
    public void Resettype() => _type = null;
}

partial class PB_TN_CS_GameplayPing
{
    uint? _lag_frames;
    public bool lag_framesSpecified { get => _lag_frames.HasValue; set => _lag_frames = value ? _lag_frames ?? 0 : null; }
    public bool ShouldSerializelag_frames() => _lag_frames.HasValue;
    public void Resetlag_frames() => _lag_frames = null;
}

partial class PB_TN_SC_GameplayPong
{
    uint? _server_frame;
    public bool server_frameSpecified { get => _server_frame.HasValue; set => _server_frame = value ? _server_frame ?? 0 : null; }
    public bool ShouldSerializeserver_frame() => _server_frame.HasValue;
    public void Resetserver_frame() => _server_frame = null;
}

partial class PB_TN_SC_PlayerScore
{
    uint? _player_id;
    public bool player_idSpecified { get => _player_id.HasValue; set => _player_id = value ? _player_id ?? 0 : null; }
    public bool ShouldSerializeplayer_id() => _player_id.HasValue;
    public void Resetplayer_id() => _player_id = null;

    uint? _kill_cnt;
    public bool kill_cntSpecified { get => _kill_cnt.HasValue; set => _kill_cnt = value ? _kill_cnt ?? 0 : null; }
    public bool ShouldSerializekill_cnt() => _kill_cnt.HasValue;
    public void Resetkill_cnt() => _kill_cnt = null;

    uint? _dead_cnt;
    public bool dead_cntSpecified { get => _dead_cnt.HasValue; set => _dead_cnt = value ? _dead_cnt ?? 0 : null; }
    public bool ShouldSerializedead_cnt() => _dead_cnt.HasValue;
    public void Resetdead_cnt() => _dead_cnt = null;

    uint? _assist_cnt;
    public bool assist_cntSpecified { get => _assist_cnt.HasValue; set => _assist_cnt = value ? _assist_cnt ?? 0 : null; }
    public bool ShouldSerializeassist_cnt() => _assist_cnt.HasValue;
    public void Resetassist_cnt() => _assist_cnt = null;

    float? _mvp_score;
    public bool mvp_scoreSpecified { get => _mvp_score.HasValue; set => _mvp_score = value ? _mvp_score ?? 0 : null; }
    public bool ShouldSerializemvp_score() => _mvp_score.HasValue;
    public void Resetmvp_score() => _mvp_score = null;

    uint? _damage_point;
    public bool damage_pointSpecified { get => _damage_point.HasValue; set => _damage_point = value ? _damage_point ?? 0 : null; }
    public bool ShouldSerializedamage_point() => _damage_point.HasValue;
    public void Resetdamage_point() => _damage_point = null;

    float? _damage_percent;
    public bool damage_percentSpecified { get => _damage_percent.HasValue; set => _damage_percent = value ? _damage_percent ?? 0 : null; }
    public bool ShouldSerializedamage_percent() => _damage_percent.HasValue;
    public void Resetdamage_percent() => _damage_percent = null;

    uint? _capture_point;
    public bool capture_pointSpecified { get => _capture_point.HasValue; set => _capture_point = value ? _capture_point ?? 0 : null; }
    public bool ShouldSerializecapture_point() => _capture_point.HasValue;
    public void Resetcapture_point() => _capture_point = null;

    float? _capture_percent;
    public bool capture_percentSpecified { get => _capture_percent.HasValue; set => _capture_percent = value ? _capture_percent ?? 0 : null; }
    public bool ShouldSerializecapture_percent() => _capture_percent.HasValue;
    public void Resetcapture_percent() => _capture_percent = null;

    uint? _contain_point;
    public bool contain_pointSpecified { get => _contain_point.HasValue; set => _contain_point = value ? _contain_point ?? 0 : null; }
    public bool ShouldSerializecontain_point() => _contain_point.HasValue;
    public void Resetcontain_point() => _contain_point = null;

    float? _contain_percent;
    public bool contain_percentSpecified { get => _contain_percent.HasValue; set => _contain_percent = value ? _contain_percent ?? 0 : null; }
    public bool ShouldSerializecontain_percent() => _contain_percent.HasValue;
    public void Resetcontain_percent() => _contain_percent = null;

    uint? _exp_point;
    public bool exp_pointSpecified { get => _exp_point.HasValue; set => _exp_point = value ? _exp_point ?? 0 : null; }
    public bool ShouldSerializeexp_point() => _exp_point.HasValue;
    public void Resetexp_point() => _exp_point = null;

    float? _exp_percent;
    public bool exp_percentSpecified { get => _exp_percent.HasValue; set => _exp_percent = value ? _exp_percent ?? 0 : null; }
    public bool ShouldSerializeexp_percent() => _exp_percent.HasValue;
    public void Resetexp_percent() => _exp_percent = null;
}

partial class PB_TN_SC_GameOver
{
    uint? _frame;
    public bool frameSpecified { get => _frame.HasValue; set => _frame = value ? _frame ?? 0 : null; }
    public bool ShouldSerializeframe() => _frame.HasValue;
    public void Resetframe() => _frame = null;

    uint? _team1_score;
    public bool team1_scoreSpecified { get => _team1_score.HasValue; set => _team1_score = value ? _team1_score ?? 0 : null; }
    public bool ShouldSerializeteam1_score() => _team1_score.HasValue;
    public void Resetteam1_score() => _team1_score = null;

    uint? _team2_score;
    public bool team2_scoreSpecified { get => _team2_score.HasValue; set => _team2_score = value ? _team2_score ?? 0 : null; }
    public bool ShouldSerializeteam2_score() => _team2_score.HasValue;
    public void Resetteam2_score() => _team2_score = null;

    uint? _winner_mvp;
    public bool winner_mvpSpecified { get => _winner_mvp.HasValue; set => _winner_mvp = value ? _winner_mvp ?? 0 : null; }
    public bool ShouldSerializewinner_mvp() => _winner_mvp.HasValue;
    public void Resetwinner_mvp() => _winner_mvp = null;

    uint? _loser_mvp;
    public bool loser_mvpSpecified { get => _loser_mvp.HasValue; set => _loser_mvp = value ? _loser_mvp ?? 0 : null; }
    public bool ShouldSerializeloser_mvp() => _loser_mvp.HasValue;
    public void Resetloser_mvp() => _loser_mvp = null;
}
