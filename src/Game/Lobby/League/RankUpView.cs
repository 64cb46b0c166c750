using Tessarn.Engine.Input;
using Tessarn.Engine.Tweens;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;

namespace Tessarn.Game.Lobby.League;

/// <summary>Another league than the player saw last: the old badge gives way to the new one.</summary>
public sealed class RankUpView : BasePanel
{
    const float Rest = 1, Change = 0.5f;

    public Label labelTitle = null!, labelLeague = null!;
    public LeagueCloth ground = null!, itemGlory = null!;
    /// <summary>The badge in the middle, and the one that comes or goes before it.</summary>
    public LeagueBadge badge = null!, badgeCopy = null!;
    public SeasonPrize prize = null!;
    public SceneObject rays = null!;
    public EventTrigger btnConfirm = null!;
    bool isLegion;

    /// <param name="lastLvl">0 for the first league, or a new season.</param>
    public void Show(int curLvl, int lastLvl, bool legion, Action confirm)
    {
        isLegion = legion;
        ground.Show(curLvl);
        itemGlory.Show(curLvl);
        badgeCopy.Object.Active = false;
        BtnBindChangeEvent(btnConfirm, confirm);
        var hasFallen = lastLvl >= curLvl;
        itemGlory.Object.Active = rays.Active = !hasFallen;
        labelTitle.SetText(lastLvl == 0 ? "Welcome! You have joined a new League!"
            : hasFallen ? "Pity! You must go back to a lower level League now."
            : "Congratulations! You can compete in a higher level League now.");
        ShowLeague(lastLvl == 0 ? curLvl : lastLvl);
        if (lastLvl == 0) badge.Show(curLvl);
        else Run(hasFallen ? ShowRankDownAnimation(curLvl, lastLvl) : ShowRankUpAnimation(curLvl, lastLvl));
    }

    void ShowLeague(int level)
    {
        labelLeague.Text = GetArenaName(level);
        prize.Show(level, isLegion);
    }

    IEnumerator<Wait> ShowRankUpAnimation(int curLvl, int lastLvl)
    {
        badge.Show(lastLvl);
        Lay(badgeCopy, curLvl, scale: 2, alpha: 0);
        yield return Wait.Seconds(Rest);
        AudioTools.Instance.PlayOE("ArenaGetIcon");
        TweenAlpha.Begin(badge.Object, Change, 0, Easing.EaseOut);
        TweenAlpha.Begin(badgeCopy.Object, Change, 1, Easing.BounceIn);
        TweenScale.Begin(badgeCopy.Object, Change, Vector3.One, Easing.BounceIn);
        yield return Wait.Seconds(Change);
        badge.Object.Get<TweenAlpha>()?.Remove();
        Lay(badge, curLvl, scale: 1, alpha: 1);
        badgeCopy.Object.Active = false;
        ShowLeague(curLvl);
    }

    IEnumerator<Wait> ShowRankDownAnimation(int curLvl, int lastLvl)
    {
        const float Grows = 0.2f;
        Lay(badgeCopy, lastLvl, scale: 1, alpha: 1);
        Lay(badge, curLvl, scale: 0.5f, alpha: 1);
        yield return Wait.Seconds(Rest);
        TweenScale.Begin(badge.Object, Grows, Vector3.One, Easing.EaseIn);
        AudioTools.Instance.PlayOE("ArenaGetIcon");
        TweenAlpha.Begin(badgeCopy.Object, Change, 0, Easing.EaseOut);
        TweenScale.Begin(badgeCopy.Object, Change, new(2, 2, 1), Easing.EaseOut);
        yield return Wait.Seconds(Change);
        badgeCopy.Object.Active = false;
        ShowLeague(curLvl);
    }

    static void Lay(LeagueBadge it, int level, float scale, float alpha)
    {
        it.Object.Active = true;
        it.Show(level);
        it.Transform.LocalScale = new(scale, scale, 1);
        it.Object.Get<Widget>()!.Alpha = alpha;
    }
}
