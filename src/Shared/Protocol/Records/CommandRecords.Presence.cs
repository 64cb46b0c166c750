namespace Tessarn.Shared.Protocol.Records;

partial class PB_TN_SC_BulletInfo
{
    float? _distance;
    public bool distanceSpecified { get => _distance.HasValue; set => _distance = value ? _distance ?? 0 : null; }
    public bool ShouldSerializedistance() => _distance.HasValue;
    public void Resetdistance() => _distance = null;

    float? _ang;
    public bool angSpecified { get => _ang.HasValue; set => _ang = value ? _ang ?? 0 : null; }
    public bool ShouldSerializeang() => _ang.HasValue;
    public void Resetang() => _ang = null;
}

partial class PB_TN_FireCmd
{
    uint? _pid;
    public bool pidSpecified { get => _pid.HasValue; set => _pid = value ? _pid ?? 0 : null; }
    public bool ShouldSerializepid() => _pid.HasValue;
    public void Resetpid() => _pid = null;

    uint? _gun_id;
    public bool gun_idSpecified { get => _gun_id.HasValue; set => _gun_id = value ? _gun_id ?? 0 : null; }
    public bool ShouldSerializegun_id() => _gun_id.HasValue;
    public void Resetgun_id() => _gun_id = null;

    GUN_TYPE? _type;
    public bool typeSpecified { get => _type.HasValue; set => _type = value ? _type ?? default : null; }
    public bool ShouldSerializetype() => _type.HasValue;
    public void Resettype() => _type = null;

    uint? _sub_type;
    public bool sub_typeSpecified { get => _sub_type.HasValue; set => _sub_type = value ? _sub_type ?? 0 : null; }
    public bool ShouldSerializesub_type() => _sub_type.HasValue;
    public void Resetsub_type() => _sub_type = null;

    float? _ang;
    public bool angSpecified { get => _ang.HasValue; set => _ang = value ? _ang ?? 0 : null; }
    public bool ShouldSerializeang() => _ang.HasValue;
    public void Resetang() => _ang = null;
}

partial class PB_TN_UserCmd
{
    uint? _frame;
    public bool frameSpecified { get => _frame.HasValue; set => _frame = value ? _frame ?? 0 : null; }
    public bool ShouldSerializeframe() => _frame.HasValue;
    public void Resetframe() => _frame = null;

    uint? _pid;
    public bool pidSpecified { get => _pid.HasValue; set => _pid = value ? _pid ?? 0 : null; }
    public bool ShouldSerializepid() => _pid.HasValue;
    public void Resetpid() => _pid = null;

    uint? _section;
    public bool sectionSpecified { get => _section.HasValue; set => _section = value ? _section ?? 0 : null; }
    public bool ShouldSerializesection() => _section.HasValue;
    public void Resetsection() => _section = null;

    USERCMD_MODE? _mode;
    public bool modeSpecified { get => _mode.HasValue; set => _mode = value ? _mode ?? default : null; }
    public bool ShouldSerializemode() => _mode.HasValue;
    public void Resetmode() => _mode = null;

    int? _rho;
    public bool rhoSpecified { get => _rho.HasValue; set => _rho = value ? _rho ?? 0 : null; }
    public bool ShouldSerializerho() => _rho.HasValue;
    public void Resetrho() => _rho = null;

    int? _theta;
    public bool thetaSpecified { get => _theta.HasValue; set => _theta = value ? _theta ?? 0 : null; }
    public bool ShouldSerializetheta() => _theta.HasValue;
    public void Resettheta() => _theta = null;

    int? _forward;
    public bool forwardSpecified { get => _forward.HasValue; set => _forward = value ? _forward ?? 0 : null; }
    public bool ShouldSerializeforward() => _forward.HasValue;
    public void Resetforward() => _forward = null;

    int? _turn;
    public bool turnSpecified { get => _turn.HasValue; set => _turn = value ? _turn ?? 0 : null; }
    public bool ShouldSerializeturn() => _turn.HasValue;
    public void Resetturn() => _turn = null;

    int? _view_cmd;
    public bool view_cmdSpecified { get => _view_cmd.HasValue; set => _view_cmd = value ? _view_cmd ?? 0 : null; }
    public bool ShouldSerializeview_cmd() => _view_cmd.HasValue;
    public void Resetview_cmd() => _view_cmd = null;
}

partial class PB_TN_MoveState
{
    uint? _pid;
    public bool pidSpecified { get => _pid.HasValue; set => _pid = value ? _pid ?? 0 : null; }
    public bool ShouldSerializepid() => _pid.HasValue;
    public void Resetpid() => _pid = null;

    float? _x;
    public bool xSpecified { get => _x.HasValue; set => _x = value ? _x ?? 0 : null; }
    public bool ShouldSerializex() => _x.HasValue;
    public void Resetx() => _x = null;

