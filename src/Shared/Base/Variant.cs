using System.Text.Json;

namespace Tessarn.Shared.Base;

/// <summary>One value of a parsed JSON text.</summary>
public sealed class Variant(JsonElement element)
{
    public JsonElement Element { get; } = element;

    public bool IsNull => Element.ValueKind == JsonValueKind.Null;
    public bool IsObject => Element.ValueKind == JsonValueKind.Object;
    public bool IsList => Element.ValueKind == JsonValueKind.Array;

    /// <summary>A member of an object; null when it is absent.</summary>
    public Variant? this[string key] => IsObject && Element.TryGetProperty(key, out var value) ? new Variant(value) : null;

    public IEnumerable<Variant> Items => Element.EnumerateArray().Select(static e => new Variant(e));
    public IEnumerable<KeyValuePair<string, Variant>> Members => Element.EnumerateObject().Select(static p => KeyValuePair.Create(p.Name, new Variant(p.Value)));

    /// <summary>Decodes the value by field names; a value that does not fit raises <see cref="JsonException"/>.</summary>
    /// <param name="digitTexts">A number may come as its digits in a text.</param>
    public T Make<T>(bool digitTexts = false) => (T)JSON.Decode(Element, typeof(T), digitTexts)!;
    public object? Make(Type type) => JSON.Decode(Element, type);

    /// <summary>The text of a text, otherwise the JSON form.</summary>
    public override string ToString() => Element.ValueKind == JsonValueKind.String ? Element.GetString()! : Element.GetRawText();
}
