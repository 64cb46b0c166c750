using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Ui;

namespace Tessarn.Game.Lobby.League;

/// <summary>The end of a season: its chest, and gold for the trophies that were taken back.</summary>
public sealed class SeasonChest : BasePanel
{
    /// <summary>The chest that wears each division's colours.</summary>
    static readonly int[] chests = [1, 0, 1, 5, 7, 3, 4, 8];

    /// <summary>Where the chest stands when nothing is beside it but the button.</summary>
    const float Alone = -20;

    public Label labelTitle = null!, labelFinal = null!, labelReset = null!, labelGold = null!;
    public LeagueCloth ground = null!;
    public LeagueBadge badge = null!;
    public SeasonPrize prize = null!;
    public Picture spriteChest = null!;
    public Sprite spriteGold = null!, rays = null!;
    public Transform itemExtra = null!, itemChest = null!;
    public EventTrigger btnClaim = null!;

    public void Show(int level, bool isLegion, Action claim)
    {
        ground.Show(level);
        badge.Show(level);
        prize.Show(level, isLegion);
        spriteChest.Path = "art/large/Fleet#open_chest_" + Digits(chests[LeagueTable.Division(level)]);
        labelTitle.SetText("Congratulations! You have successfully completed the last League season");
        var hasExtra = !isLegion && Owner.crystal > 0;
        itemExtra.Object.Active = hasExtra;
        if (!hasExtra) itemChest.LocalPosition = itemChest.LocalPosition with { X = Alone };
        ShineFromChest();
        labelFinal.Text = Digits(Owner.statistic.lastScore);
        labelReset.Text = Digits(Owner.statistic.currentScore);
        labelGold.Text = Digits(Owner.crystal);
        BtnBindChangeEvent(btnClaim, claim);
    }

    /// <summary>The rays begin behind the chest and end with the cloth.</summary>
    void ShineFromChest()
    {
        var (cloth, side) = (ground.Object.Get<Widget>()!.Size, itemChest.LocalPosition.X - ground.Transform.LocalPosition.X);
        rays.Transform.LocalPosition = new(side, 0, 0);
        rays.Size = cloth with { X = cloth.X - 2 * side };
        rays.FillAmount = cloth.X / rays.Width;
    }
}
