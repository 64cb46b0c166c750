using System.Numerics;
using Raylib_cs;
using Tessarn.Engine.Widgets;

namespace Tessarn.Engine.Desktop.Interface;

/// <summary>
/// Draws textured corners with their colour. Marked ones stand on whole pixels. What is grey or fades at an edge has a
/// program of its own: nearly everything is neither, and is spared the work.
/// </summary>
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

    const string Plain = """
        #version 330
        in vec2 at;
        in vec4 tint;
        uniform sampler2D page;
        out vec4 result;
        void main() { result = texture(page, at) * tint; }
        """;

    const string Special = """
        #version 330
        in vec2 at;
        in vec4 tint;
        uniform sampler2D page;
        uniform float grey;
        uniform vec4 box;
        uniform vec2 fade;
        out vec4 result;
        void main()
        {
            vec4 color = texture(page, at) * tint;
            color.rgb = mix(color.rgb, vec3(dot(color.rgb, vec3(0.299, 0.587, 0.114)) * 0.8), grey);
            vec2 inside = clamp(min(gl_FragCoord.xy - box.xy, box.zw - gl_FragCoord.xy) / fade, 0, 1);
            result = color * inside.x * inside.y;
        }
        """;

    sealed record Program(uint Id, int ToClip, int Pixels);

    readonly Program plain = Load(Plain), special = Load(Special);
    readonly int grey, box, fade;
    Program current;

    public InterfaceShader()
    {
        current = plain;
        (grey, box, fade) = (Find(special.Id, "grey"), Find(special.Id, "box"), Find(special.Id, "fade"));
    }

    static Program Load(string pixels)
    {
        using var corners = Corners.ToUtf8Buffer();
        using var fragments = pixels.ToUtf8Buffer();
        var id = Rlgl.LoadShaderCode(corners.AsPointer(), fragments.AsPointer());
        return new(id, Find(id, "toClip"), Find(id, "pixels"));
    }

    static int Find(uint program, string name)
    {
        using var text = name.ToUtf8Buffer();
        return Rlgl.GetLocationUniform(program, text.AsPointer());
    }

    public void Begin(in Matrix4x4 worldToClip, Vector2 size)
    {
        Set(plain, worldToClip, size);
        Set(special, worldToClip, size);
        current = special;
        Rlgl.ActiveTextureSlot(0);
    }

    static void Set(Program program, in Matrix4x4 worldToClip, Vector2 size)
    {
        Rlgl.EnableShader(program.Id);
        Rlgl.SetUniformMatrix(program.ToClip, Matrix4x4.Transpose(worldToClip));
        Rlgl.SetUniform(program.Pixels, &size, (int)ShaderUniformDataType.Vec2, 1);
    }

    /// <summary>The look of what follows.</summary>
    /// <param name="isGrey">Without colours, for what can't be used now.</param>
    /// <param name="edges">Where it fades: left, bottom, right and top pixel.</param>
    /// <param name="over">Over how many pixels; none for no fading.</param>
    public void Look(bool isGrey, Vector4 edges, Vector2 over)
    {
        var wanted = isGrey || over != default ? special : plain;
        if (current != wanted) Rlgl.EnableShader((current = wanted).Id);
        if (wanted == plain) return;
        var share = isGrey ? 1f : 0;
        if (over == default) edges = new(-1e6f, -1e6f, 1e6f, 1e6f);
        over = Vector2.Max(over, new(0.01f));
        Rlgl.SetUniform(grey, &share, (int)ShaderUniformDataType.Float, 1);
        Rlgl.SetUniform(box, &edges, (int)ShaderUniformDataType.Vec4, 1);
        Rlgl.SetUniform(fade, &over, (int)ShaderUniformDataType.Vec2, 1);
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

    public void Dispose()
    {
        Rlgl.UnloadShaderProgram(plain.Id);
        Rlgl.UnloadShaderProgram(special.Id);
    }
}
