using System.Globalization;

namespace Tessarn.Shared.Base;

/// <summary>Numbers and dates in files, requests and logs are written the same way in every country.</summary>
public static class Culture
{
    /// <summary>Every program of the game calls this before anything else.</summary>
    public static void Set() => CultureInfo.DefaultThreadCurrentCulture = CultureInfo.CurrentCulture = CultureInfo.GetCultureInfo("en-US");
}
