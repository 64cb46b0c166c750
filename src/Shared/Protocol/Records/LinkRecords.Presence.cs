/*
 * Tells a value that is not set from an empty or zero one in the link records, by holding each in
 * a nullable field. protobuf-net finds the Specified and ShouldSerialize members by name, so they
 * must be renamed together with their property. Each group works on its own field alone.
 */
namespace Tessarn.Shared.Protocol.Records;

partial class PB_Ping
{
    string? _user_data;
    /// <summary>
    /// Setting true on null stores an empty string, which then counts as set; a text already there
    /// is kept.
    /// </summary>
    public bool user_dataSpecified { get => _user_data != null; set => _user_data = value ? _user_data ?? "" : null; }
    public bool ShouldSerializeuser_data() => _user_data != null;
    public void Resetuser_data() => _user_data = null;
}

partial class PB_Pong
{
    string? _user_data;
    public bool user_dataSpecified { get => _user_data != null; set => _user_data = value ? _user_data ?? "" : null; }
    public bool ShouldSerializeuser_data() => _user_data != null;
    public void Resetuser_data() => _user_data = null;
}

partial class PB_TN_CS_Login
{
    string? _user_id;
    /// <summary>
    /// Asks only for null, so an empty user_id still counts as set.
    /// </summary>
    internal bool ShouldSerializeuser_id() => _user_id != null;

    string? _version;
    internal bool ShouldSerializeversion() => _version != null;
}

partial class PB_TN_SC_LoginSucceed
{
    uint? _server_id;
    public bool server_idSpecified { get => _server_id.HasValue; set => _server_id = value ? _server_id ?? 0 : null; }
    public bool ShouldSerializeserver_id() => _server_id.HasValue;
    public void Resetserver_id() => _server_id = null;
}

partial class PB_TN_SC_LoginFailed
{
    string? _failed_desc;
    public bool failed_descSpecified { get => _failed_desc != null; set => _failed_desc = value ? _failed_desc ?? "" : null; }
    public bool ShouldSerializefailed_desc() => _failed_desc != null;
    public void Resetfailed_desc() => _failed_desc = null;
}
