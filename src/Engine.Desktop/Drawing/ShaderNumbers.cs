using System.Globalization;
using Tessarn.Engine.Desktop.Scene;
using Tessarn.Engine.Graphics;
using Tessarn.Engine.Ocean;

namespace Tessarn.Engine.Desktop.Drawing;

/// <summary>Numbers that code and shaders share. Every shader begins with them: there <c>Surface.Wire</c> is <c>Surface_Wire</c>.</summary>
static class ShaderNumbers
{
    /// <summary>How many gun flashes light a picture up.</summary>
    public const int Flashes = 4;
    /// <summary>How many hulls keep the water beside them to their line.</summary>
    public const int Hulls = 8;
    /// <summary>How far apart the rings of the sea count at most beside a hull.</summary>
    public const float FarthestRing = 10;

    public static readonly string Text = string.Concat(
        All<Surface>(), All<BillowBook>(), All<FoamKind>(),
        $"const int Flashes = {Flashes}, Hulls = {Hulls};\n",
        $"const int TreeBook_Columns = {TreeBook.Columns}, TreeBook_Rows = {TreeBook.Rows}, TreeBook_FirstPalm = {TreeBook.FirstPalm};\n",
        One("FarthestRing", FarthestRing),
        One("SkyFormat_DomeScale", SkyFormat.DomeScale), One("SkyFormat_Middle", SkyFormat.Middle),
        One("Wash_WavesAside", Wash.WavesAside), One("Wash_WavesAft", Wash.WavesAft));

    static string All<T>() where T : struct, Enum =>
        string.Concat(Enum.GetValues<T>().Select(static value => $"const int {typeof(T).Name}_{value} = {value:d};\n"));

    static string One(string name, float value) => string.Create(CultureInfo.InvariantCulture, $"const float {name} = {value:0.0#####};\n");
}
