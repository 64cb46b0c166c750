using System.Collections.Concurrent;
using System.Reflection;

namespace Tessarn.Engine.Resources;

/// <summary>Finds the component classes and their members that templates name.</summary>
public static class ComponentTypes
{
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

    /// <summary>A field or property by its name; the first letter's case does not matter. A property comes before the field that it keeps its value in.</summary>
    public static Member? FindMember(Type type, string name) => members.GetOrAdd((type, name), static key =>
    {
        var (type, name) = key;
        const BindingFlags Wanted = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic;
        for (var at = type; at != null && at != typeof(Component).BaseType; at = at.BaseType)
        {
            foreach (var spelling in (string[])[char.ToUpperInvariant(name[0]) + name[1..], char.ToLowerInvariant(name[0]) + name[1..]])
            {
                if (at.GetField(spelling, Wanted | BindingFlags.DeclaredOnly) is { } field) return new(field.FieldType, field.SetValue);
                if (at.GetProperty(spelling, Wanted | BindingFlags.DeclaredOnly) is { CanWrite: true } property) return new(property.PropertyType, property.SetValue);
            }
        }
        return null;
    });

    /// <summary>The public fields for widgets and objects that are declared as always there.</summary>
    internal static FieldInfo[] PartsOf(Type type) => parts.GetOrAdd(type, static type =>
    {
        var nullability = new NullabilityInfoContext();
        return [.. type.GetFields(BindingFlags.Instance | BindingFlags.Public).Where(field => typeof(IMortal).IsAssignableFrom(field.FieldType) && nullability.Create(field).WriteState == NullabilityState.NotNull)];
    });

    /// <summary>A new component of the type, or of one that fits where it is only a family.</summary>
    internal static Component Make(Type type) => (Component)Activator.CreateInstance(type.IsAbstract ? types.Values.First(type.IsAssignableFrom) : type)!;

    public sealed record Member(Type Type, Action<object?, object?> Set);
}
