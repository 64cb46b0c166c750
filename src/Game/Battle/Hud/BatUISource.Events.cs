using Tessarn.Engine.Tweens;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Battle.Session;
using Tessarn.Game.Flow;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;
using Tessarn.Game.Ui.Tweens;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;

namespace Tessarn.Game.Battle.Hud;

/// <summary>What the interface tells of the battle: who sank whom, talk, hints and dangers.</summary>
partial class BatUISource
{
    const float TipLife = 10, TipFade = 1, ChatPause = 5, HintPause = 2;
    /// <summary>The greatest height of all lines together.</summary>
    public int maxTipSize = 420;

    public Table killTipGrid = null!;
    public QuickChat itemChat = null!;
    public TextInput itemVC = null!;
    public SceneObject detectedHint = null!;
    public NSpringAlpha brokenGalssAlpha = null!;
    string lastHint = "";
    double lastHintTime;

    /// <param name="target">Who was sunk; null for a line of talk.</param>
    public void AddKillTip(string killer, string? target)
    {
        if (ResourceLoader.CreateAndInitObject(ResourceLoader.UI_PATH + "killTip", killTipGrid.Transform)?.Get<UIKillTip>() is not { } line) return;
        line.SetKill(target, killer);
        line.backDrop.Alpha = 1;
        TweenAlpha.Begin(line.backDrop.Object, TipFade, 0, Easing.EaseIn).Delay = TipLife - TipFade;
        After(TipLife, () =>
        {
            if (line.IsAlive()) line.Object.Destroy();
            killTipGrid.Reposition();
        });
        var lines = killTipGrid.Transform.Children.ToList();
        var height = lines.Sum(HeightOf);
        foreach (var oldest in lines)
        {
            if (height <= maxTipSize) break;
            height -= HeightOf(oldest);
            oldest.Object.Destroy();
        }
        killTipGrid.Reposition();

        static float HeightOf(Transform line) => line.Object.Get<UIKillTip>()?.backDrop.Height ?? 0;
    }

    public void ShowSunkBy(string? killer)
    {
        if (killer != null) sunkBy.SetText("Sunk by {0}", killer);
        else sunkBy.Text = "";
    }

    public void ShowCurrentMsg(uint id, string msg)
    {
        if (!this.IsAlive() || msg == "") return;
        if (ReadyGameData.Instance.GetPlayerInfoById(id)?.prepare_info is not { } sender || sender.team != GameBattle.selfTeamId) return;
        AddKillTip($"{GameBattle.GetTeamColor(sender.team)}{Markup.Strip(sender.user_data.nickname)}:[-]  {Said(msg)}", null);
    }

    /// <summary>What somebody has said, for this player to read. Only ready-made lines may carry colours.</summary>
    public static string Said(string text) => TextTool.Instance.LanguageForUI(text) is var known && known != text ? known : Markup.Strip(text);

    void SetItemChat()
    {
        itemChat.Object.Active = Player is { IsTrained: true };
        if (itemChat.Object.Active) itemChat.Init(Player!.clientConfig.syschatBattle, "SYSCHAT_BATTLE_", ShowCurrentMsg, ChatPause);
    }

    void SetItemVC()
    {
        itemVC.Object.Active = Player is { IsTrained: true } player && player.extData.CheckIsVip();
        if (itemVC.Object.Active) GameCore.Instance.SendChatByCustom(itemVC, ShowCurrentMsg);
    }

    public void ShowMsgHint(string msg, bool disableSE)
    {
        if (msg == FontDB.TEAMMATES_SAFE)
        {
            if (Player is not { } player || player.statistic.win > GameConfig.guideRound) return;
            killPanel.ShowMsgHint(msg);
            danger.ShowDark();
        }
        else if (Player is { IsNewcomer: false } && !reloadMask.Active)
        {
            if (!disableSE)
            {
                if (IsToldAlready(msg)) return;
                AudioTools.Instance.PlaySE("TouchWarn");
            }
            killPanel.ShowMsgHint(msg);
        }
    }

    /// <summary>Whoever goes on pressing a button that refuses is told once why.</summary>
    bool IsToldAlready(string msg)
    {
        var isRepeated = msg == lastHint && Clock.Time - lastHintTime < HintPause;
        (lastHint, lastHintTime) = (msg, Clock.Time);
        return isRepeated;
    }

    public void ShowDangerUI(float ang, float hpLerp)
    {
        danger.Show(ang, hpLerp);
        if (hpLerp <= 0.4f) brokenGalssAlpha.Play();
    }

    public void ShowTerrainWarning(float ang) => danger.ShowTerrainArrow(ang);
    public void CloseTerrainWarning() => danger.CloseTerrainArrow();

    public void ShowDetectedHint(bool isShow) => detectedHint.Active = isShow;

    public void ShowKillName(string nick, int rate, int reward)
    {
        AudioTools.Instance.PlaySE("HitImpact");
        killPanel.ShowKill(nick, rate, reward);
    }

    public void ShowEnemyHit(GUN_TYPE weapon, int points) { if (points > 0) killPanel.ShowHit(weapon, points); }

    /// <summary>Shows nothing: the danger's direction and the life bar tell of a hit.</summary>
    public void ShowPlayerHit(int points) { }
    /// <summary>Shows nothing: the first ship that is sunk counts like all others.</summary>
    public void ShowKillAch(string text) { }

    public void ShowPLHit(int planes) => killPanel.ShowPLHit(planes);
    public void ShowAllKIll(string msg) => killPanel.ShowAllKill(msg);
}
