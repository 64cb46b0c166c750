using Tessarn.Engine.Tweens;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Services;
using Tessarn.Game.Ui.Dialogs;
using Tessarn.Game.Ui.Popups;

namespace Tessarn.Game.Lobby.Match;

/// <summary>
/// Two bows close in on each other while the lobby looks for a battle.
/// It leads to the battle by itself, or says that there is none.
/// </summary>
public sealed class MatchPop : BasePop
{
    const float AsideBy = 1500, TipTime = 10;

    public Sprite spriteAlly = null!, spriteEnemy = null!, spriteMB = null!, spriteMA = null!, spriteTip = null!;
    public SceneObject spriteMatch = null!;
    public Label labelName = null!, labelAction = null!, labelTip = null!;

    /// <summary>A search can't be called off.</summary>
    protected override void Back() { }

    public override void Show(MasterControl masterControl)
    {
        SetMasterControl(masterControl, OverTab);
        (labelName.Text, labelAction.Text) = ("", "");
        spriteMA.Object.Active = spriteMatch.Active = false;
        new MatchGame(masterControl.player!.id, MatchResult).StartMatch();
        Run(PlayBeginAnimation());
        Run(ChangeTipsByTime());
    }

    /// <summary>The look-out searches the horizon.</summary>
    protected override void Step() => spriteMatch.Transform.LocalEulerAngles = new(0, 0, (float)(Clock.Time % 4 * -90));

    IEnumerator<Wait> PlayBeginAnimation()
    {
        spriteMB.Transform.LocalScale = Vector3.Zero;
        SlideIn(spriteAlly, -AsideBy);
        SlideIn(spriteEnemy, AsideBy);
        yield return Wait.Seconds(0.3f);
        TweenScale.Begin(spriteMB.Object, 0.3f, Vector3.One, Easing.EaseIn);
        yield return Wait.Seconds(0.2f);
        spriteMA.Object.Active = true;
        TweenAlpha.Begin(spriteMA.Object, 1, 0);
        AudioTools.Instance.PlaySE("MatchBattle");
        yield return Wait.Seconds(0.4f);
        spriteMatch.Active = true;
        labelName.SetText("Searching for opponent");
        labelName.Object.GetAbove<Table>()?.Reposition();
        yield return Wait.Seconds(0.6f);
        spriteMA.Object.Active = false;
        for (var dots = 1; ; dots = (dots + 1) % 4)
        {
            labelAction.Text = new('.', dots);
            yield return Wait.Seconds(0.6f);
        }

        static void SlideIn(Sprite banner, float from)
        {
            var rest = banner.Transform.LocalPosition;
            banner.Transform.LocalPosition = rest + new Vector3(from, 0, 0);
            TweenPosition.Begin(banner.Object, 0.5f, rest, Easing.EaseIn);
        }
    }

    IEnumerator<Wait> ChangeTipsByTime()
    {
        spriteTip.Object.Active = false;
        yield return Wait.Seconds(0.5f);
        if (ShipOutsideDB.shipOutside?.promptInfo is not { Count: > 0 } tips) yield break;
        spriteTip.Object.Active = true;
        for (; ; )
        {
            labelTip.SetText("Tips:{0}", TextTool.Instance.LanguageForUI(tips[Stage.Random.Next(tips.Count)]));
            yield return Wait.Seconds(TipTime);
        }
    }

    public void MatchResult(string res, int remain)
    {
        if (res != MatchGame.MatchResult_End) return;
        // A closed service has been told of already.
        if (TipTools.HasDailog()) DestroySelf();
        else TipTools.Tell(FontDB.WARNING_TITLE, FontDB.BAT_SERVER_FULL, DestroySelf);
    }

    public void DestroySelf() { if (Object.IsAlive()) Object.Destroy(); }
}
