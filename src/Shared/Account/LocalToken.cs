using System.Security.Cryptography;
using System.Text;

namespace Tessarn.Shared.Account;

/// <summary>What the local stand-in for a sign-in service gives in place of its token, for the game's own server to check.</summary>
public static class LocalToken
{
    public static string For(string uid) => Convert.ToBase64String(SHA256.HashData(Encoding.UTF8.GetBytes(uid)));
}