    float? _y;
    public bool ySpecified { get => _y.HasValue; set => _y = value ? _y ?? 0 : null; }
    public bool ShouldSerializey() => _y.HasValue;
    public void Resety() => _y = null;

    float? _ang;
    public bool angSpecified { get => _ang.HasValue; set => _ang = value ? _ang ?? 0 : null; }
    public bool ShouldSerializeang() => _ang.HasValue;
    public void Resetang() => _ang = null;

    float? _line_vel_x;
    public bool line_vel_xSpecified { get => _line_vel_x.HasValue; set => _line_vel_x = value ? _line_vel_x ?? 0 : null; }
    public bool ShouldSerializeline_vel_x() => _line_vel_x.HasValue;
    public void Resetline_vel_x() => _line_vel_x = null;

    float? _line_vel_y;
    public bool line_vel_ySpecified { get => _line_vel_y.HasValue; set => _line_vel_y = value ? _line_vel_y ?? 0 : null; }
    public bool ShouldSerializeline_vel_y() => _line_vel_y.HasValue;
    public void Resetline_vel_y() => _line_vel_y = null;

    float? _ang_vel;
    public bool ang_velSpecified { get => _ang_vel.HasValue; set => _ang_vel = value ? _ang_vel ?? 0 : null; }
    public bool ShouldSerializeang_vel() => _ang_vel.HasValue;
    public void Resetang_vel() => _ang_vel = null;

    float? _view_ang;
    public bool view_angSpecified { get => _view_ang.HasValue; set => _view_ang = value ? _view_ang ?? 0 : null; }
    public bool ShouldSerializeview_ang() => _view_ang.HasValue;
    public void Resetview_ang() => _view_ang = null;
}

partial class PB_TN_CachedMoveState
{
    uint? _frame;
    public bool frameSpecified { get => _frame.HasValue; set => _frame = value ? _frame ?? 0 : null; }
    public bool ShouldSerializeframe() => _frame.HasValue;
    public void Resetframe() => _frame = null;

    bool? _is_alive;
    public bool is_aliveSpecified { get => _is_alive.HasValue; set => _is_alive = value ? _is_alive ?? false : null; }
    public bool ShouldSerializeis_alive() => _is_alive.HasValue;
    public void Resetis_alive() => _is_alive = null;

    uint? _life_section;
    public bool life_sectionSpecified { get => _life_section.HasValue; set => _life_section = value ? _life_section ?? 0 : null; }
    public bool ShouldSerializelife_section() => _life_section.HasValue;
    public void Resetlife_section() => _life_section = null;

    uint? _section;
    public bool sectionSpecified { get => _section.HasValue; set => _section = value ? _section ?? 0 : null; }
    public bool ShouldSerializesection() => _section.HasValue;
    public void Resetsection() => _section = null;
}

partial class PB_TN_MoveCmdEx
{
    uint? _frame;
    public bool frameSpecified { get => _frame.HasValue; set => _frame = value ? _frame ?? 0 : null; }
    public bool ShouldSerializeframe() => _frame.HasValue;
    public void Resetframe() => _frame = null;

    uint? _cmd;
    public bool cmdSpecified { get => _cmd.HasValue; set => _cmd = value ? _cmd ?? 0 : null; }
    public bool ShouldSerializecmd() => _cmd.HasValue;
    public void Resetcmd() => _cmd = null;
}

partial class PB_TN_FireReload
{
    uint? _gun_id;
    public bool gun_idSpecified { get => _gun_id.HasValue; set => _gun_id = value ? _gun_id ?? 0 : null; }
    public bool ShouldSerializegun_id() => _gun_id.HasValue;
    public void Resetgun_id() => _gun_id = null;

    uint? _reload;
    public bool reloadSpecified { get => _reload.HasValue; set => _reload = value ? _reload ?? 0 : null; }
    public bool ShouldSerializereload() => _reload.HasValue;
    public void Resetreload() => _reload = null;
}

partial class PB_TN_AbilityCmd
{
    uint? _pid;
    public bool pidSpecified { get => _pid.HasValue; set => _pid = value ? _pid ?? 0 : null; }
    public bool ShouldSerializepid() => _pid.HasValue;
    public void Resetpid() => _pid = null;

    ABILITY_TYPE? _type;
    public bool typeSpecified { get => _type.HasValue; set => _type = value ? _type ?? default : null; }
    public bool ShouldSerializetype() => _type.HasValue;
    public void Resettype() => _type = null;

    int? _param;
    public bool paramSpecified { get => _param.HasValue; set => _param = value ? _param ?? 0 : null; }
    public bool ShouldSerializeparam() => _param.HasValue;
    public void Resetparam() => _param = null;
}
