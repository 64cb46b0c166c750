/*
 * Defines the records with which a match service and a battle server log in, exchange load figures
 * and commands, create rooms and report results. A room request nests one PB_TN_MB_PlayerData for
 * each listed player, and its response can carry the request back beside the result. When a battle
 * is reported, PB_TN_BM_GameResult nests the PB_TN_BM_PlayerResult entries. Required numbers and
 * flags are written even at zero or false, while null objects and empty lists take no bytes.
 * Several enum setters pass the value through Known before storing it.
 */
using ProtoBuf;

namespace Tessarn.Shared.Protocol.Records.Spare;

[ProtoContract]
public sealed partial class PB_TN_MB_Login : BattleRecord
{
    [ProtoMember(1, IsRequired = true)] public partial string id { get; set; }
    [ProtoMember(2, IsRequired = true)] public partial string version { get; set; }
    [ProtoMember(3)] public partial string replay_url { get; set; }
}

[ProtoContract]
public sealed partial class PB_TN_BM_LoginResp : BattleRecord
{
    /// <summary>
    /// Written even when it is 0, so a zero result reaches the peer as an explicit value; desc is
    /// optional beside it.
    /// </summary>
    [ProtoMember(1, IsRequired = true)] public int result;
    [ProtoMember(2)] public partial string desc { get; set; }
}

[ProtoContract]
public sealed partial class PB_TN_MB_SetInfo : BattleRecord
{
    [ProtoMember(1)] public partial int max_player_cnt { get; set; }
}

[ProtoContract]
public sealed partial class PB_TN_BM_GetInfo : BattleRecord
{
    [ProtoMember(1, IsRequired = true)] public partial string version { get; set; }
    [ProtoMember(2, IsRequired = true)] public partial string build_version { get; set; }
    [ProtoMember(3, IsRequired = true)] public int id;
    /// <summary>
    /// Each count is a plain stored number, required so that an idle server still reports its
    /// zeros.
    /// </summary>
    [ProtoMember(4, IsRequired = true)] public int online_player_cnt;
    [ProtoMember(5, IsRequired = true)] public int managed_player_cnt;
    [ProtoMember(6, IsRequired = true)] public int waiting_player_cnt;
    [ProtoMember(7, IsRequired = true)] public int robot_player_cnt;
    /// <summary>
    /// Set by the sender like the other counts; it is not summed from them, so changing one of
    /// those leaves it as it was.
    /// </summary>
    [ProtoMember(8, IsRequired = true)] public int total_player_cnt;
    [ProtoMember(9, IsRequired = true)] public int room_cnt;
    [ProtoMember(10, IsRequired = true)] public float load;
    [ProtoMember(11, IsRequired = true)] public float net_load;
    [ProtoMember(12, IsRequired = true)] public float logic_load;
    /// <summary>
    /// Starts empty and is filled in place. Protobuf has no mark for an empty list, so a reader
    /// can't tell no users from a list that was not sent.
    /// </summary>
    [ProtoMember(13)] public List<string> user_id_list { get; } = [];
}

[ProtoContract]
public sealed partial class PB_TN_MB_Cmd : BattleRecord
{
    [ProtoMember(1, IsRequired = true)] public partial string cmd { get; set; }
}

[ProtoContract]
public sealed partial class PB_TN_BM_CmdResp : BattleRecord
{
    [ProtoMember(1, IsRequired = true)] public int result;
    /// <summary>
    /// Carried beside result so that the receiver can see a command text without keeping its own
    /// record of it.
    /// </summary>
    [ProtoMember(2, IsRequired = true)] public partial string cmd { get; set; }
    [ProtoMember(3)] public partial string desc { get; set; }
}

[ProtoContract]
public sealed partial class PB_TN_BM_DataStat : BattleRecord
{
    [ProtoMember(1, IsRequired = true)] public partial string text { get; set; }
}

