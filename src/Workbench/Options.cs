namespace Tessarn.Workbench;

/// <summary>What stands behind a tool's name: options, each with its value.</summary>
static class Options
{
    /// <param name="take">Answers whether there is such an option.</param>
    public static void Read(ReadOnlySpan<string> args, Func<string, string, bool> take)
    {
        for (var i = 0; i < args.Length; i += 2)
        {
            var value = i + 1 < args.Length ? args[i + 1] : throw new ArgumentException($"{args[i]} needs a value");
            try { if (take(args[i], value)) continue; }
            catch (Exception fault) when (fault is FormatException or OverflowException) { }
            throw new ArgumentException($"{args[i]} {value} is not understood");
        }
    }
}
