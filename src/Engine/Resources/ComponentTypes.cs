using System.Collections.Concurrent;
using System.Reflection;

namespace Tessarn.Engine.Resources;

/// <summary>Finds the component classes and their members that templates name.</summary>
public static class ComponentTypes
{
    const BindingFlags OfObjects = BindingFlags.Instance | BindingFlags.Public;

    static readonly ConcurrentDictionary<string, Type> types = new(StringComparer.Ordinal);
    static readonly ConcurrentDictionary<(Type, string), Member?> members = new();
    static readonly ConcurrentDictionary<Type, FieldInfo[]> parts = new();

    static ComponentTypes() => Register(typeof(Component).Assembly);

    /// <summary>Makes the components of an assembly known to templates by their simple names.</summary>
    public static void Register(Assembly assembly)
    {
        foreach (var type in assembly.GetTypes())
            if (!type.IsAbstract && typeof(Component).IsAssignableFrom(type))
                if (!types.TryAdd(type.Name, type) && types[type.Name] != type)
                    throw new InvalidOperationException($"Two components are called {type.Name}: templates could not tell them apart");
    }

    public static Type? Find(string name) => types.GetValueOrDefault(name);

    /// <summary>A public field or property by its name; the first letter's case does not matter.</summary>
    public static Member? FindMember(Type type, string name) => members.GetOrAdd((type, name), static key =>
    {
        var (type, name) = key;
        foreach (var spelling in (string[])[char.ToUpperInvariant(name[0]) + name[1..], char.ToLowerInvariant(name[0]) + name[1..]])
        {
            if (type.GetField(spelling, OfObjects) is { } field) return new(field.FieldType, field.SetValue);
            if (type.GetProperty(spelling, OfObjects) is { SetMethod.IsPublic: true } property) return new(property.PropertyType, property.SetValue);
        }
        return null;
    });

    /// <summary>The public fields for widgets and objects that are declared as always there.</summary>
    internal static FieldInfo[] PartsOf(Type type) => parts.GetOrAdd(type, static type =>
    {
        var nullability = new NullabilityInfoContext();
        return [.. type.GetFields(OfObjects).Where(field =>
            typeof(IMortal).IsAssignableFrom(field.FieldType) && nullability.Create(field).WriteState == NullabilityState.NotNull)];
    });

    /// <summary>A new component of the type, or of one that fits where it is only a family.</summary>
    internal static Component Make(Type type)
    {
        var whole = type.IsAbstract ? types.Values.First(type.IsAssignableFrom) : type;
        return (Component)Activator.CreateInstance(whole)!;
    }

    public sealed record Member(Type Type, Action<object?, object?> Set);
}
