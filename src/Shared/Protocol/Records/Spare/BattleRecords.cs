/*
 * Declares protobuf-net records derived from BattleRecord. Some add no data, so receiving the type
 * is the entire message; others carry gun, movement or path values, with lists and nested records
 * written inside their parent. The ProtoMember number, not the name, identifies a field on the
 * wire, so a number in use must keep its meaning and type.
 */
using ProtoBuf;

namespace Tessarn.Shared.Protocol.Records.Spare;

[ProtoContract]
public sealed class PB_SS_Link : BattleRecord;

[ProtoContract]
public sealed class PB_SS_Unlink : BattleRecord;

[ProtoContract]
public sealed class PB_SS_PingTodo : BattleRecord;

[ProtoContract]
public sealed class PB_Disconnect : BattleRecord;

[ProtoContract]
public sealed class PB_TN_SC_ServerMsg : BattleRecord
{
    /// <summary>
    /// IsRequired makes protobuf-net write msg even at 0, where an optional int would be left out.
    /// </summary>
    [ProtoMember(1, IsRequired = true)] public int msg;
}

[ProtoContract]
public sealed partial class PB_TN_CachedMoveState : BattleRecord
{
    [ProtoMember(1)] public partial uint frame { get; set; }
    [ProtoMember(2)] public partial bool is_alive { get; set; }
    [ProtoMember(3)] public partial uint life_section { get; set; }
    [ProtoMember(4)] public partial uint section { get; set; }
    /// <summary>
    /// Null until a move state is attached, and protobuf-net writes nothing for null, so readers
    /// must check it.
    /// </summary>
    [ProtoMember(5)] public PB_TN_MoveState? ms;
}

[ProtoContract]
public sealed partial class PB_TN_SC_SubGun : BattleRecord
{
    [ProtoMember(1)] public partial uint gun_id { get; set; }
    [ProtoMember(2)] public partial uint target_id { get; set; }
}

[ProtoContract]
public sealed partial class PB_TN_SC_SubGuns : BattleRecord
{
    [ProtoMember(1)] public partial uint frame { get; set; }
    [ProtoMember(2)] public partial uint fire_player_id { get; set; }
    [ProtoMember(3)] public partial uint damage { get; set; }
    /// <summary>
    /// No setter is needed, because protobuf-net adds decoded guns to this list. The frame,
    /// fire_player_id and damage above are stated once for the entire list.
    /// </summary>
    [ProtoMember(4)] public List<PB_TN_SC_SubGun> sub_guns { get; } = [];
}

[ProtoContract]
public sealed partial class PB_TN_SC_WarpMoveState : BattleRecord
{
    [ProtoMember(1)] public partial uint player_id { get; set; }
    [ProtoMember(2)] public PB_TN_MoveState? movestate;
}

[ProtoContract]
public sealed partial class PB_TN_SC_AIState : BattleRecord
{
    [ProtoMember(1)] public partial uint player_id { get; set; }
    [ProtoMember(2)] public partial string state { get; set; }
}

[ProtoContract]
public sealed partial class PB_TN_SC_AIPath : BattleRecord
{
    [ProtoMember(1)] public partial uint player_id { get; set; }
    [ProtoMember(2)] public partial uint point_id { get; set; }
    [ProtoMember(3)] public partial float point_x { get; set; }
    [ProtoMember(4)] public partial float point_y { get; set; }
    [ProtoMember(5)] public partial PATH_POINT_STATE state { get; set; }
}
