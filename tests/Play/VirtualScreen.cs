/*
 * Runs an Xvfb server as a child process and talks to it over one Xlib connection, from the
 * constructor until Dispose. Strokes go in through the XTest extension; focus, size and window
 * state are set by plain X requests. Enter has to come before a program opens its window, because
 * it sets where that window appears. Window then finds the handle that the methods for a single
 * window take.
 */
using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Tessarn.Tests.Play;

/// <summary>
/// The values are X's own button numbers, in which a wheel step is a press of button 4 or 5, so the
/// order must stay.
/// </summary>
public enum MouseButton : uint { Left = 1, Middle, Right, WheelUp, WheelDown }

/// <summary>
/// A screen that nobody sees, with a mouse and a keyboard whose strokes reach a program as those of any device do.
/// It has no desktop: a test does what that would.
/// </summary>
public sealed class VirtualScreen : IDisposable
{
    const string X = "libX11.so.6", Devices = "libXtst.so.6";
    const int Width = 1280, Height = 800;

    readonly Process server;
    readonly nint display, root;

    public VirtualScreen()
    {
        // Stands before the server is started, so a skipped test leaves no process behind.
        Assert.SkipUnless(OperatingSystem.IsLinux(), "It takes an X server.");
        string[] options = ["-displayfd", "1", "-screen", "0", $"{Width}x{Height}x24", "-nolisten", "tcp"];
        server = Process.Start(new ProcessStartInfo("Xvfb", options) { RedirectStandardOutput = true })!;
        // With -displayfd 1 the server picks a free display and writes its number to standard
        // output once it takes connections. The read therefore waits for the start, too: a line
        // "7" gives ":7".
        Name = ":" + server.StandardOutput.ReadLine();
        display = XOpenDisplay(Name);
        Assert.NotEqual(0, display);
        root = XDefaultRootWindow(display);
        // Requests to a window manager are sent to the root window under this event mask. Without
        // it WantsToFill would find nothing in the queue.
        const int ToManager = 1 << 19;
        _ = XSelectInput(display, root, ToManager);
    }

    /// <summary>What a program finds in DISPLAY.</summary>
    public string Name { get; }

    /// <summary>This program's windows open here from now on.</summary>
    public void Enter()
    {
        // On Unix .NET changes only its own copy of the environment here, which native code
        // doesn't see.
        Environment.SetEnvironmentVariable("DISPLAY", Name);
        // The window's library asks the system.
        _ = setenv("DISPLAY", Name, 1);
    }

    /// <summary>
    /// Screen -1 stands for the one on which the pointer is.
    /// </summary>
    public void Point(int x, int y) => Send(XTestFakeMotionEvent(display, -1, x, y, 0));
    public void Move(int x, int y) => Send(XTestFakeRelativeMotionEvent(display, x, y, 0));
    public void Press(MouseButton button) => Send(XTestFakeButtonEvent(display, button, true, 0));
    /// <param name="after">So many thousandths of a second.</param>
    public void Release(MouseButton button, int after = 0) => Send(XTestFakeButtonEvent(display, button, false, after));
    /// <summary>
    /// XTest takes codes of physical keys, so the key's symbol is looked up in the server's
    /// keyboard map first.
    /// </summary>
    public void Press(nint key) => Send(XTestFakeKeyEvent(display, XKeysymToKeycode(display, key), true, 0));
    public void Release(nint key) => Send(XTestFakeKeyEvent(display, XKeysymToKeycode(display, key), false, 0));

    /// <summary>The window to which keys go; none for 0.</summary>
    public void Focus(nint window) => Send(XSetInputFocus(display, window, 0, 0));

    /// <summary>Into the screen's upper left corner.</summary>
    public void Put(nint window, int width, int height) => Send(XMoveResizeWindow(display, window, 0, 0, width, height));

    /// <summary>
    /// Writes what a window manager would: the state, then the icon's window, here none. Xlib takes
    /// items of format 32 as C longs, hence a long array.
    /// </summary>
    public void Minimize(nint window, bool isMinimized)
    {
        const int Replaces = 0, Normal = 1, Iconic = 3;
        var state = Atom("WM_STATE");
        Send(XChangeProperty(display, window, state, state, 32, Replaces, [isMinimized ? Iconic : Normal, 0], 2));
    }

    /// <summary>Whether a window wants to fill the screen; null while it asks for nothing.</summary>
    public bool? WantsToFill()
    {
        // An X event fills 24 longs. In a client message, 5 holds the kind, 7 the action (1 adds a
        // state, 0 removes it) and 8 the state meant. Reading takes events out of the queue, so a
        // request is reported once, and other client messages before it are dropped.
        var message = new long[24];
        while (XCheckTypedEvent(display, ClientMessage, message))
            if (message[5] == Atom("_NET_WM_STATE") && message[8] == Atom("_NET_WM_STATE_FULLSCREEN")) return message[7] == 1;
        return null;
    }

