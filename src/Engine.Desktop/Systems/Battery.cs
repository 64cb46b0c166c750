using System.Globalization;
using System.Runtime.InteropServices;

namespace Tessarn.Engine.Desktop.Systems;

/// <summary>The machine's battery. One that has none, or doesn't tell, is full and not charging.</summary>
static partial class Battery
{
    const string Supplies = "/sys/class/power_supply";
    const byte Charging = 8, NoBattery = 128;

    public static (float Level, bool IsCharging) Read()
    {
        if (OperatingSystem.IsLinux()) return ReadLinux();
        if (!OperatingSystem.IsWindows() || !GetSystemPowerStatus(out var status)) return (1, false);
        var isKnown = (status.Flag & NoBattery) == 0 && status.Percent <= 100;
        return isKnown ? (status.Percent / 100f, (status.Flag & Charging) != 0) : (1, false);
    }

    static (float, bool) ReadLinux()
    {
        try
        {
            foreach (var supply in Directory.Exists(Supplies) ? Directory.GetDirectories(Supplies, "BAT*") : [])
            {
                var capacity = File.ReadAllText(Path.Combine(supply, "capacity"));
                if (!int.TryParse(capacity, NumberStyles.AllowTrailingWhite, CultureInfo.InvariantCulture, out var percent)) continue;
                return (percent / 100f, File.ReadAllText(Path.Combine(supply, "status")).StartsWith("Charging", StringComparison.Ordinal));
            }
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException) { }
        return (1, false);
    }

    [StructLayout(LayoutKind.Sequential)]
    struct PowerStatus
    {
        public byte Line, Flag, Percent, Saver;
        public int Seconds, FullSeconds;
    }

    [LibraryImport("kernel32")]
    [return: MarshalAs(UnmanagedType.Bool)]
    private static partial bool GetSystemPowerStatus(out PowerStatus status);
}
