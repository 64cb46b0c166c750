using Raylib_cs;

namespace Tessarn.Engine.Desktop.Drawing;

/// <summary>The sides of triangles, by the graphics card's numbers.</summary>
enum Faces { Front, Back, None }

/// <summary>
/// How what is drawn joins what is there. Each painter says it before it draws, relies on nothing that was said before, and
/// leaves it so. It comes before <see cref="GpuProgram.Use"/>, since it may let go of the shader in use.
/// </summary>
static class Layering
{
    /// <summary>What is nearer hides what is behind it.</summary>
    public static void Solid(Faces hidden)
    {
        Rlgl.EnableDepthTest();
        Rlgl.EnableDepthMask();
        Rlgl.DisableColorBlend();
        if (hidden == Faces.None) Rlgl.DisableBackfaceCulling();
        else
        {
            Rlgl.EnableBackfaceCulling();
            Rlgl.SetCullFace((int)hidden);
        }
    }

    /// <summary>Shows only where nothing stands, and hides nothing itself.</summary>
    public static void Behind()
    {
        Solid(Faces.None);
        Rlgl.DisableDepthMask();
    }

    /// <summary>Takes the place of what is there.</summary>
    public static void Replace()
    {
        Flat();
        Rlgl.DisableColorBlend();
    }

    public static void Add() => Blend(Rlgl.ONE);
    /// <summary>For colours that are multiplied by their cover already.</summary>
    public static void Over() => Blend(Rlgl.ONE_MINUS_SRC_ALPHA);

    static void Blend(int kept)
    {
        Flat();
        Rlgl.EnableColorBlend();
        // The factors come first: setting the mode applies them.
        Rlgl.SetBlendFactorsSeparate(Rlgl.ONE, kept, Rlgl.ONE, kept, Rlgl.FUNC_ADD, Rlgl.FUNC_ADD);
        Rlgl.SetBlendMode(BlendMode.CustomSeparate);
    }

    static void Flat()
    {
        Rlgl.DisableDepthTest();
        Rlgl.DisableBackfaceCulling();
    }

    /// <summary>As the library's own drawing expects it, also when a painter has failed in the middle.</summary>
    public static void Reset()
    {
        Rlgl.DisableScissorTest();
        Rlgl.DisableVertexArray();
        GpuProgram.UseNone();
        Rlgl.ActiveTextureSlot(0);
        Rlgl.DisableTexture();
        Rlgl.DisableDepthTest();
        Rlgl.EnableDepthMask();
        Rlgl.EnableBackfaceCulling();
        Rlgl.SetCullFace((int)Faces.Back);
        Rlgl.EnableColorBlend();
        Rlgl.SetBlendMode(BlendMode.Alpha);
    }
}
