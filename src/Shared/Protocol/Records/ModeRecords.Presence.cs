/*
 * Keeps track, for every value of the four mode records, of whether it was set at all, which a
 * plain 0 or false could not show. Each value has a nullable field where null means not set, and
 * three members around it that test, force or clear that state. protobuf-net looks up the
 * Specified and ShouldSerialize members by the name of the property, so a new or renamed property
 * needs matching ones, or its presence is no longer honoured. The groups are independent: no
 * setter or reset touches a second field.
 */
namespace Tessarn.Shared.Protocol.Records;

partial class PB_TN_SC_Payload
{
    uint? _frame;
    /// <summary>
    /// Setting true keeps a value that is there and turns null into 0; setting false clears it.
    /// With _frame at 120, true leaves 120, while false and then true gives 0. Keeping the value
    /// matters because the serializer may set this flag after it has stored a decoded value.
    /// </summary>
    public bool frameSpecified { get => _frame.HasValue; set => _frame = value ? _frame ?? 0 : null; }
    /// <summary>
    /// Looks at presence and not at the value, so a frame that was set to 0 is still written.
    /// </summary>
    public bool ShouldSerializeframe() => _frame.HasValue;
    /// <summary>
    /// Has the same effect as setting frameSpecified to false.
    /// </summary>
    public void Resetframe() => _frame = null;

    uint? _id;
    /// <summary>
    /// IIdentified shows only the id itself, so code holding a record through that interface can't
    /// ask whether the id was set; it needs the concrete type for this.
    /// </summary>
    public bool idSpecified { get => _id.HasValue; set => _id = value ? _id ?? 0 : null; }
    public bool ShouldSerializeid() => _id.HasValue;
    public void Resetid() => _id = null;

    int? _lock_frames;
    public bool lock_framesSpecified { get => _lock_frames.HasValue; set => _lock_frames = value ? _lock_frames ?? 0 : null; }
    public bool ShouldSerializelock_frames() => _lock_frames.HasValue;
    public void Resetlock_frames() => _lock_frames = null;

    PAYLOAD_STATE? _state;
    /// <summary>
    /// Here default is the enum member with value 0. Forcing the flag on an unset state therefore
    /// picks that member, so assign state itself when another one is meant.
    /// </summary>
    public bool stateSpecified { get => _state.HasValue; set => _state = value ? _state ?? default : null; }
    public bool ShouldSerializestate() => _state.HasValue;
    public void Resetstate() => _state = null;

    int? _left_frames;
    public bool left_framesSpecified { get => _left_frames.HasValue; set => _left_frames = value ? _left_frames ?? 0 : null; }
    public bool ShouldSerializeleft_frames() => _left_frames.HasValue;
    public void Resetleft_frames() => _left_frames = null;

    int? _cur_progress;
    public bool cur_progressSpecified { get => _cur_progress.HasValue; set => _cur_progress = value ? _cur_progress ?? 0 : null; }
    public bool ShouldSerializecur_progress() => _cur_progress.HasValue;
    public void Resetcur_progress() => _cur_progress = null;

    int? _payload_vel;
    /// <summary>
    /// A set 0 and an unset value stay apart, so a receiver can tell a reported 0 from no report.
    /// </summary>
    public bool payload_velSpecified { get => _payload_vel.HasValue; set => _payload_vel = value ? _payload_vel ?? 0 : null; }
    public bool ShouldSerializepayload_vel() => _payload_vel.HasValue;
    public void Resetpayload_vel() => _payload_vel = null;

    int? _team1_player_cnt;
    public bool team1_player_cntSpecified { get => _team1_player_cnt.HasValue; set => _team1_player_cnt = value ? _team1_player_cnt ?? 0 : null; }
    public bool ShouldSerializeteam1_player_cnt() => _team1_player_cnt.HasValue;
    public void Resetteam1_player_cnt() => _team1_player_cnt = null;

