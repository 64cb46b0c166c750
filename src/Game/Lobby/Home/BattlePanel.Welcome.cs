using Tessarn.Game.Notes;
using Tessarn.Game.Services;

namespace Tessarn.Game.Lobby.Home;

// What has happened since the last visit, one thing after the other; last the gains of the battle.
public sealed partial class BattlePanel
{
    const int ReviewLeague = 6, ReviewDice = 10;

    IEnumerator<Wait> Welcome()
    {
        var (mc, files) = (masterControl!, TessarnFileMgr.Instance);
        if (Owner is { arena: 0, level: 2 } && !Owner.CheckGuideFinish(GameConfig.GUIDE_CHANGE_NAME) && Open("PopChangeName") is { } naming)
        {
            News.Home.nameGuide = true;
            HideGuide();
            naming.Show(mc, ShowGuide);
        }
        if (Owner.IsTrained && News.Home.isLogin && Owner.systemNotice != null) Tell("PopLoginTP", ref News.Home.loginTP);
        yield return Wait.Until(static () => !News.Home.nameGuide && !News.Home.loginTP);

        if (Owner.accountBindingWarning) Tell("PopGC", ref News.Home.warnBinding);
        yield return Wait.Until(static () => !News.Home.warnBinding);

        if (Owner.IsTrained && News.Home.isLogin && Owner.festivalNotice is { } festival && Table.festival.ContainsKey(festival.name.ToLowerInvariant())) Tell("PopFestival", ref News.Home.hasFestival);
        yield return Wait.Until(static () => !News.Home.hasFestival);

        if (Owner.levelTips && !files.LoadHasGuideLevel() && Tell("PopLevelPrompt", ref News.Home.hasLevelTips)) files.SaveHasGuideLevel(true);
        yield return Wait.Until(static () => !News.Home.hasLevelTips);

        var hasReceived = Owner.tradeNotices.Count > 0 && Tell("PopReceiveTrade", ref News.Home.recieveTrade);
        yield return Wait.Until(static () => !News.Home.recieveTrade);

        hasReceived |= Owner.donateNotices.Count > 0 && Tell("PopReceive", ref News.Home.recieveDonate);
        yield return Wait.Until(static () => !News.Home.recieveDonate);

        if (!hasReceived && LaunchSettings.Current.ReviewPage.Length > 0 && Owner.arena >= ReviewLeague && News.Bars.scoreChangeByBattle >= 1 && files.LoadVersionReview() && Stage.Random.Next(ReviewDice) == 0 && Tell("PopEvaluate", ref News.Home.review))
            files.SaveVersionReview(false);
        yield return Wait.Until(static () => !News.Home.review);

        if (Owner.IsTrained && News.Home.isLogin && Owner.daily.checkin.active && Open("PopSign") is { } days)
        {
            News.Home.showSign = true;
            days.Show(mc, true);
        }
        News.Home.isLogin = false;
        yield return Wait.Until(static () => !News.Home.showSign);

        mc.topInfo!.PlayWinGoldOrScore();
        mc.topInfo.TellLateReward();
        if (News.Home.GCAnimationIndex != -1) RefreshGetChest(News.Home.GCAnimationIndex);
        if (News.Home.continueShowRecord) ShowBattleRecord();
    }

    /// <summary>Opens a notice and raises the flag that it lowers when it goes.</summary>
    bool Tell(string name, ref bool isOpen)
    {
        if (Open(name) is not { } notice) return false;
        isOpen = true;
        notice.Show(masterControl!);
        return true;
    }

    public void ShowBattleRecord()
    {
        News.Home.continueShowRecord = false;
        masterControl!.topInfo!.ShowBattleRecord();
    }
}
