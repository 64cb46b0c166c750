using System.Numerics;
using Raylib_cs;
using Tessarn.Engine.Widgets;

namespace Tessarn.Engine.Desktop.Interface;

/// <summary>Draws textured corners with their colour. Marked ones stand on whole pixels.</summary>
sealed unsafe class InterfaceShader : IDisposable
{
    const string Corners = """
        #version 330
        layout(location = 0) in vec3 position;
        layout(location = 1) in vec2 uv;
        layout(location = 2) in vec4 color;
        layout(location = 3) in vec4 mark;
        uniform mat4 toClip;
        uniform vec2 pixels;
        out vec2 at;
        out vec4 tint;
        void main()
        {
            gl_Position = toClip * vec4(position, 1);
            // Slightly off the half, where letters of one word could fall to both sides.
            if (mark.z > 0.5) gl_Position.xy = floor((gl_Position.xy * 0.5 + 0.5) * pixels + 0.53) / pixels * 2 - 1;
            at = uv;
            tint = vec4(color.rgb * color.a, color.a);
        }
        """;

    const string Pixels = """
        #version 330
        in vec2 at;
        in vec4 tint;
        uniform sampler2D page;
        uniform bool grey;
        uniform bool isSoft;
        uniform vec4 clip;
        uniform vec2 softness;
        out vec4 result;
        void main()
        {
            vec4 color = texture(page, at) * tint;
            if (grey) color.rgb = vec3(dot(color.rgb, vec3(0.299, 0.587, 0.114)) * 0.8);
            if (isSoft)
            {
                vec2 inside = min(gl_FragCoord.xy - clip.xy, clip.zw - gl_FragCoord.xy) / softness;
                color *= clamp(inside.x, 0, 1) * clamp(inside.y, 0, 1);
            }
            result = color;
        }
        """;

    readonly uint id;
    readonly int toClip, pixels, grey, isSoft, clip, softness;
    bool wasSoft;

    public InterfaceShader()
    {
        using var corners = Corners.ToUtf8Buffer();
        using var fragments = Pixels.ToUtf8Buffer();
        id = Rlgl.LoadShaderCode(corners.AsPointer(), fragments.AsPointer());
        toClip = Find("toClip");
        pixels = Find("pixels");
        grey = Find("grey");
        isSoft = Find("isSoft");
        clip = Find("clip");
        softness = Find("softness");
    }

    int Find(string name)
    {
        using var text = name.ToUtf8Buffer();
        return Rlgl.GetLocationUniform(id, text.AsPointer());
    }

    public void Begin(in Matrix4x4 worldToClip, int width, int height)
    {
        Rlgl.EnableShader(id);
        Rlgl.SetUniformMatrix(toClip, Matrix4x4.Transpose(worldToClip));
        var size = new Vector2(width, height);
        Rlgl.SetUniform(pixels, &size, (int)ShaderUniformDataType.Vec2, 1);
        Rlgl.ActiveTextureSlot(0);
        Grey = false;
        wasSoft = true;
        Fade(default, default);
    }

    /// <summary>The look of what can't be used now.</summary>
    public bool Grey
    {
        get;
        set
        {
            field = value;
            var number = value ? 1 : 0;
            Rlgl.SetUniform(grey, &number, (int)ShaderUniformDataType.Int, 1);
        }
    }

    /// <summary>Fades what follows over so many pixels towards the edges of a box (left, bottom, right, top); none for no fading.</summary>
    public void Fade(Vector4 box, Vector2 over)
    {
        var isWanted = over != default;
        if (!isWanted && !wasSoft) return;
        wasSoft = isWanted;
        var number = isWanted ? 1 : 0;
        over = Vector2.Max(over, new(0.01f));
        Rlgl.SetUniform(isSoft, &number, (int)ShaderUniformDataType.Int, 1);
        Rlgl.SetUniform(clip, &box, (int)ShaderUniformDataType.Vec4, 1);
        Rlgl.SetUniform(softness, &over, (int)ShaderUniformDataType.Vec2, 1);
    }

    /// <summary>Tells the bound arrays how corners are laid out.</summary>
    public static void Describe(int start)
    {
        var stride = sizeof(UiVertex);
        Rlgl.SetVertexAttribute(0, 3, Rlgl.FLOAT, false, stride, start);
        Rlgl.SetVertexAttribute(1, 2, Rlgl.FLOAT, false, stride, start + 12);
        Rlgl.SetVertexAttribute(2, 4, Rlgl.UNSIGNED_BYTE, true, stride, start + 20);
        Rlgl.SetVertexAttribute(3, 4, Rlgl.UNSIGNED_BYTE, true, stride, start + 24);
        for (uint i = 0; i < 4; i++) Rlgl.EnableVertexAttribute(i);
    }

    public void Dispose() => Rlgl.UnloadShaderProgram(id);
}
