using ProtoBuf;

namespace Tessarn.Shared.Protocol.Records;

[ProtoContract]
public sealed partial class PB_TN_SC_HittedPlayer : BattleRecord
{
    [ProtoMember(1)] public partial uint hitted_player_id { get; set; }
    [ProtoMember(2)] public partial uint hitted_point { get; set; }
    [ProtoMember(3)] public partial uint max_point { get; set; }
    [ProtoMember(4)] public partial GUN_TYPE type { get; set; }
}

/// <summary>An effect on one ship, which has one of each type at most.</summary>
[ProtoContract]
public sealed partial class PB_TN_SC_PlayerEffect : BattleRecord
{
    [ProtoMember(1)] public partial uint frame { get; set; }
    [ProtoMember(2)] public partial uint player_id { get; set; }
    [ProtoMember(3)] public partial uint src_player_id { get; set; }
    [ProtoMember(4)] public partial EFFECT_TYPE type { get; set; }
    [ProtoMember(5)] public partial float param1 { get; set; }
    [ProtoMember(6)] public partial float param2 { get; set; }
    [ProtoMember(7)] public partial int left_frames { get; set; }
    [ProtoMember(8)] public partial int total_frames { get; set; }
    [ProtoMember(9)] public partial EFFECT_EVENT events { get; set; }
}

[ProtoContract]
public sealed partial class PB_TN_SC_Explosion : BattleRecord
{
    [ProtoMember(1)] public partial uint frame { get; set; }
    [ProtoMember(2)] public partial uint fire_player_id { get; set; }
    [ProtoMember(3)] public partial float x { get; set; }
    [ProtoMember(4)] public partial float y { get; set; }
    [ProtoMember(5)] public partial GUN_TYPE type { get; set; }
    [ProtoMember(6)] public List<PB_TN_SC_HittedPlayer> hitted_players { get; } = [];
    [ProtoMember(7)] public List<PB_TN_SC_PlayerEffect> effect_players { get; } = [];
}

/// <summary>Asks for the server's frame; the next one waits for the answer.</summary>
[ProtoContract]
public sealed partial class PB_TN_CS_GameplayPing : BattleRecord
{
    [ProtoMember(1)] public partial uint lag_frames { get; set; }
}

[ProtoContract]
public sealed partial class PB_TN_SC_GameplayPong : BattleRecord
{
    [ProtoMember(1)] public partial uint server_frame { get; set; }
}

[ProtoContract]
public sealed partial class PB_TN_SC_PlayerScore : BattleRecord
{
    [ProtoMember(1)] public partial uint player_id { get; set; }
    [ProtoMember(2)] public partial uint kill_cnt { get; set; }
    [ProtoMember(3)] public partial uint dead_cnt { get; set; }
    [ProtoMember(4)] public partial uint assist_cnt { get; set; }
    [ProtoMember(5)] public partial float mvp_score { get; set; }
    [ProtoMember(6)] public partial uint damage_point { get; set; }
    [ProtoMember(7)] public partial float damage_percent { get; set; }
    [ProtoMember(8)] public partial uint capture_point { get; set; }
    [ProtoMember(9)] public partial float capture_percent { get; set; }
    [ProtoMember(10)] public partial uint contain_point { get; set; }
    [ProtoMember(11)] public partial float contain_percent { get; set; }
    [ProtoMember(12)] public partial uint exp_point { get; set; }
    [ProtoMember(13)] public partial float exp_percent { get; set; }
}

/// <summary>The end of the battle. A side without an MVP leaves the id out: 0 is a player.</summary>
[ProtoContract]
public sealed partial class PB_TN_SC_GameOver : BattleRecord
{
    [ProtoMember(1)] public partial uint frame { get; set; }
    [ProtoMember(2)] public partial uint team1_score { get; set; }
    [ProtoMember(3)] public partial uint team2_score { get; set; }
    [ProtoMember(4)] public List<PB_TN_SC_PlayerScore> player_scores { get; } = [];
    [ProtoMember(5)] public partial uint winner_mvp { get; set; }
    [ProtoMember(6)] public partial uint loser_mvp { get; set; }
}
