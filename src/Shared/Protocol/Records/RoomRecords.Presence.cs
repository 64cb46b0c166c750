/*
 * Holds the set-or-unset state for the room and battle messages of RoomRecords.cs, such as frame
 * numbers, scores, counts and ship state. Null means not given and is reported to protobuf-net
 * through ShouldSerialize, so an update can carry a few members and leave out the rest. The
 * required texts, mid, region and msg, have a null test alone, while the optional members also get
 * a flag and a reset. Sub-messages and lists have no entry here, since a null or an empty list
 * already writes nothing.
 */
namespace Tessarn.Shared.Protocol.Records;

partial class PB_TN_SC_DynamicPlayerInfo
{
    /// <summary>
    /// Separate from the frame in PB_TN_SC_PlayerInfo, the record that carries this one as
    /// dynamic_info. Setting one doesn't set the other.
    /// </summary>
    uint? _frame;
    public bool frameSpecified { get => _frame.HasValue; set => _frame = value ? _frame ?? 0 : null; }
    public bool ShouldSerializeframe() => _frame.HasValue;
    public void Resetframe() => _frame = null;

    uint? _section;
    public bool sectionSpecified { get => _section.HasValue; set => _section = value ? _section ?? 0 : null; }
    public bool ShouldSerializesection() => _section.HasValue;
    public void Resetsection() => _section = null;

    uint? _exp;
    public bool expSpecified { get => _exp.HasValue; set => _exp = value ? _exp ?? 0 : null; }
    public bool ShouldSerializeexp() => _exp.HasValue;
    public void Resetexp() => _exp = null;

    uint? _drop_hp;
    public bool drop_hpSpecified { get => _drop_hp.HasValue; set => _drop_hp = value ? _drop_hp ?? 0 : null; }
    public bool ShouldSerializedrop_hp() => _drop_hp.HasValue;
    public void Resetdrop_hp() => _drop_hp = null;

    /// <summary>
    /// Arithmetic on a nullable is lifted: adding 1 to a null count gives null, not 1. Start the
    /// count at 0 before adding to the field.
    /// </summary>
    uint? _kill_cnt;
    public bool kill_cntSpecified { get => _kill_cnt.HasValue; set => _kill_cnt = value ? _kill_cnt ?? 0 : null; }
    public bool ShouldSerializekill_cnt() => _kill_cnt.HasValue;
    public void Resetkill_cnt() => _kill_cnt = null;

    uint? _dead_cnt;
    public bool dead_cntSpecified { get => _dead_cnt.HasValue; set => _dead_cnt = value ? _dead_cnt ?? 0 : null; }
    public bool ShouldSerializedead_cnt() => _dead_cnt.HasValue;
    public void Resetdead_cnt() => _dead_cnt = null;

    uint? _assist_cnt;
    public bool assist_cntSpecified { get => _assist_cnt.HasValue; set => _assist_cnt = value ? _assist_cnt ?? 0 : null; }
    public bool ShouldSerializeassist_cnt() => _assist_cnt.HasValue;
    public void Resetassist_cnt() => _assist_cnt = null;

    uint? _dying_frames;
    public bool dying_framesSpecified { get => _dying_frames.HasValue; set => _dying_frames = value ? _dying_frames ?? 0 : null; }
    public bool ShouldSerializedying_frames() => _dying_frames.HasValue;
    public void Resetdying_frames() => _dying_frames = null;

    uint? _reborn_frames;
    public bool reborn_framesSpecified { get => _reborn_frames.HasValue; set => _reborn_frames = value ? _reborn_frames ?? 0 : null; }
    public bool ShouldSerializereborn_frames() => _reborn_frames.HasValue;
    public void Resetreborn_frames() => _reborn_frames = null;

    /// <summary>
    /// Null says nothing about the state, while false says outright that it is off. A receiver has
    /// to look at managedSpecified before it takes false as news.
    /// </summary>
    bool? _managed;
    public bool managedSpecified { get => _managed.HasValue; set => _managed = value ? _managed ?? false : null; }
    public bool ShouldSerializemanaged() => _managed.HasValue;
    public void Resetmanaged() => _managed = null;

    int? _repair;
    public bool repairSpecified { get => _repair.HasValue; set => _repair = value ? _repair ?? 0 : null; }
    public bool ShouldSerializerepair() => _repair.HasValue;
    public void Resetrepair() => _repair = null;

