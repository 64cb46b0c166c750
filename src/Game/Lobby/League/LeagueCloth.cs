using Tessarn.Engine.Widgets;

namespace Tessarn.Game.Lobby.League;

/// <summary>Dyes what hangs behind a league's badge. The pictures are white; all leagues share them.</summary>
public sealed class LeagueCloth : Component
{
    public List<Widget> cloth = [], metal = [], laurel = [];

    public void Show(int level)
    {
        var shine = LeagueTable.Metal(level);
        Dye(cloth, LeagueTable.Cloth(level));
        Dye(metal, shine);
        Dye(laurel, Color.Lerp(shine, Color.White, 0.6f));
    }

    static void Dye(List<Widget> widgets, Color color) { foreach (var widget in widgets) widget.Color = color with { A = widget.Alpha }; }
}

/// <summary>A league's badge, drawn for its size.</summary>
public sealed class LeagueBadge : Component
{
    public void Show(int level) => Object.Get<Picture>()!.Path = "art/Chests#top_arena_" + Ui.BasePanel.Digits(level);
}

/// <summary>What a league pays at the end of its season.</summary>
public sealed class SeasonPrize : Component
{
    public Sprite spriteIcon = null!;
    public Label labelNum = null!;

    public void Show(int level, bool isLegion)
    {
        spriteIcon.SpriteName = Ui.BasePanel.GemOrGoldImg(0, isLegion ? Currency.Gold : Currency.Gems);
        labelNum.Text = Ui.BasePanel.Digits(LeagueTable.Reward(level, isLegion));
        labelNum.GradientTop = Color.FromRgb(isLegion ? 0xFFB900u : 0x00B9FFu);
        labelNum.GradientBottom = Color.FromRgb(isLegion ? 0xFFF0B9u : 0x23E6FFu);
    }
}
