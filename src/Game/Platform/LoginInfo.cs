using Tessarn.Game.Services;

namespace Tessarn.Game.Platform;

/// <summary>Who the player is to the lobby server: the kind of sign-in and the ids that came with it.</summary>
public sealed class LoginInfo
{
    public const int GUSET = 0, GAME_CENTER = 1, WECHAT = 2, FACEBOOK = 3;
    public const string IOS = "uuid", IDFA = "idfa", ANDROID = "ANDR", YIJIE = "YJ", HWOS = "HWOS";

    public int loginType;
    public GameId gameId = new();
    /// <summary>Until a login with this record has succeeded, the server may create an account for it.</summary>
    public bool needCreate;
    public bool logout;

    public LoginInfo() { }

    public LoginInfo(int type, bool needCreate, bool logout)
    {
        (loginType, this.needCreate, this.logout) = (type, needCreate, logout);
        var ids = NativeMgr.Instance.GetUUID();
        foreach (var id in ids)
            switch (id.Split('_')[0])
            {
                case IOS or ANDROID: gameId.udId = id; break;
                case IDFA: gameId.adId = id; break;
                case YIJIE: gameId.gcId = id; break;
            }
        // These two services give a bare id that could look like anything.
        if (GameConfig.GAME_CHANNEL is GameChannel.HWOVERSEA or GameChannel.TAPTAP) gameId.gcId = ids.FirstOrDefault();
    }

    public static LoginInfo CreateAccount(int type)
    {
        var info = new LoginInfo(type, needCreate: true, logout: false);
        Save(info);
        return info;
    }

    /// <summary>A record for a social sign-in. It is saved when the player goes on with it.</summary>
    public static LoginInfo CreateAccountByType(int loginType, string? openId, string? unionId)
    {
        var info = new LoginInfo(loginType, needCreate: false, logout: false);
        (info.gameId.openId, info.gameId.unionId) = (openId, unionId);
        return info;
    }

    public void SetGcId(string gcid) => gameId.gcId = gcid;

    public static void Save(LoginInfo info) => TessarnFileMgr.Instance.SaveLoginInfo(info);

    public static LoginInfo? Load() => TessarnFileMgr.Instance.LoadLoginInfo();
}

public sealed class GameId
{
    public string? udId, adId, gcId, openId, unionId;

    /// <summary>The same ids with a developer's wish at the device's. It is for one start and never saved.</summary>
    public GameId With(string wish) =>
        new() { udId = udId == null ? null : udId + wish, adId = adId, gcId = gcId, openId = openId, unionId = unionId };
}
