using System.Numerics;
using System.Text;
using System.Text.RegularExpressions;
using Raylib_cs;
using Tessarn.Engine.Resources;

namespace Tessarn.Engine.Desktop.Drawing;

/// <summary>A pair of shaders with their values by name. Numbers and switches are floats there: an int would stay as it was.</summary>
sealed unsafe class GpuProgram : IDisposable
{
    /// <summary>The graphics card gives values to this one, whichever was meant.</summary>
    static GpuProgram? inUse;

    readonly Content content;
    /// <summary>How reports name it, and what both its shaders say.</summary>
    readonly string file, text;
    readonly uint id;
    readonly Dictionary<string, int> places = [];
    int slot;

    /// <param name="defines">Switches that leave parts of the shaders out.</param>
    public GpuProgram(Content content, string corners, string pixels, params ReadOnlySpan<string> defines)
    {
        var head = "#version 330\n" + string.Concat(defines.ToArray().Select(static name => $"#define {name}\n")) + ShaderNumbers.Text;
        var (cornerText, pixelText) = (Read(content, corners, ".vs"), Read(content, pixels, ".fs"));
        (this.content, file, text) = (content, $"shaders/{pixels}.fs", cornerText + pixelText);
        using var first = (head + cornerText).ToUtf8Buffer();
        using var second = (head + pixelText).ToUtf8Buffer();
        id = Rlgl.LoadShaderCode(first.AsPointer(), second.AsPointer());
        // Instead of a shader that doesn't compile comes the default one, with no more than a line in the log.
        if (id == 0 || id == Rlgl.GetShaderIdDefault()) throw new InvalidOperationException($"The shaders {corners} and {pixels} don't compile");
    }

    static string Read(Content content, string name, string ending)
    {
        var file = content.FileOf("shaders/" + name, ending) ?? throw new FileNotFoundException($"There is no shader {name}{ending}");
        var text = new StringBuilder();
        foreach (var line in File.ReadLines(file))
            text.Append(line.StartsWith("#include ", StringComparison.Ordinal) ? Read(content, line[9..].Trim(), ".glsl") : line).Append('\n');
        return text.ToString();
    }

    public GpuProgram Use()
    {
        Rlgl.EnableShader(id);
        (inUse, slot) = (this, 0);
        return this;
    }

    public static void UseNone()
    {
        Rlgl.DisableShader();
        inUse = null;
    }

    int Find(string name)
    {
        if (inUse != this) throw new InvalidOperationException($"{file} must be in use before it is given '{name}'");
        if (places.TryGetValue(name, out var place)) return place;
        using var bytes = name.ToUtf8Buffer();
        place = places[name] = Rlgl.GetLocationUniform(id, bytes.AsPointer());
        // What is declared but makes no difference, as with some of the defines, has no place either.
        if (place < 0 && !Regex.IsMatch(text, $@"\buniform\b[^;]*\b{name}\b")) content.Report(new(file, 0, $"there is no value '{name}'"));
        return place;
    }

    GpuProgram Set(string name, void* value, ShaderUniformDataType type, int count = 1)
    {
        var place = Find(name);
        if (place >= 0) Rlgl.SetUniform(place, value, (int)type, count);
        return this;
    }

    public GpuProgram Set(string name, float value) => Set(name, &value, ShaderUniformDataType.Float);
    public GpuProgram Set(string name, Vector2 value) => Set(name, &value, ShaderUniformDataType.Vec2);
    public GpuProgram Set(string name, Vector3 value) => Set(name, &value, ShaderUniformDataType.Vec3);
    public GpuProgram Set(string name, Vector4 value) => Set(name, &value, ShaderUniformDataType.Vec4);

    public GpuProgram Set(string name, ReadOnlySpan<Vector3> values)
    {
        fixed (Vector3* start = values) return Set(name, start, ShaderUniformDataType.Vec3, values.Length);
    }

    public GpuProgram Set(string name, ReadOnlySpan<Vector4> values)
    {
        fixed (Vector4* start = values) return Set(name, start, ShaderUniformDataType.Vec4, values.Length);
    }

    public GpuProgram Set(string name, in Matrix4x4 value)
    {
        var place = Find(name);
        if (place >= 0) Rlgl.SetUniformMatrix(place, Matrix4x4.Transpose(value));
        return this;
    }

    /// <summary>Gives it a texture.</summary>
    public GpuProgram Show(string name, uint texture)
    {
        var place = Find(name);
        if (place < 0) return this;
        Rlgl.ActiveTextureSlot(slot);
        Rlgl.EnableTexture(texture);
        var number = slot++;
        Rlgl.SetUniform(place, &number, (int)ShaderUniformDataType.Int, 1);
        return this;
    }

    public void Dispose() => Rlgl.UnloadShaderProgram(id);
}