    int? _rope_full_frames;
    /// <summary>
    /// The two rope counts are tracked one by one. Code that relates rope_curr_frames to
    /// rope_full_frames should check both flags, since one may be set without the other, and a full
    /// count forced from null is 0 and can't be divided by.
    /// </summary>
    public bool rope_full_framesSpecified { get => _rope_full_frames.HasValue; set => _rope_full_frames = value ? _rope_full_frames ?? 0 : null; }
    public bool ShouldSerializerope_full_frames() => _rope_full_frames.HasValue;
    public void Resetrope_full_frames() => _rope_full_frames = null;

    int? _rope_curr_frames;
    public bool rope_curr_framesSpecified { get => _rope_curr_frames.HasValue; set => _rope_curr_frames = value ? _rope_curr_frames ?? 0 : null; }
    public bool ShouldSerializerope_curr_frames() => _rope_curr_frames.HasValue;
    public void Resetrope_curr_frames() => _rope_curr_frames = null;

    bool? _rope_locked;
    /// <summary>
    /// There are three states: null, false and true. Setting rope_lockedSpecified to true on null
    /// stores false, so the flag says that the lock is known and not that it is on.
    /// </summary>
    public bool rope_lockedSpecified { get => _rope_locked.HasValue; set => _rope_locked = value ? _rope_locked ?? false : null; }
    public bool ShouldSerializerope_locked() => _rope_locked.HasValue;
    public void Resetrope_locked() => _rope_locked = null;

    int? _middle_point;
    public bool middle_pointSpecified { get => _middle_point.HasValue; set => _middle_point = value ? _middle_point ?? 0 : null; }
    public bool ShouldSerializemiddle_point() => _middle_point.HasValue;
    public void Resetmiddle_point() => _middle_point = null;
}

partial class PB_TN_SC_AssaultPoint
{
    /// <summary>
    /// The groups repeat those of PB_TN_SC_Payload but share no code with them, so a change to the
    /// pattern has to be made in each record.
    /// </summary>
    uint? _frame;
    public bool frameSpecified { get => _frame.HasValue; set => _frame = value ? _frame ?? 0 : null; }
    public bool ShouldSerializeframe() => _frame.HasValue;
    public void Resetframe() => _frame = null;

    uint? _id;
    public bool idSpecified { get => _id.HasValue; set => _id = value ? _id ?? 0 : null; }
    public bool ShouldSerializeid() => _id.HasValue;
    public void Resetid() => _id = null;

    int? _lock_frames;
    public bool lock_framesSpecified { get => _lock_frames.HasValue; set => _lock_frames = value ? _lock_frames ?? 0 : null; }
    public bool ShouldSerializelock_frames() => _lock_frames.HasValue;
    public void Resetlock_frames() => _lock_frames = null;

    /// <summary>
    /// Typed with its own enum, so a state can't be copied over from a payload record without a
    /// cast.
    /// </summary>
    ASSAULT_STATE? _state;
    public bool stateSpecified { get => _state.HasValue; set => _state = value ? _state ?? default : null; }
    public bool ShouldSerializestate() => _state.HasValue;
    public void Resetstate() => _state = null;

    int? _left_frames;
    public bool left_framesSpecified { get => _left_frames.HasValue; set => _left_frames = value ? _left_frames ?? 0 : null; }
    public bool ShouldSerializeleft_frames() => _left_frames.HasValue;
    public void Resetleft_frames() => _left_frames = null;

    int? _cur_progress;
    public bool cur_progressSpecified { get => _cur_progress.HasValue; set => _cur_progress = value ? _cur_progress ?? 0 : null; }
    public bool ShouldSerializecur_progress() => _cur_progress.HasValue;
    public void Resetcur_progress() => _cur_progress = null;

    int? _assault_vel;
    public bool assault_velSpecified { get => _assault_vel.HasValue; set => _assault_vel = value ? _assault_vel ?? 0 : null; }
    public bool ShouldSerializeassault_vel() => _assault_vel.HasValue;
    public void Resetassault_vel() => _assault_vel = null;

