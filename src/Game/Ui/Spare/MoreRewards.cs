/*
 * Shorthands over UIRevRes.Show that each fix the item name and pass the rest through.
 * ShowLevelExp takes no count and passes 1.
 */
namespace Tessarn.Game.Ui.Spare;

/// <summary>Rewards that nothing gives now, on their way to a counter.</summary>
public static class MoreRewards
{
    extension(UIRevRes)
    {
        public static void ShowKillRev(int n, Vector3 from, Vector3 to, float expRad, float time, float radDelay) =>
            UIRevRes.Show("KillItem", n, from, to, expRad, time, radDelay);
        public static void ShowHonorRev(int n, Vector3 from, Vector3 to, float expRad, float time, float radDelay) =>
            UIRevRes.Show("HonorItem", n, from, to, expRad, time, radDelay);
        public static void ShowLevelExp(Vector3 from, Vector3 to, float expRad, float time, float radDelay) =>
            UIRevRes.Show("LevelExpItem", 1, from, to, expRad, time, radDelay);

        // The dress callback hands the item's first child to Picture along with the quality;
        // FirstOrDefault keeps an item without children from throwing here.
        public static void ShowPartRev(int n, Vector3 from, Vector3 to, int quality, float expRad, float time, float radDelay) =>
            UIRevRes.Show("PartItem", n, from, to, expRad, time, radDelay, dress: item => UIRevRes.Picture(item.Transform.Children.FirstOrDefault(), "part_logo_", quality));
    }
}
