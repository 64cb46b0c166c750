using Tessarn.Game.Flow;
using Tessarn.Game.Lobby.Root;
using Xunit;

namespace Tessarn.Tests.Rooms;

/// <summary>The rooms of the house know each other one way only.</summary>
public class ArrowTests
{
    [Fact]
    public void No_room_knows_one_that_stands_above_it()
    {
        var breaches = (
            from type in Floors.All.SelectMany(static floor => floor.GetTypes())
            let here = Room(type)
            from other in References.Of(type)
            let there = Room(other)
            where here != null && there != null && here != there && !MayKnow(here, there, other)
            select $"{here}: {Outer(type).Name} knows {there}: {Outer(other).Name}").Distinct().Order().ToList();
        Assert.True(breaches.Count == 0, string.Join('\n', breaches));
    }

    [Fact]
    public void What_only_the_code_of_a_method_names_counts_too() => Assert.Contains(typeof(Path), References.Of(typeof(Sample)));

    static class Sample
    {
        public static int Length(string name) => Path.GetFileName(name).Length;
    }

    /// <summary>The namespace below the floor's: "Lobby.Shop", "Ui".</summary>
    static string? Room(Type type) => type.Namespace?.Split('.') is ["Tessarn", "Game" or "Shared", var room, .. var inner]
        ? room is "Lobby" or "Battle" && inner.Length > 0 ? $"{room}.{inner[0]}" : room : null;

    static Type Outer(Type type) => type.DeclaringType is { } outer ? Outer(outer) : type;

    static bool MayKnow(string from, string to, Type type) => (from, to) switch
    {
        ("Base", _) => false,
        ("Tables" or "Protocol", _) => to == "Base",
        ("Account", _) => to is "Base" or "Tables",
        ("Sim", _) => to is "Base" or "Tables" or "Protocol",
        // The road leads everywhere, and the lobby's root opens all its screens.
        ("Flow", _) or (_, "Flow") or ("Lobby.Root", _) => true,
        ("Ui", "Lobby.Root") => type == typeof(MasterControl),
        (_, "Lobby.Root" or "Lobby.Requests") => true,
        (_, "Battle.Hud") or ("Battle.World" or "Battle.Marks", "Battle.Controls") or ("Battle.Marks", "Battle.World") => false,
        ("Battle.Session", "Battle.World" or "Battle.Marks" or "Battle.Controls") => false,
        _ => !to.StartsWith("Lobby.", StringComparison.Ordinal),
    };
}
