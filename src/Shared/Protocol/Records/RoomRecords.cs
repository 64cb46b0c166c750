using ProtoBuf;

namespace Tessarn.Shared.Protocol.Records;

/// <summary>A player as the battle fixes them once the ships are chosen.</summary>
[ProtoContract]
public sealed class PB_TN_SC_StaticPlayerInfo : BattleRecord
{
    [ProtoMember(1, IsRequired = true)] public bool is_you;
    [ProtoMember(2, IsRequired = true)] public TEAM_TYPE team { get; set => field = Known(value); }
    [ProtoMember(3, IsRequired = true)] public bool is_first_time;
    [ProtoMember(4, IsRequired = true)] public PLAYER_TYPE type { get; set => field = Known(value); }
    [ProtoMember(5)] public PB_TN_SC_UserData user_data = null!;
    [ProtoMember(6)] public PB_TN_SC_ShipData ship_data = null!;
    [ProtoMember(7)] public PB_TN_SC_CrewData crew_data = null!;
}

/// <summary>A ship as it is just now: for those who come back, and for corrections.</summary>
[ProtoContract]
public sealed partial class PB_TN_SC_DynamicPlayerInfo : BattleRecord
{
    [ProtoMember(1)] public uint frame { get => _frame ?? 0; set => _frame = value; }
    [ProtoMember(2)] public uint section { get => _section ?? 0; set => _section = value; }
    [ProtoMember(3)] public uint exp { get => _exp ?? 0; set => _exp = value; }
    [ProtoMember(4)] public uint drop_hp { get => _drop_hp ?? 0; set => _drop_hp = value; }
    [ProtoMember(5)] public uint kill_cnt { get => _kill_cnt ?? 0; set => _kill_cnt = value; }
    [ProtoMember(6)] public uint dead_cnt { get => _dead_cnt ?? 0; set => _dead_cnt = value; }
    [ProtoMember(7)] public uint assist_cnt { get => _assist_cnt ?? 0; set => _assist_cnt = value; }
    [ProtoMember(8)] public uint dying_frames { get => _dying_frames ?? 0; set => _dying_frames = value; }
    [ProtoMember(9)] public uint reborn_frames { get => _reborn_frames ?? 0; set => _reborn_frames = value; }
    [ProtoMember(10)] public bool managed { get => _managed ?? false; set => _managed = value; }
    [ProtoMember(11)] public int repair { get => _repair ?? 0; set => _repair = value; }
    [ProtoMember(12)] public int repairCD { get => _repairCD ?? 0; set => _repairCD = value; }
    [ProtoMember(13)] public PB_TN_MoveState? ms;
    [ProtoMember(14)] public List<PB_TN_SC_PlayerEffect> effect_players { get; } = [];
    [ProtoMember(15)] public List<PB_TN_FireReload> reloads { get; } = [];
    [ProtoMember(16)] public int diving_depth { get => _diving_depth ?? 0; set => _diving_depth = value; }
    [ProtoMember(17)] public int oxygen_frames { get => _oxygen_frames ?? 0; set => _oxygen_frames = value; }
}

/// <summary>The settings are final: load the battle.</summary>
[ProtoContract]
public sealed partial class PB_TN_SC_StaticGameInfo : BattleRecord
{
    [ProtoMember(1)] public string mid { get => _mid ?? ""; set => _mid = value; }
    [ProtoMember(2, IsRequired = true)] public GAME_TYPE type { get; set => field = Known(value); }
    [ProtoMember(3, IsRequired = true)] public GAME_MODE mode { get; set => field = Known(value); }
    [ProtoMember(4, IsRequired = true)] public uint level;
    [ProtoMember(5, IsRequired = true)] public uint map_id;
    [ProtoMember(6, IsRequired = true)] public uint total_frames;
    [ProtoMember(7, IsRequired = true)] public float sight_dis;
    [ProtoMember(8, IsRequired = true)] public uint match_point;
    [ProtoMember(9)] public string region { get => _region ?? ""; set => _region = value; }
    [ProtoMember(10, IsRequired = true)] public float sonar_dis;
}

