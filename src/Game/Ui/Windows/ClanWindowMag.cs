using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Services;
using Tessarn.Game.Ui.Popups;

namespace Tessarn.Game.Ui.Windows;

/// <summary>What shows over any screen of the lobby: clans and players, and short hints, also those of the server.</summary>
public sealed class ClanWindowMag : Component
{
    static ClanWindowMag? found;

    /// <summary>Hints appear two levels above it.</summary>
    public Grid msgGrid = null!;
    /// <summary>The lobby's root; it sets itself.</summary>
    public MasterControl? mastercontrol;
    Action? clanAction;
    Action<string>? editAction;

    public static ClanWindowMag? inst => found.IsAlive() ? found : found = Stage.Current.FindAny<ClanWindowMag>();

    public void ShowHint(string text, params object?[] values) => TextTool.Instance.ShowWarnTip(null, text, values);

    /// <summary>Shows a clan or a player, by the id, or the settings of the own clan.</summary>
    public void OpenWindow(ClanWindowType type, string? id) { }

    /// <summary>Closes all that <see cref="OpenWindow"/> has opened.</summary>
    public void ClearWindow() { }

    /// <summary>The clan's tab says what is to be done when the player has joined or left a clan.</summary>
    public void SetClanAction(Action ac) => clanAction = ac;
    /// <summary>The same for a change of the clan's name or region; it hears the region.</summary>
    public void SetEidtClanAction(Action<string> ac) => editAction = ac;

    public void ClanChanged() => clanAction?.Invoke();
    public void ClanEdited(string region) => editAction?.Invoke(region);
}

public enum ClanWindowType { Clan, Setting, Player, None }
