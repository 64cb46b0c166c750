using System.Diagnostics;
using Tmds.DBus.Protocol;

namespace Tessarn.Engine.Desktop.Systems;

/// <summary>A notice that the system shows beside whatever the player does now. A desktop without such notices shows none.</summary>
static class DesktopNotice
{
    const string Service = "org.freedesktop.Notifications";
    const int UsualTime = -1;

    /// <param name="window">The game's, by the system's own name.</param>
    public static Task Show(nint window, string text) =>
        OperatingSystem.IsWindows() ? TrayNotice.Show(window, text)
        : OperatingSystem.IsMacOS() ? Tell(text)
        : OperatingSystem.IsLinux() && DBusAddress.Session is { } address ? Send(address, text)
        : Task.CompletedTask;

    static async Task Send(string address, string text)
    {
        using var desktop = new DBusConnection(address);
        try
        {
            await desktop.ConnectAsync();
            await desktop.CallMethodAsync(Call(desktop, text));
        }
        catch (Exception fault) when (fault is DBusExceptionBase or ObjectDisposedException) { }
    }

    static MessageBuffer Call(DBusConnection desktop, string text)
    {
        using var call = desktop.GetMessageWriter();
        call.WriteMethodCallHeader(Service, "/org/freedesktop/Notifications", Service, "Notify", "susssasa{sv}i");
        call.WriteString("Tessarn");
        call.WriteUInt32(0);
        call.WriteString("");
        call.WriteString(text);
        call.WriteString("");
        call.WriteArray(Array.Empty<string>());
        call.WriteDictionary(new Dictionary<string, VariantValue>());
        call.WriteInt32(UsualTime);
        return call.CreateMessage();
    }

    /// <summary>The text goes along as an argument: it can't become a part of the script.</summary>
    static async Task Tell(string text)
    {
        try
        {
            const string notice = "display notification (item 1 of texts) with title \"Tessarn\"";
            using var script = Process.Start("osascript", ["-e", "on run texts", "-e", notice, "-e", "end run", text]);
            await script.WaitForExitAsync();
        }
        catch (System.ComponentModel.Win32Exception) { }
    }
}
