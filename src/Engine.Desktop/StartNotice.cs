using System.Runtime.InteropServices;

namespace Tessarn.Engine.Desktop;

/// <summary>What keeps a window from opening. Whoever started the program with a double click sees no console.</summary>
public static partial class StartNotice
{
    const uint ErrorSign = 0x10, InFront = 0x10000;

    /// <summary>Keeps the last notice, with all that is known of its cause; empty for none.</summary>
    public static string LogFile { get; set; } = "";

    public static void Show(string text, Exception? cause = null)
    {
        Console.Error.WriteLine(text);
        try { if (LogFile.Length > 0) File.WriteAllText(LogFile, $"{DateTime.Now:s} {text}\n{cause}\n"); }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException) { /* The notice itself is what counts. */ }
        if (OperatingSystem.IsWindows())
        {
            if (GetConsoleWindow() == 0) MessageBoxW(0, text, "Tessarn", ErrorSign | InFront);
        }
        else if (Console.IsErrorRedirected) DesktopNotice.Show(0, text).Wait(TimeSpan.FromSeconds(5));
    }

    [LibraryImport("kernel32")]
    private static partial nint GetConsoleWindow();

    [LibraryImport("user32", StringMarshalling = StringMarshalling.Utf16)]
    private static partial int MessageBoxW(nint owner, string text, string title, uint kind);
}
