using Tessarn.Game.Platform;
using Tessarn.Game.Services;
using static Tessarn.Shared.Base.GameConfig;

namespace Tessarn.Game.Flow;

/// <summary>The settings of the build that depend on this installation, its machine and its language.</summary>
public static class BuildSetup
{
    extension(GameConfig)
    {
        public static void Init(GameConfigMode mode, string ver)
        {
            MAIN_VERSION = ver;
            GAME_CONFIG_MODE = mode;
            Outlog.Debug("gameconfig mode = " + mode);
            if (!Enum.IsDefined(mode)) return;
            VERSION_URL = LaunchSettings.Current.VersionServer(mode);
            if (mode is GameConfigMode.TEST or GameConfigMode.DEV) (TradeReqTime, RequestTime, AskTime, TeamBattleTime) = (300, 3600, 600, 300);
        }

        public static void CreateCheckURL()
        {
            var native = NativeMgr.Instance;
            CHECK_VERSION_URL = $"{VERSION_URL}version.json?env={env}"
                + Part("v", MAIN_VERSION) + Part("bundle", native.GetBundleId()) + Part("res", RES_VERSION)
                + Part("language", TextTool.Instance.currentLanguage) + Part("region", native.GetCountry())
                + Part("deviceType", native.GetDeviceType() ?? "");
            Outlog.Debug("check version ->" + CHECK_VERSION_URL);

            static string Part(string key, string value) => $"&{key}={Uri.EscapeDataString(value)}";
        }

        public static void DefineChannel() => GAME_CHANNEL = NativeMgr.Instance.GetBundleId() switch
        {
            "com.marnoxgame.tessarn.play" => GameChannel.GOOGLEPLAY,
            PackageName.Test => GameChannel.TEST,
            "com.Marnox.tessarn.huawei" => GameChannel.HWOVERSEA,
            "com.Marnox.tessarn.tt" => GameChannel.TAPTAP,
            _ => GameChannel.YJ,
        };

        /// <summary>After each login. What others write is always filtered; the player's flag chooses the stricter word list.</summary>
        public static void SetFilter(bool languageFilter, bool flagFilter)
        {
            FLAG_FILTER = flagFilter;
            TextTool.Instance.SetFilter(languageFilter);
            LANGUAGE_FILTER = true;
        }
    }
}
