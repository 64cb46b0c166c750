using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Raylib_cs;

namespace Tessarn.Engine.Desktop.Input;

/// <summary>
/// Every press of the mouse's left and right button, heard where the system tells the library of it. The library itself only compares
/// what is down at two looks, and a tap on a touch pad begins and ends between them.
/// </summary>
static unsafe partial class MousePresses
{
    const int WindowProcedure = -4, LeftDown = 0x201, RightDown = 0x204;

    static readonly int[] heard = new int[3];
    static readonly Vector2[] places = new Vector2[3];
    static nint windowsListener;
    static delegate* unmanaged[Cdecl]<nint, nint, nint, void> macLeft, macRight;

    public static void Listen()
    {
        if (OperatingSystem.IsLinux()) XEvents.Listen();
        else if (OperatingSystem.IsWindows()) windowsListener = SetWindowLongPtrW((nint)Raylib.GetWindowHandle(), WindowProcedure, &HearWindows);
        else
        {
            var view = objc_getClass("GLFWContentView");
            macLeft = class_replaceMethod(view, sel_registerName("mouseDown:"), &HearMacLeft, "v@:@");
            macRight = class_replaceMethod(view, sel_registerName("rightMouseDown:"), &HearMacRight, "v@:@");
        }
    }

    /// <param name="button">0 for the left one, 1 for the right one.</param>
    /// <param name="place">In the window, as the library counts.</param>
    public static void Hear(int button, Vector2 place)
    {
        heard[button]++;
        places[button] = place;
    }

    /// <summary>Where the last one was: a quick hand may be elsewhere by now.</summary>
    public static Vector2 PlaceOf(int button) => places[button];

    /// <summary>How many presses have ended before the library looked, since this was asked last.</summary>
    /// <param name="button">As it counts them.</param>
    /// <param name="isTold">It tells of one now.</param>
    public static int TakeMissed(int button, bool isTold)
    {
        if (isTold) heard[button]--;
        if (OperatingSystem.IsLinux() && XEvents.HasUnread) return 0;
        var missed = Math.Max(heard[button], 0);
        heard[button] = 0;
        return missed;
    }

    [UnmanagedCallersOnly]
    static nint HearWindows(nint window, uint news, nint keys, nint place)
    {
        if (news is LeftDown or RightDown) Hear(news == LeftDown ? 0 : 1, Raylib.GetMousePosition());
        return CallWindowProcW(windowsListener, window, news, keys, place);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void HearMacLeft(nint view, nint order, nint news)
    {
        Hear(0, Raylib.GetMousePosition());
        macLeft(view, order, news);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void HearMacRight(nint view, nint order, nint news)
    {
        Hear(1, Raylib.GetMousePosition());
        macRight(view, order, news);
    }

    [LibraryImport("user32")]
    private static partial nint SetWindowLongPtrW(nint window, int what, delegate* unmanaged<nint, uint, nint, nint, nint> value);
    [LibraryImport("user32")]
    private static partial nint CallWindowProcW(nint listener, nint window, uint news, nint keys, nint place);
    [LibraryImport("/usr/lib/libobjc.A.dylib", StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint objc_getClass(string name);
    [LibraryImport("/usr/lib/libobjc.A.dylib", StringMarshalling = StringMarshalling.Utf8)]
    internal static partial nint sel_registerName(string name);
    [LibraryImport("/usr/lib/libobjc.A.dylib", StringMarshalling = StringMarshalling.Utf8)]
    private static partial delegate* unmanaged[Cdecl]<nint, nint, nint, void> class_replaceMethod(
        nint type, nint order, delegate* unmanaged[Cdecl]<nint, nint, nint, void> listener, string signature);
}