/// <summary>One player of a room to be made.</summary>
[ProtoContract]
public sealed partial class PB_TN_MB_PlayerData : BattleRecord
{
    /// <summary>
    /// The setter stores what Known returns, not the raw argument. Known runs on assignment only,
    /// so a new record holds the enum's zero value without having passed through it.
    /// </summary>
    [ProtoMember(1, IsRequired = true)] public PLAYER_TYPE type { get; set => field = Known(value); }
    [ProtoMember(2, IsRequired = true)] public partial string user_id { get; set; }
    [ProtoMember(3, IsRequired = true)] public partial string clan_id { get; set; }
    [ProtoMember(4, IsRequired = true)] public partial string team_id { get; set; }
    [ProtoMember(5, IsRequired = true)] public int legion;
    [ProtoMember(6, IsRequired = true)] public TEAM_TYPE team { get; set => field = Known(value); }
    /// <summary>
    /// The null! only quiets the compiler: the reference is null until assigned or decoded, and a
    /// null one is left off the wire.
    /// </summary>
    [ProtoMember(7)] public PB_TN_SC_UserData user_data = null!;
    /// <summary>
    /// A player can bring several ships and crews into a room, whereas PB_TN_BM_PlayerResult has
    /// space for one of each.
    /// </summary>
    [ProtoMember(8)] public List<PB_TN_SC_ShipData> ship_datas { get; } = [];
    [ProtoMember(9)] public List<PB_TN_SC_CrewData> crew_datas { get; } = [];
    /// <summary>
    /// Optional, unlike type and team, so a sender may leave it out for a player it doesn't apply
    /// to.
    /// </summary>
    [ProtoMember(10)] public partial ROBOT_TYPE robot_type { get; set; }
    [ProtoMember(11)] public partial int win_streak { get; set; }
}

/// <summary>Match service to battle server: a room and who comes into it.</summary>
[ProtoContract]
public sealed partial class PB_TN_MB_CreateRoom : BattleRecord
{
    [ProtoMember(1, IsRequired = true)] public partial string mid { get; set; }
    [ProtoMember(2, IsRequired = true)] public partial string version { get; set; }
    [ProtoMember(3, IsRequired = true)] public GAME_TYPE type { get; set => field = Known(value); }
    [ProtoMember(4, IsRequired = true)] public int map_id;
    [ProtoMember(5, IsRequired = true)] public int arena_level;
    /// <summary>
    /// The team counts travel apart from the players list; adding a player doesn't change them, so
    /// the sender sets both.
    /// </summary>
    [ProtoMember(6, IsRequired = true)] public int team1_player_cnt;
    [ProtoMember(7, IsRequired = true)] public int team2_player_cnt;
    [ProtoMember(8, IsRequired = true)] public int level;
    [ProtoMember(9, IsRequired = true)] public int time_secs;
    /// <summary>
    /// Whole PB_TN_MB_PlayerData records are nested here, which makes the request grow with each
    /// player's ships and crews.
    /// </summary>
    [ProtoMember(10)] public List<PB_TN_MB_PlayerData> players { get; } = [];
    [ProtoMember(11, IsRequired = true)] public partial string region { get; set; }
    [ProtoMember(12, IsRequired = true)] public bool robot_can_fire;
    [ProtoMember(13, IsRequired = true)] public bool robot_can_move;
    [ProtoMember(14, IsRequired = true)] public int match_level;
    [ProtoMember(15, IsRequired = true)] public int wait_secs;
    /// <summary>
    /// The element type is part of the format: ints go out as varints and floats as four bytes
    /// each, so param1 and param2 can't swap types without breaking peers.
    /// </summary>
    [ProtoMember(16)] public List<int> param1 { get; } = [];
    [ProtoMember(17)] public List<float> param2 { get; } = [];
    [ProtoMember(18)] public List<float> balance_factors1 { get; } = [];
    [ProtoMember(19)] public List<float> balance_factors2 { get; } = [];
    [ProtoMember(20, IsRequired = true)] public bool need_replay;
    /// <summary>
    /// Optional where need_replay is required, so absence has to be an acceptable answer for a
    /// reader.
    /// </summary>
    [ProtoMember(21)] public partial bool need_battle_check { get; set; }
    /// <summary>
    /// A record on which this is never assigned holds 0, MATCH_TYPE_NORMAL, and being required it
    /// is sent as such.
    /// </summary>
    [ProtoMember(22, IsRequired = true)] public MATCH_TYPE match_type { get; set => field = Known(value); }
}

