using Tessarn.Game.Flow;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Notes;
using Tessarn.Game.Services;

namespace Tessarn.Game.Lobby.Root;

// What the lobby looks after once a second. A quiet lobby asks the server for nothing.
public sealed partial class MasterControl
{
    /// <summary>When something that is due is asked for again, should no answer come or the server's clock not be there yet.</summary>
    static long Later => GameTime.getTime() + 10;

    /// <summary>It is asked already, or the servers have closed it.</summary>
    static bool Rests(string order) => HttpConnection.Instance.IsOnItsWay(order) || HttpConnection.Instance.IsClosed(order);

    IEnumerator<Wait> ShowPanelCountDown()
    {
        for (; ; )
        {
            activeMP.OrNull()?.ShowCountDown();
            RefreshShopData();
            RefreshVipData();
            RefreshPassData();
            RefreshLeagueMark();
            RefreshBottomMenuTip();
            topInfo!.RefreshEmailMark();
            topInfo.RefreshSetMark();
            topInfo.RefreshArenaMark();
            CheckRoomPolling();
            CheckRoomDiss();
            yield return Wait.Seconds(1);
        }
    }

    void RefreshShopData()
    {
        if (player!.arena <= 0 || Rests(GameOrders.RefreshShop) || !player.daily.CheckIsRefresh()) return;
        player.daily.refreshTs = Later;
        RerodeviIO.RefreshShopMsg(static reply =>
        {
            if (!reply.success) return;
            var owner = GameCore.Instance.pd!;
            owner.UpdateShopInfo(reply);
            owner.daily.refreshTs = Math.Max(owner.daily.refreshTs, Later);
            News.Shop.isRefresh = News.Tasks.signRefresh = true;
        }, player.id);
    }

    void RefreshVipData()
    {
        if (player!.arena <= 0 || Rests(GameOrders.RefreshVipReward) || !player.extData.CheckVipIsRefresh()) return;
        player.extData.vip!.next_ts = Later;
        RerodeviIO.RefreshVipRewardMsg(static reply =>
        {
            if (!reply.success) return;
            var owner = GameCore.Instance.pd!;
            owner.UpdateVipInfo(reply);
            if (owner.extData.vip is { } vip) vip.next_ts = Math.Max(vip.next_ts, Later);
        }, player.id);
    }

    void RefreshPassData()
    {
        if (player!.arena <= 0 || Rests(GameOrders.GetPassInfo) || !player.passport.CheckPassIsRefresh()) return;
        player.passport.next_ts = Later;
        RerodeviIO.RefreshPassInfoMsg(static reply =>
        {
            if (!reply.success) return;
            var owner = GameCore.Instance.pd!;
            owner.UpdatePassInfo(reply);
            owner.passport.next_ts = Math.Max(owner.passport.next_ts, Later);
        }, player.id);
    }

    void RefreshBottomMenuTip()
    {
        if (!bottomMenu!.CheckIsShip()) News.Ships.propHasChange = false;
        // The day's free pack and recruit fall due by the clock alone.
        bottomMenu.RefreshTip(SHIP_PANEL);
        bottomMenu.RefreshTip(SHOP_PANEL);
        if (player!.HasLegion()) bottomMenu.RefreshTip(LEGION_PANEL);
        else bottomMenu.HideTip(LEGION_PANEL);
        if (News.Hall.leagueMarkHasRefresh && !bottomMenu.CheckIsHall())
        {
            News.Hall.leagueMarkHasRefresh = false;
            bottomMenu.RefreshTip(HALL_PANEL);
        }
    }

    // Leagues and challenges

    void RefreshLeagueMark()
    {
        if (player!.arena <= 0) return;
        var now = GameTime.getTime();
        if (News.League.my_end_time > 0 && News.League.my_end_time < now)
        {
            News.League.my_end_time = 0;
            UpdateMyLeagueData();
        }
        if (News.League.legion_end_time > 0 && News.League.legion_end_time < now)
        {
            News.League.legion_end_time = 0;
            UpdateLegionLeagueData();
        }
        if (!News.Hall.hasJoinOrLeaveLegion || bottomMenu!.CheckIsHall()) return;
        News.Hall.hasJoinOrLeaveLegion = false;
        UpdateLegionLeagueData();
    }

    /// <summary>Something about the captains' league, or the legions', that the player has not looked at yet.</summary>
    public bool HasLeagueNews(bool isLegion) =>
        isLegion ? player!.HasLegion() && TessarnFileMgr.Instance.LoadLegionLeagueRefresh() : TessarnFileMgr.Instance.LoadMyLeagueRefresh();

    public void UpdateMyLeagueData() => RerodeviIO.GetLeagueData(reply =>
    {
        if (!reply.success) return;
        var files = TessarnFileMgr.Instance;
        var hasNews = HasNews(reply, files.LoadLeagueLv());
        News.League.my_end_time = reply.ResultTime();
        if (reply.leagueChest > 0) GameCore.Instance.pd!.UpdateLeagueDataInfo(reply);
        files.SaveMyLeagueRefresh(hasNews);
        if (reply.leagueChest > 0 && this.IsAlive()) topInfo?.RefreshArenaByLeague(reply.score, reply.arena);
    }, player!.id);

    public void UpdateLegionLeagueData()
    {
        var files = TessarnFileMgr.Instance;
        if (!player!.HasLegion())
        {
            files.SaveLegionLeagueRefresh(false);
            return;
        }
        RerodeviIO.GetClanLeagueData(reply =>
        {
            if (!reply.success) return;
            files.SaveLegionLeagueRefresh(HasNews(reply, files.LoadClanLeagueLv()));
            News.League.legion_end_time = reply.ResultTime();
        }, player.id);
    }

    /// <summary>A reward waits, or the league is another one than when it was looked at last.</summary>
    static bool HasNews(LeagueBoard board, int seenLevel) => board.leagueChest > 0 || board.llvl > 0 && board.llvl != seenLevel;

    public void CheckChallengeListRefresh()
    {
        var files = TessarnFileMgr.Instance;
        if (!player!.HasLegion() || player.deniedChallenge)
        {
            files.SaveChallengListInfo([]);
            files.SaveChallengListRefresh(false);
            News.Challenge.challengeListRefresh = false;
            return;
        }
        RerodeviIO.ListChallengesMsg(reply =>
        {
            if (!reply.success) return;
            var clans = (reply.clans ?? []).ConvertAll(static clan => clan.id);
            if (!clans.ToHashSet().SetEquals(files.LoadChallengListInfo()))
            {
                files.SaveChallengListRefresh(true);
                files.SaveChallengListInfo(clans);
            }
            News.Challenge.challengeListRefresh = files.LoadChallengListRefresh();
        }, player.id);
    }
}