    /// <summary>
    /// The capital CD has to stay in the names of the flag, check and reset too, as the convention
    /// matches the member name letter by letter.
    /// </summary>
    int? _repairCD;
    public bool repairCDSpecified { get => _repairCD.HasValue; set => _repairCD = value ? _repairCD ?? 0 : null; }
    public bool ShouldSerializerepairCD() => _repairCD.HasValue;
    public void ResetrepairCD() => _repairCD = null;

    /// <summary>
    /// A depth of 0 is written once set, so a ship's return to 0 can be sent. Null would leave the
    /// receiver with no word on the depth.
    /// </summary>
    int? _diving_depth;
    public bool diving_depthSpecified { get => _diving_depth.HasValue; set => _diving_depth = value ? _diving_depth ?? 0 : null; }
    public bool ShouldSerializediving_depth() => _diving_depth.HasValue;
    public void Resetdiving_depth() => _diving_depth = null;

    int? _oxygen_frames;
    public bool oxygen_framesSpecified { get => _oxygen_frames.HasValue; set => _oxygen_frames = value ? _oxygen_frames ?? 0 : null; }
    public bool ShouldSerializeoxygen_frames() => _oxygen_frames.HasValue;
    public void Resetoxygen_frames() => _oxygen_frames = null;
}

partial class PB_TN_SC_StaticGameInfo
{
    /// <summary>
    /// The required texts of this record are tested for null, not for length, so an empty mid still
    /// counts as set.
    /// </summary>
    string? _mid;
    internal bool ShouldSerializemid() => _mid != null;

    string? _region;
    internal bool ShouldSerializeregion() => _region != null;
}

partial class PB_TN_SC_PlayerInfo
{
    uint? _frame;
    public bool frameSpecified { get => _frame.HasValue; set => _frame = value ? _frame ?? 0 : null; }
    public bool ShouldSerializeframe() => _frame.HasValue;
    public void Resetframe() => _frame = null;

    uint? _player_id;
    public bool player_idSpecified { get => _player_id.HasValue; set => _player_id = value ? _player_id ?? 0 : null; }
    public bool ShouldSerializeplayer_id() => _player_id.HasValue;
    public void Resetplayer_id() => _player_id = null;

    /// <summary>
    /// Raising the flag over null stores default, the enum's zero value, whatever its name. The
    /// flag writes straight to the field and doesn't go through the status property.
    /// </summary>
    PLAYER_STATUS_TYPE? _status;
    public bool statusSpecified { get => _status.HasValue; set => _status = value ? _status ?? default : null; }
    public bool ShouldSerializestatus() => _status.HasValue;
    public void Resetstatus() => _status = null;
}

partial class PB_TN_SC_DynamicGameInfo
{
    /// <summary>
    /// The two frame numbers are tracked apart, so one can be sent without the other.
    /// </summary>
    uint? _local_frame;
    public bool local_frameSpecified { get => _local_frame.HasValue; set => _local_frame = value ? _local_frame ?? 0 : null; }
    public bool ShouldSerializelocal_frame() => _local_frame.HasValue;
    public void Resetlocal_frame() => _local_frame = null;

    uint? _remote_frame;
    public bool remote_frameSpecified { get => _remote_frame.HasValue; set => _remote_frame = value ? _remote_frame ?? 0 : null; }
    public bool ShouldSerializeremote_frame() => _remote_frame.HasValue;
    public void Resetremote_frame() => _remote_frame = null;

    /// <summary>
    /// With scores of 0 and 3 both set, both are written. Without this state the 0 would be dropped
    /// as a default and look like a score not given.
    /// </summary>
    uint? _team1_score;
    public bool team1_scoreSpecified { get => _team1_score.HasValue; set => _team1_score = value ? _team1_score ?? 0 : null; }
    public bool ShouldSerializeteam1_score() => _team1_score.HasValue;
    public void Resetteam1_score() => _team1_score = null;

    uint? _team2_score;
    public bool team2_scoreSpecified { get => _team2_score.HasValue; set => _team2_score = value ? _team2_score ?? 0 : null; }
    public bool ShouldSerializeteam2_score() => _team2_score.HasValue;
    public void Resetteam2_score() => _team2_score = null;
}

partial class PB_TN_SC_PrepareGameInfo
{
    string? _mid;
    internal bool ShouldSerializemid() => _mid != null;

    string? _region;
    internal bool ShouldSerializeregion() => _region != null;
}

partial class PB_TN_ChatMsg
{
    /// <summary>
    /// An empty chat text counts as set and gives true; null gives false.
    /// </summary>
    string? _msg;
    internal bool ShouldSerializemsg() => _msg != null;
}