[ProtoContract]
public sealed partial class PB_TN_BM_CreateRoomResp : BattleRecord
{
    [ProtoMember(1, IsRequired = true)] public int result;
    [ProtoMember(2)] public partial string desc { get; set; }
    [ProtoMember(3)] public List<string> user_id_list { get; } = [];
    /// <summary>
    /// Holds the room request itself, so a receiver can match the response to mid, or reuse the
    /// request, without a lookup. It stays null when the sender leaves it out.
    /// </summary>
    [ProtoMember(4)] public PB_TN_MB_CreateRoom input = null!;
}

/// <summary>One player's battle, for the account.</summary>
[ProtoContract]
public sealed partial class PB_TN_BM_PlayerResult : BattleRecord
{
    /// <summary>
    /// The same mid field appears in the room request and in PB_TN_BM_GameResult, which lets a
    /// single player's result be joined to its match.
    /// </summary>
    [ProtoMember(1, IsRequired = true)] public partial string mid { get; set; }
    [ProtoMember(2, IsRequired = true)] public GAME_TYPE type { get; set => field = Known(value); }
    [ProtoMember(3, IsRequired = true)] public GAME_MODE mode { get; set => field = Known(value); }
    [ProtoMember(4, IsRequired = true)] public partial string user_id { get; set; }
    [ProtoMember(5, IsRequired = true)] public partial string clan_id { get; set; }
    [ProtoMember(6, IsRequired = true)] public partial string team_id { get; set; }
    [ProtoMember(7, IsRequired = true)] public int legion;
    [ProtoMember(8, IsRequired = true)] public TEAM_TYPE team { get; set => field = Known(value); }
    /// <summary>
    /// Stored per player, separately from the winner in PB_TN_BM_GameResult; neither is computed
    /// from the other here.
    /// </summary>
    [ProtoMember(9, IsRequired = true)] public GAME_RESULT win { get; set => field = Known(value); }
    [ProtoMember(10, IsRequired = true)] public bool mvp;
    [ProtoMember(11, IsRequired = true)] public int kill_cnt;
    [ProtoMember(12, IsRequired = true)] public int dead_cnt;
    [ProtoMember(13, IsRequired = true)] public int assist_cnt;
    [ProtoMember(14, IsRequired = true)] public float mvp_score;
    [ProtoMember(15)] public PB_TN_SC_UserData user_data = null!;
    /// <summary>
    /// Null unless the sender supplies it, despite the non-nullable type, so code that reads a
    /// decoded result must allow for that.
    /// </summary>
    [ProtoMember(16)] public PB_TN_SC_ShipData ship_data = null!;
    [ProtoMember(17)] public PB_TN_SC_CrewData crew_data = null!;
    [ProtoMember(18, IsRequired = true)] public int stat_point;
    [ProtoMember(19, IsRequired = true)] public int win_streak;
    [ProtoMember(20, IsRequired = true)] public int game_hang_up;
}

[ProtoContract]
public sealed partial class PB_TN_BM_GameResult : BattleRecord
{
    [ProtoMember(1, IsRequired = true)] public partial string mid { get; set; }
    [ProtoMember(2, IsRequired = true)] public int map_id;
    [ProtoMember(3, IsRequired = true)] public int arena_level;
    [ProtoMember(4, IsRequired = true)] public int team1_player_cnt;
    [ProtoMember(5, IsRequired = true)] public int team2_player_cnt;
    [ProtoMember(6, IsRequired = true)] public TEAM_TYPE winner { get; set => field = Known(value); }
    /// <summary>
    /// An int in a required member: a battle of 0 seconds is still written instead of vanishing as
    /// a default.
    /// </summary>
    [ProtoMember(7, IsRequired = true)] public int time_secs;
    [ProtoMember(8, IsRequired = true)] public int stuck_secs;
    /// <summary>
    /// Each entry repeats mid and the game type, so it can be handled on its own after being taken
    /// out of this list.
    /// </summary>
    [ProtoMember(9)] public List<PB_TN_BM_PlayerResult> results { get; } = [];
    [ProtoMember(10, IsRequired = true)] public int stat_point;
    [ProtoMember(11, IsRequired = true)] public int match_level;
    [ProtoMember(12, IsRequired = true)] public MATCH_TYPE match_type { get; set => field = Known(value); }
}

[ProtoContract]
public sealed class PB_TN_BM_DestroyRoom : BattleRecord
{
    /// <summary>
    /// The user ids are the only data added here; with an empty list this member contributes no
    /// bytes.
    /// </summary>
    [ProtoMember(1)] public List<string> user_id_list { get; } = [];
}
