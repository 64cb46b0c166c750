using Tessarn.Harbour.Battle;

namespace Tessarn.Harbour;

public sealed record HarbourOptions
{
    /// <summary>0 takes any free port.</summary>
    public int Port { get; init; }
    /// <summary>Where accounts, clans and replays are kept; null keeps them in memory.</summary>
    public string? DataFolder { get; init; }
    /// <summary>Files that the games are to download before they log in; null for none.</summary>
    public string? ContentFolder { get; init; }
    /// <summary>Ends the server when it has been without a game for so long; null keeps it open.</summary>
    public TimeSpan? EndWithoutGames { get; init; }
    /// <summary>Whose time that is.</summary>
    public TimeProvider Time { get; init; } = TimeProvider.System;
    /// <summary>Fills leagues, clans and rooms with computer players.</summary>
    public bool Neighbours { get; init; } = true;
    /// <summary>Lets in only who has shown an identity, and minors for an hour a day.</summary>
    public bool PlayTimeRules { get; init; }
    public int? Seed { get; init; }
    public IBattleHost? Battles { get; init; }
    /// <summary>Hears of errors beside the console.</summary>
    public ILoggerProvider? Errors { get; init; }
}
