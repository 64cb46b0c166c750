/*
 * Declares the messages that take a room from choosing ships to the running battle, with ship
 * picks, chat, voice, likes and leaving. PB_TN_SC_PlayerInfo is the envelope for one player: it
 * can hold a prepare, static or dynamic record, and the first two hold the profile, ship and crew
 * records of PlayerRecords.cs. Settings of the whole room travel in the three GameInfo records.
 * Enum setters written out here store what Known returns, while plain fields take what they are
 * given. The partial properties have their set-or-unset state in RoomRecords.Presence.cs.
 */
using ProtoBuf;

namespace Tessarn.Shared.Protocol.Records;

/// <summary>A player as the battle fixes them once the ships are chosen.</summary>
[ProtoContract]
public sealed class PB_TN_SC_StaticPlayerInfo : BattleRecord
{
    /// <summary>
    /// Required so that false is written too. An optional bool with no presence state would have
    /// its false dropped as the default.
    /// </summary>
    [ProtoMember(1, IsRequired = true)] public bool is_you;
    /// <summary>
    /// Reading a message goes through this setter as well, so a value off the wire also passes
    /// Known. A team that is never assigned holds the enum's zero, which hasn't passed through it.
    /// </summary>
    [ProtoMember(2, IsRequired = true)] public TEAM_TYPE team { get; set => field = Known(value); }
    [ProtoMember(3, IsRequired = true)] public bool is_first_time;
    [ProtoMember(4, IsRequired = true)] public PLAYER_TYPE type { get; set => field = Known(value); }
    /// <summary>
    /// Starts as null in spite of its type, since null! only quiets the compiler. A null
    /// sub-message isn't written, and reading a message without it leaves null, so whoever builds
    /// the record has to set it. The same goes for the two below.
    /// </summary>
    [ProtoMember(5)] public PB_TN_SC_UserData user_data = null!;
    [ProtoMember(6)] public PB_TN_SC_ShipData ship_data = null!;
    [ProtoMember(7)] public PB_TN_SC_CrewData crew_data = null!;
}

/// <summary>A ship as it is just now: for those who come back, and for corrections.</summary>
[ProtoContract]
public sealed partial class PB_TN_SC_DynamicPlayerInfo : BattleRecord
{
    [ProtoMember(1)] public partial uint frame { get; set; }
    [ProtoMember(2)] public partial uint section { get; set; }
    [ProtoMember(3)] public partial uint exp { get; set; }
    [ProtoMember(4)] public partial uint drop_hp { get; set; }
    [ProtoMember(5)] public partial uint kill_cnt { get; set; }
    [ProtoMember(6)] public partial uint dead_cnt { get; set; }
    [ProtoMember(7)] public partial uint assist_cnt { get; set; }
    [ProtoMember(8)] public partial uint dying_frames { get; set; }
    [ProtoMember(9)] public partial uint reborn_frames { get; set; }
    [ProtoMember(10)] public partial bool managed { get; set; }
    [ProtoMember(11)] public partial int repair { get; set; }
    [ProtoMember(12)] public partial int repairCD { get; set; }
    /// <summary>
    /// Null means that no move state is sent. A sub-message needs no flag, as null already shows it
    /// is absent.
    /// </summary>
    [ProtoMember(13)] public PB_TN_MoveState? ms;
    /// <summary>
    /// Reading adds to the list and doesn't replace it, so merging a message into a filled record
    /// makes it longer. A null element makes protobuf-net throw on writing.
    /// </summary>
    [ProtoMember(14)] public List<PB_TN_SC_PlayerEffect> effect_players { get; } = [];
    [ProtoMember(15)] public List<PB_TN_FireReload> reloads { get; } = [];
    [ProtoMember(16)] public partial int diving_depth { get; set; }
    /// <summary>
    /// 17 is the highest number in use here, so a new member takes 18.
    /// </summary>
    [ProtoMember(17)] public partial int oxygen_frames { get; set; }
}

/// <summary>The settings are final: load the battle.</summary>
[ProtoContract]
public sealed partial class PB_TN_SC_StaticGameInfo : BattleRecord
{
    [ProtoMember(1, IsRequired = true)] public partial string mid { get; set; }
    [ProtoMember(2, IsRequired = true)] public GAME_TYPE type { get; set => field = Known(value); }
    [ProtoMember(3, IsRequired = true)] public GAME_MODE mode { get; set => field = Known(value); }
    [ProtoMember(4, IsRequired = true)] public uint level;
    [ProtoMember(5, IsRequired = true)] public uint map_id;
    [ProtoMember(6, IsRequired = true)] public uint total_frames;
    [ProtoMember(7, IsRequired = true)] public float sight_dis;
    [ProtoMember(8, IsRequired = true)] public uint match_point;
    [ProtoMember(9, IsRequired = true)] public partial string region { get; set; }
    /// <summary>
    /// Number 10 here but 12 in PB_TN_SC_PrepareGameInfo, where 10 is prepare_frames. Numbers 1 to
    /// 9 match in both records, so they are easy to mix up, but a change to one doesn't carry over
    /// to the other.
    /// </summary>
    [ProtoMember(10, IsRequired = true)] public float sonar_dis;
}

/// <summary>One player's change of state. Before the battle it fills the room; in battle it waits for its frame.</summary>
[ProtoContract]
public sealed partial class PB_TN_SC_PlayerInfo : BattleRecord
{
    [ProtoMember(1)] public partial uint frame { get; set; }
    [ProtoMember(2)] public partial uint player_id { get; set; }
    [ProtoMember(3)] public partial PLAYER_STATUS_TYPE status { get; set; }
    /// <summary>
    /// Nothing here stops more than one of these three from being set, so a reader tests each for
    /// null and doesn't stop at the first.
    /// </summary>
    [ProtoMember(4)] public PB_TN_SC_PreparePlayerInfo? prepare_info;
    [ProtoMember(5)] public PB_TN_SC_StaticPlayerInfo? static_info;
    [ProtoMember(6)] public PB_TN_SC_DynamicPlayerInfo? dynamic_info;
}

