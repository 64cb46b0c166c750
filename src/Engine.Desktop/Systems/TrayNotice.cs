using System.Runtime.InteropServices;

namespace Tessarn.Engine.Desktop.Systems;

/// <summary>A notice on Windows. It hangs on an icon beside the clock: that needs no registered program.</summary>
static partial class TrayNotice
{
    const uint Add = 0, Delete = 2, HasIcon = 2, HasTip = 4, HasText = 16;
    const int AnyProgram = 32512;
    /// <summary>The notice goes with its icon, and nobody reads it for longer.</summary>
    static readonly TimeSpan shown = TimeSpan.FromSeconds(10);
    static uint last;

    public static async Task Show(nint window, string text)
    {
        var notice = Compose(window, text);
        if (!Tell(Add, notice)) return;
        await Task.Delay(shown);
        Tell(Delete, notice);
    }

    static unsafe Notice Compose(nint window, string text)
    {
        var notice = new Notice
        {
            Size = (uint)sizeof(Notice), Window = window, Id = ++last, Flags = HasIcon | HasTip | HasText, Icon = LoadIconW(0, AnyProgram),
        };
        Write("Tessarn", new(notice.Tip, 128));
        Write("Tessarn", new(notice.Title, 64));
        Write(text, new(notice.Text, 256));
        return notice;
    }

    /// <summary>The rest stays empty, and the last letter with it.</summary>
    static void Write(string text, Span<char> field) => text.AsSpan(0, Math.Min(text.Length, field.Length - 1)).CopyTo(field);

    static unsafe bool Tell(uint order, Notice notice) => Shell_NotifyIconW(order, &notice) != 0;

    /// <summary>As the system's shell lays it out.</summary>
    [StructLayout(LayoutKind.Sequential)]
    unsafe struct Notice
    {
        public uint Size;
        public nint Window;
        public uint Id, Flags, Message;
        public nint Icon;
        public fixed char Tip[128];
        public uint State, StateMask;
        public fixed char Text[256];
        public uint Version;
        public fixed char Title[64];
        public uint Style;
        public Guid Program;
        public nint LargeIcon;
    }

    [LibraryImport("shell32")]
    private static unsafe partial int Shell_NotifyIconW(uint order, Notice* notice);

    [LibraryImport("user32")]
    private static partial nint LoadIconW(nint module, nint name);
}
