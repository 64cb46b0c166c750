using System.Runtime.InteropServices;

namespace Tessarn.Engine.Desktop.Systems;

/// <summary>What a program has to say before it has a window. Whoever started it with a double click sees no console.</summary>
public static partial class StartNotice
{
    const uint ErrorSign = 0x10, AnswerSign = 0x40, InFront = 0x10000;

    /// <summary>Keeps the last notice, with all that is known of its cause; empty for none.</summary>
    public static string LogFile { get; set; } = "";

    /// <summary>Tells what was asked for.</summary>
    public static void Answer(string text)
    {
        Console.WriteLine(text);
        if (OperatingSystem.IsWindows()) ShowBox(text, AnswerSign);
    }

    /// <summary>Tells what keeps the window from opening.</summary>
    public static void Show(string text, Exception? cause = null)
    {
        Console.Error.WriteLine(text);
        try { if (LogFile.Length > 0) File.WriteAllText(LogFile, $"{DateTime.Now:s} {text}\n{cause}\n"); }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException) { /* The notice itself is what counts. */ }
        if (OperatingSystem.IsWindows()) ShowBox(text, ErrorSign);
        else if (Console.IsErrorRedirected) DesktopNotice.Show(0, text).Wait(TimeSpan.FromSeconds(5));
    }

    static void ShowBox(string text, uint sign) { if (GetConsoleWindow() == 0) MessageBoxW(0, text, "Tessarn", sign | InFront); }

    [LibraryImport("kernel32")]
    private static partial nint GetConsoleWindow();

    [LibraryImport("user32", StringMarshalling = StringMarshalling.Utf16)]
    private static partial int MessageBoxW(nint owner, string text, string title, uint kind);
}
