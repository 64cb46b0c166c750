using Tessarn.Engine.Widgets;
using Tessarn.Game.Core;
using Tessarn.Game.Ui;

namespace Tessarn.Game.Battle.Hud;

/// <summary>How the battle's interface makes room for its end.</summary>
partial class BatUISource
{
    /// <summary>Where the mode's panel rests while it tells the final state.</summary>
    const float showFoothBasePos = -540, PanelRest = -72;

    /// <summary>Black over everything, for cuts.</summary>
    public Widget overUI = null!;
    public SceneObject warnings = null!;

    /// <summary>The last frame was played: the picture flashes, and only the mode's panel stays, large in the middle.</summary>
    public void ShowGameOverState()
    {
        overUI.Alpha = 1;
        NSpringAlpha.Begin(overUI.Transform, 1, 0.05f, NSpringTween.TweenType.EaseIn);
        var asp = (float)Stage.Display.Height / Stage.Display.Width;
        NSpringPos.Begin(topModeTrans, 1, new(0, asp > GameConfig.baseAsp ? showFoothBasePos * asp / GameConfig.baseAsp : showFoothBasePos, 0), NSpringTween.TweenType.EaseOut);
        NSpringScale.Begin(topModeTrans, 1, new(2), NSpringTween.TweenType.EaseOut);
        AudioTools.Instance.PlaySE("EndScore");
        foreach (var panel in ModePanels) panel.HideMoving();
        tempScoreBoard?.Destroy();
        foreach (var part in new[] { reBorn.Object, warnings, killPanel.Object, battleMap.Object, TopComp, scoreBtn, killTipGrid.Object, detectedHint, itemChat, itemVC }) if (part != null) part.Active = false;
        pc.SetJoyStickEnable(false);
    }

    /// <summary>The banner comes: nothing of the fight stays.</summary>
    public void DisUI()
    {
        pc.SetJoyStickEnable(false);
        uiPanel.Active = warnings.Active = false;
        tempScoreBoard?.Destroy();
    }

    public void CloseGameOverState()
    {
        topModeTrans.Object.Active = false;
        (topModeTrans.LocalPosition, topModeTrans.LocalScale) = (new(0, PanelRest, 0), Vector3.One);
    }

    public void ShowResult(Session.ResultTable rows, bool isFinal, Lobby.Server.RefreshInfoRes? result, bool isFadeIn)
    {
        tempScoreBoard?.Destroy();
        tempScoreBoard = isFadeIn ? ResourceLoader.CreateAndInitObject("RerodeviPrefab/PopScoreTotal", root) : null;
    }
}
