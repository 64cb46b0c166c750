using Tessarn.Engine.Widgets;
using Tessarn.Game.Battle.World;
using Tessarn.Game.Services;

namespace Tessarn.Game.Battle.Controls;

/// <summary>The heat of the secondary guns, over their button.</summary>
public sealed class SubGunPower : Component
{
    const float peaceArea = 0.6f, PowerInterval = 20, Raised = 40;
    static readonly Color warningColor1 = Color.FromRgb(0xd2ac37), overHeatColor0 = Color.FromRgb(0xf8514e),
        overheatColor1 = Color.FromRgb(0xd25637), peaceColor1 = Color.FromRgb(0x78edf1);

    public Sprite cd = null!;
    public Widget? powerBorder;
    public Label? overHeat;
    FireBtn? fireBtn;
    SubGunObject? sgb;
    float fill, startPos;
    bool isCooling;

    /// <summary>The secondary guns' button isn't the same on every ship.</summary>
    public void StandOver(FireBtn button)
    {
        const float gap = 24;
        fireBtn = button;
        startPos = button.Transform.LocalPosition.Y + (button.Object.Get<Widget>()?.Height ?? 0) / 2 + gap;
        Transform.LocalPosition = new(button.Transform.LocalPosition.X, startPos, 0);
    }

    public void SetSubGun(SubGunObject? sgo)
    {
        (sgb, fill) = (sgo, 0);
        sgo?.ResetSubGun();
    }

    public void Reset()
    {
        if (powerBorder != null) powerBorder.Alpha = 0;
        cd.FillAmount = 0;
        if (overHeat != null) overHeat.Enabled = false;
    }

    static Color ColorOf(float heat) =>
        heat < peaceArea ? peaceColor1 : Color.Lerp(warningColor1, overheatColor1, Math.Clamp((heat - peaceArea) / (1 - peaceArea), 0, 1));

    protected override void Step()
    {
        if (sgb == null) return;
        cd.TiledX = (int)MathF.Round(sgb.GetMaxPower() / PowerInterval, MidpointRounding.ToEven);
        var target = (float)sgb.usePower / sgb.GetMaxPower();
        if (powerBorder != null) powerBorder.Alpha = target > 0 ? 1 : 0;
        fill = sgb.IsRePower()
            ? MathF.Max(fill - sgb.GetRePowerCost() * Clock.Delta, target)
            : Math.Clamp(fill + sgb.GetFireCost() * Clock.Delta, 0, target);
        var isHot = target > 0 && sgb.IsCoolDown();
        if (isHot && !isCooling) AudioTools.Instance.PlaySE("overHeat");
        isCooling = isHot;
        if (overHeat != null) overHeat.Enabled = isHot;
        if (target <= 0)
        {
            cd.FillAmount = fill = 0;
            return;
        }
        (cd.GradientTop, cd.GradientBottom) = isHot ? (overHeatColor0, overheatColor1) : ((Color?)null, (Color?)null);
        cd.Color = isHot ? Color.White : ColorOf(fill);
        cd.FillAmount = fill;
        Transform.LocalPosition = Transform.LocalPosition with { Y = startPos + (fireBtn?.skillPressed == true ? Raised : 0) };
    }
}
