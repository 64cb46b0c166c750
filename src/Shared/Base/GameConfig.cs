namespace Tessarn.Shared.Base;

public enum GameConfigMode { RELEASE, ALPHA, REVIEW, TEST, DEV, LAN }

/// <summary>Through which shop or sign-in service this edition reaches its players.</summary>
public enum GameChannel { TEST, APPSTORE, YJ, GOOGLEPLAY, HWOVERSEA, TAPTAP }

/// <summary>The edition that the game is unless its settings name another.</summary>
public static class PackageName
{
    public const string Test = "com.tessarn.test";
    public static string GetName() => Test;
}

/// <summary>The settings of the build and the figures by which the game is tuned.</summary>
public static class GameConfig
{
    public static GameConfigMode GAME_CONFIG_MODE = GameConfigMode.RELEASE;
    /// <summary>What the mode is called on the version server.</summary>
    public static string env => GAME_CONFIG_MODE.ToString().ToLowerInvariant();
    public static bool DEBUG => GAME_CONFIG_MODE is GameConfigMode.TEST or GameConfigMode.DEV or GameConfigMode.LAN;
    public static bool CHOOSE_SERVER => GAME_CONFIG_MODE is GameConfigMode.DEV or GameConfigMode.LAN;
    public static GameChannel GAME_CHANNEL = GameChannel.TEST;
    public static string MAIN_VERSION = "3.1.2";
    public const string BATTLE_VERSION = "1.0.0";
    /// <summary>The version of the downloaded content.</summary>
    public static string RES_VERSION = "1.0.0";
    public static string VERSION_URL = "", CHECK_VERSION_URL = "";
    /// <summary>The lobby's address, and that of the push channel: the version document tells them.</summary>
    public static string HTTP_URL = "", CHAT_URL = "";
    /// <summary>Where shared servers are found unless they were given another port.</summary>
    public const int SHARED_PORT = 7400;
    /// <summary>The battle server of the last match.</summary>
    public static string SERVER = "";
    public static int BAT_PORT = 8102;

    public static bool LANGUAGE_FILTER, FLAG_FILTER;
    /// <summary>The settings show how to write to us.</summary>
    public static readonly bool SHOW_EMAIL = true;
    /// <summary>For whoever works on the battle.</summary>
    public static readonly bool DEBUGEXPLOSION = false, DEBUG_TARGET_MODE = false;
    public static int GAME_SETTING;
    public const int HI_DEVICE = 1, MID_DEVICE = 2, LOW_DEVICE = 3;

    public const int PHYSIC_FRAME = 10, MEDIUM_FPS = 30, HIGH_FPS = 60;
    public static int REAL_FRAME = HIGH_FPS;
    /// <summary>Frames between two reports of the own ship's place.</summary>
    public const int MOVESTATE_FRAME = 10;
    /// <summary>Seconds.</summary>
    public const int SYN_SERVER_TIME = 1, SHIP_DOWN_TIME = 7;
    public const float shipDeadDelay = 3;

    /// <summary>Seconds that a clan's requests, questions and teams wait, in the game and on the servers.</summary>
    public static long TradeReqTime = 86400, RequestTime = 25200, AskTime = 28800, TeamBattleTime = 600;
    public const long TeamBattleDestroyTime = 1200, CLAN_TS = 43200;

    public const int SeatsOfSide = 5;
    // How far ships see and hear, and other figures that each battle has of its own, stand in BattleContext.
    public const float SubGunRange = 200;
    public const int FarGunDis = 300;
    /// <summary>A dragged view counts in these units: so many turn it by an eighth of a circle.</summary>
    public const int screenOffset = 1000;
    public const float CREW_ADD_FACTOR = 0.001f;
    /// <summary>How far guns reach that fire at aircraft.</summary>
    public const float AntiAirReach = 25;
    /// <summary>A squared distance.</summary>
    public const float maxSoundDis = 640000;
    public const float FireShakePower = 1, ExplosionShakePower = 7.5f, ExplosionBlurPower = 5, FireNearRangeRate = 5, FireFarRangeRate = 3;
    public const float AirGunInterval = 0.5f, AntisubmarineGunInterval = 0.5f, airGunTime = 0.2f;
    public const int AirCraftFighterMoveSpeed = 5;
    public const float baseFoothRadius = 25, baseControlPointHeight = 10, forecastTargetArea = 0.8f;
    public const float TerrainDangerDis = 50, TorpedoDangerDis = 100, PlaneDangerDis = 200;
    /// <summary>Hints show until a player has won this often.</summary>
    public const int guideRound = 10;
    public const float baseAsp = 0.5625f;
    /// <summary>The width in pixels for which speeds of the hand are meant.</summary>
    public const int baseRes = 1920;
    public const int LifeSize = 9000, LifeMax = 180000;
    /// <summary>Screens show the bonuses of a crew multiplied by this.</summary>
    public const int CREW_PROP_UP_COEFFICIENT = 2;
    /// <summary>How far ships pitch, heave and roll in a calm, and how fast they swing.</summary>
    public const float defRockPitch = 0.2f, defRockPitchheight = 0.5f, defRockRoll = 0.3f, RockPitchUpDamp = 0.2f, RockPitchDownDamp = 0.4f, RockRollDamp = 0.2f;
    public const float flyFarDis = 450, flyNearDis = 200;

