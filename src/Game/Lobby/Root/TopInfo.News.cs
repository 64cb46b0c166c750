using Tessarn.Engine.Tweens;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Flow;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Notes;
using Tessarn.Game.Services;
using Tessarn.Game.Ui.Windows;

namespace Tessarn.Game.Lobby.Root;

// Marks, and the banner that tells what the legion does. Three kinds of news share it, one at a time.
public sealed partial class TopInfo
{
    /// <summary>Two fixed places: a banner that is cut off on its way must not end lower each time.</summary>
    static readonly Vector3 bannerAway = Vector3.Zero, bannerShown = new(0, -120, 0);

    public void RefreshEmailMark()
    {
        if (Owner.IsTrained && News.Bars.emailMarkRefresh)
        {
            News.Bars.emailMarkRefresh = false;
            menuEmail.Child<SceneObject>("SpriteMark").Active = Owner.reward is { Count: > 0 } || TessarnFileMgr.Instance.LoadHasEmail();
        }
        if (!News.Mail.hasGiftMail) return;
        News.Mail.hasGiftMail = false;
        // The counter follows by itself. Icons would fly across whatever is open by now.
        RerodeviIO.GetPlayerAccountMsg(static reply => { if (reply.success) Owner.UpdateRechargeInfo(reply); }, Owner.id);
    }

    public void RefreshSetMark()
    {
        if (!News.Bars.setMarkRefresh) return;
        News.Bars.setMarkRefresh = false;
        menuSet.Child<SceneObject>("SpriteMark").Active = !TessarnFileMgr.Instance.LoadHasGuideRudder() && Owner.controlTips;
    }

    public void RefreshArenaMark() => menuArena.Child<SceneObject>("SpriteMark").Active = Owner.CheckArenaRoadHasReward();

    IEnumerator<Wait> ShowDonations()
    {
        for (; ; )
        {
            yield return Wait.Seconds(1);
            if (PushMsgData.Instance.GetDonateRev() is not { } gift || gift.id != Owner.id) continue;
            var words = TextTool.Instance;
            var (ship, part) = (words.Text(ShipName(gift.shipId)), words.Text(ShipPropName(gift.shipId, gift.moduleIdx)));
            var text = words.Text("{0}x {1}'s {2} Received from {3}", gift.donateCount, ship, part, words.Filter(gift.name, out _));
            yield return Wait.Until(Run(ShowBanner(text, () =>
            {
                News.Shop.toRefresh = true;
                if (masterControl.bottomMenu!.CheckIsShop() || masterControl.bottomMenu.CheckIsShip()) masterControl.RefreshNowPanelGemOrGold();
            })));
        }
    }

    IEnumerator<Wait> ShowTeams()
    {
        for (; ; )
        {
            yield return Wait.Seconds(1);
            if (PushMsgData.Instance.GetNewTeamRev() is not { } team || GameCore.Instance.HasInTeam() || team.id == Owner.id) continue;
            var words = TextTool.Instance;
            var text = words.Text("Legion member {0} has launched a team battle. Join in!", words.Filter(team.name, out _));
            yield return Wait.Until(Run(ShowBanner(text)));
        }
    }

    IEnumerator<Wait> ShowClanNews()
    {
        for (; ; )
        {
            yield return Wait.Seconds(1);
            var (kicked, joined) = (PushMsgData.Instance.GetKickRev(), PushMsgData.Instance.GetJoinRev());
            if ((kicked ?? joined) is not { } text) continue;
            var isOpen = masterControl.bottomMenu!.CheckIsLegion();
            if (joined != null && isOpen) masterControl.activeMP.OrNull()?.InitView();
            // The legion's own tab sees to it itself.
            if (kicked != null && !isOpen)
            {
                GameCore.Instance.LeaveClan();
                ClanWindowMag.inst?.ClearWindow();
            }
            yield return Wait.Until(Run(ShowBanner(text)));
        }
    }

    /// <summary>A season's reward that nobody had fetched was paid when the next season ended.</summary>
    public void TellLateReward()
    {
        if (Owner.lateReward <= 0) return;
        Run(ShowBanner(TextTool.Instance.Text("Your last league reward has been paid. Diamonds: {0}", Owner.lateReward)));
        Owner.lateReward = 0;
    }

    IEnumerator<Wait> ShowBanner(string text, Action? whenShown = null)
    {
        while (receiveOnline.Object.Active) yield return Wait.Seconds(1);
        receiveOnline.Object.Active = true;
        receiveOnline.LocalPosition = bannerAway;
        receiveOnline.Child<Label>("LabelDesc").Text = text;
        whenShown?.Invoke();
        TweenPosition.Begin(receiveOnline.Object, 0.3f, bannerShown, Easing.EaseIn);
        yield return Wait.Seconds(3);
        TweenPosition.Begin(receiveOnline.Object, 0.3f, bannerAway, Easing.EaseOut);
        yield return Wait.Seconds(0.5f);
        receiveOnline.Object.Active = false;
    }
}
