/*
 * Keeps track of whether each optional value has been set, so that an explicit zero can be told
 * from no value at all. Every value has a nullable backing field, where null means absent, and
 * three members that work on it: a Specified property to read or change presence, a
 * ShouldSerialize method that reports it and a Reset method that clears it. Protobuf-net finds the
 * first two by name, so renaming a record property means renaming them too. Presence is kept per
 * value, and nothing here ties one value to another.
 */
namespace Tessarn.Shared.Protocol.Records;

partial class PB_TN_SC_OutOfBounds
{
    /// <summary>
    /// One field stores both the value and its presence, so the two can't disagree.
    /// </summary>
    uint? _frame;
    /// <summary>
    /// Setting true keeps a value already held and otherwise stores 0; setting false discards it.
    /// With _frame at 120, true leaves 120, false gives null, and a further true gives 0, not 120.
    /// </summary>
    public bool frameSpecified { get => _frame.HasValue; set => _frame = value ? _frame ?? 0 : null; }
    /// <summary>
    /// Makes the same null test as frameSpecified. Keep the two in step, or the answer would depend
    /// on which one a serializer consults.
    /// </summary>
    public bool ShouldSerializeframe() => _frame.HasValue;
    /// <summary>
    /// Has the same effect as frameSpecified = false: the value goes along with its presence.
    /// </summary>
    public void Resetframe() => _frame = null;

    /// <summary>
    /// Independent of _frame, so clearing the player leaves the frame set.
    /// </summary>
    uint? _player_id;
    public bool player_idSpecified { get => _player_id.HasValue; set => _player_id = value ? _player_id ?? 0 : null; }
    public bool ShouldSerializeplayer_id() => _player_id.HasValue;
    public void Resetplayer_id() => _player_id = null;

    /// <summary>
    /// Nullable so that the enum's zero member can be sent on purpose and still differ from a state
    /// that was never set.
    /// </summary>
    OUT_OF_BOUNDS_STATE? _state;
    /// <summary>
    /// Here default takes the enum's own type, not the nullable one, so marking an unset state as
    /// present stores the zero member instead of null.
    /// </summary>
    public bool stateSpecified { get => _state.HasValue; set => _state = value ? _state ?? default : null; }
    public bool ShouldSerializestate() => _state.HasValue;
    public void Resetstate() => _state = null;

    /// <summary>
    /// A present 0 and an absent count are different answers, so test secsSpecified before treating
    /// 0 as time run out.
    /// </summary>
    uint? _secs;
    public bool secsSpecified { get => _secs.HasValue; set => _secs = value ? _secs ?? 0 : null; }
    public bool ShouldSerializesecs() => _secs.HasValue;
    public void Resetsecs() => _secs = null;
}

partial class PB_TN_SC_SubGun
{
    uint? _gun_id;
    public bool gun_idSpecified { get => _gun_id.HasValue; set => _gun_id = value ? _gun_id ?? 0 : null; }
    public bool ShouldSerializegun_id() => _gun_id.HasValue;
    public void Resetgun_id() => _gun_id = null;

    /// <summary>
    /// Absence means that no target was given; 0 is kept as an ordinary id, and these members give
    /// it no special meaning.
    /// </summary>
    uint? _target_id;
    public bool target_idSpecified { get => _target_id.HasValue; set => _target_id = value ? _target_id ?? 0 : null; }
    public bool ShouldSerializetarget_id() => _target_id.HasValue;
    public void Resettarget_id() => _target_id = null;
}

partial class PB_TN_SC_SubGuns
{
    uint? _frame;
    public bool frameSpecified { get => _frame.HasValue; set => _frame = value ? _frame ?? 0 : null; }
    public bool ShouldSerializeframe() => _frame.HasValue;
    public void Resetframe() => _frame = null;

    uint? _fire_player_id;
    public bool fire_player_idSpecified { get => _fire_player_id.HasValue; set => _fire_player_id = value ? _fire_player_id ?? 0 : null; }
    public bool ShouldSerializefire_player_id() => _fire_player_id.HasValue;
    public void Resetfire_player_id() => _fire_player_id = null;

    /// <summary>
    /// Lets a hit with 0 damage be stated outright, apart from a record where damage was left
    /// unset.
    /// </summary>
    uint? _damage;
    public bool damageSpecified { get => _damage.HasValue; set => _damage = value ? _damage ?? 0 : null; }
    public bool ShouldSerializedamage() => _damage.HasValue;
    public void Resetdamage() => _damage = null;
}

partial class PB_TN_SC_Torpedo
{
    uint? _id;
    public bool idSpecified { get => _id.HasValue; set => _id = value ? _id ?? 0 : null; }
    public bool ShouldSerializeid() => _id.HasValue;
    public void Resetid() => _id = null;

