using System.Security.Cryptography;
using System.Text;

namespace Tessarn.Workbench.Bake;

/// <summary>Beside what is baked lies a mark of what it was made of: so the check finds what is older than its row, outline, weather or drawing.</summary>
static class BakeMark
{
    public static void Keep(string file, string source) => File.WriteAllText(PlaceOf(file), Of(source));

    public static bool IsOutdated(string file, string source) => !File.Exists(PlaceOf(file)) || File.ReadAllText(PlaceOf(file)) != Of(source);

    static string PlaceOf(string file) => file + ".mark";

    static string Of(string source) => Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(source)));
}
