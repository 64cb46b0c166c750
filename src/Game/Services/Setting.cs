using System.Globalization;

namespace Tessarn.Game.Services;

/// <summary>How one kind of value stands in the settings file.</summary>
sealed record Codec<T>(Func<string, T> Read, Func<T, string> Write);

static class Codecs
{
    public static readonly Codec<bool> Bool = new(static s => bool.Parse(s), static b => b.ToString());
    public static readonly Codec<int> Int = new(static s => int.Parse(s, CultureInfo.InvariantCulture), static i => i.ToString(CultureInfo.InvariantCulture));
    public static Codec<T> Json<T>() => new(static s => JSON.toClass<T>(s), static v => JSON.Dump(v));
}

/// <summary>One value that the game keeps between its runs.</summary>
/// <param name="OfPlayer">Each player of this machine has an own one.</param>
/// <param name="Missing">What a first read finds, and all later ones until something is saved. Without it a first read finds nothing.</param>
sealed record Setting<T>(string Key, Codec<T> Codec, bool OfPlayer,
    Func<T>? Missing = null, string? LoadLog = null, string? SaveLog = null, Action? Saved = null);