    int? _team1_player_cnt;
    public bool team1_player_cntSpecified { get => _team1_player_cnt.HasValue; set => _team1_player_cnt = value ? _team1_player_cnt ?? 0 : null; }
    public bool ShouldSerializeteam1_player_cnt() => _team1_player_cnt.HasValue;
    public void Resetteam1_player_cnt() => _team1_player_cnt = null;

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

    int? _cur_point;
    public bool cur_pointSpecified { get => _cur_point.HasValue; set => _cur_point = value ? _cur_point ?? 0 : null; }
    public bool ShouldSerializecur_point() => _cur_point.HasValue;
    public void Resetcur_point() => _cur_point = null;

    int? _min_progress;
    /// <summary>
    /// Nothing here keeps min_progress, cur_progress and max_progress in order. With min_progress
    /// at 100 and max_progress unset, setting max_progressSpecified to true gives a range from 100
    /// to 0; assign both ends instead.
    /// </summary>
    public bool min_progressSpecified { get => _min_progress.HasValue; set => _min_progress = value ? _min_progress ?? 0 : null; }
    public bool ShouldSerializemin_progress() => _min_progress.HasValue;
    public void Resetmin_progress() => _min_progress = null;

    int? _max_progress;
    public bool max_progressSpecified { get => _max_progress.HasValue; set => _max_progress = value ? _max_progress ?? 0 : null; }
    public bool ShouldSerializemax_progress() => _max_progress.HasValue;
    public void Resetmax_progress() => _max_progress = null;

    int? _phase_frames;
    /// <summary>
    /// Clearing phase_frames leaves left_frames as it was, so a caller that drops one must decide
    /// about the other.
    /// </summary>
    public bool phase_framesSpecified { get => _phase_frames.HasValue; set => _phase_frames = value ? _phase_frames ?? 0 : null; }
    public bool ShouldSerializephase_frames() => _phase_frames.HasValue;
    public void Resetphase_frames() => _phase_frames = null;

    float? _pos_x;
    /// <summary>
    /// The literal 0 becomes a float here. Presence rests on HasValue and not on a comparison with
    /// 0, so a point lying exactly on an axis is still sent.
    /// </summary>
    public bool pos_xSpecified { get => _pos_x.HasValue; set => _pos_x = value ? _pos_x ?? 0 : null; }
    public bool ShouldSerializepos_x() => _pos_x.HasValue;
    public void Resetpos_x() => _pos_x = null;

    float? _pos_y;
    /// <summary>
    /// Tracked apart from pos_x. To take the position out of a record, reset both, or half a point
    /// remains.
    /// </summary>
    public bool pos_ySpecified { get => _pos_y.HasValue; set => _pos_y = value ? _pos_y ?? 0 : null; }
    public bool ShouldSerializepos_y() => _pos_y.HasValue;
    public void Resetpos_y() => _pos_y = null;

    float? _radian;
    /// <summary>
    /// An angle of 0 is a valid direction, so test radianSpecified rather than radian != 0 to learn
    /// whether one was given.
    /// </summary>
    public bool radianSpecified { get => _radian.HasValue; set => _radian = value ? _radian ?? 0 : null; }
    public bool ShouldSerializeradian() => _radian.HasValue;
    public void Resetradian() => _radian = null;
}

partial class PB_TN_SC_Airport
{
    uint? _frame;
    public bool frameSpecified { get => _frame.HasValue; set => _frame = value ? _frame ?? 0 : null; }
    public bool ShouldSerializeframe() => _frame.HasValue;
    public void Resetframe() => _frame = null;

    uint? _id;
    public bool idSpecified { get => _id.HasValue; set => _id = value ? _id ?? 0 : null; }
    public bool ShouldSerializeid() => _id.HasValue;
    public void Resetid() => _id = null;

    /// <summary>
    /// A signed value separate from _frame: IFrameStamped reads only frame, so changing cur_frame
    /// doesn't alter when the record applies.
    /// </summary>
    int? _cur_frame;
    public bool cur_frameSpecified { get => _cur_frame.HasValue; set => _cur_frame = value ? _cur_frame ?? 0 : null; }
    public bool ShouldSerializecur_frame() => _cur_frame.HasValue;
    public void Resetcur_frame() => _cur_frame = null;

