using System.Reflection;
using System.Runtime.CompilerServices;
using Tessarn.Engine.Scenes;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Ui;

namespace Tessarn.Workbench.Screens;

/// <summary>
/// Opens each screen of the game as a player would find it: for the content check, for pictures and for tests. A screen is a
/// function called like its template, a folder of the lobby has a file here.
/// </summary>
static partial class Open
{
    /// <summary>All screens by their names.</summary>
    public static SortedList<string, Action<MasterControl>> All { get; } = new(
        typeof(Open).GetMethods(BindingFlags.Static | BindingFlags.Public | BindingFlags.DeclaredOnly)
            .Where(static method => method.ReturnType == typeof(void) && method.GetParameters() is [{ ParameterType: var wants }] && wants == typeof(MasterControl))
            .ToDictionary(static method => method.Name, static method => method.CreateDelegate<Action<MasterControl>>()), StringComparer.Ordinal);

    /// <summary>Opens a tab as its button does, without the way in, and then a page of it or what may stand there.</summary>
    static void Tab(MasterControl lobby, int tab, Action<BasePanel>? then = null)
    {
        lobby.activeMP.OrNull()?.Object.DestroyNow();
        lobby.bottomMenu!.m_index = -1;
        lobby.bottomMenu.ForwardMenu(tab);
        if (then != null) lobby.After(0.1f, () => then(lobby.activeMP!));
    }

    /// <summary>A row or another part of a screen, on the bare ground of the tabs.</summary>
    static T Alone<T>(MasterControl lobby, [CallerMemberName] string name = "") where T : Component
    {
        lobby.activeMP!.Object.Active = lobby.bottomMenu!.Object.Active = lobby.topInfo!.Object.Active = false;
        lobby.SwitchCamera(false);
        return Make<T>(lobby, name);
    }

    /// <summary>Makes a screen from the template that is called like the calling function.</summary>
    static T Make<T>(MasterControl lobby, [CallerMemberName] string name = "") where T : Component =>
        lobby.Stage.Content.Named(name)?.Instantiate(lobby.Transform)?.Get<T>() ?? throw new InvalidOperationException($"No template {name} makes a {typeof(T).Name}");
}