/// <summary>One player's change of state. Before the battle it fills the room; in battle it waits for its frame.</summary>
[ProtoContract]
public sealed partial class PB_TN_SC_PlayerInfo : BattleRecord
{
    [ProtoMember(1)] public uint frame { get => _frame ?? 0; set => _frame = value; }
    [ProtoMember(2)] public uint player_id { get => _player_id ?? 0; set => _player_id = value; }
    [ProtoMember(3)] public PLAYER_STATUS_TYPE status { get => _status ?? default; set => _status = Known(value); }
    [ProtoMember(4)] public PB_TN_SC_PreparePlayerInfo? prepare_info;
    [ProtoMember(5)] public PB_TN_SC_StaticPlayerInfo? static_info;
    [ProtoMember(6)] public PB_TN_SC_DynamicPlayerInfo? dynamic_info;
}

/// <summary>The battle runs, from these frames on.</summary>
[ProtoContract]
public sealed partial class PB_TN_SC_DynamicGameInfo : BattleRecord
{
    [ProtoMember(1)] public uint local_frame { get => _local_frame ?? 0; set => _local_frame = value; }
    [ProtoMember(2)] public uint remote_frame { get => _remote_frame ?? 0; set => _remote_frame = value; }
    [ProtoMember(3)] public uint team1_score { get => _team1_score ?? 0; set => _team1_score = value; }
    [ProtoMember(4)] public uint team2_score { get => _team2_score ?? 0; set => _team2_score = value; }
}

/// <summary>A player's ship and crew deck; only ship_id and deck_idx of the ship are set.</summary>
[ProtoContract]
public sealed class PB_TN_PlayerShipSelect : BattleRecord
{
    [ProtoMember(1, IsRequired = true)] public uint player_id;
    [ProtoMember(2, IsRequired = true)] public SHIP_SELECT_STATE state { get; set => field = Known(value); }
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
    [ProtoMember(5)] public List<PB_TN_SC_ShipData> ship_datas { get; } = [];
    [ProtoMember(6)] public List<PB_TN_SC_CrewData> crew_datas { get; } = [];
    [ProtoMember(7)] public PB_TN_PlayerVoiceChat voice_chat = null!;
    [ProtoMember(8, IsRequired = true)] public PLAYER_TYPE type { get; set => field = Known(value); }
}

/// <summary>The room's settings, sent again whenever they change. Frames are tenths of a second.</summary>
[ProtoContract]
public sealed partial class PB_TN_SC_PrepareGameInfo : BattleRecord
{
    [ProtoMember(1)] public string mid { get => _mid ?? ""; set => _mid = value; }
    [ProtoMember(2, IsRequired = true)] public GAME_TYPE type { get; set => field = Known(value); }
    [ProtoMember(3, IsRequired = true)] public GAME_MODE mode { get; set => field = Known(value); }
    [ProtoMember(4, IsRequired = true)] public uint level;
    [ProtoMember(5, IsRequired = true)] public uint map_id;
    [ProtoMember(6, IsRequired = true)] public uint total_frames;
    [ProtoMember(7, IsRequired = true)] public float sight_dis;
    [ProtoMember(8, IsRequired = true)] public uint match_point;
    [ProtoMember(9)] public string region { get => _region ?? ""; set => _region = value; }
    [ProtoMember(10, IsRequired = true)] public uint prepare_frames;
    [ProtoMember(11, IsRequired = true)] public ROOM_STATE room_state { get; set => field = Known(value); }
    [ProtoMember(12, IsRequired = true)] public float sonar_dis;
}

[ProtoContract]
public sealed partial class PB_TN_ChatMsg : BattleRecord
{
    [ProtoMember(1, IsRequired = true)] public uint player_id;
    [ProtoMember(2)] public string msg { get => _msg ?? ""; set => _msg = value; }
}

[ProtoContract]
public sealed class PB_TN_PlayerVoiceChat : BattleRecord
{
    [ProtoMember(1, IsRequired = true)] public uint player_id;
    [ProtoMember(2, IsRequired = true)] public bool hear;
    [ProtoMember(3, IsRequired = true)] public bool speak;
}

[ProtoContract]
public sealed class PB_TN_PlayerLike : BattleRecord
{
    [ProtoMember(1, IsRequired = true)] public uint player_id;
    [ProtoMember(2, IsRequired = true)] public uint dst_player_id;
    [ProtoMember(3, IsRequired = true)] public bool like;
}

[ProtoContract]
public sealed class PB_TN_PlayerLeave : BattleRecord
{
    [ProtoMember(1, IsRequired = true)] public uint player_id;
}
