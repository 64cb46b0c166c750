using System.Globalization;
using System.Text;
using System.Text.Json;

namespace Tessarn.Harbour.Lobby;

/// <summary>What is kept of an identity that a player has shown: neither name nor number.</summary>
public class Certificate
{
    /// <summary>The day, counted from 1970, on which the player comes of age.</summary>
    public long adultFrom = NotKept;
    /// <summary>Earlier versions kept only this, not the day. Minors of that time are asked once more.</summary>
    public bool isAdult;
    /// <summary>Stands for the person in all later reports.</summary>
    public string pi = "";
    /// <summary>The player's own day, counted from 1970, of the seconds played.</summary>
    public long day;
    public int seconds;
    /// <summary>The day's seconds when the present visit began: its reports count from there.</summary>
    public int before;

    const long NotKept = long.MaxValue;

    public bool IsKnown => isAdult || adultFrom != NotKept;
    public bool IsAdult(long today) => isAdult || adultFrom <= today;
}

/// <summary>Answers who is of age, and how long the others may still play today.</summary>
static class PlayTime
{
    const int Done = 1, Refused = 0;
    const int Certified = 0, Unproven = 2;
    const int Offline = 0;
    const int Allowance = 3600, DaySeconds = 86400, FullAge = 18;

    /// <summary>By the clock on the player's wall, not by UTC: he sits at this machine.</summary>
    public static long Today(long now) => DayOf(DateTimeOffset.FromUnixTimeSeconds(now).LocalDateTime);

    static long DayOf(DateTime time) => (time - DateTime.UnixEpoch).Days;

    public static byte[] Handle(World world, LobbyServer lobby, string route, byte[] body, string? cookie)
    {
        var reply = new Reply { ["code"] = Refused };
        lobby.Do(() =>
        {
            try
            {
                var asked = JSON.Load(Encoding.UTF8.GetString(body));
                // Nobody asks for another player, or plays on his time.
                if (lobby.AccountOf(cookie) is not { } id || asked["game_player_id"]?.ToString() != id) return;
                if (world.Accounts.Open(id) is not { isDeleted: false } account) return;
                reply["data"] = Answer(account, route, asked, world.Now);
                if (reply["data"] != null) reply["code"] = Done;
            }
            catch (JsonException) { }
        });
        reply["ts"] = world.Now;
        return SecureTools.CompressLZMA(Encoding.UTF8.GetBytes(JSON.Dump(reply, skipNull: true)));
    }

    static Reply? Answer(Account account, string route, Variant asked, long now)
    {
        var shown = account.certificate is { IsKnown: true } known ? known : null;
        switch (route)
        {
            case "find": return shown == null ? [] : Identity(shown);
            case "check":
                var (name, number) = (asked["game_player_name"]?.ToString(), asked["game_player_idcard"]?.ToString());
                // The first identity counts: nobody comes of age with somebody else's.
                if (shown == null && !string.IsNullOrWhiteSpace(name) && BirthdayOf(number ?? "") is { } birthday)
                {
                    shown = account.certificate ??= new() { pi = Guid.NewGuid().ToString("N") };
                    shown.adultFrom = DayOf(birthday.AddYears(FullAge));
                }
                return Identity(shown);
            case "onlinerule" when shown != null:
                var today = Today(now);
                if (shown.IsAdult(today)) return [];
                if (shown.day != today) (shown.day, shown.seconds) = (today, 0);
                shown.before = shown.seconds;
                return new() { ["online_data"] = new Reply { ["online_ts"] = shown.seconds, ["cur_day_online_limit_ts"] = Allowance } };
            case "loginout" when shown != null:
                if (asked["bt"]?.Make<int>() == Offline && asked["online_duration"]?.Make<int>() is { } played)
                    shown.seconds = Math.Max(shown.seconds, shown.before + Math.Clamp(played, 0, DaySeconds));
                return [];
            default: return null;
        }
    }

    static Reply Identity(Certificate? known) => new()
    {
        ["identity_player"] = new Reply { ["status"] = known != null ? Certified : Unproven, ["game_player_pi"] = known?.pi ?? "" },
    };

    /// <summary>The day of birth in an identity number; null when the number can't be one.</summary>
    static DateTime? BirthdayOf(string number)
    {
        const string CheckDigits = "10X98765432";
        ReadOnlySpan<int> weights = [7, 9, 10, 5, 8, 4, 2, 1, 6, 3, 7, 9, 10, 5, 8, 4, 2];
        if (number.Length != weights.Length + 1 || number.AsSpan(0, weights.Length).ContainsAnyExceptInRange('0', '9')) return null;
        var sum = 0;
        for (var i = 0; i < weights.Length; i++) sum += weights[i] * (number[i] - '0');
        if (number[^1] != CheckDigits[sum % 11]) return null;
        var birthday = number.AsSpan(6, 8);
        return DateTime.TryParseExact(birthday, "yyyyMMdd", CultureInfo.InvariantCulture, DateTimeStyles.None, out var day) ? day : null;
    }
}
