namespace Tessarn.Engine.Input;

/// <summary>How a hand strikes: what it has gone on with since before something came up isn't meant for that.</summary>
public sealed class Rhythm
{
    /// <summary>Not even an unhurried hand that clicks on and on pauses for so long.</summary>
    const double RestTime = 1.5;
    /// <summary>After so long everybody has seen what has come up, however busy his hand is.</summary>
    const double SurelySeen = 4;

    readonly Stage stage;
    double begun;

    internal Rhythm(Stage stage) => this.stage = stage;

    double Now => stage.Clock.SeenTime;
    bool HasRested => Now - StruckAt >= RestTime;
    internal double StruckAt { get; private set; }

    internal void Strike()
    {
        // A single stroke may have opened what has come up: only with the next one does the hand go on.
        begun = HasRested ? double.PositiveInfinity : Math.Min(begun, Now);
        StruckAt = Now;
    }

    /// <summary>The hand goes on, however long it has paused to think.</summary>
    internal void GoOn() => begun = StruckAt = Now;

    /// <summary>Whether the hand can mean what came up at that moment, by <see cref="Timing.Clock.SeenTime"/>.</summary>
    public bool CanMean(double since) => HasRested || begun > since || Now - since >= SurelySeen;
}
