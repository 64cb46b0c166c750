using System.Text.Json;

namespace Tessarn.Harbour.Lobby;

/// <summary>The members of a reply. Null members are not sent: the client keeps what it has.</summary>
public sealed class Reply : Dictionary<string, object?>
{
    /// <summary>A reply that is a whole record.</summary>
    public static Reply Of(object record)
    {
        var reply = new Reply();
        foreach (var (name, value) in JSON.Fields(record)) reply[name] = value;
        return reply;
    }
}

/// <summary>One command on its way: who sent it, with what, and the state that it may change.</summary>
public sealed class Request(World world, Caller caller, Session session, Account account, LobbyCommand command, Variant body, ILogger log)
{
    public World World { get; } = world;
    public Caller Caller { get; } = caller;
    public Session Session { get; } = session;
    /// <summary>The player behind the session, open for changes.</summary>
    public Account Account { get; } = account;
    public Player Me => Account.player;
    public ILogger Log { get; } = log;
    public long Now => World.Now;

    public string Text(string key) => Given(key) is { IsNull: false } value ? value.ToString() : "";
    public int Int(string key) => Given(key)!.Make<int>();
    public bool Bool(string key) => Given(key)!.Make<bool>();
    public T Record<T>(string key) => Read<T>(Given(key)!);
    public List<T> List<T>(string key) => Given(key) is { IsNull: false } value ? Read<List<T>>(value) : [];

    /// <summary>A game may leave out texts and lists, so a key that is misspelt here would read as an empty one for ever.</summary>
    Variant? Given(string key) => command.Keys.Any(known => known.Name == key) ? body[key]
        : throw new ArgumentException($"The table names no \"{key}\" for {command.Name}");

    /// <summary>Decodes what the command table leaves open; what does not fit refuses the command.</summary>
    public static T Read<T>(Variant value)
    {
        try
        {
            return value.Make<T>();
        }
        catch (JsonException)
        {
            throw new Refusal();
        }
    }

    /// <summary>Refuses an account that asks for something too often.</summary>
    public void Pace(string what, int perMinute = 10) => Refusal.Unless(World.AllowsTry($"{Me.id} {what}", perMinute), Refusal.TooManyTries);

    /// <summary>A number that must point into a list of this length.</summary>
    public int Index(string key, int length)
    {
        var index = Int(key);
        Refusal.Unless(index >= 0 && index < length);
        return index;
    }

    /// <summary>A text that a player wrote.</summary>
    public string Written(string key, int limit) => Wording.Clean(Text(key), limit);

    /// <summary>The name that a player gives to a captain or a clan.</summary>
    public string Name(string key)
    {
        var name = Written(key, Rules.NameLength);
        Refusal.Unless(Wording.Shape(name).Length >= Rules.ShortestName);
        return name;
    }

    /// <summary>A region that players and clans can be from.</summary>
    public string Region(string key)
    {
        Refusal.Unless(Tables.Lobby.region.ContainsKey(Text(key)));
        return Text(key);
    }
}
