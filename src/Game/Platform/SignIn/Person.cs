using System.Text;
using Tessarn.Game.Services;

namespace Tessarn.Game.Platform.SignIn;

/// <summary>Who sits here. It stands in for every sign-in service that a desktop doesn't have, takes the system's word, and proves nothing.</summary>
static class Person
{
    public static string Name => LaunchSettings.Current.person is { Length: > 0 } told ? told : Environment.UserName;

    /// <summary>The same in each data folder, and another one at each service.</summary>
    public static string IdAt(string service) => SecureTools.GenerateMD5(Encoding.UTF8.GetBytes(service + "/" + Name));
}
