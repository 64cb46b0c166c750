/*
 * Records which members of the player, ship and crew messages have been given a value, so that a
 * zero, a false or an empty text can be told from nothing at all. A nullable field stands behind
 * each tracked member, and null means not set. PlayerRecords.cs declares the matching partial
 * properties and their wire numbers; the members here answer protobuf-net, which looks for the
 * Specified and ShouldSerialize names when it decides whether to write a member. Flag, check and
 * reset all work on the one field, so they can't disagree.
 */
namespace Tessarn.Shared.Protocol.Records;

partial class PB_TN_SC_UserData
{
    /// <summary>
    /// Null is the unset state and "" is a set one, so the check below gives false for null and
    /// true for empty text. nickname is a required member, and has this internal check but no
    /// public flag or reset.
    /// </summary>
    string? _nickname;
    internal bool ShouldSerializenickname() => _nickname != null;

    /// <summary>
    /// Treated like nickname, since country is required too. ip_country and legion_country are
    /// optional, so they carry a flag and a reset as well.
    /// </summary>
    string? _country;
    internal bool ShouldSerializecountry() => _country != null;

    string? _ip_country;
    /// <summary>
    /// Setting true keeps text already held and stores "" over null, so turning the flag on doesn't
    /// wipe a value. Setting false drops the text for good: with "SE" held, false and then true
    /// leaves "". The ?? binds tighter than the ?:, so this reads as value ? (_ip_country ?? "") :
    /// null.
    /// </summary>
    public bool ip_countrySpecified { get => _ip_country != null; set => _ip_country = value ? _ip_country ?? "" : null; }
    /// <summary>
    /// The name has to be ShouldSerialize plus the exact member name, lower case and underscore
    /// included, or the convention no longer ties the two together. Renaming the property alone
    /// still builds, and the break shows only on the wire.
    /// </summary>
    public bool ShouldSerializeip_country() => _ip_country != null;
    /// <summary>
    /// Has the same result as setting ip_countrySpecified to false: the next write leaves the
    /// member out.
    /// </summary>
    public void Resetip_country() => _ip_country = null;

    /// <summary>
    /// Nullable so that a level of 0 can be sent. For an optional uint with no presence members,
    /// protobuf-net takes 0 as the default and drops it, and the receiver can't tell 0 from not
    /// given.
    /// </summary>
    uint? _arena_level;
    /// <summary>
    /// With 7 held, true leaves 7 and false leaves null. A later true then gives 0, because the 7
    /// is gone.
    /// </summary>
    public bool arena_levelSpecified { get => _arena_level.HasValue; set => _arena_level = value ? _arena_level ?? 0 : null; }
    public bool ShouldSerializearena_level() => _arena_level.HasValue;
    public void Resetarena_level() => _arena_level = null;

    /// <summary>
    /// Null and "" reach the receiver in different ways: null writes no field, while "" writes a
    /// field of length zero.
    /// </summary>
    string? _legion_name;
    public bool legion_nameSpecified { get => _legion_name != null; set => _legion_name = value ? _legion_name ?? "" : null; }
    public bool ShouldSerializelegion_name() => _legion_name != null;
    public void Resetlegion_name() => _legion_name = null;

    /// <summary>
    /// Signed, so an amount below zero can be held. protobuf-net writes an int as a plain varint by
    /// default, so -1 takes ten bytes where 1 takes one.
    /// </summary>
    int? _win_trophy;
    public bool win_trophySpecified { get => _win_trophy.HasValue; set => _win_trophy = value ? _win_trophy ?? 0 : null; }
    public bool ShouldSerializewin_trophy() => _win_trophy.HasValue;
    public void Resetwin_trophy() => _win_trophy = null;

    /// <summary>
    /// Tracked apart from win_trophy. Either can be set while the other is null, and nothing here
    /// ties their signs or sizes together.
    /// </summary>
    int? _loss_trophy;
    public bool loss_trophySpecified { get => _loss_trophy.HasValue; set => _loss_trophy = value ? _loss_trophy ?? 0 : null; }
    public bool ShouldSerializeloss_trophy() => _loss_trophy.HasValue;
    public void Resetloss_trophy() => _loss_trophy = null;

    /// <summary>
    /// A single text, not a repeated member, so a null test is enough to show presence.
    /// </summary>
    string? _server_list;
    public bool server_listSpecified { get => _server_list != null; set => _server_list = value ? _server_list ?? "" : null; }
    public bool ShouldSerializeserver_list() => _server_list != null;
    public void Resetserver_list() => _server_list = null;

