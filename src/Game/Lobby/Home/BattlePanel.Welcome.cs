/*
 * Tells the player the news as one coroutine, popup after popup. A step opens its popup if its
 * condition holds and then waits in Gone until it is closed; a popup that was not opened counts as
 * closed. After the last one come the gains in the top bar, the arrival of a won chest and, if
 * asked for, the battle record.
 */
using Tessarn.Game.Notes;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;

namespace Tessarn.Game.Lobby.Home;

// What has happened since the last visit, one thing after the other; last the gains of the battle.
public sealed partial class BattlePanel
{
    const int ReviewLeague = 6, ReviewDice = 10;

    IEnumerator<Wait> Welcome()
    {
        var (mc, files) = (masterControl, TessarnFileMgr.Instance);
        var naming = Owner is { arena: 0, level: 2 } && !Owner.CheckGuideFinish(GameConfig.GUIDE_CHANGE_NAME) ? Open("PopChangeName") : null;
        if (naming != null)
        {
            HideItemGuide();
            naming.Show(mc, ShowGuide);
        }
        yield return Gone(naming);

        yield return Gone(Owner.IsTrained && News.Home.isLogin && Owner.systemNotice != null ? Tell("PopLoginTP") : null);
        yield return Gone(Owner.accountBindingWarning ? Tell("PopGC") : null);
        var greets = Owner.IsTrained && News.Home.isLogin;
        var isFestive = Owner.festivalNotice is { } festival && Table.festival.ContainsKey(festival.name.ToLowerInvariant());
        yield return Gone(greets && isFestive ? Tell("PopFestival") : null);

        var levels = Owner.levelTips && !files.LoadHasGuideLevel() ? Tell("PopLevelPrompt") : null;
        // Saved when the popup has really opened, so a failed opening does not use up the hint.
        if (levels != null) files.SaveHasGuideLevel(true);
        yield return Gone(levels);

        var trades = Owner.tradeNotices.Count > 0 ? Tell("PopReceiveTrade") : null;
        yield return Gone(trades);
        var gifts = Owner.donateNotices.Count > 0 ? Tell("PopReceive") : null;
        yield return Gone(gifts);

        // A good moment to ask for a review: a high enough league, score gained in the last
        // battle, and no trade or gift popup just shown.
        var isContent = Owner.arena >= ReviewLeague && News.Bars.scoreChangeByBattle >= 1 && trades == null && gifts == null;
        // Next(10) gives 0 to 9 and 0 alone asks, so one chance in ten. The draw stands last and
        // is made when the other conditions hold.
        var isAsked = isContent && LaunchSettings.Current.ReviewPage.Length > 0 && files.LoadVersionReview() && Stage.Random.Next(ReviewDice) == 0;
        var review = isAsked ? Tell("PopEvaluate") : null;
        if (review != null) files.SaveVersionReview(false);
        yield return Gone(review);

        var days = Owner.IsTrained && News.Home.isLogin && Owner.daily.checkin.active ? Open("PopSign") : null;
        days?.Show(mc, true);
        // Cleared after the last step that reads it; any earlier, and the daily sign-in would not
        // open.
        News.Home.isLogin = false;
        yield return Gone(days);

        mc.topInfo!.PlayWinGoldOrScore();
        mc.topInfo.TellLateReward();
        // An index of -1 means that no won chest is waiting to be shown.
        if (News.Home.GCAnimationIndex != -1) RefreshGetChest(News.Home.GCAnimationIndex);
        if (News.Home.continueShowRecord) ShowBattleRecord();
    }

    BasePanel? Tell(string name)
    {
        var notice = Open(name);
        notice?.Show(masterControl);
        return notice;
    }

    /// <summary>The next thing is told when the player has closed this one.</summary>
    static Wait Gone(BasePanel? notice) => Wait.Until(() => !notice.IsAlive());

    public void ShowBattleRecord()
    {
        // Cleared before the record opens, so that one request opens it once.
        News.Home.continueShowRecord = false;
        masterControl.topInfo!.ShowBattleRecord();
    }
}
