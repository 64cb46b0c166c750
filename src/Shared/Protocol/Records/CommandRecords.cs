using ProtoBuf;

namespace Tessarn.Shared.Protocol.Records;

/// <summary>One shell, torpedo or aircraft of a salvo.</summary>
[ProtoContract]
public sealed partial class PB_TN_SC_BulletInfo : BattleRecord
{
    [ProtoMember(1)] public float distance { get => _distance ?? 0; set => _distance = value; }
    [ProtoMember(2)] public float ang { get => _ang ?? 0; set => _ang = value; }
}

/// <summary>One salvo of one gun. The server adds the pid.</summary>
[ProtoContract]
public sealed partial class PB_TN_FireCmd : BattleRecord
{
    [ProtoMember(1)] public uint pid { get => _pid ?? 0; set => _pid = value; }
    [ProtoMember(2)] public uint gun_id { get => _gun_id ?? 0; set => _gun_id = value; }
    [ProtoMember(3)] public GUN_TYPE type { get => _type ?? default; set => _type = Known(value); }
    [ProtoMember(4)] public uint sub_type { get => _sub_type ?? 0; set => _sub_type = value; }
    [ProtoMember(5)] public float ang { get => _ang ?? 0; set => _ang = value; }
    [ProtoMember(6)] public List<PB_TN_SC_BulletInfo> bullets { get; } = [];
}

/// <summary>What one player does in one frame. It travels in parts: salvoes, abilities and the packed <see cref="MoveCommand"/>.</summary>
[ProtoContract]
public sealed partial class PB_TN_UserCmd : BattleRecord
{
    [ProtoMember(1)] public uint frame { get => _frame ?? 0; set => _frame = value; }
    [ProtoMember(2)] public uint pid { get => _pid ?? 0; set => _pid = value; }
    [ProtoMember(3)] public uint section { get => _section ?? 0; set => _section = value; }
    [ProtoMember(4)] public USERCMD_MODE mode { get => _mode ?? default; set => _mode = Known(value); }
    [ProtoMember(5)] public int rho { get => _rho ?? 0; set => _rho = value; }
    [ProtoMember(6)] public int theta { get => _theta ?? 0; set => _theta = value; }
    [ProtoMember(7)] public int forward { get => _forward ?? 0; set => _forward = value; }
    [ProtoMember(8)] public int turn { get => _turn ?? 0; set => _turn = value; }
    [ProtoMember(9)] public int view_cmd { get => _view_cmd ?? 0; set => _view_cmd = value; }
    [ProtoMember(10)] public List<PB_TN_FireCmd> fire_cmds { get; } = [];
    [ProtoMember(11)] public List<PB_TN_AbilityCmd> ability_cmds { get; } = [];
}

/// <summary>Where a ship is and how it moves, against drift between the players' battles.</summary>
[ProtoContract]
public sealed partial class PB_TN_MoveState : BattleRecord
{
    [ProtoMember(1)] public uint pid { get => _pid ?? 0; set => _pid = value; }
    [ProtoMember(2)] public float x { get => _x ?? 0; set => _x = value; }
    [ProtoMember(3)] public float y { get => _y ?? 0; set => _y = value; }
    [ProtoMember(4)] public float ang { get => _ang ?? 0; set => _ang = value; }
    [ProtoMember(5)] public float line_vel_x { get => _line_vel_x ?? 0; set => _line_vel_x = value; }
    [ProtoMember(6)] public float line_vel_y { get => _line_vel_y ?? 0; set => _line_vel_y = value; }
    [ProtoMember(7)] public float ang_vel { get => _ang_vel ?? 0; set => _ang_vel = value; }
    [ProtoMember(8)] public float view_ang { get => _view_ang ?? 0; set => _view_ang = value; }
}

[ProtoContract]
public sealed partial class PB_TN_CachedMoveState : BattleRecord
{
    [ProtoMember(1)] public uint frame { get => _frame ?? 0; set => _frame = value; }
    [ProtoMember(2)] public bool is_alive { get => _is_alive ?? false; set => _is_alive = value; }
    [ProtoMember(3)] public uint life_section { get => _life_section ?? 0; set => _life_section = value; }
    [ProtoMember(4)] public uint section { get => _section ?? 0; set => _section = value; }
    [ProtoMember(5)] public PB_TN_MoveState? ms;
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
    [ProtoMember(1)] public uint frame { get => _frame ?? 0; set => _frame = value; }
    [ProtoMember(2)] public uint cmd { get => _cmd ?? 0; set => _cmd = value; }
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
    [ProtoMember(1)] public uint gun_id { get => _gun_id ?? 0; set => _gun_id = value; }
    [ProtoMember(2)] public uint reload { get => _reload ?? 0; set => _reload = value; }
}

[ProtoContract]
public sealed partial class PB_TN_AbilityCmd : BattleRecord
{
    [ProtoMember(1)] public uint pid { get => _pid ?? 0; set => _pid = value; }
    [ProtoMember(2)] public ABILITY_TYPE type { get => _type ?? default; set => _type = Known(value); }
    [ProtoMember(3)] public int param { get => _param ?? 0; set => _param = value; }
}