    uint? _fire_player_id;
    public bool fire_player_idSpecified { get => _fire_player_id.HasValue; set => _fire_player_id = value ? _fire_player_id ?? 0 : null; }
    public bool ShouldSerializefire_player_id() => _fire_player_id.HasValue;
    public void Resetfire_player_id() => _fire_player_id = null;

    /// <summary>
    /// Presence rests on HasValue, not on comparison with 0, so a torpedo lying exactly on an axis
    /// keeps its coordinate. Even NaN counts as present.
    /// </summary>
    float? _x;
    public bool xSpecified { get => _x.HasValue; set => _x = value ? _x ?? 0 : null; }
    public bool ShouldSerializex() => _x.HasValue;
    public void Resetx() => _x = null;

    /// <summary>
    /// Tracked apart from _x: a position is complete only when both xSpecified and ySpecified are
    /// true.
    /// </summary>
    float? _y;
    public bool ySpecified { get => _y.HasValue; set => _y = value ? _y ?? 0 : null; }
    public bool ShouldSerializey() => _y.HasValue;
    public void Resety() => _y = null;

    /// <summary>
    /// An angle of 0 is a real heading, and the null state keeps it from being dropped as a
    /// default.
    /// </summary>
    float? _ang;
    public bool angSpecified { get => _ang.HasValue; set => _ang = value ? _ang ?? 0 : null; }
    public bool ShouldSerializeang() => _ang.HasValue;
    public void Resetang() => _ang = null;

    /// <summary>
    /// The velocity is held as two separate components. A torpedo moving along one axis has a
    /// present 0 in the other, which is not the same as an unknown speed.
    /// </summary>
    float? _line_vel_x;
    public bool line_vel_xSpecified { get => _line_vel_x.HasValue; set => _line_vel_x = value ? _line_vel_x ?? 0 : null; }
    public bool ShouldSerializeline_vel_x() => _line_vel_x.HasValue;
    public void Resetline_vel_x() => _line_vel_x = null;

    float? _line_vel_y;
    public bool line_vel_ySpecified { get => _line_vel_y.HasValue; set => _line_vel_y = value ? _line_vel_y ?? 0 : null; }
    public bool ShouldSerializeline_vel_y() => _line_vel_y.HasValue;
    public void Resetline_vel_y() => _line_vel_y = null;
}

partial class PB_TN_SC_Torpedos
{
    /// <summary>
    /// Only the frame needs tracking; the record's list shows by its count whether it has entries.
    /// </summary>
    uint? _frame;
    public bool frameSpecified { get => _frame.HasValue; set => _frame = value ? _frame ?? 0 : null; }
    public bool ShouldSerializeframe() => _frame.HasValue;
    public void Resetframe() => _frame = null;
}

partial class PB_TN_SC_TorpedoState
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
    /// Resetting the state leaves id and position untouched, so a reused record must have each
    /// value reset in turn.
    /// </summary>
    TORPEDO_STATE? _state;
    public bool stateSpecified { get => _state.HasValue; set => _state = value ? _state ?? default : null; }
    public bool ShouldSerializestate() => _state.HasValue;
    public void Resetstate() => _state = null;

    /// <summary>
    /// Position is optional beside the state, so a state change can be sent without coordinates. A
    /// reader should check presence before moving anything to 0, 0.
    /// </summary>
    float? _x;
    public bool xSpecified { get => _x.HasValue; set => _x = value ? _x ?? 0 : null; }
    public bool ShouldSerializex() => _x.HasValue;
    public void Resetx() => _x = null;

    float? _y;
    public bool ySpecified { get => _y.HasValue; set => _y = value ? _y ?? 0 : null; }
    public bool ShouldSerializey() => _y.HasValue;
    public void Resety() => _y = null;
}

partial class PB_TN_SC_Plane
{
    uint? _id;
    public bool idSpecified { get => _id.HasValue; set => _id = value ? _id ?? 0 : null; }
    public bool ShouldSerializeid() => _id.HasValue;
    public void Resetid() => _id = null;

    uint? _fire_player_id;
    public bool fire_player_idSpecified { get => _fire_player_id.HasValue; set => _fire_player_id = value ? _fire_player_id ?? 0 : null; }
    public bool ShouldSerializefire_player_id() => _fire_player_id.HasValue;
    public void Resetfire_player_id() => _fire_player_id = null;

    /// <summary>
    /// A plane whose state was never set reports false from stateSpecified, even though the enum
    /// also has a zero value.
    /// </summary>
    PLANE_STATE? _state;
    public bool stateSpecified { get => _state.HasValue; set => _state = value ? _state ?? default : null; }
    public bool ShouldSerializestate() => _state.HasValue;
    public void Resetstate() => _state = null;

