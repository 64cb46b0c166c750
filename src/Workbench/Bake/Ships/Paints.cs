/*
 * Keeps the ships' colours ready in linear light, turning screen values of 0 to 255 through Of,
 * while colours written with new are linear already.
 */
using System.Numerics;

namespace Tessarn.Workbench.Bake.Ships;

/// <summary>What ships are painted with, in linear light.</summary>
static class Paints
{
    public static readonly Vector3 Grey = Of(142, 152, 160), Light = Of(172, 180, 184), Dark = Of(84, 94, 104), Deck = Of(92, 101, 108),
        Canvas = Of(196, 190, 170),
        Black = Of(26, 28, 32), Gun = Of(112, 121, 130), White = Of(225, 228, 226), Teak = Of(176, 148, 110), Navy = Of(66, 84, 106),
        Planks = new(0.36f, 0.245f, 0.135f),
        Brass = Of(190, 150, 80), Rudder = Of(140, 50, 40), Glass = new(0.03f, 0.04f, 0.05f), Gloom = new(0.012f, 0.016f, 0.02f);

    public static Vector3 Of(int red, int green, int blue) => new(Linear(red), Linear(green), Linear(blue));
    /// <summary>
    /// A power of 2.2 undoes the screen's curve: 142 becomes about 0.276.
    /// </summary>
    static float Linear(int value) => MathF.Pow(value / 255f, 2.2f);
}
