using Tessarn.Game.Lobby.Clan;
using Tessarn.Game.Ui.Popups;

namespace Tessarn.Game.Services;

public sealed partial class TextTool
{
    /// <summary>Shows a short warning inside a screen; each screen keeps one and uses it again. Without a screen it goes to the clan's chat.</summary>
    public void ShowWarnTip(Transform? parent, string warn, params object?[] obj)
    {
        parent ??= ClanWindowMag.inst?.msgGrid.Transform.Parent?.Parent;
        if (!parent.IsAlive()) return;
        var tip = parent.Find("WarnTipModule")?.Object;
        if (tip == null)
        {
            tip = ResourceLoader.CreateAndInitObject("RerodeviPrefab/WarnTipModule", parent);
            if (tip == null) return;
            tip.Name = "WarnTipModule";
        }
        tip.Get<WarnTipModule>()?.Show(warn, obj);
    }
}
