using Tessarn.Engine.Tweens;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Battle.Hud.Modes;
using Tessarn.Game.Battle.Session;
using Tessarn.Game.Battle.World;
using Tessarn.Game.Flow;
using Tessarn.Game.Services;
using Tessarn.Shared.Sim;

namespace Tessarn.Game.Battle.Hud;

/// <summary>How the battle's interface makes room for its end.</summary>
partial class BatUISource
{
    /// <summary>Where the mode's panel rests while it tells the final state.</summary>
    const float showFoothBasePos = -540, PanelRest = -72;
    /// <summary>In seconds, how long the picture takes to go black, and to come back.</summary>
    const float CutTime = 0.5f;

    /// <summary>Black over everything, for cuts.</summary>
    public Widget overUI = null!;
    public SceneObject warnings = null!;
    public GameOverSocreBoard scoreBoard = null!;
    public GameOverStage overStage = null!;
    SceneObject? replayToolbar;

    /// <summary>The last frame was played: the picture flashes, and only the mode's panel stays, large in the middle.</summary>
    public void ShowGameOverState()
    {
        CloseSettings();
        overUI.Alpha = 1;
        TweenAlpha.Begin(overUI.Object, 1, 0.05f, Easing.EaseIn);
        TweenPosition.Begin(topModeTrans.Object, 1, new(0, showFoothBasePos * CameraFllow.AspectFactor, 0), Easing.EaseOut);
        TweenScale.Begin(topModeTrans.Object, 1, new(2), Easing.EaseOut);
        AudioTools.Instance.PlaySE("EndScore");
        foreach (var panel in topModeTrans.Object.AllBelow<ModePanel>()) panel.HideMoving();
        DisUI();
    }

    /// <summary>Nothing of the fight stays.</summary>
    public void DisUI()
    {
        pc.SetJoyStickEnable(false);
        uiPanel.Active = warnings.Active = guideTop.Object.Active = false;
        CloseBoard();
    }

    public void CloseGameOverState()
    {
        topModeTrans.Object.Active = false;
        (topModeTrans.LocalPosition, topModeTrans.LocalScale) = (new(0, PanelRest, 0), Vector3.One);
    }

    public void ShowGameOverUI(int self, int enemy) => scoreBoard.SetGameOver(self, enemy);

    public void CloseGameOverUI()
    {
        scoreBoard.CloseGameOver();
        TweenAlpha.Begin(overUI.Object, CutTime, 1, Easing.EaseIn);
    }

    public void StartGameOverStage(List<PhysicsShipObj> winners, ResultData? mvp, Action cut, Action end) => After(CutTime, () =>
    {
        cut();
        TweenAlpha.Begin(overUI.Object, CutTime, 0, Easing.EaseIn);
        overStage.StartGameOverStage(winners, mvp, end);
    });

    /// <summary>The popup tells what the player had not before, so the result is applied after it.</summary>
    public void ShowReward(RefreshInfoRes result, Action closed)
    {
        var core = GameCore.Instance;
        var spoils = core.SpoilsOf(result);
        var popup = ResourceLoader.CreateAndInitObject("RerodeviPrefab/PopReward", root)?.Get<RewardPop>();
        if (popup != null) popup.Show(result, spoils, closed);
        core.RefreshBattleResultData(result);
        if (popup == null) closed();
    }

    public void ShowResult(ResultTable rows, bool isFinal, RefreshInfoRes? result)
    {
        CloseBoard();
        if (Board() is not { } board) return;
        if (isFinal) board.Show(rows, result is { success: true, empty: false });
        else
        {
            tempScoreBoard = board.Object;
            board.FadeIn(rows, CloseBoard);
        }
    }

    void CloseBoard()
    {
        tempScoreBoard.OrNull()?.Destroy();
        tempScoreBoard = null;
    }

    public void ShowReplayResult(ResultTable rows)
    {
        replayToolbar?.Destroy();
        Board()?.ShowOnReplay(rows);
    }

    static ScoreTotalPop? Board() => ResourceLoader.CreateAndInitObject("RerodeviPrefab/PopScoreTotal", root)?.Get<ScoreTotalPop>();

    public void ShowReplayToolbar(GameReplay replay)
    {
        replayToolbar = ResourceLoader.CreateAndInitObject("RerodeviPrefab/ItemReplayToolbar", root);
        replayToolbar?.Get<ReplayToolbarModules>()?.Show(replay);
    }
}
