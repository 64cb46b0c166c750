using Tessarn.Engine.Input;
using Tessarn.Engine.Tweens;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Battle.Controls;
using Tessarn.Game.Battle.Session;
using Tessarn.Game.Battle.World;
using Tessarn.Game.Flow;
using Tessarn.Game.Platform;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;
using Tessarn.Game.Ui.Tweens;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;

namespace Tessarn.Game.Battle.Hud;

/// <summary>The battle's whole interface. It starts the battle once its scene stands, and is where everybody else reaches the interface.</summary>
public sealed partial class BatUISource : ButtonInterface, IBattleHud, ISceneHud
{
    const float BeforeStart = 0.5f, BatteryInterval = 2;
    static readonly NumberTexts wifiNames = new(4, "wifi_{0}"), rates = new(100, "FPS{0}"), pings = new(1000, "{0}ms");

    /// <summary>Parent of every window that is opened during a battle.</summary>
    public static Transform? root;

    // The scene's template names these.
    public SceneObject? maskCamera, scoreBtn, settingBtn, TopComp;
    public SceneObject itemKDA = null!, itemKillScore = null!, uiPanel = null!;
    public PlayerController pc = null!;
    public ShowDanger danger = null!;
    public KillPanel killPanel = null!;
    public TorpedoWarning torpedoUI = null!;
    public BattleMap battleMap = null!;
    public Label reBorn = null!, sunkBy = null!, pingLabel = null!, fpsLabel = null!, regionLabel = null!, levelUpLabel = null!;
    public Sprite wifi = null!, batteryFill = null!, batteryCharge = null!, regionDrop = null!;
    public Widget levelUPMoveLight = null!;
    public Transform levelUPMoveTrans = null!;
    public List<string> preloadAtlas = [];

    /// <summary>The own ship's plate, from the moment it is there.</summary>
    public PlayerUI? playerUI;
    CameraFllow? camFllow;
    Sprite? scoreSprite;
    SceneObject? settingBorder, tempScoreBoard;
    /// <summary>Opened by its key, the table of scores closes with it; opened by a click it stays.</summary>
    bool isBoardHeld;
    /// <summary>0 until it is known: who comes back to a battle has won his level before.</summary>
    int lastBattleLevel;
    public bool isReplay { get; private set; }
    float tempTime = BatteryInterval;

    static Player? Player => GameCore.Instance.pd;

    protected override void Wake()
    {
        root = Stage.Find("UI Root")?.Transform;
        scoreSprite = scoreBtn?.Get<Sprite>();
        // Who strikes Escape twice to be rid of the officer or the chat doesn't mean to leave.
        settingBtn!.Get<KeyTouch>()!.Patience = Pointers.DoubleTime;
        SetItemChat();
        SetItemVC();
    }

    protected override void Destroyed() => root = null;

    protected override void Start() => After(BeforeStart, () =>
    {
        camFllow = Stage.FindAny<CameraFllow>();
        if (camFllow != null) GameCore.Instance.StartBattle(pc, this, camFllow, world =>
        {
            var view = new ViewWorld(world, camFllow, this);
            playerUI = view.OwnPlate as PlayerUI;
            return view;
        });
    });

    protected override void Step()
    {
        tempTime += Clock.Delta;
        if (tempTime <= BatteryInterval) return;
        tempTime = 0;
        ShowBattery(NativeMgr.Instance.GetBatteryStatus(), NativeMgr.Instance.GetBatteryLevel());
    }

    public void ShowBattery(bool isCharging, float level)
    {
        batteryCharge.Alpha = isCharging && level < 1 ? 0.5f : 0;
        (batteryFill.Alpha, batteryFill.FillAmount) = (0.7f, MathF.Min(level, 1));
    }

    public void DisMaskBg(Action? action) => After(1, () =>
    {
        action?.Invoke();
        if (!maskCamera.IsAlive()) return;
        GameCore.Instance.DestoryShoot();
        maskCamera.Active = false;
        maskCamera = null;
    });

    public void PreloadAtlas() { foreach (var atlas in preloadAtlas) AtlasResource.Load(atlas); }

    public void SetRegion(string r) => (regionLabel.Text, regionDrop.Alpha) = (r, r == "" ? 0 : 1);

    /// <summary>A recording has no connection, nobody to talk to and nothing to lose by leaving.</summary>
    public void SetIsReplay()
    {
        isReplay = true;
        foreach (var part in new[] { itemKDA, itemChat.Object, itemVC.Object, settingBtn, scoreBtn }) if (part != null) part.Active = false;
        HideTopComp();
    }

    public void HideTopComp() { if (TopComp != null) TopComp.Active = false; }

    /// <summary>Ten times a second.</summary>
    public void UpdateUI(BattleFigures figures)
    {
        ShowConnection();
        ShowRebirth(figures.Reborn);
        ShowBattleLevel(figures.CaptainLevel, figures.Reborn);
        Write(itemKDA, "LabelKill", figures.Kills);
        Write(itemKDA, "LabelDead", figures.Deaths);
        Write(itemKDA, "LabelAssist", figures.Assists);
        Write(itemKillScore, "LabelSelfScore", figures.SelfTeamKills);
        Write(itemKillScore, "LabelEnemyScore", figures.EnemyTeamKills);
    }

