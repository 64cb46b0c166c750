using System.Text;
using Tessarn.Shared.Account;
using Tessarn.Shared.Base;

namespace Tessarn.Tests;

/// <summary>Reads what the servers answer.</summary>
static class Replies
{
    /// <summary>An answer as it comes over the wire.</summary>
    public static Variant Unpack(byte[] answer) => JSON.Load(Encoding.UTF8.GetString(SecureTools.DecompressFileLZMA(answer)!));

    public static bool Succeeded(this Variant reply) => reply["success"]!.Make<bool>();
    /// <summary>Why it was refused, or 0 if it wasn't.</summary>
    public static int Code(this Variant reply) => reply["errorCode"]?.Make<int>() ?? (reply["success"]?.Make<bool>() == false ? -1 : 0);
    public static int Number(this Variant reply, string key) => Part(reply, key).Make<int>();
    public static string Text(this Variant reply, string key) => Part(reply, key).ToString();
    static Variant Part(Variant reply, string key) => reply[key] ?? throw new ArgumentException($"There is no {key} in {reply}");

    /// <summary>What a line of a chat tells of.</summary>
    public static BaseMsgType Kind(this Variant line) => (BaseMsgType)line.Number("msgType");

    /// <summary>The rows of a list. In some of them each row is a text of its own.</summary>
    public static List<Variant> Rows(this Variant reply, string key) =>
        [.. Part(reply, key).Items.Select(static row => row.IsObject ? row : JSON.Load(row.ToString()))];

    /// <summary>The ids of a list's rows.</summary>
    public static IEnumerable<string> Ids(this Variant reply, string key) => reply.Rows(key).Select(static row => row.Text("id"));
}
