using System.Globalization;
using System.Text.Json;

namespace Tessarn.Game.Lobby.Requests;

/// <summary>A reply of the lobby, with the server's time.</summary>
public sealed class ResponsePackage
{
    public readonly string order;
    public readonly Variant data;
    public readonly string ts;

    /// <exception cref="JsonException">The text is no reply.</exception>
    public ResponsePackage(string com, string js, bool isTimed = true)
    {
        order = com;
        data = JSON.Load(js);
        ts = data["ts"]?.ToString() ?? (isTimed ? throw new JsonException($"The reply to {com} has no time") : "");
    }

    public long GetServerTime() => long.Parse(ts, CultureInfo.InvariantCulture);

    /// <summary>A member of the reply; null when it is absent.</summary>
    public Variant? this[string key] => data[key];

    /// <summary>Reads the whole reply as a record, or not at all.</summary>
    public bool ParseData<T>([System.Diagnostics.CodeAnalysis.NotNullWhen(true)] out T? obj)
    {
        try
        {
            obj = data.Make<T>();
            return obj != null;
        }
        catch (JsonException fault)
        {
            Outlog.Debug("GetResData parse error...." + fault.Message);
            obj = default;
            return false;
        }
    }
}
