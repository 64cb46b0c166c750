using System.Globalization;

namespace Tessarn.Tests;

static class Identity
{
    /// <summary>The number of somebody who was born on that day.</summary>
    public static string Number(DateTime birthday)
    {
        const string CheckDigits = "10X98765432";
        int[] weights = [7, 9, 10, 5, 8, 4, 2, 1, 6, 3, 7, 9, 10, 5, 8, 4, 2];
        var number = "110101" + birthday.ToString("yyyyMMdd", CultureInfo.InvariantCulture) + "001";
        return number + CheckDigits[number.Zip(weights, static (digit, weight) => (digit - '0') * weight).Sum() % 11];
    }
}
