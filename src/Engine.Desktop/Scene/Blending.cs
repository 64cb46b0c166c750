using Raylib_cs;

namespace Tessarn.Engine.Desktop.Scene;

/// <summary>
/// How what is drawn joins what is there. The factors come first: setting the mode applies them. It also lets go of the
/// shader in use, so it has to stand before that.
/// </summary>
static class Blending
{
    public static void Add() => Set(Rlgl.ONE);
    /// <summary>For colours that are multiplied by their cover already.</summary>
    public static void Over() => Set(Rlgl.ONE_MINUS_SRC_ALPHA);

    static void Set(int kept)
    {
        Rlgl.EnableColorBlend();
        Rlgl.SetBlendFactorsSeparate(Rlgl.ONE, kept, Rlgl.ONE, kept, Rlgl.FUNC_ADD, Rlgl.FUNC_ADD);
        Rlgl.SetBlendMode(BlendMode.CustomSeparate);
    }

    public static void Off() => Rlgl.DisableColorBlend();
}
