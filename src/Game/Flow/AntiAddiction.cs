using System.Text;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Platform;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;
using Tessarn.Game.Ui.Dialogs;

namespace Tessarn.Game.Flow;

public enum PlayerAuthStatus { Success, Pending, Fail }
public enum PlayerBehaviorType { Offline, Online }
public enum PlayerContentType { Certified, Guest = 2 }
public enum RetCode { Success = 1 }

public static class ApiRoutes
{
    public const string FIND = "player/find", CHECK = "player/check", ONLINERULE = "player/onlinerule", LOGINOUT = "player/loginout";
}

public class CertificateState
{
    public int status;
    /// <summary>Stands for the person in all reports.</summary>
    public string game_player_pi = "";
}

public class RealNameCertificateData
{
    public CertificateState? identity_player;
}

public class OnlineData
{
    /// <summary>Seconds: played today before this visit, and allowed a day.</summary>
    public int online_ts, cur_day_online_limit_ts;
}

public class OnlineRule
{
    /// <summary>Only minors have it.</summary>
    public OnlineData? online_data;
}

public class StateInfo
{
    public long offlineTimestamp;
    /// <summary>Tells this stay in the game from all others.</summary>
    public string si = "";
    /// <summary>Seconds since the login.</summary>
    public int onlineTime;
}

/// <summary>
/// The play-time rules for minors: nobody plays before an identity is shown, and a minor's time ends at night and when the day's
/// allowance is used up. It acts only where a version server has switched it on.
/// </summary>
public sealed class AntiAddiction : KVSingleton<AntiAddiction>
{
    public const string NO_GAME = "为进一步强化未成年人保护工作，更好地营造和维护绿色健康的网络游戏环境，凡是经实名校验确认为未满18周岁的未成年用户，将无法登录游戏体验。";
    const string NotCertified = "认证失败请重试";
    /// <summary>This game, among all that the service knows.</summary>
    const int Tessarn = 1;
    const int NightBegins = 22, NightHours = 10;

    /// <summary>The rules hold. They rest once play was stopped, until the game has begun anew.</summary>
    public bool activity;
    /// <summary>The player may play.</summary>
    public bool isLogin;
    public SceneObject? dialogPrefab;
    public Player? player;
    public RealNameCertificateData? realNameCertificateData;
    public OnlineRule? rule;
    public StateInfo stateInfo = new();
    /// <summary>Single precision: ten steps are a whole second then.</summary>
    public float tempTime;
    /// <summary>Seconds that the clock on this wall is ahead of the service.</summary>
    public long timeDiff;
    readonly Queue<HttpProxy> httpQueue = new();
    HttpProxy? currentHttp;
    Action? certificationCallback, certificateCallback;
    string cacheBundle = "";
    bool isAway, isStopped;

    static string Server_Url => LaunchSettings.Current.certification is { Length: > 0 } service ? service : GameConfig.VERSION_URL;

    public void Init(Player p, Action callback)
    {
        End();
        cacheBundle = NativeMgr.Instance.GetBundleId();
        (stateInfo, realNameCertificateData, rule, tempTime) = (new(), null, null, 0);
        certificationCallback = callback;
        if (!activity)
        {
            callback();
            return;
        }
        player = p;
        // An identity number travels to no stranger's ear.
        var isPrivate = Uri.TryCreate(Server_Url, UriKind.Absolute, out var server) && (server.Scheme == Uri.UriSchemeHttps || server.IsLoopback);
        if (isPrivate) AskForLogin(ApiRoutes.FIND, Found);
        else FailLogin("[AntiAddiction] ChangeStateForLogin failed");
    }

    /// <summary>The game begins anew: this visit is over, and its open questions are void.</summary>
    public void End()
    {
        if (isLogin && !isAway) Offline();
        currentHttp?.Forget();
        currentHttp = null;
        httpQueue.Clear();
        certificateCallback = null;
        isLogin = isStopped = isAway = false;
    }

    public void Update(float time)
    {
        // A change of scene takes every dialog away, and this one must not be sat out.
        if (isStopped && !TipTools.HasEnded) ShowStop();
        if (!activity) return;
        if (currentHttp == null && httpQueue.TryDequeue(out currentHttp)) Send(currentHttp);
        if (isAway || !NeedReport() || !IsJuveniles()) return;
        tempTime += time;
        if (tempTime < 1) return;
        tempTime -= 1;
        stateInfo.onlineTime++;
        if (MustStop()) Stop();
    }

    public void Online()
    {
        isAway = false;
        if (!NeedReport()) return;
        stateInfo.si = SecureTools.GenerateMD5(Encoding.UTF8.GetBytes(player!.id + GetTime()));
        httpQueue.Enqueue(Make(ApiRoutes.LOGINOUT, null, null, Report(PlayerBehaviorType.Online, GetTime(), 0)));
    }

    public void Offline() => SendOffline();

    /// <summary>The last report needs a moment to leave.</summary>
    public void Quit() => SendOffline()?.Wait(TimeSpan.FromSeconds(1));

    HttpProxy? SendOffline()
    {
        isAway = true;
        if (!NeedReport()) return null;
        stateInfo.offlineTimestamp = GetTime();
        var report = Make(ApiRoutes.LOGINOUT, null, null, Report(PlayerBehaviorType.Offline, stateInfo.offlineTimestamp, stateInfo.onlineTime));
        Send(report);
        return report;
    }

