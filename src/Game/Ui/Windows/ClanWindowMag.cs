using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Services;
using Tessarn.Game.Ui.Popups;

namespace Tessarn.Game.Ui.Windows;

public enum ClanWindowType { Clan, Setting, Player, None }

/// <summary>A visit to a window that one can come back to.</summary>
public sealed class WindowMagSlot(ClanWindowType type, string id)
{
    public readonly ClanWindowType type = type;
    public string id = id;
}

/// <summary>What shows over any screen of the lobby: clans and players, one over the other, and short hints, also those of the server.</summary>
public sealed class ClanWindowMag : Component
{
    static ClanWindowMag? found;

    /// <summary>It marks the lobby's root, two levels above.</summary>
    public Grid msgGrid = null!;
    /// <summary>The lobby's root.</summary>
    public MasterControl? mastercontrol => Object.GetAbove<MasterControl>();
    /// <summary>The last one is on top.</summary>
    public readonly List<WindowMagSlot> windowQueue = [];
    public ClanWindowInterface? curWindow;
    readonly Dictionary<ClanWindowType, ClanWindowInterface> windows = [];
    Action? clanAction;
    Action<string>? editAction;

    public static ClanWindowMag? inst => found.IsAlive() ? found : found = Stage.Current.FindAny<ClanWindowMag>();

    /// <summary><see cref="BasePanel.ShowLabelWarn"/> for those who are no screen.</summary>
    public void ShowHint(string text, params object?[] values) => TextTool.Instance.ShowWarnTip(null, text, values);

    /// <summary>Shows a clan or a player, by the id, or the settings of the own clan.</summary>
    public void OpenWindow(ClanWindowType type, string? id)
    {
        if (string.IsNullOrEmpty(id)) return;
        if (CloseToWindow(type)) windowQueue[^1].id = id;
        else windowQueue.Add(new(type, id));
        ShowTop();
        curWindow?.OpenView(id);
    }

    /// <summary>Whoever goes from clan to player to clan for ever comes back to the second of each.</summary>
    bool CloseToWindow(ClanWindowType type)
    {
        var first = windowQueue.FindIndex(slot => slot.type == type);
        var second = first < 0 ? -1 : windowQueue.FindIndex(first + 1, slot => slot.type == type);
        if (second < 0) return false;
        windowQueue.RemoveRange(second + 1, windowQueue.Count - second - 1);
        return true;
    }

    /// <param name="isOpenView">The window below shows something that has changed meanwhile.</param>
    public void BackWindow(bool isOpenView)
    {
        if (windowQueue.Count > 0) windowQueue.RemoveAt(windowQueue.Count - 1);
        ShowTop();
        // Two visits share one window: it may show the later one still.
        if (curWindow != null && (isOpenView || curWindow.Id != windowQueue[^1].id)) curWindow.OpenView(windowQueue[^1].id);
    }

    /// <summary>Closes all that <see cref="OpenWindow"/> has opened.</summary>
    public void ClearWindow()
    {
        windowQueue.Clear();
        ShowTop();
    }

    public bool isBackable() => windowQueue.Count > 1;

    void ShowTop()
    {
        curWindow.OrNull()?.ShowOut();
        curWindow = windowQueue.Count > 0 ? GetWindowPanel(windowQueue[^1].type) : null;
        curWindow?.ShowIn();
    }

    /// <summary>A kind's window is made when it is first wanted, and kept.</summary>
    ClanWindowInterface? GetWindowPanel(ClanWindowType type)
    {
        if (windows.TryGetValue(type, out var window) && window.IsAlive()) return window;
        window = ResourceLoader.CreateAndInitObject($"RerodeviPrefab/{type}Window", Transform)?.Get<ClanWindowInterface>();
        return window == null ? null : windows[type] = window;
    }

    /// <summary>The clan's tab says what is to be done when the player has joined or left a clan.</summary>
    public void SetClanAction(Action ac) => clanAction = ac;
    /// <summary>The same for a change of the clan's name or region; it hears the region.</summary>
    public void SetEidtClanAction(Action<string> ac) => editAction = ac;

    public void ClanChanged() => clanAction?.Invoke();
    public void ClanEdited(string region) => editAction?.Invoke(region);
}
