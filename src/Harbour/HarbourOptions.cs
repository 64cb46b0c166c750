using System.Globalization;
using System.Net;
using System.Net.Sockets;
using Tessarn.Harbour.Battle;

namespace Tessarn.Harbour;

public sealed record HarbourOptions
{
    /// <summary>The address on which other machines find the servers; null keeps them to this one.</summary>
    public IPAddress? Host { get; init; }
    /// <summary>Other people play here: nobody is taken at his word any more.</summary>
    public bool IsShared => Host != null;
    /// <summary>0 takes any free port.</summary>
    public int Port { get; init; }
    /// <summary>The one to take where any will do, unless somebody has it.</summary>
    public int LastPort { get; init; }
    /// <summary>
    /// Where the servers listen. To this machine's own games shared ones open where the last were, too: whoever runs goes on asking there.
    /// </summary>
    public IReadOnlyList<IPEndPoint> Doors
    {
        get
        {
            if (Host == null) return [new(IPAddress.Loopback, Port > 0 ? Port : LastPort)];
            var isOne = Port == LastPort && (Host.Equals(IPAddress.Any) || Host.Equals(IPAddress.Loopback));
            return isOne ? [new(Host, Port)] : [new(IPAddress.Loopback, LastPort), new(Host, Port)];
        }
    }
    /// <summary>A firewall is opened for known ports: the battles of shared servers stand next to the lobby.</summary>
    public int BattlePort => IsShared && Port > 0 ? Port + 1 : 0;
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

    /// <exception cref="ArgumentException">An option is unknown, lacks its value or doesn't go with another.</exception>
    public static HarbourOptions Read(params ReadOnlySpan<string> args)
    {
        var options = new HarbourOptions { DataFolder = Moorings.DefaultFolder };
        for (var i = 0; i < args.Length; i++)
            options = args[i] switch
            {
                "--host" => options with { Host = AddressOf(Value(args, ref i)) },
                "--port" => options with { Port = PortOf(Value(args, ref i)) },
                "--data" => options with { DataFolder = Value(args, ref i) },
                "--content" => options with { ContentFolder = Value(args, ref i) },
                "--play-time-rules" => options with { PlayTimeRules = true },
                "--end-with-games" => options with { EndWithoutGames = TimeSpan.FromSeconds(10) },
                var option => throw new ArgumentException(
                    $"There is no option {option}; there are --host ADDRESS, --port N, --data FOLDER, --content FOLDER and --play-time-rules"),
            };
        if (!options.IsShared) return options;
        if (options.EndWithoutGames != null)
            throw new ArgumentException("--end-with-games doesn't go with --host: anybody could keep the servers open");
        if (options.PlayTimeRules)
            throw new ArgumentException("--play-time-rules doesn't go with --host: identities would travel unencrypted");
        return options.Port > 0 ? options : options with { Port = GameConfig.SHARED_PORT };
    }

    static string Value(ReadOnlySpan<string> args, ref int option) =>
        ++option < args.Length ? args[option] : throw new ArgumentException($"{args[^1]} needs a value");

    static int PortOf(string value)
    {
        var isNumber = int.TryParse(value, NumberStyles.None, CultureInfo.InvariantCulture, out var port);
        return isNumber && port is > 0 and < IPEndPoint.MaxPort ? port : throw new ArgumentException($"There is no port {value}");
    }

    static IPAddress AddressOf(string value)
    {
        // Battles go over IPv4, and a number alone would pass as an address too.
        if (IPAddress.TryParse(value, out var host) && host.AddressFamily == AddressFamily.InterNetwork && host.ToString() == value) return host;
        throw new ArgumentException($"{value} is no address of this machine; 0.0.0.0 stands for all that it has");
    }
}