    static void Write(SceneObject item, string child, int number) => item.Transform.Child<Label>(child).Text = BasePanel.Digits(number);

    void ShowConnection()
    {
        var level = SyncManager.Instance.GetNetLevel();
        if (level > 0) wifi.SpriteName = wifiNames[level];
        wifi.FillAmount = level > 0 ? 1 : 0;
        if (wifi.Transform.Children is [var quickWay, ..]) quickWay.Object.Active = GameConfig.IS_ACC_NETWORK;
        fpsLabel.Text = rates[(int)MathF.Round(MathF.Min(ShowFps.f_Fps, 99), MidpointRounding.ToEven)];
        pingLabel.Text = pings[Math.Min(SyncManager.Instance.GetPing(), 999)];
    }

    /// <param name="seconds">Below 0 while the ship lives.</param>
    void ShowRebirth(int seconds)
    {
        var label = reBorn.Object;
        if (seconds >= 0) reBorn.Text = BasePanel.Digits(seconds);
        label.Active = label.Active ? seconds >= 0 : seconds > 0;
    }

    void ShowBattleLevel(int level, int reborn)
    {
        if (level > lastBattleLevel && playerUI.OrNull() is { } plate)
        {
            var hasRisen = lastBattleLevel > 0 && reborn <= 0 && !levelUpLabel.Object.Active;
            if (hasRisen && plate.battleLevel is { } icon) CelebrateLevel(plate, level, icon.Transform.Position);
            else plate.ReadyRefresh(level);
        }
        lastBattleLevel = level;
    }

    /// <summary>A light carries the new level from the banner to the own plate, which then shows it.</summary>
    void CelebrateLevel(PlayerUI plate, int level, Vector3 goal)
    {
        var banner = levelUpLabel.Object;
        levelUpLabel.SetText("Battle Level Up");
        (banner.Active, levelUpLabel.Alpha, banner.Transform.LocalScale) = (true, 1, new(1.6f));
        TweenScale.Begin(banner, 0.35f, Vector3.One, Easing.BounceIn);
        var fade = TweenAlpha.Begin(banner, 0.5f, 0, Easing.EaseIn);
        (fade.Delay, fade.OnFinished) = (1.5f, () => banner.Active = false);
        AudioTools.Instance.PlaySE("LevelUpFx");
        (levelUPMoveLight.Object.Active, levelUPMoveLight.Alpha, levelUPMoveTrans.LocalPosition) = (true, 1, Vector3.Zero);
        NSpringPos.Begin(levelUPMoveTrans, 0.7f, goal, 0.5f, () =>
        {
            plate.OrNull()?.ReadyRefresh(level);
            levelUPMoveLight.Object.Active = false;
        }, NSpringTween.TweenType.Linear, true);
    }

    public void ShowBattleMap(RemoteWorld world, MapInfo map, GAME_MODE mode, bool isReplay)
    {
        battleMap.Object.Active = true;
        battleMap.InitBattleMap(world, GameBattle.selfTeamId, map, mode, isReplay);
    }

    public void UpdateBattleMap() => battleMap.Refresh();

    public void ShowTorpedoes(List<float> bearings) => torpedoUI.RefreshTorpedoWarning(bearings);
    public void ShowPlanes(List<float> bearings) => torpedoUI.RefreshPlaneWarning(bearings);
    public void EndWarnings() { torpedoUI.torpedoWidget.Alpha = 0; }

    /// <summary>Opens the table of scores while the battle runs, or closes it.</summary>
    public void SetScroView(bool show)
    {
        if (show) GameCore.Instance.GetGameBattle()?.ShowResult(false);
        else CloseBoard();
    }

    public void ToEnd() => GameCore.Instance.ToRerOdevi();

    void OpenSettings()
    {
        if (settingBorder.IsAlive()) return;
        pc.hasWindow = true;
        settingBorder = ResourceLoader.CreateAndInitObject(ResourceLoader.UI_PATH + "SettingBorder", root);
        settingBorder?.Get<SettingBorder>()?.Init(ToEnd, CloseSettings);
    }

    public void CloseSettings()
    {
        settingBorder?.Destroy();
        settingBorder = null;
        pc.hasWindow = false;
    }

    public override void procTouchDown(SceneObject n)
    {
        if (n.Name != "ScoreBtn") return;
        if (scoreSprite != null) scoreSprite.SpriteName = "newScro";
        isBoardHeld = Stage.Keyboard.IsHeld(Key.Tab);
        SetScroView(!tempScoreBoard.IsAlive());
    }

    public override void procTouchUp(SceneObject n)
    {
        switch (n.Name)
        {
            case "SettingBtn": OpenSettings(); break;
            case "exit": ToEnd(); break;
            case "ProcGuideCb": ResetTopGuideBorder(); break;
            case "ScoreBtn":
                if (scoreSprite != null) scoreSprite.SpriteName = "newScor_nor";
                if (isBoardHeld) SetScroView(false);
                break;
        }
    }
}