    uint? _match_level;
    public bool match_levelSpecified { get => _match_level.HasValue; set => _match_level = value ? _match_level ?? 0 : null; }
    public bool ShouldSerializematch_level() => _match_level.HasValue;
    public void Resetmatch_level() => _match_level = null;

    string? _legion_country;
    public bool legion_countrySpecified { get => _legion_country != null; set => _legion_country = value ? _legion_country ?? "" : null; }
    public bool ShouldSerializelegion_country() => _legion_country != null;
    public void Resetlegion_country() => _legion_country = null;

    /// <summary>
    /// Has three states: true, false and not given. Raising the flag over null stores false, so
    /// is_vipSpecified says that the answer is known, not that it is yes.
    /// </summary>
    bool? _is_vip;
    public bool is_vipSpecified { get => _is_vip.HasValue; set => _is_vip = value ? _is_vip ?? false : null; }
    public bool ShouldSerializeis_vip() => _is_vip.HasValue;
    public void Resetis_vip() => _is_vip = null;
}

partial class PB_TN_SC_ShipData
{
    /// <summary>
    /// PB_TN_PlayerShipSelect reuses this record for a ship pick. That works because stats left
    /// null take no room on the wire and don't arrive as zeros.
    /// </summary>
    uint? _ship_id;
    public bool ship_idSpecified { get => _ship_id.HasValue; set => _ship_id = value ? _ship_id ?? 0 : null; }
    public bool ShouldSerializeship_id() => _ship_id.HasValue;
    public void Resetship_id() => _ship_id = null;

    /// <summary>
    /// _level and _std_level are separate slots. Setting one leaves the other as it was, so a
    /// reader has to test each flag on its own.
    /// </summary>
    uint? _level;
    public bool levelSpecified { get => _level.HasValue; set => _level = value ? _level ?? 0 : null; }
    public bool ShouldSerializelevel() => _level.HasValue;
    public void Resetlevel() => _level = null;

    uint? _std_level;
    public bool std_levelSpecified { get => _std_level.HasValue; set => _std_level = value ? _std_level ?? 0 : null; }
    public bool ShouldSerializestd_level() => _std_level.HasValue;
    public void Resetstd_level() => _std_level = null;

    /// <summary>
    /// Index 0 and no index are different. Raising deck_idxSpecified over null sends index 0 as if
    /// it had been picked; use Resetdeck_idx to send none.
    /// </summary>
    uint? _deck_idx;
    public bool deck_idxSpecified { get => _deck_idx.HasValue; set => _deck_idx = value ? _deck_idx ?? 0 : null; }
    public bool ShouldSerializedeck_idx() => _deck_idx.HasValue;
    public void Resetdeck_idx() => _deck_idx = null;

    /// <summary>
    /// Raising the flag over null stores 0, not 1. A sender who wants a factor of 1 has to assign
    /// it.
    /// </summary>
    float? _attack_factor;
    public bool attack_factorSpecified { get => _attack_factor.HasValue; set => _attack_factor = value ? _attack_factor ?? 0 : null; }
    public bool ShouldSerializeattack_factor() => _attack_factor.HasValue;
    public void Resetattack_factor() => _attack_factor = null;

    float? _defend_factor;
    public bool defend_factorSpecified { get => _defend_factor.HasValue; set => _defend_factor = value ? _defend_factor ?? 0 : null; }
    public bool ShouldSerializedefend_factor() => _defend_factor.HasValue;
    public void Resetdefend_factor() => _defend_factor = null;

    /// <summary>
    /// Unsigned, so a result below zero has to be clamped before it is stored: an unchecked cast of
    /// -1 to uint gives 4294967295.
    /// </summary>
    uint? _hp;
    public bool hpSpecified { get => _hp.HasValue; set => _hp = value ? _hp ?? 0 : null; }
    public bool ShouldSerializehp() => _hp.HasValue;
    public void Resethp() => _hp = null;

    uint? _df;
    public bool dfSpecified { get => _df.HasValue; set => _df = value ? _df ?? 0 : null; }
    public bool ShouldSerializedf() => _df.HasValue;
    public void Resetdf() => _df = null;

    /// <summary>
    /// HasValue tests for presence and doesn't look at the number, so 0 and even NaN count as set
    /// and are written.
    /// </summary>
    float? _speed;
    public bool speedSpecified { get => _speed.HasValue; set => _speed = value ? _speed ?? 0 : null; }
    public bool ShouldSerializespeed() => _speed.HasValue;
    public void Resetspeed() => _speed = null;

    /// <summary>
    /// A uint here, while PB_TN_SC_CrewData has a signed int of the same name. The two share no
    /// state, and moving a value between them needs a cast.
    /// </summary>
    uint? _repair;
    public bool repairSpecified { get => _repair.HasValue; set => _repair = value ? _repair ?? 0 : null; }
    public bool ShouldSerializerepair() => _repair.HasValue;
    public void Resetrepair() => _repair = null;

