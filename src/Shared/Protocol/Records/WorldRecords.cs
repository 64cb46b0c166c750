using ProtoBuf;

namespace Tessarn.Shared.Protocol.Records;

[ProtoContract]
public sealed partial class PB_TN_SC_OutOfBounds : BattleRecord
{
    [ProtoMember(1)] public uint frame { get => _frame ?? 0; set => _frame = value; }
    [ProtoMember(2)] public uint player_id { get => _player_id ?? 0; set => _player_id = value; }
    [ProtoMember(3)] public OUT_OF_BOUNDS_STATE state { get => _state ?? default; set => _state = Known(value); }
    [ProtoMember(4)] public uint secs { get => _secs ?? 0; set => _secs = value; }
}

[ProtoContract]
public sealed partial class PB_TN_SC_SubGun : BattleRecord
{
    [ProtoMember(1)] public uint gun_id { get => _gun_id ?? 0; set => _gun_id = value; }
    [ProtoMember(2)] public uint target_id { get => _target_id ?? 0; set => _target_id = value; }
}

[ProtoContract]
public sealed partial class PB_TN_SC_SubGuns : BattleRecord
{
    [ProtoMember(1)] public uint frame { get => _frame ?? 0; set => _frame = value; }
    [ProtoMember(2)] public uint fire_player_id { get => _fire_player_id ?? 0; set => _fire_player_id = value; }
    [ProtoMember(3)] public uint damage { get => _damage ?? 0; set => _damage = value; }
    [ProtoMember(4)] public List<PB_TN_SC_SubGun> sub_guns { get; } = [];
}

[ProtoContract]
public sealed partial class PB_TN_SC_Torpedo : BattleRecord
{
    [ProtoMember(1)] public uint id { get => _id ?? 0; set => _id = value; }
    [ProtoMember(2)] public uint fire_player_id { get => _fire_player_id ?? 0; set => _fire_player_id = value; }
    [ProtoMember(3)] public float x { get => _x ?? 0; set => _x = value; }
    [ProtoMember(4)] public float y { get => _y ?? 0; set => _y = value; }
    [ProtoMember(5)] public float ang { get => _ang ?? 0; set => _ang = value; }
    [ProtoMember(6)] public float line_vel_x { get => _line_vel_x ?? 0; set => _line_vel_x = value; }
    [ProtoMember(7)] public float line_vel_y { get => _line_vel_y ?? 0; set => _line_vel_y = value; }
}

[ProtoContract]
public sealed partial class PB_TN_SC_Torpedos : BattleRecord
{
    [ProtoMember(1)] public uint frame { get => _frame ?? 0; set => _frame = value; }
    [ProtoMember(2)] public List<PB_TN_SC_Torpedo> torpedos { get; } = [];
}

[ProtoContract]
public sealed partial class PB_TN_SC_TorpedoState : BattleRecord
{
    [ProtoMember(1)] public uint frame { get => _frame ?? 0; set => _frame = value; }
    [ProtoMember(2)] public uint id { get => _id ?? 0; set => _id = value; }
    [ProtoMember(3)] public TORPEDO_STATE state { get => _state ?? default; set => _state = Known(value); }
    [ProtoMember(4)] public float x { get => _x ?? 0; set => _x = value; }
    [ProtoMember(5)] public float y { get => _y ?? 0; set => _y = value; }
    [ProtoMember(6)] public List<PB_TN_SC_HittedPlayer> hitted_players { get; } = [];
}

[ProtoContract]
public sealed partial class PB_TN_SC_Plane : BattleRecord
{
    [ProtoMember(1)] public uint id { get => _id ?? 0; set => _id = value; }
    [ProtoMember(2)] public uint fire_player_id { get => _fire_player_id ?? 0; set => _fire_player_id = value; }
    [ProtoMember(3)] public PLANE_STATE state { get => _state ?? default; set => _state = Known(value); }
    [ProtoMember(4)] public float start_x { get => _start_x ?? 0; set => _start_x = value; }
    [ProtoMember(5)] public float start_y { get => _start_y ?? 0; set => _start_y = value; }
    [ProtoMember(6)] public float end_x { get => _end_x ?? 0; set => _end_x = value; }
    [ProtoMember(7)] public float end_y { get => _end_y ?? 0; set => _end_y = value; }
    [ProtoMember(8)] public float back_x { get => _back_x ?? 0; set => _back_x = value; }
    [ProtoMember(9)] public float back_y { get => _back_y ?? 0; set => _back_y = value; }
    [ProtoMember(10)] public float offset_x { get => _offset_x ?? 0; set => _offset_x = value; }
    [ProtoMember(11)] public float offset_y { get => _offset_y ?? 0; set => _offset_y = value; }
    [ProtoMember(12)] public uint cur_fly_frames { get => _cur_fly_frames ?? 0; set => _cur_fly_frames = value; }
    [ProtoMember(13)] public uint total_fly_frames { get => _total_fly_frames ?? 0; set => _total_fly_frames = value; }
    [ProtoMember(14)] public uint gun_id { get => _gun_id ?? 0; set => _gun_id = value; }
}

[ProtoContract]
public sealed partial class PB_TN_SC_Planes : BattleRecord
{
    [ProtoMember(1)] public uint frame { get => _frame ?? 0; set => _frame = value; }
    [ProtoMember(2)] public List<PB_TN_SC_Plane> planes { get; } = [];
}

[ProtoContract]
public sealed partial class PB_TN_SC_PlaneState : BattleRecord
{
    [ProtoMember(1)] public uint frame { get => _frame ?? 0; set => _frame = value; }
    [ProtoMember(2)] public uint id { get => _id ?? 0; set => _id = value; }
    [ProtoMember(3)] public PLANE_STATE state { get => _state ?? default; set => _state = Known(value); }
    [ProtoMember(4)] public uint byID { get => _byID ?? 0; set => _byID = value; }
    [ProtoMember(5)] public uint gun_id { get => _gun_id ?? 0; set => _gun_id = value; }
    [ProtoMember(6)] public uint param { get => _param ?? 0; set => _param = value; }
}

[ProtoContract]
public sealed partial class PB_TN_SC_WarpMoveState : BattleRecord
{
    [ProtoMember(1)] public uint player_id { get => _player_id ?? 0; set => _player_id = value; }
    [ProtoMember(2)] public PB_TN_MoveState? movestate;
}

[ProtoContract]
public sealed partial class PB_TN_SC_AIState : BattleRecord
{
    [ProtoMember(1)] public uint player_id { get => _player_id ?? 0; set => _player_id = value; }
    [ProtoMember(2)] public string state { get => _state ?? ""; set => _state = value; }
}

[ProtoContract]
public sealed partial class PB_TN_SC_AIPath : BattleRecord
{
    [ProtoMember(1)] public uint player_id { get => _player_id ?? 0; set => _player_id = value; }
    [ProtoMember(2)] public uint point_id { get => _point_id ?? 0; set => _point_id = value; }
    [ProtoMember(3)] public float point_x { get => _point_x ?? 0; set => _point_x = value; }
    [ProtoMember(4)] public float point_y { get => _point_y ?? 0; set => _point_y = value; }
    [ProtoMember(5)] public PATH_POINT_STATE state { get => _state ?? default; set => _state = Known(value); }
}

/// <summary>A ship's depth bombs go off.</summary>
[ProtoContract]
public sealed partial class PB_TN_SC_DepthBomb : BattleRecord
{
    [ProtoMember(1)] public uint frame { get => _frame ?? 0; set => _frame = value; }
    [ProtoMember(2)] public uint id { get => _id ?? 0; set => _id = value; }
}
