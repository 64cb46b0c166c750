using System.Text.Json;
using Tessarn.Engine.Resources;

namespace Tessarn.Game.Services;

/// <summary>
/// How this installation is set up: <c>content/settings.json</c>, with the command line on top.
/// </summary>
public sealed class LaunchSettings
{
    public const string EntryScene = "NewLogin";

    /// <summary>
    /// Opens the game's own servers, or finds them open, and tells their address.
    /// Set by the program when no version server is known.
    /// </summary>
    public static Func<Task<Uri>>? FindOwnServers;

    static LaunchSettings current = new();

    /// <summary>The settings of the running game. What lies below the game is told its part of them.</summary>
    public static LaunchSettings Current
    {
        get => current;
        set
        {
            current = value;
            var wanted = value.DataFolder;
            value.data = OwnFolder.OrPassing(wanted);
            value.IsForgetful |= value.data != wanted;
            PrologManager.DataPath = value.DataFolder;
            SecureTools.PassPhrase = value.passPhrase;
        }
    }

    public GameConfigMode mode = GameConfigMode.RELEASE;
    /// <summary>Base address of the version server in each mode; without one the game brings its own servers.</summary>
    public Dictionary<string, string> versionServers = [];
    /// <summary>Stands in for all of <see cref="versionServers"/>.</summary>
    public string server = "";
    /// <summary>Where this player's settings and downloads are kept.</summary>
    public string data = "";
    /// <summary>In place of the language that the player chose or the system speaks.</summary>
    public string language = "";
    /// <summary>A ready-made account, of this name, in place of the player's own.</summary>
    public string account = "";
    /// <summary>The first scene; another than the entry opens at once, without a login.</summary>
    public string scene = EntryScene;
    /// <summary>A seat in a battle of this mode, or on this map, is held from the login on.</summary>
    public string battle = "";
    public string bundleId = PackageName.Test;
    /// <summary>Who sits here, for editions that sign in by a service; empty for the system's user.</summary>
    public string person = "";
    public EditionSettings edition = new();
    /// <summary>The web site with the privacy policy and the agreement; without one the game shows no way there.</summary>
    public string pages = "";
    /// <summary>Where players may write to.</summary>
    public string contact = "";
    /// <summary>By channel, where the shop that sells the game takes reviews.</summary>
    public Dictionary<string, string> reviewPages = [];
    /// <summary>Address of the service that knows who is of age; without one the version server is asked.</summary>
    public string certification = "";
    /// <summary>Records of deeds and faults are written into the data folder.</summary>
    public bool reports;
    /// <summary>For texts that are hidden from a casual look. There are none now: it protects nothing.</summary>
    public string passPhrase = "";
    /// <summary>The application's id at the voice service.</summary>
    public string voiceId = "";

    /// <summary>The data folder can't be written: another one stands in for it until the game ends.</summary>
    public bool IsForgetful { get; private set; }

    public string DataFolder => data.Length > 0 ? Path.GetFullPath(data) : OwnFolder.Default;

    /// <summary>The version server of the build mode; empty for none.</summary>
    public string VersionServer(GameConfigMode mode)
    {
        var address = server.Length > 0 ? server : versionServers.GetValueOrDefault(mode.ToString().ToLowerInvariant(), "");
        if (address.Length == 0) return "";
        return (address.Contains("://") ? "" : "http://") + address + (address.EndsWith('/') ? "" : "/");
    }

    /// <summary>Where this edition can be reviewed; empty for nowhere.</summary>
    public string ReviewPage => reviewPages.GetValueOrDefault(GameConfig.GAME_CHANNEL.ToString(), "");

    /// <summary>What a developer's start asks of the servers, as they read it off the end of the device's id.</summary>
    public string Wish => (account.Length > 0 ? "+" + account : "") + (battle.Length > 0 ? "@" + battle : "");

    /// <exception cref="ArgumentException">An option is unknown or lacks its value.</exception>
    public static LaunchSettings Read(Content content, params ReadOnlySpan<string> args)
    {
        LaunchSettings settings;
        try { settings = content.Text("settings") is { } text ? JSON.toClass<LaunchSettings>(text) : new(); }
        catch (JsonException slip)
        {
            var line = slip.LineNumber is { } number ? $", line {number + 1}" : "";
            throw new ArgumentException($"{content.FileOf("settings", ".json")}{line}: {slip.Message}", slip);
        }
        var options = Options(content);
        for (var i = 0; i < args.Length; i += 2)
        {
            var name = args[i];
            var option = Array.Find(options, known => known.Name == name)
                ?? throw new ArgumentException($"There is no option {name}; --help lists them");
            var value = i + 1 < args.Length ? args[i + 1] : throw new ArgumentException($"{name} needs a value");
            if (option.Choice?.Contains(value) == false)
                throw new ArgumentException($"There is no {name[2..]} {value}; there are {string.Join(", ", option.Choice)}");
            option.Set(settings, value);
        }
        if (content.FileOf("Scenes/" + settings.scene, ".xml") == null) throw new ArgumentException($"There is no scene {settings.scene}");
        return settings;
    }

    /// <summary>What the command line may say, a line for each option.</summary>
    public static string Help(Content content) => string.Join('\n', Options(content).Select(static option =>
        $"{option.Name + " " + option.Value,-18} {option.Meaning}{(option.Choice == null ? "" : ": " + string.Join(", ", option.Choice))}"));

    sealed record Option(string Name, string Value, string Meaning, Action<LaunchSettings, string> Set, string[]? Choice = null);

    static Option[] Options(Content content) =>
    [
        new("--battle", "NAME", "begins in a battle of a mode, or on a map", static (my, value) => my.battle = value,
            [.. Wishes.Modes, .. NamesIn(content, "mapSVG")]),
        new("--account", "NAME", "begins with a ready-made account", static (my, value) => my.account = value, Wishes.Accounts),
        new("--server", "ADDRESS", "plays on a friend's servers",
            static (my, value) => my.server = value.Contains(':') ? value : $"{value.TrimEnd('/')}:{GameConfig.SHARED_PORT}"),
        new("--data", "FOLDER", "keeps everything of this player there", static (my, value) => my.data = value),
        new("--language", "NAME", "speaks it from the start", static (my, value) => my.language = value, NamesIn(content, "Language")),
        new("--scene", "NAME", "opens one scene, such as Gallery", static (my, value) => my.scene = value),
        new("--mode", "NAME", "plays as this build; all but RELEASE write a log",
            static (my, value) => my.mode = Enum.Parse<GameConfigMode>(value), Enum.GetNames<GameConfigMode>()),
    ];

    static string[] NamesIn(Content content, string folder) =>
        [.. content.Files.Where(file => file.StartsWith(folder + "/")).Select(Path.GetFileNameWithoutExtension).Order()!];
}