/// <summary>The battle runs, from these frames on.</summary>
[ProtoContract]
public sealed partial class PB_TN_SC_DynamicGameInfo : BattleRecord
{
    [ProtoMember(1)] public partial uint local_frame { get; set; }
    [ProtoMember(2)] public partial uint remote_frame { get; set; }
    [ProtoMember(3)] public partial uint team1_score { get; set; }
    [ProtoMember(4)] public partial uint team2_score { get; set; }
}

/// <summary>A player's ship and crew deck; only ship_id and deck_idx of the ship are set.</summary>
[ProtoContract]
public sealed class PB_TN_PlayerShipSelect : BattleRecord
{
    [ProtoMember(1, IsRequired = true)] public uint player_id;
    [ProtoMember(2, IsRequired = true)] public SHIP_SELECT_STATE state { get; set => field = Known(value); }
    /// <summary>
    /// Nullable, so a state can be sent without a ship.
    /// </summary>
    [ProtoMember(3)] public PB_TN_SC_ShipData? ship_data;
}

/// <summary>A player as the room knows them while ships are chosen. is_you is true in the receiver's own record only.</summary>
[ProtoContract]
public sealed class PB_TN_SC_PreparePlayerInfo : BattleRecord
{
    [ProtoMember(1, IsRequired = true)] public bool is_you;
    [ProtoMember(2, IsRequired = true)] public TEAM_TYPE team { get; set => field = Known(value); }
    [ProtoMember(3)] public PB_TN_SC_UserData user_data = null!;
    [ProtoMember(4)] public PB_TN_PlayerShipSelect ship_select = null!;
    /// <summary>
    /// Nothing here ties the length of this list to that of crew_datas, so an index into one needs
    /// its own range check in the other.
    /// </summary>
    [ProtoMember(5)] public List<PB_TN_SC_ShipData> ship_datas { get; } = [];
    [ProtoMember(6)] public List<PB_TN_SC_CrewData> crew_datas { get; } = [];
    [ProtoMember(7)] public PB_TN_PlayerVoiceChat voice_chat = null!;
    /// <summary>
    /// Number 8 here but 4 in PB_TN_SC_StaticPlayerInfo. Copy between the two records by name, not
    /// by number.
    /// </summary>
    [ProtoMember(8, IsRequired = true)] public PLAYER_TYPE type { get; set => field = Known(value); }
}

/// <summary>The room's settings, sent again whenever they change. Frames are tenths of a second.</summary>
[ProtoContract]
public sealed partial class PB_TN_SC_PrepareGameInfo : BattleRecord
{
    [ProtoMember(1, IsRequired = true)] public partial string mid { get; set; }
    [ProtoMember(2, IsRequired = true)] public GAME_TYPE type { get; set => field = Known(value); }
    [ProtoMember(3, IsRequired = true)] public GAME_MODE mode { get; set => field = Known(value); }
    [ProtoMember(4, IsRequired = true)] public uint level;
    [ProtoMember(5, IsRequired = true)] public uint map_id;
    /// <summary>
    /// At ten frames a second, 3000 is a battle of five minutes. prepare_frames counts the same
    /// way: 300 is thirty seconds.
    /// </summary>
    [ProtoMember(6, IsRequired = true)] public uint total_frames;
    [ProtoMember(7, IsRequired = true)] public float sight_dis;
    [ProtoMember(8, IsRequired = true)] public uint match_point;
    [ProtoMember(9, IsRequired = true)] public partial string region { get; set; }
    [ProtoMember(10, IsRequired = true)] public uint prepare_frames;
    [ProtoMember(11, IsRequired = true)] public ROOM_STATE room_state { get; set => field = Known(value); }
    [ProtoMember(12, IsRequired = true)] public float sonar_dis;
}

[ProtoContract]
public sealed partial class PB_TN_ChatMsg : BattleRecord
{
    [ProtoMember(1, IsRequired = true)] public uint player_id;
    [ProtoMember(2, IsRequired = true)] public partial string msg { get; set; }
}

/// <summary>
/// Both switches are required, so the full state travels each time: with hear on and speak off, the
/// false is written too and nothing is left to guess.
/// </summary>
[ProtoContract]
public sealed class PB_TN_PlayerVoiceChat : BattleRecord
{
    [ProtoMember(1, IsRequired = true)] public uint player_id;
    [ProtoMember(2, IsRequired = true)] public bool hear;
    [ProtoMember(3, IsRequired = true)] public bool speak;
}

/// <summary>
/// A like of false is written as plainly as one of true. The two ids have the same type, so
/// swapping them still builds.
/// </summary>
[ProtoContract]
public sealed class PB_TN_PlayerLike : BattleRecord
{
    [ProtoMember(1, IsRequired = true)] public uint player_id;
    [ProtoMember(2, IsRequired = true)] public uint dst_player_id;
    [ProtoMember(3, IsRequired = true)] public bool like;
}

/// <summary>
/// The id is the whole message. It is required, so an id of 0 is written and doesn't leave an empty
/// message.
/// </summary>
[ProtoContract]
public sealed class PB_TN_PlayerLeave : BattleRecord
{
    [ProtoMember(1, IsRequired = true)] public uint player_id;
}
