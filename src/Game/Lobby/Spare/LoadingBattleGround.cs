using Tessarn.Engine.Widgets;
using Tessarn.Game.Ui.Spare;

namespace Tessarn.Game.Lobby.Spare;

/// <summary>One bar and one line, for a battle that loads without its poster.</summary>
public sealed class LoadingBattleGround : LoadingUI
{
    public Sprite progress = null!;
    public Label label = null!;

    protected override void Wake() => RefreshUI(0);

    public override void RefreshUI(float fraction) => progress.FillAmount = fraction;
}
