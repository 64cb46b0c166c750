using Tessarn.Engine.Widgets;
using Tessarn.Game.Services;
using Tessarn.Game.Ui.Popups;

namespace Tessarn.Game.Ui.Windows;

/// <summary>The clan windows of the present scene.</summary>
public sealed class ClanWindowMag : Component
{
    static ClanWindowMag? found;

    public Grid msgGrid = null!;

    public static ClanWindowMag? inst => found.IsAlive() ? found : found = Stage.Current.FindAny<ClanWindowMag>();

    public void ShowHint(string text, params object?[] values) => TextTool.Instance.ShowWarnTip(null, text, values);
}
