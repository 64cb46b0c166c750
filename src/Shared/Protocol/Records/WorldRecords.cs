/*
 * Defines the battle records for leaving bounds, torpedoes, planes and depth bombs. Torpedoes and
 * planes each have an entry record, a list record that puts many entries under one frame, and a
 * state record that refers to one by id. Scalars are optional partial properties whose presence is
 * tracked by helper members of the same classes, so a zero can be sent as a real value. Field
 * numbers are the wire contract: keep those in use unchanged.
 */
using ProtoBuf;

namespace Tessarn.Shared.Protocol.Records;

[ProtoContract]
public sealed partial class PB_TN_SC_OutOfBounds : BattleRecord
{
    [ProtoMember(1)] public partial uint frame { get; set; }
    [ProtoMember(2)] public partial uint player_id { get; set; }
    [ProtoMember(3)] public partial OUT_OF_BOUNDS_STATE state { get; set; }
    [ProtoMember(4)] public partial uint secs { get; set; }
}

[ProtoContract]
public sealed partial class PB_TN_SC_Torpedo : BattleRecord
{
    [ProtoMember(1)] public partial uint id { get; set; }
    [ProtoMember(2)] public partial uint fire_player_id { get; set; }
    [ProtoMember(3)] public partial float x { get; set; }
    [ProtoMember(4)] public partial float y { get; set; }
    /// <summary>
    /// The angle and the velocity below are sent as separate values; nothing here derives one from
    /// the other, so a sender that changes course must update both.
    /// </summary>
    [ProtoMember(5)] public partial float ang { get; set; }
    [ProtoMember(6)] public partial float line_vel_x { get; set; }
    [ProtoMember(7)] public partial float line_vel_y { get; set; }
}

[ProtoContract]
public sealed partial class PB_TN_SC_Torpedos : BattleRecord
{
    [ProtoMember(1)] public partial uint frame { get; set; }
    /// <summary>
    /// Decoded entries are added to this instance, so decoding into a record that already has
    /// torpedoes would extend the list, not replace it.
    /// </summary>
    [ProtoMember(2)] public List<PB_TN_SC_Torpedo> torpedos { get; } = [];
}

[ProtoContract]
public sealed partial class PB_TN_SC_TorpedoState : BattleRecord
{
    [ProtoMember(1)] public partial uint frame { get; set; }
    [ProtoMember(2)] public partial uint id { get; set; }
    [ProtoMember(3)] public partial TORPEDO_STATE state { get; set; }
    [ProtoMember(4)] public partial float x { get; set; }
    [ProtoMember(5)] public partial float y { get; set; }
    /// <summary>
    /// Nested in the state change, so the players hit arrive with the torpedo's id and frame; an
    /// empty list takes no bytes.
    /// </summary>
    [ProtoMember(6)] public List<PB_TN_SC_HittedPlayer> hitted_players { get; } = [];
}

[ProtoContract]
public sealed partial class PB_TN_SC_Plane : BattleRecord
{
    [ProtoMember(1)] public partial uint id { get; set; }
    [ProtoMember(2)] public partial uint fire_player_id { get; set; }
    [ProtoMember(3)] public partial PLANE_STATE state { get; set; }
    [ProtoMember(4)] public partial float start_x { get; set; }
    [ProtoMember(5)] public partial float start_y { get; set; }
    [ProtoMember(6)] public partial float end_x { get; set; }
    [ProtoMember(7)] public partial float end_y { get; set; }
    [ProtoMember(8)] public partial float back_x { get; set; }
    [ProtoMember(9)] public partial float back_y { get; set; }
    [ProtoMember(10)] public partial float offset_x { get; set; }
    [ProtoMember(11)] public partial float offset_y { get; set; }
    /// <summary>
    /// Progress is counted in frames, not seconds, and read against total_fly_frames: 30 of 120 is
    /// a quarter of the flight.
    /// </summary>
    [ProtoMember(12)] public partial uint cur_fly_frames { get; set; }
    [ProtoMember(13)] public partial uint total_fly_frames { get; set; }
    [ProtoMember(14)] public partial uint gun_id { get; set; }
}

[ProtoContract]
public sealed partial class PB_TN_SC_Planes : BattleRecord
{
    [ProtoMember(1)] public partial uint frame { get; set; }
    [ProtoMember(2)] public List<PB_TN_SC_Plane> planes { get; } = [];
}

[ProtoContract]
public sealed partial class PB_TN_SC_PlaneState : BattleRecord
{
    [ProtoMember(1)] public partial uint frame { get; set; }
    /// <summary>
    /// Use the id from PB_TN_SC_Plane here; start, end and back points are not repeated in a state
    /// record.
    /// </summary>
    [ProtoMember(2)] public partial uint id { get; set; }
    [ProtoMember(3)] public partial PLANE_STATE state { get; set; }
    [ProtoMember(4)] public partial uint byID { get; set; }
    [ProtoMember(5)] public partial uint gun_id { get; set; }
    [ProtoMember(6)] public partial uint param { get; set; }
}

/// <summary>A ship's depth bombs go off.</summary>
[ProtoContract]
public sealed partial class PB_TN_SC_DepthBomb : BattleRecord
{
    [ProtoMember(1)] public partial uint frame { get; set; }
    /// <summary>
    /// Optional like frame, so check idSpecified before taking 0 as an id.
    /// </summary>
    [ProtoMember(2)] public partial uint id { get; set; }
}
