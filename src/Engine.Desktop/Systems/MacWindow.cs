using System.Runtime.InteropServices;
using Raylib_cs;
using Tessarn.Engine.Desktop.Input;

namespace Tessarn.Engine.Desktop.Systems;

/// <summary>Fills a Mac's screen as the window's green button does. The library's own way stays behind menu bar and Dock.</summary>
static unsafe partial class MacWindow
{
    const nint FullScreen = 1 << 14;

    public static bool FillsScreen => (Tell("styleMask") & FullScreen) != 0;

    public static void Toggle() => Tell("toggleFullScreen:");

    static nint Tell(string order) => objc_msgSend((nint)Raylib.GetWindowHandle(), MousePresses.sel_registerName(order), 0);

    [LibraryImport("/usr/lib/libobjc.A.dylib")]
    private static partial nint objc_msgSend(nint window, nint order, nint sender);
}