    /// <summary>What a card is worth, by ship quality.</summary>
    public static readonly IReadOnlyList<int> CARD_VALUES = [1, 10, 200, 4000, 80000];

    public const string ACH_TYPE_WRITTEN = "written", ACH_TYPE_DONATE = "timely", ACH_TYPE_ARENA = "steady", ACH_TYPE_SHIP = "arms",
        ACH_TYPE_WIN = "ever", ACH_TYPE_KILL = "trembling", ACH_TYPE_MVP = "combat", ACH_TYPE_CLAN = "team", ACH_TYPE_ALL = "honors";

    public const string GUIDE_SCROLL = "scroll", GUIDE_CHANGE_NAME = "name", GUIDE_CHEST_UNLOCK = "unlock", GUIDE_CHEST_OPEN = "open",
        GUIDE_SHIP_ENHANCE = "enhance", GUIDE_SHIP_UPGRADE = "upgrade", GUIDE_SHIP_BUILD = "build", GUIDE_LEGION = "legion", GUIDE_CREW = "crew",
        GUIDE_BATTLE = "battle", GUIDE_TURRETUSE = "turret", GUIDE_ESCORT = "escort", GUIDE_STOP = "stop", GUIDE_ASSAULT_ATTACK = "assaultAttack",
        GUIDE_ASSAULT_DEFEND = "assaultDefend", GUIDE_AIRPORT = "airport", GUIDE_TEAMDEATH = "teamdeath";
    public const int GUIDE_PROGRESS_LIMIT = 3, GUIDE_CODE = 15;

    public const int ASSAULT_POINT_A = 0, ASSAULT_POINT_B = 1;
    public const string ASSAULT_POINT_A_DESC = "A", ASSAULT_POINT_B_DESC = "B";
    public const string SEPLAYERTAG = "SEPLAYER_";
    public const int MATCH_LOCAL = 0, MATCH_GLOBAL = 1;

    // Nothing reads these: to change them changes nothing.
    public static string VERSION_URL_TEST = "";
    public static readonly bool TEST_REPOSITION = false, SHARE_MAP = false;
    public static readonly Vector2 DefaultFireVec = new(3, 23);
    public const float NearGunDis = 100, baseAh = 6.5f, flyXOffsetDis = 5, flyYOffsetDis = 5, baseflyOffset = 5;
    public const int GUIDE_TIME = 5;
    public const string TeamSaveId = "TeamSaveId";

    /// <summary>The gems that stand in for missing gold.</summary>
    public static int GetGoldToGem(int gold) => (int)MathF.Ceiling(gold switch
    {
        <= 1000 => gold / 1000f * 60,
        <= 10000 => gold / 10000f * 500,
        _ => gold / 100000f * 4500,
    });

    /// <summary>Editions whose players must agree to the privacy policy before the first login.</summary>
    public static bool DisplayPrivacy() => GAME_CHANNEL is GameChannel.YJ or GameChannel.TAPTAP;

    /// <summary>Editions whose players can connect a sign-in account in the settings.</summary>
    public static bool HasSocialAccounts() => GAME_CHANNEL is GameChannel.APPSTORE or GameChannel.GOOGLEPLAY;

    public static string GetChannelName() => GAME_CHANNEL switch
    {
        GameChannel.APPSTORE => "AppStore",
        GameChannel.YJ => "YiJie",
        GameChannel.GOOGLEPLAY => "GooglePlay",
        GameChannel.HWOVERSEA => "HWOS",
        GameChannel.TAPTAP => "TapTap",
        _ => "test",
    };

    public static void CreateGameSetting(string devType)
    {
        Outlog.StartOutLog();
        GAME_SETTING = HI_DEVICE;
    }

    public static void SetQuality(SceneDetail detail)
    {
        GAME_SETTING = detail switch { SceneDetail.Full => HI_DEVICE, SceneDetail.Middle => MID_DEVICE, _ => LOW_DEVICE };
        (Stage.Current.Scenery.Detail, Stage.Current.Scenery.Resolution) = (detail, detail switch
        {
            SceneDetail.Low => 0.48f,
            SceneDetail.Middle when Stage.Current.Platform.DrawsByProcessor => 0.85f,
            _ => 1,
        });
    }
}
