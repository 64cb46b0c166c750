using System.Globalization;
using System.Text;
using System.Text.Json;

namespace Tessarn.Harbour.Lobby;

/// <summary>What is kept of an identity that a player has shown: neither name nor number.</summary>
public class Certificate
{
    public bool isAdult;
    /// <summary>Stands for the person in all later reports.</summary>
    public string pi = "";
    /// <summary>The day, counted from 1970, of the seconds played.</summary>
    public long day;
    public int seconds;
    /// <summary>The day's seconds when the present visit began: its reports count from there.</summary>
    public int before;
}

/// <summary>Answers who is of age, and how long the others may still play today.</summary>
static class PlayTime
{
    const int Done = 1, Refused = 0;
    const int Certified = 0, Unproven = 2;
    const int Offline = 0;
    const int Allowance = 3600, DaySeconds = 86400, FullAge = 18;

    public static byte[] Handle(World world, LobbyServer lobby, string route, byte[] body, string? cookie)
    {
        var reply = new Reply { ["code"] = Refused };
        lobby.Do(() =>
        {
            try
            {
                var asked = JSON.Load(Encoding.UTF8.GetString(body));
                // Nobody asks for another player, or plays on his time.
                if (lobby.AccountOf(cookie) is not { } id || asked["game_player_id"]?.ToString() != id || world.Accounts.Open(id) is not { isDeleted: false } account) return;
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
        switch (route)
        {
            case "find": return account.certificate == null ? [] : Identity(account.certificate);
            case "check":
                // Who has shown one identity doesn't grow older by another.
                if (account.certificate == null && BirthdayOf(asked["game_player_idcard"]?.ToString() ?? "") is { } birthday && !string.IsNullOrWhiteSpace(asked["game_player_name"]?.ToString()))
                    account.certificate = new() { isAdult = birthday.AddYears(FullAge) <= DateTimeOffset.FromUnixTimeSeconds(now).UtcDateTime, pi = Guid.NewGuid().ToString("N") };
                return Identity(account.certificate);
            case "onlinerule" when account.certificate is { } known:
                if (known.isAdult) return [];
                if (known.day != now / DaySeconds) (known.day, known.seconds) = (now / DaySeconds, 0);
                known.before = known.seconds;
                return new() { ["online_data"] = new Reply { ["online_ts"] = known.seconds, ["cur_day_online_limit_ts"] = Allowance } };
            case "loginout" when account.certificate is { } known:
                if (asked["bt"]?.Make<int>() == Offline && asked["online_duration"]?.Make<int>() is { } played)
                    known.seconds = Math.Max(known.seconds, known.before + Math.Clamp(played, 0, DaySeconds));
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
        return number[^1] == CheckDigits[sum % 11] && DateTime.TryParseExact(number.AsSpan(6, 8), "yyyyMMdd", CultureInfo.InvariantCulture, DateTimeStyles.None, out var day) ? day : null;
    }
}
