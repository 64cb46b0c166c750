using System.Diagnostics;
using System.Diagnostics.CodeAnalysis;
using System.Runtime.CompilerServices;
using Xunit.Sdk;

namespace Tessarn.Tests;

/// <summary>xUnit's assertions, which also say what was looked at; of several values only those that are wrong.</summary>
[StackTraceHidden]
abstract class Assert : Xunit.Assert
{
    public static void Equal<T>(T expected, T actual, [CallerArgumentExpression(nameof(actual))] string what = "") =>
        Name(what, () => Xunit.Assert.Equal(expected, actual), expected, actual);

    public static void InRange<T>(T actual, T low, T high, [CallerArgumentExpression(nameof(actual))] string what = "") where T : IComparable =>
        Name(what, () => Xunit.Assert.InRange(actual, low, high));

    public static void Empty(System.Collections.IEnumerable collection, [CallerArgumentExpression(nameof(collection))] string what = "") =>
        Name(what, () => Xunit.Assert.Empty(collection));

    public static void Null(object? it, [CallerArgumentExpression(nameof(it))] string what = "") =>
        Name(what, () => Xunit.Assert.Null(it));

    public static void NotNull([NotNull] object? it, [CallerArgumentExpression(nameof(it))] string what = "") =>
        _ = it ?? throw new XunitException($"There is no {what}");

    public static void True([DoesNotReturnIf(false)] bool isSo, string? fault = null, [CallerArgumentExpression(nameof(isSo))] string what = "") =>
        Xunit.Assert.True(isSo, fault ?? $"It isn't so: {what}");

    public static void False([DoesNotReturnIf(true)] bool isSo, string? fault = null, [CallerArgumentExpression(nameof(isSo))] string what = "") =>
        Xunit.Assert.False(isSo, fault ?? $"It is so: {what}");

    static void Name(string what, Action assert, object? expected = null, object? actual = null)
    {
        try
        {
            assert();
        }
        catch (XunitException wrong)
        {
            var lines = Wrong(what, expected, actual).DefaultIfEmpty($"{what}: {wrong.Message}");
            throw new XunitException(string.Join('\n', lines));
        }
    }

    /// <summary>The values of a pair, or of more, that aren't the same, each with its own words. What is named beside them tells the case.</summary>
    static IEnumerable<string> Wrong(string what, object? expected, object? actual)
    {
        if (expected is not ITuple pair || actual is not ITuple there || pair.Length != there.Length) return [];
        var names = Parts(what);
        var areSame = Enumerable.Range(0, pair.Length).ToLookup(i => object.Equals(pair[i], there[i]));
        var wrong = areSame[false].SelectMany(i =>
        {
            var name = names.Count == pair.Length ? names[i] : $"{what}, value {i + 1}";
            var line = $"{name}\n  should be {ArgumentFormatter.Format(pair[i])}\n  and is    {ArgumentFormatter.Format(there[i])}";
            return Wrong(name, pair[i], there[i]).DefaultIfEmpty(line);
        });
        var cases = areSame[true].Where(i => names.Count == pair.Length && names[i].All(char.IsLetter));
        return wrong.Concat(cases.Select(i => $"  where {names[i]} is {ArgumentFormatter.Format(there[i])}"));
    }

    /// <summary>What stands between the outermost commas of "(a, b[0, 1], c)".</summary>
    static List<string> Parts(string tuple)
    {
        var (parts, depth, start, isText) = (new List<string>(), 0, 1, false);
        if (!tuple.StartsWith('(') || !tuple.EndsWith(')')) return parts;
        for (var i = 0; i < tuple.Length; i++)
        {
            if (tuple[i] == '"') isText = !isText;
            if (isText) continue;
            if (tuple[i] is '(' or '[' or '{') depth++;
            if (tuple[i] is ')' or ']' or '}') depth--;
            if (depth > 1 || depth == 1 && tuple[i] != ',') continue;
            parts.Add(tuple[start..i].Trim());
            start = i + 1;
        }
        return parts;
    }
}
