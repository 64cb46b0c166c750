using ProtoBuf;

namespace Tessarn.Shared.Protocol.Records;

[ProtoContract]
public sealed partial class PB_TN_SC_HittedPlayer : BattleRecord
{
    [ProtoMember(1)] public uint hitted_player_id { get => _hitted_player_id ?? 0; set => _hitted_player_id = value; }
    [ProtoMember(2)] public uint hitted_point { get => _hitted_point ?? 0; set => _hitted_point = value; }
    [ProtoMember(3)] public uint max_point { get => _max_point ?? 0; set => _max_point = value; }
    [ProtoMember(4)] public GUN_TYPE type { get => _type ?? default; set => _type = Known(value); }
}

/// <summary>An effect on one ship, which has one of each type at most.</summary>
[ProtoContract]
public sealed partial class PB_TN_SC_PlayerEffect : BattleRecord
{
    [ProtoMember(1)] public uint frame { get => _frame ?? 0; set => _frame = value; }
    [ProtoMember(2)] public uint player_id { get => _player_id ?? 0; set => _player_id = value; }
    [ProtoMember(3)] public uint src_player_id { get => _src_player_id ?? 0; set => _src_player_id = value; }
    [ProtoMember(4)] public EFFECT_TYPE type { get => _type ?? default; set => _type = Known(value); }
    [ProtoMember(5)] public float param1 { get => _param1 ?? 0; set => _param1 = value; }
    [ProtoMember(6)] public float param2 { get => _param2 ?? 0; set => _param2 = value; }
    [ProtoMember(7)] public int left_frames { get => _left_frames ?? 0; set => _left_frames = value; }
    [ProtoMember(8)] public int total_frames { get => _total_frames ?? 0; set => _total_frames = value; }
    [ProtoMember(9)] public EFFECT_EVENT events { get => _events ?? default; set => _events = Known(value); }
}

[ProtoContract]
public sealed partial class PB_TN_SC_Explosion : BattleRecord
{
    [ProtoMember(1)] public uint frame { get => _frame ?? 0; set => _frame = value; }
    [ProtoMember(2)] public uint fire_player_id { get => _fire_player_id ?? 0; set => _fire_player_id = value; }
    [ProtoMember(3)] public float x { get => _x ?? 0; set => _x = value; }
    [ProtoMember(4)] public float y { get => _y ?? 0; set => _y = value; }
    [ProtoMember(5)] public GUN_TYPE type { get => _type ?? default; set => _type = Known(value); }
    [ProtoMember(6)] public List<PB_TN_SC_HittedPlayer> hitted_players { get; } = [];
    [ProtoMember(7)] public List<PB_TN_SC_PlayerEffect> effect_players { get; } = [];
}

/// <summary>Asks for the server's frame; the next one waits for the answer.</summary>
[ProtoContract]
public sealed partial class PB_TN_CS_GameplayPing : BattleRecord
{
    [ProtoMember(1)] public uint lag_frames { get => _lag_frames ?? 0; set => _lag_frames = value; }
}

[ProtoContract]
public sealed partial class PB_TN_SC_GameplayPong : BattleRecord
{
    [ProtoMember(1)] public uint server_frame { get => _server_frame ?? 0; set => _server_frame = value; }
}

[ProtoContract]
public sealed partial class PB_TN_SC_PlayerScore : BattleRecord
{
    [ProtoMember(1)] public uint player_id { get => _player_id ?? 0; set => _player_id = value; }
    [ProtoMember(2)] public uint kill_cnt { get => _kill_cnt ?? 0; set => _kill_cnt = value; }
    [ProtoMember(3)] public uint dead_cnt { get => _dead_cnt ?? 0; set => _dead_cnt = value; }
    [ProtoMember(4)] public uint assist_cnt { get => _assist_cnt ?? 0; set => _assist_cnt = value; }
    [ProtoMember(5)] public float mvp_score { get => _mvp_score ?? 0; set => _mvp_score = value; }
    [ProtoMember(6)] public uint damage_point { get => _damage_point ?? 0; set => _damage_point = value; }
    [ProtoMember(7)] public float damage_percent { get => _damage_percent ?? 0; set => _damage_percent = value; }
    [ProtoMember(8)] public uint capture_point { get => _capture_point ?? 0; set => _capture_point = value; }
    [ProtoMember(9)] public float capture_percent { get => _capture_percent ?? 0; set => _capture_percent = value; }
    [ProtoMember(10)] public uint contain_point { get => _contain_point ?? 0; set => _contain_point = value; }
    [ProtoMember(11)] public float contain_percent { get => _contain_percent ?? 0; set => _contain_percent = value; }
    [ProtoMember(12)] public uint exp_point { get => _exp_point ?? 0; set => _exp_point = value; }
    [ProtoMember(13)] public float exp_percent { get => _exp_percent ?? 0; set => _exp_percent = value; }
}

/// <summary>The end of the battle. A side without an MVP leaves the id out: 0 is a player.</summary>
[ProtoContract]
public sealed partial class PB_TN_SC_GameOver : BattleRecord
{
    [ProtoMember(1)] public uint frame { get => _frame ?? 0; set => _frame = value; }
    [ProtoMember(2)] public uint team1_score { get => _team1_score ?? 0; set => _team1_score = value; }
    [ProtoMember(3)] public uint team2_score { get => _team2_score ?? 0; set => _team2_score = value; }
    [ProtoMember(4)] public List<PB_TN_SC_PlayerScore> player_scores { get; } = [];
    [ProtoMember(5)] public uint winner_mvp { get => _winner_mvp ?? 0; set => _winner_mvp = value; }
    [ProtoMember(6)] public uint loser_mvp { get => _loser_mvp ?? 0; set => _loser_mvp = value; }
}
