using System.Security.Cryptography;
using System.Text;
using Tessarn.Game.Services;

namespace Tessarn.Game.Platform;

/// <summary>
/// Tells this player's machine from all others. It stands apart from the settings:
/// those may be cleared, an account must not be lost with them.
/// </summary>
static class DeviceId
{
    const string Name = "device";
    const int IdLength = 32;
    const int Tries = 20, PauseMs = 50;

    static string FilePath => Path.Combine(LaunchSettings.Current.DataFolder, Name);

    public static string Get()
    {
        for (var tries = 1; ; tries++)
            try { return Read() ?? Keep(Stored() ?? Convert.ToHexStringLower(RandomNumberGenerator.GetBytes(16))); }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException)
            {
                // Another program may hold the file for a moment; a new id would cost the player the account.
                if (File.Exists(FilePath) && tries < Tries) { Thread.Sleep(PauseMs); continue; }
                // A folder that can't be written to still belongs to one player.
                return SecureTools.GenerateMD5(Encoding.UTF8.GetBytes(Environment.MachineName + LaunchSettings.Current.DataFolder));
            }
    }

    static string? Read() => File.Exists(FilePath) && File.ReadAllText(FilePath).Trim() is var text && IsId(text) ? text : null;

    /// <summary>The last login's record still knows an id whose own file is lost or damaged.</summary>
    static string? Stored()
    {
        if (TessarnFileMgr.Instance.LoadLoginInfo()?.gameId.udId is not { } full || full.IndexOf('_') is not (> 0 and var end)) return null;
        var id = string.Concat(full.Skip(end + 1).Take(IdLength));
        return IsId(id) ? id : null;
    }

    static bool IsId(string text) => text.Length == IdLength && text.All(char.IsAsciiHexDigit);

    static string Keep(string id)
    {
        FileSystem.Write(Name, Encoding.ASCII.GetBytes(id));
        return id;
    }
}
