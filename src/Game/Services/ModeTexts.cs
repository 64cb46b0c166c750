using Tessarn.Shared.Protocol.Records;

namespace Tessarn.Game.Services;

/// <summary>What the first battle of a kind begins with; <paramref name="Key"/> remembers that it was told.</summary>
public sealed record ModeLesson(string Key, string Welcome, string Hint);

/// <summary>What a battle mode says to one side, as text keys. Where there is nothing to say a text is empty.</summary>
/// <param name="Aim">How the side wins.</param>
/// <param name="Share">Heads the board's column for the share in the aim.</param>
public sealed record ModeTexts(string Aim, string Share)
{
    static readonly ModeTexts none = new("", "");
    static readonly ModeTexts capture = new(FontDB.CapturePointMode, "Capture\nPercent");

    /// <summary>A row for each mode: one entry where both sides want the same, else the attackers' first.</summary>
    static readonly Dictionary<GAME_MODE, ModeTexts[]> rows = new()
    {
        [GAME_MODE.GM_Teamdeath] = [new(FontDB.TeamdeathMode, "Score\nPercent")
        {
            Lesson = new(GameConfig.GUIDE_TEAMDEATH, "Welcome to Deathmatch Mode!", "HINT_TEAMDEATH"),
        }],
        [GAME_MODE.GM_CapturePoint] = [capture],
        [GAME_MODE.GM_Guide] = [capture],
        [GAME_MODE.GM_Escort] =
        [
            new(FontDB.EscortModeAttack, "Escort\nPercent")
            {
                Task = "ESCORT", Order = "ESCORT THE PAYLOAD", Gunner = "PAYLOAD",
                Lesson = new(GameConfig.GUIDE_ESCORT, "Welcome to Escort Mode!", "HINT_ESCORT"),
            },
            new(FontDB.EscortModeDefence, "Stop\nPercent")
            {
                Task = "STOP", Order = "STOP THE PAYLOAD", Gunner = "PAYLOAD",
                Lesson = new(GameConfig.GUIDE_STOP, "Welcome to Escort Mode!", "HINT_STOP"),
            },
        ],
        [GAME_MODE.GM_Assault] =
        [
            new(FontDB.AssaultModeAttack, "Attack\nPercent")
            {
                Task = "ATTACK", Order = "ATTACK",
                Lesson = new(GameConfig.GUIDE_ASSAULT_ATTACK, "Welcome to Assault Mode!", "HINT_ATTACK"),
            },
            new(FontDB.AssaultModeDefence, "Defend\nPercent")
            {
                Task = "DEFEND", Order = "DEFEND",
                Lesson = new(GameConfig.GUIDE_ASSAULT_DEFEND, "Welcome to Assault Mode!", "HINT_DEFEND"),
            },
        ],
        [GAME_MODE.GM_Airport] = [new(FontDB.AirportMode, "Attack\nPercent")
        {
            Gunner = "AIRPORT",
            Lesson = new(GameConfig.GUIDE_AIRPORT, "Welcome to Airport Mode!", "HINT_AIRPORT"),
        }],
    };

    /// <summary>What the side is there for, in a word and in a line.</summary>
    public string Task { get; private init; } = "";
    public string Order { get; private init; } = "";
    /// <summary>Who sinks ships besides players.</summary>
    public string Gunner { get; private init; } = "";
    public ModeLesson? Lesson { get; private init; }

    public static ModeTexts Of(GAME_MODE mode, TEAM_TYPE team) =>
        rows.GetValueOrDefault(mode) is { } sides ? sides[team == TEAM_TYPE.TEAM_1 ? 0 : ^1] : none;
}
