using System.Globalization;
using System.Text;
using Tessarn.Engine.Http;
using Tessarn.Game.Services;

namespace Tessarn.Game.Platform.SignIn;

/// <summary>Whom the channel service has signed in.</summary>
public sealed record ChannelUser(string uid, string userName, string token);

/// <summary>The sign-in through a service that stands for many shops. The game's web server says whether a sign-in is real.</summary>
public sealed class QUICK(AndroidProxy proxy) : BaseSDK
{
    public const string Pending = "0", Passed = "1", Failed = "2";
    const string CheckPath = "loginquicksdk";

    string? loginCheckResult;
    GameRoleInfo? gameRoleInfo;
    /// <summary>Takes each report of a role, with its kind. No such service is here.</summary>
    public Action<string, GameRoleInfo>? taker;

    static EditionSettings Edition => LaunchSettings.Current.edition;

    /// <summary>The number of the shop behind the service.</summary>
    public int ChannelType => Edition.shop;

    public override void Login()
    {
        Outlog.Debug("Login");
        var uid = Person.IdAt("Quick");
        proxy.After(0, () => proxy.QuickLoginResult(LoginResult.LOGIN_SUCCESS, new(uid, Person.Name, LocalToken.For(uid)), ChannelType));
    }

    /// <summary>The stand-in forgets nobody: who sits here is who sits here.</summary>
    public override void Logout() => Outlog.Debug("Logout");

    /// <summary>The stand-in has no farewell of its own to show.</summary>
    public override void Exit() => Outlog.Debug("Exit");

    public override string? GetCheckLoginResult() => loginCheckResult;

    public override void LoginCheck(ChannelUser? user)
    {
        loginCheckResult = user == null ? Failed : Pending;
        if (user != null) proxy.Run(Check(user));
    }

    IEnumerator<Wait> Check(ChannelUser user)
    {
        var address = FindCheckAddress();
        using (proxy.Stage.Completions.Begin()) yield return Wait.Until(() => address.IsCompleted);
        if (!address.IsCompletedSuccessfully)
        {
            Outlog.Debug("LoginCheck: " + address.Exception?.InnerException?.Message);
            loginCheckResult = Failed;
            yield break;
        }
        // The address carries the token: no log may hold it.
        new HttpRequest($"{address.Result}?token={Encode(user.token)}&product_code={Encode(Edition.productCode)}&uid={Encode(user.uid)}"
            + $"&channel_code={Encode(ChannelType.ToString(CultureInfo.InvariantCulture))}", finished =>
        {
            Outlog.Debug("LoginCheck result:" + (finished.Response?.Text ?? finished.State.ToString()));
            loginCheckResult = finished.Response is { IsSuccess: true, Text: "1" } ? Passed : Failed;
        }).Send();
    }

    /// <summary>Without an address of its own the check stands beside the version document.</summary>
    static async Task<string> FindCheckAddress()
    {
        if (Edition.loginCheck.Length > 0) return Edition.loginCheck;
        var server = LaunchSettings.Current.VersionServer(GameConfig.GAME_CONFIG_MODE);
        if (server.Length == 0 && LaunchSettings.FindOwnServers is { } find) server = (await find()).ToString();
        return server + CheckPath;
    }

    /// <summary>As the service reads it: all but letters and digits of ASCII is written in lower-case hex.</summary>
    public static string Encode(string value)
    {
        var text = new StringBuilder();
        foreach (var letter in Encoding.UTF8.GetBytes(value))
            if (char.IsAsciiLetterOrDigit((char)letter)) text.Append((char)letter);
            else text.Append('%').Append(letter.ToString("x2", CultureInfo.InvariantCulture));
        return text.ToString();
    }

    /// <summary>Tells the service of the signed-in player. Only three kinds of report are known to it.</summary>
    public override void SetData(string kind, Player player, string tag)
    {
        Outlog.Debug("SetData");
        gameRoleInfo ??= new() { profession = Edition.profession };
        gameRoleInfo.gameRoleID = tag;
        gameRoleInfo.gameRoleName = player.name;
        gameRoleInfo.gameRoleLevel = player.arena.ToString(CultureInfo.InvariantCulture);
        gameRoleInfo.gameRoleBalance = player.gem.ToString(CultureInfo.InvariantCulture);
        gameRoleInfo.partyName = player.isRookie || !player.HasLegion() ? "无帮派" : player.clanName ?? "";
        gameRoleInfo.roleCreateTime = GameTime.getTime().ToString(CultureInfo.InvariantCulture);
        if (kind is "createrole" or "levelup" or "enterServer") taker?.Invoke(kind, gameRoleInfo);
    }
}

/// <summary>A player as the channel service wants to know him. What the game has no notion of keeps one value.</summary>
public sealed class GameRoleInfo
{
    public string gameRoleID = "", gameRoleName = "", gameRoleLevel = "", serverID = "1", serverName = "1", gameRoleBalance = "",
        vipLevel = "1", partyName = "", roleCreateTime = "";
    public string gameRoleGender = "男", gameRolePower = "38", partyId = "1100", professionId = "11", profession = "", partyRoleId = "1",
        partyRoleName = "帮主", friendlist = "无";
    public string? fightPower;
}