    /// <summary>
    /// The start, end, back and offset points below are eight separate floats. Setting one half of
    /// a point doesn't mark the other as present.
    /// </summary>
    float? _start_x;
    public bool start_xSpecified { get => _start_x.HasValue; set => _start_x = value ? _start_x ?? 0 : null; }
    public bool ShouldSerializestart_x() => _start_x.HasValue;
    public void Resetstart_x() => _start_x = null;

    float? _start_y;
    public bool start_ySpecified { get => _start_y.HasValue; set => _start_y = value ? _start_y ?? 0 : null; }
    public bool ShouldSerializestart_y() => _start_y.HasValue;
    public void Resetstart_y() => _start_y = null;

    float? _end_x;
    public bool end_xSpecified { get => _end_x.HasValue; set => _end_x = value ? _end_x ?? 0 : null; }
    public bool ShouldSerializeend_x() => _end_x.HasValue;
    public void Resetend_x() => _end_x = null;

    float? _end_y;
    public bool end_ySpecified { get => _end_y.HasValue; set => _end_y = value ? _end_y ?? 0 : null; }
    public bool ShouldSerializeend_y() => _end_y.HasValue;
    public void Resetend_y() => _end_y = null;

    /// <summary>
    /// Clearing the back point takes two calls, Resetback_x and Resetback_y; the start and end
    /// points keep their values.
    /// </summary>
    float? _back_x;
    public bool back_xSpecified { get => _back_x.HasValue; set => _back_x = value ? _back_x ?? 0 : null; }
    public bool ShouldSerializeback_x() => _back_x.HasValue;
    public void Resetback_x() => _back_x = null;

    float? _back_y;
    public bool back_ySpecified { get => _back_y.HasValue; set => _back_y = value ? _back_y ?? 0 : null; }
    public bool ShouldSerializeback_y() => _back_y.HasValue;
    public void Resetback_y() => _back_y = null;

    /// <summary>
    /// An offset of 0 is held as a value, so no offset and an offset of nothing remain distinct.
    /// </summary>
    float? _offset_x;
    public bool offset_xSpecified { get => _offset_x.HasValue; set => _offset_x = value ? _offset_x ?? 0 : null; }
    public bool ShouldSerializeoffset_x() => _offset_x.HasValue;
    public void Resetoffset_x() => _offset_x = null;

    float? _offset_y;
    public bool offset_ySpecified { get => _offset_y.HasValue; set => _offset_y = value ? _offset_y ?? 0 : null; }
    public bool ShouldSerializeoffset_y() => _offset_y.HasValue;
    public void Resetoffset_y() => _offset_y = null;

    /// <summary>
    /// No check compares this with _total_fly_frames, so the sender must keep the pair consistent.
    /// </summary>
    uint? _cur_fly_frames;
    public bool cur_fly_framesSpecified { get => _cur_fly_frames.HasValue; set => _cur_fly_frames = value ? _cur_fly_frames ?? 0 : null; }
    public bool ShouldSerializecur_fly_frames() => _cur_fly_frames.HasValue;
    public void Resetcur_fly_frames() => _cur_fly_frames = null;

    /// <summary>
    /// Marking an unset total as present stores 0, so a reader that works out progress, such as 30
    /// of 120 frames = 0.25, must guard against dividing by it.
    /// </summary>
    uint? _total_fly_frames;
    public bool total_fly_framesSpecified { get => _total_fly_frames.HasValue; set => _total_fly_frames = value ? _total_fly_frames ?? 0 : null; }
    public bool ShouldSerializetotal_fly_frames() => _total_fly_frames.HasValue;
    public void Resettotal_fly_frames() => _total_fly_frames = null;

    uint? _gun_id;
    public bool gun_idSpecified { get => _gun_id.HasValue; set => _gun_id = value ? _gun_id ?? 0 : null; }
    public bool ShouldSerializegun_id() => _gun_id.HasValue;
    public void Resetgun_id() => _gun_id = null;
}

partial class PB_TN_SC_Planes
{
    /// <summary>
    /// Belongs to the list record as a whole; the planes inside it have no frame value of their
    /// own.
    /// </summary>
    uint? _frame;
    public bool frameSpecified { get => _frame.HasValue; set => _frame = value ? _frame ?? 0 : null; }
    public bool ShouldSerializeframe() => _frame.HasValue;
    public void Resetframe() => _frame = null;
}

