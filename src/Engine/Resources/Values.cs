using System.Collections;
using System.Globalization;
using System.Numerics;
using System.Reflection;

namespace Tessarn.Engine.Resources;

/// <summary>Turns the texts of templates into the values that fields want.</summary>
static class Values
{
    public static float Number(string text) => float.Parse(text, NumberStyles.Float, CultureInfo.InvariantCulture);

    /// <summary>"x,y" or "x,y,z"; what is not written takes the given value.</summary>
    public static Vector3 Vector(string text, float missing)
    {
        var parts = text.Split(',');
        if (parts.Length is < 2 or > 3) throw new FormatException($"'{text}' is no vector");
        return new(Number(parts[0]), Number(parts[1]), parts.Length > 2 ? Number(parts[2]) : missing);
    }

    public static object? Read(Type type, string text, SceneObject owner, SceneObject top, out bool isConstant)
    {
        isConstant = true;
        type = Nullable.GetUnderlyingType(type) ?? type;
        if (type == typeof(string)) return text;
        if (type.IsEnum) return Enum.Parse(type, text.Replace('|', ','), ignoreCase: true);
        if (type == typeof(Vector2)) { var v = Vector(text, 0); return new Vector2(v.X, v.Y); }
        if (type == typeof(Vector3)) return Vector(text, 0);
        if (type == typeof(Vector4)) { var p = text.Split(','); return new Vector4(Number(p[0]), Number(p[1]), Number(p[2]), Number(p[3])); }
        if (type == typeof(Quaternion)) return Angles.FromEuler(Vector(text, 0));
        if (type.IsArray || type.IsGenericType && type.GetGenericTypeDefinition() == typeof(List<>))
        {
            // A list belongs to its component, which may change it.
            isConstant = false;
            var of = type.IsArray ? type.GetElementType()! : type.GetGenericArguments()[0];
            var texts = text.Length == 0 ? [] : text.Split(of == typeof(Vector3) || of == typeof(Vector2) ? ';' : ',');
            var list = type.IsArray ? Array.CreateInstance(of, texts.Length) : (IList)Activator.CreateInstance(type)!;
            for (var i = 0; i < texts.Length; i++)
            {
                var value = Read(of, texts[i].Trim(), owner, top, out _);
                if (type.IsArray) list[i] = value; else list.Add(value);
            }
            return list;
        }
        if (text.StartsWith('#') && (typeof(IMortal).IsAssignableFrom(type) || type.IsInterface || type == typeof(object)))
        {
            isConstant = false;
            return Reference(type, text, owner, top);
        }
        return (ParserOf(type) ?? throw new FormatException($"a {type.Name} can't be written in a template"))(text);
    }

    static object Reference(Type type, string text, SceneObject owner, SceneObject top)
    {
        var fromTop = text.StartsWith("#/", StringComparison.Ordinal);
        var start = fromTop ? top : owner;
        var path = text[(fromTop ? 2 : 1)..];
        var found = path.Length == 0 ? start
            : start.Transform.Find(path)?.Object ?? throw new FormatException($"'{start.Name}' has no child '{path}'");
        return found.As(type) ?? throw new FormatException($"'{found.Name}' has no {type.Name}");
    }

    /// <summary>For any type that can read itself from text.</summary>
    static Func<string, object>? ParserOf(Type type)
    {
        if (!type.GetInterfaces().Any(static i => i.IsGenericType && i.GetGenericTypeDefinition() == typeof(IParsable<>))) return null;
        var parse = typeof(Values).GetMethod(nameof(Parse), BindingFlags.Static | BindingFlags.NonPublic)!;
        return parse.MakeGenericMethod(type).CreateDelegate<Func<string, object>>();
    }

    static object Parse<T>(string text) where T : IParsable<T> => T.Parse(text, CultureInfo.InvariantCulture);
}