    int? _max_frame;
    public bool max_frameSpecified { get => _max_frame.HasValue; set => _max_frame = value ? _max_frame ?? 0 : null; }
    public bool ShouldSerializemax_frame() => _max_frame.HasValue;
    public void Resetmax_frame() => _max_frame = null;

    int? _max_hp;
    /// <summary>
    /// One maximum serves both teams, so resetting it leaves team1_hp and team2_hp without a value
    /// to measure them against.
    /// </summary>
    public bool max_hpSpecified { get => _max_hp.HasValue; set => _max_hp = value ? _max_hp ?? 0 : null; }
    public bool ShouldSerializemax_hp() => _max_hp.HasValue;
    public void Resetmax_hp() => _max_hp = null;

    float? _radian;
    public bool radianSpecified { get => _radian.HasValue; set => _radian = value ? _radian ?? 0 : null; }
    public bool ShouldSerializeradian() => _radian.HasValue;
    public void Resetradian() => _radian = null;

    int? _repair;
    public bool repairSpecified { get => _repair.HasValue; set => _repair = value ? _repair ?? 0 : null; }
    public bool ShouldSerializerepair() => _repair.HasValue;
    public void Resetrepair() => _repair = null;

    /// <summary>
    /// Independent of _id, which identifies the whole record for IIdentified. Setting one doesn't
    /// fill in the other.
    /// </summary>
    uint? _team1_id;
    public bool team1_idSpecified { get => _team1_id.HasValue; set => _team1_id = value ? _team1_id ?? 0 : null; }
    public bool ShouldSerializeteam1_id() => _team1_id.HasValue;
    public void Resetteam1_id() => _team1_id = null;

    float? _team1_pos_x;
    public bool team1_pos_xSpecified { get => _team1_pos_x.HasValue; set => _team1_pos_x = value ? _team1_pos_x ?? 0 : null; }
    public bool ShouldSerializeteam1_pos_x() => _team1_pos_x.HasValue;
    public void Resetteam1_pos_x() => _team1_pos_x = null;

    float? _team1_pos_y;
    public bool team1_pos_ySpecified { get => _team1_pos_y.HasValue; set => _team1_pos_y = value ? _team1_pos_y ?? 0 : null; }
    public bool ShouldSerializeteam1_pos_y() => _team1_pos_y.HasValue;
    public void Resetteam1_pos_y() => _team1_pos_y = null;

    float? _team1_ang;
    public bool team1_angSpecified { get => _team1_ang.HasValue; set => _team1_ang = value ? _team1_ang ?? 0 : null; }
    public bool ShouldSerializeteam1_ang() => _team1_ang.HasValue;
    public void Resetteam1_ang() => _team1_ang = null;

    int? _team1_hp;
    /// <summary>
    /// A set 0 must stay apart from null: 0 reports that no hit points are left, while null reports
    /// nothing about them.
    /// </summary>
    public bool team1_hpSpecified { get => _team1_hp.HasValue; set => _team1_hp = value ? _team1_hp ?? 0 : null; }
    public bool ShouldSerializeteam1_hp() => _team1_hp.HasValue;
    public void Resetteam1_hp() => _team1_hp = null;

    /// <summary>
    /// The five team2 groups mirror the five of team1, field for field. Each property has to name
    /// its own field; a copied line that still names a team1 field would compile and mix up the
    /// teams.
    /// </summary>
    uint? _team2_id;
    public bool team2_idSpecified { get => _team2_id.HasValue; set => _team2_id = value ? _team2_id ?? 0 : null; }
    public bool ShouldSerializeteam2_id() => _team2_id.HasValue;
    public void Resetteam2_id() => _team2_id = null;