    uint? _damage;
    public bool damageSpecified { get => _damage.HasValue; set => _damage = value ? _damage ?? 0 : null; }
    public bool ShouldSerializedamage() => _damage.HasValue;
    public void Resetdamage() => _damage = null;

    uint? _reload;
    public bool reloadSpecified { get => _reload.HasValue; set => _reload = value ? _reload ?? 0 : null; }
    public bool ShouldSerializereload() => _reload.HasValue;
    public void Resetreload() => _reload = null;

    uint? _sub_damage;
    public bool sub_damageSpecified { get => _sub_damage.HasValue; set => _sub_damage = value ? _sub_damage ?? 0 : null; }
    public bool ShouldSerializesub_damage() => _sub_damage.HasValue;
    public void Resetsub_damage() => _sub_damage = null;

    uint? _he_damage;
    public bool he_damageSpecified { get => _he_damage.HasValue; set => _he_damage = value ? _he_damage ?? 0 : null; }
    public bool ShouldSerializehe_damage() => _he_damage.HasValue;
    public void Resethe_damage() => _he_damage = null;

    uint? _burn_damage;
    public bool burn_damageSpecified { get => _burn_damage.HasValue; set => _burn_damage = value ? _burn_damage ?? 0 : null; }
    public bool ShouldSerializeburn_damage() => _burn_damage.HasValue;
    public void Resetburn_damage() => _burn_damage = null;

    /// <summary>
    /// A float, so 2.5 is kept as it is. robot_think_secs further down is a uint and holds whole
    /// numbers only.
    /// </summary>
    float? _burn_secs;
    public bool burn_secsSpecified { get => _burn_secs.HasValue; set => _burn_secs = value ? _burn_secs ?? 0 : null; }
    public bool ShouldSerializeburn_secs() => _burn_secs.HasValue;
    public void Resetburn_secs() => _burn_secs = null;

    /// <summary>
    /// The three torpedo members have a presence state each. With all three null they add no bytes;
    /// with just the damage set, speed and reload reach the receiver as unset, not as 0.
    /// </summary>
    uint? _torpedo_damage;
    public bool torpedo_damageSpecified { get => _torpedo_damage.HasValue; set => _torpedo_damage = value ? _torpedo_damage ?? 0 : null; }
    public bool ShouldSerializetorpedo_damage() => _torpedo_damage.HasValue;
    public void Resettorpedo_damage() => _torpedo_damage = null;

    float? _torpedo_speed;
    public bool torpedo_speedSpecified { get => _torpedo_speed.HasValue; set => _torpedo_speed = value ? _torpedo_speed ?? 0 : null; }
    public bool ShouldSerializetorpedo_speed() => _torpedo_speed.HasValue;
    public void Resettorpedo_speed() => _torpedo_speed = null;

    uint? _torpedo_reload;
    public bool torpedo_reloadSpecified { get => _torpedo_reload.HasValue; set => _torpedo_reload = value ? _torpedo_reload ?? 0 : null; }
    public bool ShouldSerializetorpedo_reload() => _torpedo_reload.HasValue;
    public void Resettorpedo_reload() => _torpedo_reload = null;

    /// <summary>
    /// The plane members follow the same rule as the torpedo ones: nothing makes them come as a
    /// group, so each needs its own check.
    /// </summary>
    uint? _plane_hp;
    public bool plane_hpSpecified { get => _plane_hp.HasValue; set => _plane_hp = value ? _plane_hp ?? 0 : null; }
    public bool ShouldSerializeplane_hp() => _plane_hp.HasValue;
    public void Resetplane_hp() => _plane_hp = null;

    uint? _plane_damage;
    public bool plane_damageSpecified { get => _plane_damage.HasValue; set => _plane_damage = value ? _plane_damage ?? 0 : null; }
    public bool ShouldSerializeplane_damage() => _plane_damage.HasValue;
    public void Resetplane_damage() => _plane_damage = null;

    uint? _plane_reload;
    public bool plane_reloadSpecified { get => _plane_reload.HasValue; set => _plane_reload = value ? _plane_reload ?? 0 : null; }
    public bool ShouldSerializeplane_reload() => _plane_reload.HasValue;
    public void Resetplane_reload() => _plane_reload = null;

    uint? _oxygen;
    public bool oxygenSpecified { get => _oxygen.HasValue; set => _oxygen = value ? _oxygen ?? 0 : null; }
    public bool ShouldSerializeoxygen() => _oxygen.HasValue;
    public void Resetoxygen() => _oxygen = null;

