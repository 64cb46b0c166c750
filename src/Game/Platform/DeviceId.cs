using System.Security.Cryptography;
using Tessarn.Game.Core;

namespace Tessarn.Game.Platform;

/// <summary>Tells this player's machine from all others. It stands apart from the settings: those may be cleared, an account must not be lost with them.</summary>
static class DeviceId
{
    static string File => Path.Combine(LaunchSettings.Current.DataFolder, "device");

    public static string Get()
    {
        try
        {
            if (System.IO.File.Exists(File) && System.IO.File.ReadAllText(File).Trim() is { Length: 32 } known) return known;
            var made = Convert.ToHexStringLower(RandomNumberGenerator.GetBytes(16));
            Directory.CreateDirectory(LaunchSettings.Current.DataFolder);
            System.IO.File.WriteAllText(File + ".new", made);
            System.IO.File.Move(File + ".new", File, overwrite: true);
            return made;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            // A folder that can't be written to still belongs to one player.
            return SecureTools.GenerateMD5(System.Text.Encoding.UTF8.GetBytes(Environment.MachineName + LaunchSettings.Current.DataFolder));
        }
    }
}
