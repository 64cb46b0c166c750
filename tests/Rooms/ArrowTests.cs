using Tessarn.Game.Battle.Session;
using Tessarn.Game.Flow;
using Tessarn.Game.Lobby.Root;
using Xunit;

namespace Tessarn.Tests.Rooms;

/// <summary>The rooms of the house stand on one another; each knows those below it.</summary>
public class ArrowTests
{
    /// <summary>These lean on each other.</summary>
    static readonly string[] core = ["Platform", "Services", "Ui"];

    /// <summary>From the ground up, what stands side by side in one line. The lobby's screens stand on top of it all, under the roof.</summary>
    static readonly string[][] house =
    [
        ["Base"], ["Tables", "Protocol"], ["Account", "Sim"],
        ["Notes"], core, ["Lobby.Requests"],
        ["Battle.Session"], ["Battle.Marks"], ["Battle.World"], ["Battle.Controls"], ["Battle.Hud"],
    ];

    /// <summary>What looks up to the roof all the same. Whoever no longer does leaves the list.</summary>
    static readonly string[] lookingUp =
    [
        // The main object keeps the delayed calls that outlive scenes.
        "Lobby.Match: MatchGame knows Flow: MainMono",
        // Who plays by itself has to hear of each lobby and each scoreboard.
        "Lobby.Root: MasterControl knows Flow: AutoDebug",
        "Battle.Hud: ScoreTotalPop knows Flow: AutoDebug",
    ];

    static int Height(string room)
    {
        if (room == "Flow") return house.Length + 1;
        var height = Array.FindIndex(house, rooms => rooms.Contains(room));
        return height >= 0 ? height : house.Length;
    }

    static bool MayKnow(string room, string other, Type type) => Height(other) < Height(room)
        // Everybody asks the running game who plays.
        || Outer(type) == typeof(GameCore)
        // The lobby's root opens the screens, and they reach each other through it.
        || Height(room) == Height(other) && (room == "Lobby.Root" || other == "Lobby.Root")
        || room == "Ui" && type == typeof(MasterControl)
        || core.Contains(room) && core.Contains(other)
        // Nobody stands on it.
        || room == "Lobby.Spare";

    [Fact]
    public void No_room_knows_one_that_stands_above_it()
    {
        var breaches = (
            from type in Floors.All.SelectMany(static floor => floor.GetTypes())
            let room = Room(type)
            from found in References.Of(type)
            let other = Room(found)
            where room != null && other != null && room != other && !MayKnow(room, other, found)
            select $"{room}: {Outer(type).Name} knows {other}: {Outer(found).Name}").Distinct().ToList();
        var slips = breaches.Except(lookingUp).Concat(lookingUp.Except(breaches).Select(static entry => entry + ": no longer")).Order().ToList();
        Assert.True(slips.Count == 0, string.Join('\n', slips));
    }

    [Fact]
    public void Nothing_in_use_knows_a_spare_type()
    {
        var breaches = (
            from type in Floors.All.SelectMany(static floor => floor.GetTypes())
            where !IsSpare(type)
            from found in References.Of(type)
            where IsSpare(found)
            select $"{Outer(type).Name} knows {Outer(found).Name}: it belongs among the others again").Distinct().Order().ToList();
        Assert.True(breaches.Count == 0, string.Join('\n', breaches));

        static bool IsSpare(Type type) => type.Namespace?.EndsWith(".Spare", StringComparison.Ordinal) == true;
    }

    /// <summary>A member that changes its form on one side only would else do nothing, without a word.</summary>
    [Fact]
    public void The_battle_scene_answers_all_that_its_session_asks()
    {
        var unanswered = (
            from type in typeof(BlankScene).Assembly.GetTypes()
            where type.IsClass && type != typeof(BlankScene)
            from asked in typeof(BlankScene).GetInterfaces().Intersect(type.GetInterfaces())
            from answer in type.GetInterfaceMap(asked).TargetMethods
            where answer.DeclaringType == asked
            select $"{type.Name} lacks {asked.Name}.{answer.Name}").Order().ToList();
        Assert.True(unanswered.Count == 0, string.Join('\n', unanswered));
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
}
