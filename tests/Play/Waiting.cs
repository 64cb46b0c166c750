using System.Diagnostics;
using System.Runtime.CompilerServices;
using Tessarn.Engine.Widgets;
using Tessarn.Workbench;

namespace Tessarn.Tests.Play;

/// <summary>
/// Plays until something has come about. If it never does, the failure tells what it was and where the game stands.
/// What many wait for stands here too: the lobby, and the dialog that asks.
/// </summary>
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

    public static void ReachLobby(this DrivenGame game) => game.Reach(() => game.IsInLobby);

    /// <summary>Says YES to a question and OK to a notice, or presses the key that is named: "BtnRetry" where there must be a NO, too.</summary>
    /// <param name="after">So many seconds are played then.</param>
    public static void AnswerDialog(this DrivenGame game, string? key = null, float after = 0)
    {
        var keys = game.Dialog + "/SpriteBg/";
        game.Hand.Tap(keys + (key ?? (game.Hand.Sees(keys + "BtnRetry") ? "BtnRetry" : "BtnConfirm")));
        game.Play(after);
    }

    extension(DrivenGame game)
    {
        public bool IsInLobby => game.Stage.SceneName == "NewOutside";

        /// <summary>One that says why the game can't go on has another name than all that wait in line.</summary>
        string Dialog => game.Hand.Sees("KTDM-dailog") ? "KTDM-dailog" : "KTD-dailog";

        /// <summary>What the dialog says that waits for an answer; null when there is none.</summary>
        public string? Question =>
            game.Hand.Sees(game.Dialog) ? game.Hand.Find(game.Dialog + "/SpriteBg/LabelDesc").Get<Label>()!.PlainText : null;
    }

    static void Check(DrivenGame game, bool isReached, string? fault, string what)
    {
        if (isReached) return;
        var dialog = game.Question is { } words ? $", where a dialog says: {words}" : "";
        Assert.Fail($"{fault ?? $"It never comes about: {what}"}\nThe game is in {game.Stage.SceneName}{dialog}");
    }
}
