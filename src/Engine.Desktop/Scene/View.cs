using System.Numerics;
using Tessarn.Engine.Graphics;

namespace Tessarn.Engine.Desktop.Scene;

/// <summary>What all painters of a picture share: who looks, from where and by which light, what burns there, and what it is drawn in.</summary>
sealed record View(
    Camera Camera, Lens Lens, SceneBuffers Buffers, Daylight Daylight, Shade Shade, DrawTarget Shadows, BillowList Billows, bool HasSea)
{
    /// <summary>Gives a shader in use what <c>flashes.glsl</c> and <c>shadow.glsl</c> ask for.</summary>
    public void AddLights(GpuProgram program)
    {
        Span<Vector4> places = stackalloc Vector4[ShaderNumbers.Flashes];
        Span<Vector3> colors = stackalloc Vector3[ShaderNumbers.Flashes];
        for (var i = 0; i < Math.Min(Billows.Flashes.Count, ShaderNumbers.Flashes); i++)
        {
            var flash = Billows.Flashes[i];
            places[i] = new(flash.Place, flash.Reach);
            colors[i] = flash.Color * Daylight.Glare;
        }
        program.Set("flashes", places).Set("flashColors", colors).Set("toShadows", Shade.ToShadows).Show("shadows", Shadows.Depth);
    }
}
