/*
 * Holds the set-or-unset state for the messages about login, setup, commands, room creation,
 * players and results. Null in a field means not given, and the ShouldSerialize checks report that
 * to protobuf-net. Members come in two kinds: some texts have just an internal null check, while
 * the others can also be flagged or reset by callers. Each record has its own fields, so a name
 * such as version, mid or desc that turns up in several of them shares no state.
 */
namespace Tessarn.Shared.Protocol.Records;

partial class PB_TN_MB_Login
{
    string? _id;
    internal bool ShouldSerializeid() => _id != null;

    string? _version;
    internal bool ShouldSerializeversion() => _version != null;

    /// <summary>
    /// Unlike id and version above, this can be taken back after it is set, by the reset or by
    /// setting the flag to false.
    /// </summary>
    string? _replay_url;
    public bool replay_urlSpecified { get => _replay_url != null; set => _replay_url = value ? _replay_url ?? "" : null; }
    public bool ShouldSerializereplay_url() => _replay_url != null;
    public void Resetreplay_url() => _replay_url = null;
}

partial class PB_TN_BM_LoginResp
{
    /// <summary>
    /// Raising the flag over null stores "", so the receiver gets an empty description and not a
    /// missing one.
    /// </summary>
    string? _desc;
    public bool descSpecified { get => _desc != null; set => _desc = value ? _desc ?? "" : null; }
    public bool ShouldSerializedesc() => _desc != null;
    public void Resetdesc() => _desc = null;
}

partial class PB_TN_MB_SetInfo
{
    /// <summary>
    /// Raising the flag over null sends a count of 0, which is not the same as sending no count.
    /// Assign the number; the flag then reads true by itself.
    /// </summary>
    int? _max_player_cnt;
    public bool max_player_cntSpecified { get => _max_player_cnt.HasValue; set => _max_player_cnt = value ? _max_player_cnt ?? 0 : null; }
    public bool ShouldSerializemax_player_cnt() => _max_player_cnt.HasValue;
    public void Resetmax_player_cnt() => _max_player_cnt = null;
}

partial class PB_TN_BM_GetInfo
{
    string? _version;
    internal bool ShouldSerializeversion() => _version != null;

    string? _build_version;
    internal bool ShouldSerializebuild_version() => _build_version != null;
}

partial class PB_TN_MB_Cmd
{
    string? _cmd;
    internal bool ShouldSerializecmd() => _cmd != null;
}

partial class PB_TN_BM_CmdResp
{
    string? _cmd;
    internal bool ShouldSerializecmd() => _cmd != null;

    string? _desc;
    public bool descSpecified { get => _desc != null; set => _desc = value ? _desc ?? "" : null; }
    public bool ShouldSerializedesc() => _desc != null;
    public void Resetdesc() => _desc = null;
}

partial class PB_TN_BM_DataStat
{
    string? _text;
    internal bool ShouldSerializetext() => _text != null;
}

partial class PB_TN_MB_PlayerData
{
    /// <summary>
    /// The three ids are texts tested for null only. An empty clan_id or team_id therefore counts
    /// as set; use null to leave it out.
    /// </summary>
    string? _user_id;
    internal bool ShouldSerializeuser_id() => _user_id != null;

    string? _clan_id;
    internal bool ShouldSerializeclan_id() => _clan_id != null;

    string? _team_id;
    internal bool ShouldSerializeteam_id() => _team_id != null;

    /// <summary>
    /// Null and the enum's zero value are different states. Raising the flag over null picks the
    /// zero value, so assign a type when a certain one is meant.
    /// </summary>
    ROBOT_TYPE? _robot_type;
    public bool robot_typeSpecified { get => _robot_type.HasValue; set => _robot_type = value ? _robot_type ?? default : null; }
    public bool ShouldSerializerobot_type() => _robot_type.HasValue;
    public void Resetrobot_type() => _robot_type = null;

    /// <summary>
    /// Signed, so a value below zero can be held and is written like any other.
    /// </summary>
    int? _win_streak;
    public bool win_streakSpecified { get => _win_streak.HasValue; set => _win_streak = value ? _win_streak ?? 0 : null; }
    public bool ShouldSerializewin_streak() => _win_streak.HasValue;
    public void Resetwin_streak() => _win_streak = null;
}

partial class PB_TN_MB_CreateRoom
{
    string? _mid;
    internal bool ShouldSerializemid() => _mid != null;

    string? _version;
    internal bool ShouldSerializeversion() => _version != null;

    string? _region;
    internal bool ShouldSerializeregion() => _region != null;

    /// <summary>
    /// Null leaves the choice unsaid, while false is written as an outright no.
    /// </summary>
    bool? _need_battle_check;
    public bool need_battle_checkSpecified { get => _need_battle_check.HasValue; set => _need_battle_check = value ? _need_battle_check ?? false : null; }
    public bool ShouldSerializeneed_battle_check() => _need_battle_check.HasValue;
    public void Resetneed_battle_check() => _need_battle_check = null;
}

partial class PB_TN_BM_CreateRoomResp
{
    string? _desc;
    public bool descSpecified { get => _desc != null; set => _desc = value ? _desc ?? "" : null; }
    public bool ShouldSerializedesc() => _desc != null;
    public void Resetdesc() => _desc = null;
}

partial class PB_TN_BM_PlayerResult
{
    string? _mid;
    internal bool ShouldSerializemid() => _mid != null;

    string? _user_id;
    internal bool ShouldSerializeuser_id() => _user_id != null;

    string? _clan_id;
    internal bool ShouldSerializeclan_id() => _clan_id != null;

    string? _team_id;
    internal bool ShouldSerializeteam_id() => _team_id != null;
}

partial class PB_TN_BM_GameResult
{
    /// <summary>
    /// A result with a null mid gives false here, while an empty one gives true.
    /// </summary>
    string? _mid;
    internal bool ShouldSerializemid() => _mid != null;
}
