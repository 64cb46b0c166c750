using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;
using Tessarn.Game.Ui.Popups;

namespace Tessarn.Game.Lobby.Clan;

/// <summary>A region to choose. Players whose edition shows no flags don't see it.</summary>
public sealed class RegionRow : BasePanel
{
    public Sprite spriteRegion = null!;
    public Label labelRegion = null!;
    public EventTrigger btnRegion = null!;
    Action? chosen;

    public string Region
    {
        get;
        set
        {
            field = value;
            spriteRegion.SpriteName = GameConfig.FlagUIFilter("Flag", value);
            labelRegion.SetText(NameOf(value));
            chosen?.Invoke();
        }
    } = "";

    public static string NameOf(string region) => ShipOutsideDB.shipOutside!.region.GetValueOrDefault(region)?.name ?? "";

    /// <param name="under">The picker opens over it.</param>
    /// <param name="chosen">Runs whenever the region changes.</param>
    /// <param name="hasAny">Any region will do, too.</param>
    public void Bind(BasePanel under, Action? chosen, bool hasAny = false)
    {
        this.chosen = chosen;
        Object.Active = !GameConfig.FLAG_FILTER;
        BtnBindChangeEvent(btnRegion, ChooseRegion);

        void ChooseRegion() => Open<SelectRegionPop>("PopSelectRegion", under.Transform)?.Show((region, _) =>
        {
            if (this.IsAlive()) Region = region;
        }, "Region", Region, hasAny);
    }
}
