using Tessarn.Engine.Widgets;

namespace Tessarn.Game.Battle.Hud;

/// <summary>A ring of eight marks around the middle: from where torpedoes and aircraft come.</summary>
public sealed class TorpedoWarning : Component
{
    const string torpedoIconName = "torpedo_cd", planeIconName = "ft_cd";
    const int highDangerNum = 5;

    public Widget torpedoWidget = null!;
    public Sprite frontDrop = null!, frontIcon = null!, backDrop = null!, backIcon = null!;
    public Sprite leftDrop = null!, leftIcon = null!, rightDrop = null!, rightIcon = null!;
    public Sprite leftFrontDrop = null!, leftFrontIcon = null!, rightFrontDrop = null!, rightFrontIcon = null!;
    public Sprite leftBackDrop = null!, leftBackIcon = null!, rightBackDrop = null!, rightBackIcon = null!;
    (Sprite Drop, Sprite Icon)[]? sectors;
    readonly int[] torpedoes = new int[8], planes = new int[8];

    (Sprite Drop, Sprite Icon)[] Sectors => sectors ??=
    [
        (frontDrop, frontIcon), (rightFrontDrop, rightFrontIcon), (rightDrop, rightIcon), (rightBackDrop, rightBackIcon),
        (backDrop, backIcon), (leftBackDrop, leftBackIcon), (leftDrop, leftIcon), (leftFrontDrop, leftFrontIcon),
    ];

    /// <param name="warningAngs">Degrees from the view's direction, the left side negative.</param>
    public void RefreshTorpedoWarning(List<float>? warningAngs) => Show(torpedoes, warningAngs);
    public void RefreshPlaneWarning(List<float>? planeAngs) => Show(planes, planeAngs);

    /// <summary>Clockwise from the front. What lies between two sectors counts to the side.</summary>
    static int SectorOf(float angle)
    {
        var away = MathF.Abs(angle);
        var sector = away < 22.5f ? 0 : away > 157.5f ? 4 : away < 67.5f ? 1 : away > 112.5f ? 3 : 2;
        return angle < 0 ? (8 - sector) % 8 : sector;
    }

    void Show(int[] counts, List<float>? angles)
    {
        Array.Clear(counts);
        for (var i = 0; i < angles?.Count; i++) counts[SectorOf(angles[i])]++;
        for (var i = 0; i < counts.Length; i++)
        {
            // Where both come from, it is the aircraft that show.
            var (icon, count) = planes[i] > 0 ? (planeIconName, planes[i]) : (torpedoIconName, torpedoes[i]);
            var (drop, mark) = Sectors[i];
            drop.Alpha = Math.Clamp((float)count / highDangerNum, 0, 1);
            if (count > 0) mark.SpriteName = icon;
            mark.Alpha = count > 0 ? 1 : 0;
        }
    }
}
