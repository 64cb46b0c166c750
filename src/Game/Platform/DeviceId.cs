using System.Security.Cryptography;
using System.Text;
using Tessarn.Game.Core;

namespace Tessarn.Game.Platform;

/// <summary>Tells this player's machine from all others. It stands apart from the settings: those may be cleared, an account must not be lost with them.</summary>
static class DeviceId
{
    const string Name = "device";

    public static string Get()
    {
        var file = Path.Combine(LaunchSettings.Current.DataFolder, Name);
        try
        {
            if (File.Exists(file) && File.ReadAllText(file).Trim() is { Length: 32 } known) return known;
            var made = Convert.ToHexStringLower(RandomNumberGenerator.GetBytes(16));
            FileSystem.Write(Name, Encoding.ASCII.GetBytes(made));
            return made;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            // A folder that can't be written to still belongs to one player.
            return SecureTools.GenerateMD5(Encoding.UTF8.GetBytes(Environment.MachineName + LaunchSettings.Current.DataFolder));
        }
    }
}