    /// <param name="cb">Runs when the attempt ends without success.</param>
    public void RealNameCertification(string name, string idcard, Action cb)
    {
        certificateCallback = cb;
        var number = idcard.Trim().ToUpperInvariant();
        httpQueue.Enqueue(Make(ApiRoutes.CHECK, Checked, FreeForm, ("game_player_name", name.Trim()), ("game_player_idcard", number)));
    }

    public bool Activity() => activity;
    public bool NeedReport() => activity && isLogin && realNameCertificateData?.identity_player?.status == (int)PlayerAuthStatus.Success;
    public bool IsJuveniles() => rule?.online_data != null;
    /// <summary>The service's clock.</summary>
    public long GetTime() => GameTime.GetLocalTimeTs() - timeDiff;
    public void SyncTimes(long seconds) => timeDiff = GameTime.GetLocalTimeTs() - seconds;

    void Found(ResponsePackage reply)
    {
        if (!IsSuccess(reply))
        {
            FailLogin("[AntiAddiction] SendMsgLogin failed");
            return;
        }
        SyncTimes(reply.GetServerTime());
        realNameCertificateData = Data<RealNameCertificateData>(reply);
        if (IsCertified) AskForLogin(ApiRoutes.ONLINERULE, Ruled);
        else dialogPrefab = ResourceLoader.CreateAndInitObject("Comm/RealNameCertification", UISys.SelectRoot(true)!.Transform);
    }

    void Checked(ResponsePackage reply)
    {
        if (IsSuccess(reply))
        {
            realNameCertificateData = Data<RealNameCertificateData>(reply);
            if (IsCertified)
            {
                certificateCallback = null;
                dialogPrefab.OrNull()?.Destroy();
                AskForLogin(ApiRoutes.ONLINERULE, Ruled);
                return;
            }
        }
        FreeForm();
        TipTools.Tell(FontDB.WARNING_TITLE, NotCertified);
    }

    void Ruled(ResponsePackage reply)
    {
        // A refusal is no proof of age.
        if (!IsSuccess(reply))
        {
            FailLogin("[AntiAddiction] SendMsgLogin failed");
            return;
        }
        rule = Data<OnlineRule>(reply);
        if (IsJuveniles() && MustStop())
        {
            Stop();
            return;
        }
        isLogin = true;
        Online();
        certificationCallback!();
    }

    bool IsCertified => realNameCertificateData?.identity_player is { } identity && identity.status != (int)PlayerAuthStatus.Fail;

    bool MustStop()
    {
        var hour = GameTime.GetLocalTimeTs() / 3600 % 24;
        var isNight = (hour + 24 - NightBegins) % 24 < NightHours;
        var day = rule!.online_data!;
        return isNight || stateInfo.onlineTime + day.online_ts >= day.cur_day_online_limit_ts;
    }

    void Stop()
    {
        Offline();
        activity = false;
        isStopped = true;
        ShowStop();
    }

    public static void ShowStop() => BeginAnew(NO_GAME);

    static void BeginAnew(string why) =>
        TipTools.Tell(FontDB.WARNING_TITLE, why, GameCore.Instance.ReStart, singleMode: true);

    static void FailLogin(string message)
    {
        Outlog.Error(message);
        GameStatistics.LogException(new InvalidOperationException(message));
        BeginAnew(GameConfig.DEBUG ? message : FontDB.DATA_ERR);
    }

    void FreeForm()
    {
        var free = certificateCallback;
        certificateCallback = null;
        free?.Invoke();
    }

    void AskForLogin(string route, Action<ResponsePackage> reply) =>
        httpQueue.Enqueue(Make(route, reply, static () => FailLogin("[AntiAddiction] ChangeStateForLogin failed")));

    (string, object)[] Report(PlayerBehaviorType deed, long time, int seconds) =>
    [
        ("si", stateInfo.si), ("bt", (int)deed), ("ot", time), ("online_duration", seconds), ("ct", (int)PlayerContentType.Certified), ("di", ""),
        ("pi", realNameCertificateData!.identity_player!.game_player_pi),
    ];

    HttpProxy Make(string route, Action<ResponsePackage>? reply, Action? failed, params ReadOnlySpan<(string Key, object Value)> more)
    {
        var body = new Dictionary<string, object> { ["game_id"] = Tessarn, ["game_bundle_id"] = cacheBundle, ["game_player_id"] = player!.id };
        foreach (var (key, value) in more) body[key] = value;
        HttpProxy? made = null;
        return made = new HttpProxy(true, Server_Url, route, JSON.Dump(body), "", reply, (state, _) =>
        {
            // A report that was sent beside the queue leaves it as it is.
            if (currentHttp == made) currentHttp = null;
            if (state != HttpProxyState.COMPLATE) failed?.Invoke();
        }, true, null) { IsPrivate = true };
    }

    void Send(HttpProxy http) => http.Request($"{http.preOrder}?timestamp={GetTime()}", http.preHsp);

    static bool IsSuccess(ResponsePackage reply)
    {
        var code = reply["code"]?.Make<int>();
        Outlog.Debug(code + " ====");
        return code == (int)RetCode.Success;
    }

    static T? Data<T>(ResponsePackage reply) where T : class => reply["data"] is { IsObject: true } data ? data.Make<T>() : null;
}
