using System.Globalization;

namespace Tessarn.Game.Ui;

/// <summary>Texts with a small number in them. Figures are written ten times a second: each text is made once and kept.</summary>
sealed class NumberTexts(int count, Func<int, string> write)
{
    readonly string?[] made = new string?[count];

    public NumberTexts(int count, string format) : this(count, number => string.Format(CultureInfo.InvariantCulture, format, number)) { }

    public string this[int number] => number >= 0 && number < made.Length ? made[number] ??= write(number) : write(number);
}
