/*
 * Lays out three protobuf-net records on the wire: a player's profile, the figures of one ship and
 * those of one crew. The ProtoMember numbers tie a member to the wire, not its name or place, so a
 * number must keep its meaning and type while any peer uses it. The partial properties have their
 * set-or-unset state in PlayerRecords.Presence.cs. PB_TN_SC_StaticPlayerInfo carries one of each
 * record, while PB_TN_SC_PreparePlayerInfo carries one profile and lists of ships and crews.
 */
using ProtoBuf;

namespace Tessarn.Shared.Protocol.Records;

[ProtoContract]
public sealed partial class PB_TN_SC_UserData : BattleRecord
{
    [ProtoMember(1, IsRequired = true)] public partial string nickname { get; set; }
    /// <summary>
    /// A plain field with no presence state. It is 0 until assigned, and IsRequired makes
    /// protobuf-net write that 0, so the receiver can't tell it from a real 0.
    /// </summary>
    [ProtoMember(2, IsRequired = true)] public int trophy;
    [ProtoMember(3, IsRequired = true)] public int level;
    [ProtoMember(4, IsRequired = true)] public int repair;
    [ProtoMember(5, IsRequired = true)] public partial string country { get; set; }
    [ProtoMember(6)] public partial string ip_country { get; set; }
    [ProtoMember(7)] public partial uint arena_level { get; set; }
    [ProtoMember(8)] public partial string legion_name { get; set; }
    [ProtoMember(9)] public partial int win_trophy { get; set; }
    [ProtoMember(10)] public partial int loss_trophy { get; set; }
    [ProtoMember(11)] public partial string server_list { get; set; }
    [ProtoMember(12)] public partial uint match_level { get; set; }
    [ProtoMember(13)] public partial string legion_country { get; set; }
    [ProtoMember(14)] public partial bool is_vip { get; set; }
}

[ProtoContract]
public sealed partial class PB_TN_SC_ShipData : BattleRecord
{
    [ProtoMember(1)] public partial uint ship_id { get; set; }
    [ProtoMember(2)] public partial uint level { get; set; }
    [ProtoMember(3)] public partial uint std_level { get; set; }
    /// <summary>
    /// Has no setter: callers fill or clear the list in place, and protobuf-net adds to it on
    /// reading. An empty list writes nothing, so it looks the same as an absent one.
    /// </summary>
    [ProtoMember(4)] public List<uint> parts_lvl { get; } = [];
    [ProtoMember(5)] public partial uint deck_idx { get; set; }
    [ProtoMember(6)] public partial float attack_factor { get; set; }
    [ProtoMember(7)] public partial float defend_factor { get; set; }
    [ProtoMember(8)] public partial uint hp { get; set; }
    [ProtoMember(9)] public partial uint df { get; set; }
    [ProtoMember(10)] public partial float speed { get; set; }
    [ProtoMember(11)] public partial uint repair { get; set; }
    [ProtoMember(12)] public partial uint damage { get; set; }
    [ProtoMember(13)] public partial uint reload { get; set; }
    [ProtoMember(14)] public partial uint sub_damage { get; set; }
    [ProtoMember(15)] public partial uint he_damage { get; set; }
    /// <summary>
    /// The last number here with a one-byte key. A key is the number shifted left by 3 plus the
    /// wire type: 15 gives 120, which fits in seven bits, and 16 gives 128, which takes two bytes.
    /// </summary>
    [ProtoMember(16)] public partial uint burn_damage { get; set; }
    [ProtoMember(17)] public partial float burn_secs { get; set; }
    [ProtoMember(18)] public partial uint torpedo_damage { get; set; }
    [ProtoMember(19)] public partial float torpedo_speed { get; set; }
    [ProtoMember(20)] public partial uint torpedo_reload { get; set; }
    [ProtoMember(21)] public partial uint plane_hp { get; set; }
    [ProtoMember(22)] public partial uint plane_damage { get; set; }
    [ProtoMember(23)] public partial uint plane_reload { get; set; }
    [ProtoMember(24)] public partial uint oxygen { get; set; }
    [ProtoMember(25)] public partial uint robot_think_secs { get; set; }
}

[ProtoContract]
public sealed partial class PB_TN_SC_CrewData : BattleRecord
{
    [ProtoMember(1)] public partial int gun_reload { get; set; }
    [ProtoMember(2)] public partial int subgun_reload { get; set; }
    /// <summary>
    /// Number 3 here but 20 in the ship record, so bytes of one can't be read as the other.
    /// </summary>
    [ProtoMember(3)] public partial int torpedo_reload { get; set; }
    [ProtoMember(4)] public partial int plane_reload { get; set; }
    [ProtoMember(5)] public partial int gun_defense { get; set; }
    [ProtoMember(6)] public partial int subgun_defense { get; set; }
    [ProtoMember(7)] public partial int torpedo_defense { get; set; }
    [ProtoMember(8)] public partial int plane_defense { get; set; }
    [ProtoMember(9)] public partial int speed { get; set; }
    [ProtoMember(10)] public partial int repair { get; set; }
}