    /// <summary>
    /// A new ship stat needs the same four things as this one, a nullable field, a flag, a check
    /// and a reset, besides its numbered property in PlayerRecords.cs. Copying a block and leaving
    /// one old field name in it still builds when the types match, and then two stats share a
    /// state.
    /// </summary>
    uint? _robot_think_secs;
    public bool robot_think_secsSpecified { get => _robot_think_secs.HasValue; set => _robot_think_secs = value ? _robot_think_secs ?? 0 : null; }
    public bool ShouldSerializerobot_think_secs() => _robot_think_secs.HasValue;
    public void Resetrobot_think_secs() => _robot_think_secs = null;
}

partial class PB_TN_SC_CrewData
{
    /// <summary>
    /// The crew values are signed, so they can go below zero, unlike the uint ship stats. Mixing
    /// the two in C# gives a long: a uint of 30 plus an int of -5 is worked out as the long 25 and
    /// needs a cast back.
    /// </summary>
    int? _gun_reload;
    public bool gun_reloadSpecified { get => _gun_reload.HasValue; set => _gun_reload = value ? _gun_reload ?? 0 : null; }
    public bool ShouldSerializegun_reload() => _gun_reload.HasValue;
    public void Resetgun_reload() => _gun_reload = null;

    int? _subgun_reload;
    public bool subgun_reloadSpecified { get => _subgun_reload.HasValue; set => _subgun_reload = value ? _subgun_reload ?? 0 : null; }
    public bool ShouldSerializesubgun_reload() => _subgun_reload.HasValue;
    public void Resetsubgun_reload() => _subgun_reload = null;

    /// <summary>
    /// Shares its name with a ship stat, but is a separate field with its own type and its own wire
    /// number.
    /// </summary>
    int? _torpedo_reload;
    public bool torpedo_reloadSpecified { get => _torpedo_reload.HasValue; set => _torpedo_reload = value ? _torpedo_reload ?? 0 : null; }
    public bool ShouldSerializetorpedo_reload() => _torpedo_reload.HasValue;
    public void Resettorpedo_reload() => _torpedo_reload = null;

    int? _plane_reload;
    public bool plane_reloadSpecified { get => _plane_reload.HasValue; set => _plane_reload = value ? _plane_reload ?? 0 : null; }
    public bool ShouldSerializeplane_reload() => _plane_reload.HasValue;
    public void Resetplane_reload() => _plane_reload = null;

    /// <summary>
    /// The four defense values are set and reset one by one. A crew with just gun_defense set
    /// writes that one and leaves the other three out.
    /// </summary>
    int? _gun_defense;
    public bool gun_defenseSpecified { get => _gun_defense.HasValue; set => _gun_defense = value ? _gun_defense ?? 0 : null; }
    public bool ShouldSerializegun_defense() => _gun_defense.HasValue;
    public void Resetgun_defense() => _gun_defense = null;

    int? _subgun_defense;
    public bool subgun_defenseSpecified { get => _subgun_defense.HasValue; set => _subgun_defense = value ? _subgun_defense ?? 0 : null; }
    public bool ShouldSerializesubgun_defense() => _subgun_defense.HasValue;
    public void Resetsubgun_defense() => _subgun_defense = null;

    int? _torpedo_defense;
    public bool torpedo_defenseSpecified { get => _torpedo_defense.HasValue; set => _torpedo_defense = value ? _torpedo_defense ?? 0 : null; }
    public bool ShouldSerializetorpedo_defense() => _torpedo_defense.HasValue;
    public void Resettorpedo_defense() => _torpedo_defense = null;

    int? _plane_defense;
    public bool plane_defenseSpecified { get => _plane_defense.HasValue; set => _plane_defense = value ? _plane_defense ?? 0 : null; }
    public bool ShouldSerializeplane_defense() => _plane_defense.HasValue;
    public void Resetplane_defense() => _plane_defense = null;

    /// <summary>
    /// An int, while the ship's speed is a float. A fraction can't be held here: casting 0.5 to int
    /// gives 0, which would then be written as a set value.
    /// </summary>
    int? _speed;
    public bool speedSpecified { get => _speed.HasValue; set => _speed = value ? _speed ?? 0 : null; }
    public bool ShouldSerializespeed() => _speed.HasValue;
    public void Resetspeed() => _speed = null;

    int? _repair;
    public bool repairSpecified { get => _repair.HasValue; set => _repair = value ? _repair ?? 0 : null; }
    public bool ShouldSerializerepair() => _repair.HasValue;
    public void Resetrepair() => _repair = null;
}