    float? _team2_pos_x;
    public bool team2_pos_xSpecified { get => _team2_pos_x.HasValue; set => _team2_pos_x = value ? _team2_pos_x ?? 0 : null; }
    public bool ShouldSerializeteam2_pos_x() => _team2_pos_x.HasValue;
    public void Resetteam2_pos_x() => _team2_pos_x = null;

    float? _team2_pos_y;
    public bool team2_pos_ySpecified { get => _team2_pos_y.HasValue; set => _team2_pos_y = value ? _team2_pos_y ?? 0 : null; }
    public bool ShouldSerializeteam2_pos_y() => _team2_pos_y.HasValue;
    public void Resetteam2_pos_y() => _team2_pos_y = null;

    float? _team2_ang;
    public bool team2_angSpecified { get => _team2_ang.HasValue; set => _team2_ang = value ? _team2_ang ?? 0 : null; }
    public bool ShouldSerializeteam2_ang() => _team2_ang.HasValue;
    public void Resetteam2_ang() => _team2_ang = null;

    int? _team2_hp;
    public bool team2_hpSpecified { get => _team2_hp.HasValue; set => _team2_hp = value ? _team2_hp ?? 0 : null; }
    public bool ShouldSerializeteam2_hp() => _team2_hp.HasValue;
    public void Resetteam2_hp() => _team2_hp = null;
}

partial class PB_TN_SC_Teamdeath
{
    /// <summary>
    /// Same pattern as in the other records, and uint because IFrameStamped and IIdentified ask for
    /// that type.
    /// </summary>
    uint? _frame;
    public bool frameSpecified { get => _frame.HasValue; set => _frame = value ? _frame ?? 0 : null; }
    public bool ShouldSerializeframe() => _frame.HasValue;
    public void Resetframe() => _frame = null;

    uint? _id;
    public bool idSpecified { get => _id.HasValue; set => _id = value ? _id ?? 0 : null; }
    public bool ShouldSerializeid() => _id.HasValue;
    public void Resetid() => _id = null;

    int? _cur_frame;
    public bool cur_frameSpecified { get => _cur_frame.HasValue; set => _cur_frame = value ? _cur_frame ?? 0 : null; }
    public bool ShouldSerializecur_frame() => _cur_frame.HasValue;
    public void Resetcur_frame() => _cur_frame = null;

    int? _max_frame;
    /// <summary>
    /// Forced from null this becomes 0, so a remaining time worked out as max_frame - cur_frame
    /// would be zero or negative for any cur_frame from 0 up.
    /// </summary>
    public bool max_frameSpecified { get => _max_frame.HasValue; set => _max_frame = value ? _max_frame ?? 0 : null; }
    public bool ShouldSerializemax_frame() => _max_frame.HasValue;
    public void Resetmax_frame() => _max_frame = null;

    int? _team1score;
    /// <summary>
    /// The name is exactly that of the property plus Specified. As team1score has no underscore
    /// before score, adding one here would break the lookup by name.
    /// </summary>
    public bool team1scoreSpecified { get => _team1score.HasValue; set => _team1score = value ? _team1score ?? 0 : null; }
    public bool ShouldSerializeteam1score() => _team1score.HasValue;
    public void Resetteam1score() => _team1score = null;

    int? _team2score;
    /// <summary>
    /// A score of 0 that was set is kept apart from an unset one, so a level 0 to 0 can be reported
    /// explicitly.
    /// </summary>
    public bool team2scoreSpecified { get => _team2score.HasValue; set => _team2score = value ? _team2score ?? 0 : null; }
    public bool ShouldSerializeteam2score() => _team2score.HasValue;
    public void Resetteam2score() => _team2score = null;

    int? _target_score;
    /// <summary>
    /// Forcing the flag on an unset target stores 0, which a score of 0 already reaches. Assign
    /// target_score itself to set a real goal.
    /// </summary>
    public bool target_scoreSpecified { get => _target_score.HasValue; set => _target_score = value ? _target_score ?? 0 : null; }
    public bool ShouldSerializetarget_score() => _target_score.HasValue;
    public void Resettarget_score() => _target_score = null;
}
