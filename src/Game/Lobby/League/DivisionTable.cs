using Tessarn.Engine.Widgets;
using Tessarn.Game.Flow;
using Tessarn.Game.Ui;

namespace Tessarn.Game.Lobby.League;

/// <summary>The leagues from the first to the highest that is open, each with the trophies that lead there.</summary>
public sealed class DivisionTable : Component
{
    /// <summary>From this level on there are seven divisions.</summary>
    const int ManyLevels = 16;

    public Transform itemLevel15 = null!, itemLevel21 = null!;

    public void Show(bool isLegion)
    {
        var hasMany = GameCore.Instance.pd!.clientConfig.arenaLevel >= ManyLevels;
        (itemLevel15.Object.Active, itemLevel21.Object.Active) = (!hasMany, hasMany);
        var rows = hasMany ? itemLevel21 : itemLevel15;
        for (var i = 0; i < rows.ChildCount; i++)
        {
            var (row, level) = (rows.GetChild(i), LeagueTable.Steps * i + 1);
            row.Object.Get<LeagueCloth>()!.Show(level);
            row.Child<Sprite>("SpriteArena").SpriteName = "top_arena_" + BasePanel.Digits(level);
            row.Child<Label>("LabelName").SetText(ShipOutsideDB.shipOutside!.arenaInfo[level].name);
            row.Child<Label>("LabelNum").Text = BasePanel.Digits(LeagueTable.Threshold(level, isLegion)) + "+";
        }
    }
}
