using ProtoBuf;

namespace Tessarn.Shared.Protocol.Records;

[ProtoContract]
public sealed partial class PB_TN_SC_UserData : BattleRecord
{
    [ProtoMember(1)] public string nickname { get => _nickname ?? ""; set => _nickname = value; }
    [ProtoMember(2, IsRequired = true)] public int trophy;
    [ProtoMember(3, IsRequired = true)] public int level;
    [ProtoMember(4, IsRequired = true)] public int repair;
    [ProtoMember(5)] public string country { get => _country ?? ""; set => _country = value; }
    [ProtoMember(6)] public string ip_country { get => _ip_country ?? ""; set => _ip_country = value; }
    [ProtoMember(7)] public uint arena_level { get => _arena_level ?? 0; set => _arena_level = value; }
    [ProtoMember(8)] public string legion_name { get => _legion_name ?? ""; set => _legion_name = value; }
    [ProtoMember(9)] public int win_trophy { get => _win_trophy ?? 0; set => _win_trophy = value; }
    [ProtoMember(10)] public int loss_trophy { get => _loss_trophy ?? 0; set => _loss_trophy = value; }
    [ProtoMember(11)] public string server_list { get => _server_list ?? ""; set => _server_list = value; }
    [ProtoMember(12)] public uint match_level { get => _match_level ?? 0; set => _match_level = value; }
    [ProtoMember(13)] public string legion_country { get => _legion_country ?? ""; set => _legion_country = value; }
    [ProtoMember(14)] public bool is_vip { get => _is_vip ?? false; set => _is_vip = value; }
}

[ProtoContract]
public sealed partial class PB_TN_SC_ShipData : BattleRecord
{
    [ProtoMember(1)] public uint ship_id { get => _ship_id ?? 0; set => _ship_id = value; }
    [ProtoMember(2)] public uint level { get => _level ?? 0; set => _level = value; }
    [ProtoMember(3)] public uint std_level { get => _std_level ?? 0; set => _std_level = value; }
    [ProtoMember(4)] public List<uint> parts_lvl { get; } = [];
    [ProtoMember(5)] public uint deck_idx { get => _deck_idx ?? 0; set => _deck_idx = value; }
    [ProtoMember(6)] public float attack_factor { get => _attack_factor ?? 0; set => _attack_factor = value; }
    [ProtoMember(7)] public float defend_factor { get => _defend_factor ?? 0; set => _defend_factor = value; }
    [ProtoMember(8)] public uint hp { get => _hp ?? 0; set => _hp = value; }
    [ProtoMember(9)] public uint df { get => _df ?? 0; set => _df = value; }
    [ProtoMember(10)] public float speed { get => _speed ?? 0; set => _speed = value; }
    [ProtoMember(11)] public uint repair { get => _repair ?? 0; set => _repair = value; }
    [ProtoMember(12)] public uint damage { get => _damage ?? 0; set => _damage = value; }
    [ProtoMember(13)] public uint reload { get => _reload ?? 0; set => _reload = value; }
    [ProtoMember(14)] public uint sub_damage { get => _sub_damage ?? 0; set => _sub_damage = value; }
    [ProtoMember(15)] public uint he_damage { get => _he_damage ?? 0; set => _he_damage = value; }
    [ProtoMember(16)] public uint burn_damage { get => _burn_damage ?? 0; set => _burn_damage = value; }
    [ProtoMember(17)] public float burn_secs { get => _burn_secs ?? 0; set => _burn_secs = value; }
    [ProtoMember(18)] public uint torpedo_damage { get => _torpedo_damage ?? 0; set => _torpedo_damage = value; }
    [ProtoMember(19)] public float torpedo_speed { get => _torpedo_speed ?? 0; set => _torpedo_speed = value; }
    [ProtoMember(20)] public uint torpedo_reload { get => _torpedo_reload ?? 0; set => _torpedo_reload = value; }
    [ProtoMember(21)] public uint plane_hp { get => _plane_hp ?? 0; set => _plane_hp = value; }
    [ProtoMember(22)] public uint plane_damage { get => _plane_damage ?? 0; set => _plane_damage = value; }
    [ProtoMember(23)] public uint plane_reload { get => _plane_reload ?? 0; set => _plane_reload = value; }
    [ProtoMember(24)] public uint oxygen { get => _oxygen ?? 0; set => _oxygen = value; }
    [ProtoMember(25)] public uint robot_think_secs { get => _robot_think_secs ?? 0; set => _robot_think_secs = value; }
}

[ProtoContract]
public sealed partial class PB_TN_SC_CrewData : BattleRecord
{
    [ProtoMember(1)] public int gun_reload { get => _gun_reload ?? 0; set => _gun_reload = value; }
    [ProtoMember(2)] public int subgun_reload { get => _subgun_reload ?? 0; set => _subgun_reload = value; }
    [ProtoMember(3)] public int torpedo_reload { get => _torpedo_reload ?? 0; set => _torpedo_reload = value; }
    [ProtoMember(4)] public int plane_reload { get => _plane_reload ?? 0; set => _plane_reload = value; }
    [ProtoMember(5)] public int gun_defense { get => _gun_defense ?? 0; set => _gun_defense = value; }
    [ProtoMember(6)] public int subgun_defense { get => _subgun_defense ?? 0; set => _subgun_defense = value; }
    [ProtoMember(7)] public int torpedo_defense { get => _torpedo_defense ?? 0; set => _torpedo_defense = value; }
    [ProtoMember(8)] public int plane_defense { get => _plane_defense ?? 0; set => _plane_defense = value; }
    [ProtoMember(9)] public int speed { get => _speed ?? 0; set => _speed = value; }
    [ProtoMember(10)] public int repair { get => _repair ?? 0; set => _repair = value; }
}