partial class PB_TN_SC_PlaneState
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
    /// Held separately from the state in PB_TN_SC_Plane: assigning one record doesn't update the
    /// other.
    /// </summary>
    PLANE_STATE? _state;
    public bool stateSpecified { get => _state.HasValue; set => _state = value ? _state ?? default : null; }
    public bool ShouldSerializestate() => _state.HasValue;
    public void Resetstate() => _state = null;

    /// <summary>
    /// The helper names keep the exact letter case of byID, because lookup by name is
    /// case-sensitive; ShouldSerializeById would not be found.
    /// </summary>
    uint? _byID;
    public bool byIDSpecified { get => _byID.HasValue; set => _byID = value ? _byID ?? 0 : null; }
    public bool ShouldSerializebyID() => _byID.HasValue;
    public void ResetbyID() => _byID = null;

    uint? _gun_id;
    public bool gun_idSpecified { get => _gun_id.HasValue; set => _gun_id = value ? _gun_id ?? 0 : null; }
    public bool ShouldSerializegun_id() => _gun_id.HasValue;
    public void Resetgun_id() => _gun_id = null;

    /// <summary>
    /// Optional, so a state that has no use for it can leave it out instead of sending a 0 that
    /// could be read as data.
    /// </summary>
    uint? _param;
    public bool paramSpecified { get => _param.HasValue; set => _param = value ? _param ?? 0 : null; }
    public bool ShouldSerializeparam() => _param.HasValue;
    public void Resetparam() => _param = null;
}

partial class PB_TN_SC_WarpMoveState
{
    uint? _player_id;
    public bool player_idSpecified { get => _player_id.HasValue; set => _player_id = value ? _player_id ?? 0 : null; }
    public bool ShouldSerializeplayer_id() => _player_id.HasValue;
    public void Resetplayer_id() => _player_id = null;
}

partial class PB_TN_SC_AIState
{
    uint? _player_id;
    public bool player_idSpecified { get => _player_id.HasValue; set => _player_id = value ? _player_id ?? 0 : null; }
    public bool ShouldSerializeplayer_id() => _player_id.HasValue;
    public void Resetplayer_id() => _player_id = null;

    /// <summary>
    /// A string is already a reference, so null itself marks absence and no HasValue is needed.
    /// </summary>
    string? _state;
    /// <summary>
    /// Marking the text present must leave something other than null, so an unset one gets an empty
    /// string; text already held is kept.
    /// </summary>
    public bool stateSpecified { get => _state != null; set => _state = value ? _state ?? "" : null; }
    public bool ShouldSerializestate() => _state != null;
    public void Resetstate() => _state = null;
}

partial class PB_TN_SC_AIPath
{
    uint? _player_id;
    public bool player_idSpecified { get => _player_id.HasValue; set => _player_id = value ? _player_id ?? 0 : null; }
    public bool ShouldSerializeplayer_id() => _player_id.HasValue;
    public void Resetplayer_id() => _player_id = null;

    uint? _point_id;
    public bool point_idSpecified { get => _point_id.HasValue; set => _point_id = value ? _point_id ?? 0 : null; }
    public bool ShouldSerializepoint_id() => _point_id.HasValue;
    public void Resetpoint_id() => _point_id = null;

    /// <summary>
    /// Both halves of the point have their own presence, and point_id can be sent without either.
    /// </summary>
    float? _point_x;
    public bool point_xSpecified { get => _point_x.HasValue; set => _point_x = value ? _point_x ?? 0 : null; }
    public bool ShouldSerializepoint_x() => _point_x.HasValue;
    public void Resetpoint_x() => _point_x = null;

    float? _point_y;
    public bool point_ySpecified { get => _point_y.HasValue; set => _point_y = value ? _point_y ?? 0 : null; }
    public bool ShouldSerializepoint_y() => _point_y.HasValue;
    public void Resetpoint_y() => _point_y = null;

    /// <summary>
    /// Marking an unset state as present gives 0, which PATH_POINT_STATE names PATH_POINT_DEAD;
    /// assign the real state instead of relying on the flag.
    /// </summary>
    PATH_POINT_STATE? _state;
    public bool stateSpecified { get => _state.HasValue; set => _state = value ? _state ?? default : null; }
    public bool ShouldSerializestate() => _state.HasValue;
    public void Resetstate() => _state = null;
}

partial class PB_TN_SC_DepthBomb
{
    uint? _frame;
    public bool frameSpecified { get => _frame.HasValue; set => _frame = value ? _frame ?? 0 : null; }
    public bool ShouldSerializeframe() => _frame.HasValue;
    public void Resetframe() => _frame = null;

    /// <summary>
    /// Kept apart from _frame, so a record may name the id without a frame, or the reverse.
    /// </summary>
    uint? _id;
    public bool idSpecified { get => _id.HasValue; set => _id = value ? _id ?? 0 : null; }
    public bool ShouldSerializeid() => _id.HasValue;
    public void Resetid() => _id = null;
}
