using System.Diagnostics;
using System.Globalization;
using System.Runtime.InteropServices;
using Tmds.DBus.Protocol;

namespace Tessarn.Engine.Desktop.Systems;

/// <summary>
/// The wish that the desktop leaves the screen on. It ends with this object or with the program; a desktop that can't grant it goes on as ever.
/// </summary>
sealed partial class Wakefulness : IDisposable
{
    const uint Continuous = 0x80000000, DisplayRequired = 2;

    readonly Process? helper;
    readonly DBusConnection? desktop;

    public Wakefulness()
    {
        if (OperatingSystem.IsWindows()) _ = SetThreadExecutionState(Continuous | DisplayRequired);
        else if (OperatingSystem.IsMacOS())
            helper = Process.Start("caffeinate", ["-d", "-w", Environment.ProcessId.ToString(CultureInfo.InvariantCulture)]);
        else if (DBusAddress.Session is { } address) _ = Inhibit(desktop = new(address));
    }

    /// <summary>Holds as long as the connection does.</summary>
    static async Task Inhibit(DBusConnection desktop)
    {
        try
        {
            await desktop.ConnectAsync();
            await desktop.CallMethodAsync(Call(desktop));
        }
        catch (Exception fault) when (fault is DBusExceptionBase or ObjectDisposedException) { }
    }

    static MessageBuffer Call(DBusConnection desktop)
    {
        using var call = desktop.GetMessageWriter();
        call.WriteMethodCallHeader("org.freedesktop.ScreenSaver", "/org/freedesktop/ScreenSaver", "org.freedesktop.ScreenSaver", "Inhibit", "ss");
        call.WriteString("Tessarn");
        call.WriteString("A battle is watched");
        return call.CreateMessage();
    }

    public void Dispose()
    {
        if (OperatingSystem.IsWindows()) _ = SetThreadExecutionState(Continuous);
        helper?.Kill();
        helper?.Dispose();
        desktop?.Dispose();
    }

    [LibraryImport("kernel32")]
    private static partial uint SetThreadExecutionState(uint state);
}
