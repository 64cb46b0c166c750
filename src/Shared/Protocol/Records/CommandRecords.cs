using ProtoBuf;

namespace Tessarn.Shared.Protocol.Records;

/// <summary>One shell, torpedo or aircraft of a salvo.</summary>
[ProtoContract]
public sealed partial class PB_TN_SC_BulletInfo : BattleRecord
{
    [ProtoMember(1)] public partial float distance { get; set; }
    [ProtoMember(2)] public partial float ang { get; set; }
}

/// <summary>One salvo of one gun. The server adds the pid.</summary>
[ProtoContract]
public sealed partial class PB_TN_FireCmd : BattleRecord
{
    [ProtoMember(1)] public partial uint pid { get; set; }
    [ProtoMember(2)] public partial uint gun_id { get; set; }
    [ProtoMember(3)] public partial GUN_TYPE type { get; set; }
    [ProtoMember(4)] public partial uint sub_type { get; set; }
    [ProtoMember(5)] public partial float ang { get; set; }
    [ProtoMember(6)] public List<PB_TN_SC_BulletInfo> bullets { get; } = [];
}

/// <summary>What one player does in one frame. It travels in parts: salvoes, abilities and the packed <see cref="MoveCommand"/>.</summary>
[ProtoContract]
public sealed partial class PB_TN_UserCmd : BattleRecord
{
    [ProtoMember(1)] public partial uint frame { get; set; }
    [ProtoMember(2)] public partial uint pid { get; set; }
    [ProtoMember(3)] public partial uint section { get; set; }
    [ProtoMember(4)] public partial USERCMD_MODE mode { get; set; }
    [ProtoMember(5)] public partial int rho { get; set; }
    [ProtoMember(6)] public partial int theta { get; set; }
    [ProtoMember(7)] public partial int forward { get; set; }
    [ProtoMember(8)] public partial int turn { get; set; }
    [ProtoMember(9)] public partial int view_cmd { get; set; }
    [ProtoMember(10)] public List<PB_TN_FireCmd> fire_cmds { get; } = [];
    [ProtoMember(11)] public List<PB_TN_AbilityCmd> ability_cmds { get; } = [];
}

/// <summary>Where a ship is and how it moves, against drift between the players' battles.</summary>
[ProtoContract]
public sealed partial class PB_TN_MoveState : BattleRecord
{
    [ProtoMember(1)] public partial uint pid { get; set; }
    [ProtoMember(2)] public partial float x { get; set; }
    [ProtoMember(3)] public partial float y { get; set; }
    [ProtoMember(4)] public partial float ang { get; set; }
    [ProtoMember(5)] public partial float line_vel_x { get; set; }
    [ProtoMember(6)] public partial float line_vel_y { get; set; }
    [ProtoMember(7)] public partial float ang_vel { get; set; }
    [ProtoMember(8)] public partial float view_ang { get; set; }
}

/// <summary>One player's share of a frame.</summary>
[ProtoContract]
public sealed class PB_TN_Action : BattleRecord
{
    [ProtoMember(1)] public List<PB_TN_UserCmd> usercmds { get; } = [];
    [ProtoMember(2)] public List<PB_TN_MoveState> movestates { get; } = [];
}

/// <summary>One frame of everybody, as the battle steps it.</summary>
[ProtoContract]
public sealed class PB_TN_Actions : BattleRecord
{
    [ProtoMember(1)] public List<PB_TN_Action> actions { get; } = [];
}

/// <summary>The own steering for one frame, as a packed <see cref="MoveCommand"/>; the last of what a frame sends.</summary>
[ProtoContract]
public sealed partial class PB_TN_MoveCmdEx : BattleRecord
{
    [ProtoMember(1)] public partial uint frame { get; set; }
    [ProtoMember(2)] public partial uint cmd { get; set; }
}

/// <summary>Everybody's packed <see cref="MoveCommand"/> for the next frame. It has no number of its own: each one is a frame.</summary>
[ProtoContract]
public sealed class PB_TN_MoveCmdExs : BattleRecord
{
    [ProtoMember(1)] public List<uint> movecmds { get; } = [];
}

/// <summary>The snapshots that belong to the next frame.</summary>
[ProtoContract]
public sealed class PB_TN_MoveStates : BattleRecord
{
    [ProtoMember(1)] public List<PB_TN_MoveState> movestates { get; } = [];
}

[ProtoContract]
public sealed partial class PB_TN_FireReload : BattleRecord
{
    [ProtoMember(1)] public partial uint gun_id { get; set; }
    [ProtoMember(2)] public partial uint reload { get; set; }
}

[ProtoContract]
public sealed partial class PB_TN_AbilityCmd : BattleRecord
{
    [ProtoMember(1)] public partial uint pid { get; set; }
    [ProtoMember(2)] public partial ABILITY_TYPE type { get; set; }
    [ProtoMember(3)] public partial int param { get; set; }
}
