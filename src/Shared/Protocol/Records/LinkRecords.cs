using ProtoBuf;

namespace Tessarn.Shared.Protocol.Records;

/// <summary>Answered at once, without a login: it measures the way.</summary>
[ProtoContract]
public sealed partial class PB_Ping : BattleRecord
{
    [ProtoMember(1)] public partial string user_data { get; set; }
}

[ProtoContract]
public sealed partial class PB_Pong : BattleRecord
{
    [ProtoMember(1)] public partial string user_data { get; set; }
}

[ProtoContract]
public sealed partial class PB_TN_CS_Login : BattleRecord
{
    [ProtoMember(1, IsRequired = true)] public partial string user_id { get; set; }
    [ProtoMember(2, IsRequired = true)] public partial string version { get; set; }
}

[ProtoContract]
public sealed partial class PB_TN_SC_LoginSucceed : BattleRecord
{
    [ProtoMember(1)] public partial uint server_id { get; set; }
}

[ProtoContract]
public sealed partial class PB_TN_SC_LoginFailed : BattleRecord
{
    [ProtoMember(1)] public partial string failed_desc { get; set; }
}

[ProtoContract]
public sealed class PB_TN_CS_StartGame : BattleRecord;

/// <summary>The number of the tutorial step just done.</summary>
[ProtoContract]
public sealed class PB_TN_CS_ClientMsg : BattleRecord
{
    /// <summary>
    /// For these the server sets the scene: an enemy on the left, one on the right, the ship back at its harbour for the helm, and the point to
    /// be taken. The others are only reported.
    /// </summary>
    public const int LookLeft = 1, LookRight = 2, TakeTheHelm = 3, LastLesson = 7;

    [ProtoMember(1, IsRequired = true)] public int msg;
}

/// <summary>The account has logged in elsewhere.</summary>
[ProtoContract]
public sealed class PB_TN_SC_Kickout : BattleRecord;
