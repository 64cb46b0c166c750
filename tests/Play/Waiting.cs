using System.Diagnostics;
using System.Runtime.CompilerServices;
using Tessarn.Workbench;

namespace Tessarn.Tests.Play;

/// <summary>Plays until something has come about. If it never does, the failure tells where the game stands and what has gone wrong in it.</summary>
[StackTraceHidden]
static class Waiting
{
    /// <param name="seconds">Of the game, which pass in moments.</param>
    public static void Reach(this DrivenGame game, Func<bool> condition, float seconds = 60, string? fault = null,
        [CallerArgumentExpression(nameof(condition))] string what = "") =>
        Check(game, game.PlayUntil(condition, seconds), fault, what);

    /// <summary>At the real pace: for what servers push, and what other players do.</summary>
    public static void ReachLive(this DrivenGame game, Func<bool> condition, string? fault = null,
        [CallerArgumentExpression(nameof(condition))] string what = "") =>
        Check(game, game.Await(condition), fault, what);

    static void Check(DrivenGame game, bool isReached, string? fault, string what) =>
        Assert.True(isReached, string.Join('\n', [fault ?? $"It never comes about: {what}", $"The game is in {game.Stage.SceneName}", .. game.Faults]));
}