    /// <summary>What a desktop sends when a window's X is clicked.</summary>
    public void RequestClose(nint window)
    {
        // Same layout as in WantsToFill: 6 is the format, 7 the first item of data. With an event
        // mask of 0 the message goes to the client that made the window.
        var message = new long[24];
        (message[0], message[3], message[4]) = (ClientMessage, display, window);
        (message[5], message[6], message[7]) = (Atom("WM_PROTOCOLS"), 32, Atom("WM_DELETE_WINDOW"));
        Send(XSendEvent(display, window, false, 0, message));
    }

    /// <summary>
    /// Looks only at the root's direct children, which is enough where no window manager puts
    /// frames around windows. Throws if the title isn't there yet.
    /// </summary>
    public nint Window(string title)
    {
        _ = XQueryTree(display, root, out _, out _, out var children, out var count);
        for (var i = 0; i < count; i++)
        {
            var child = Marshal.ReadIntPtr(children, i * nint.Size);
            if (XFetchName(display, child, out var found) != 0 && Marshal.PtrToStringUTF8(found) == title) return child;
        }
        throw new InvalidOperationException($"There is no window called {title}");
    }

    /// <summary>The colours that a net of points over the screen meets.</summary>
    public ulong[] Look()
    {
        const int Points = 40;
        var image = XGetImage(display, root, 0, 0, Width, Height, ulong.MaxValue, 2);
        var colors = new ulong[Points * Points];
        // Goes row by row, 40 points to each, 32 pixels apart across and 20 down: i = 41 is column
        // 1 of row 1, at (32, 20).
        for (var i = 0; i < colors.Length; i++) colors[i] = XGetPixel(image, i % Points * (Width / Points), i / Points * (Height / Points));
        _ = XDestroyImage(image);
        return colors;
    }

    const int ClientMessage = 33;

    nint Atom(string name) => XInternAtom(display, name, false);
    /// <summary>
    /// The request has been made by the time this runs, being its argument. The flush sends it at
    /// once, where it might otherwise wait in Xlib's buffer.
    /// </summary>
    void Send(int _) => XFlush(display);

    public void Dispose()
    {
        // The connection closes while the server still lives: Xlib ends the whole process when it
        // finds its connection broken.
        _ = XCloseDisplay(display);
        server.Kill();
        server.WaitForExit();
        server.Dispose();
    }

    [DllImport("libc")] static extern int setenv(string name, string value, int overwrite);
    [DllImport(X)] static extern nint XOpenDisplay(string name);
    [DllImport(X)] static extern int XCloseDisplay(nint display);
    [DllImport(X)] static extern nint XDefaultRootWindow(nint display);
    [DllImport(X)] static extern int XSelectInput(nint display, nint window, nint mask);
    [DllImport(X)] static extern int XQueryTree(nint display, nint window, out nint root, out nint parent, out nint children, out int count);
    [DllImport(X)] static extern int XFetchName(nint display, nint window, out nint name);
    [DllImport(X)] static extern nint XInternAtom(nint display, string name, bool onlyIfExists);
    [DllImport(X)] static extern int XSetInputFocus(nint display, nint window, int revertTo, nint time);
    [DllImport(X)] static extern int XMoveResizeWindow(nint display, nint window, int x, int y, int width, int height);
    [DllImport(X)] static extern int XChangeProperty(nint display, nint window, nint property, nint type, int format, int mode, long[] data, int count);
    [DllImport(X)] static extern bool XCheckTypedEvent(nint display, int type, [Out] long[] message);
    [DllImport(X)] static extern int XSendEvent(nint display, nint window, bool propagate, long mask, long[] message);
    [DllImport(X)] static extern int XFlush(nint display);
    [DllImport(X)] static extern byte XKeysymToKeycode(nint display, nint key);
    [DllImport(X)] static extern nint XGetImage(nint display, nint window, int x, int y, uint width, uint height, ulong planes, int format);
    [DllImport(X)] static extern ulong XGetPixel(nint image, int x, int y);
    [DllImport(X)] static extern int XDestroyImage(nint image);
    [DllImport(Devices)] static extern int XTestFakeMotionEvent(nint display, int screen, int x, int y, nint delay);
    [DllImport(Devices)] static extern int XTestFakeRelativeMotionEvent(nint display, int x, int y, nint delay);
    [DllImport(Devices)] static extern int XTestFakeButtonEvent(nint display, MouseButton button, bool isPress, nint delay);
    [DllImport(Devices)] static extern int XTestFakeKeyEvent(nint display, uint key, bool isPress, nint delay);
}
