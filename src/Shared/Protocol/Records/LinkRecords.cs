using ProtoBuf;

namespace Tessarn.Shared.Protocol.Records;

[ProtoContract]
public sealed class PB_SS_Link : BattleRecord;

[ProtoContract]
public sealed class PB_SS_Unlink : BattleRecord;

[ProtoContract]
public sealed class PB_SS_PingTodo : BattleRecord;

/// <summary>Answered at once, without a login: it measures the way.</summary>
[ProtoContract]
public sealed partial class PB_Ping : BattleRecord
{
    [ProtoMember(1)] public string user_data { get => _user_data ?? ""; set => _user_data = value; }
}

[ProtoContract]
public sealed partial class PB_Pong : BattleRecord
{
    [ProtoMember(1)] public string user_data { get => _user_data ?? ""; set => _user_data = value; }
}

[ProtoContract]
public sealed class PB_Disconnect : BattleRecord;

[ProtoContract]
public sealed partial class PB_TN_CS_Login : BattleRecord
{
    [ProtoMember(1)] public string user_id { get => _user_id ?? ""; set => _user_id = value; }
    [ProtoMember(2)] public string version { get => _version ?? ""; set => _version = value; }
}

[ProtoContract]
public sealed partial class PB_TN_SC_LoginSucceed : BattleRecord
{
    [ProtoMember(1)] public uint server_id { get => _server_id ?? 0; set => _server_id = value; }
}

[ProtoContract]
public sealed partial class PB_TN_SC_LoginFailed : BattleRecord
{
    [ProtoMember(1)] public string failed_desc { get => _failed_desc ?? ""; set => _failed_desc = value; }
}

[ProtoContract]
public sealed class PB_TN_CS_StartGame : BattleRecord;

/// <summary>The number of the tutorial step just done.</summary>
[ProtoContract]
public sealed class PB_TN_CS_ClientMsg : BattleRecord
{
    [ProtoMember(1, IsRequired = true)] public int msg;
}

[ProtoContract]
public sealed class PB_TN_SC_ServerMsg : BattleRecord
{
    [ProtoMember(1, IsRequired = true)] public int msg;
}

/// <summary>The account has logged in elsewhere.</summary>
[ProtoContract]
public sealed class PB_TN_SC_Kickout : BattleRecord;
