/*
 * Runs the earlier clan chat tab: it joins a ClanFeed to a ChatPanelView and gives the keys their
 * work. Init must come first, as it creates the feed; Shown then loads the first lines and lifts
 * the loading cover. Step takes the waiting clan news, handles the online figure and a kick
 * itself, passes the rest to the feed, and then lets the feed do its own step. TeamMatchTest and
 * ShowPopConfirmWindow are static helpers that use none of the panel's fields.
 */
using Tessarn.Engine.Input;
using Tessarn.Game.Flow;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;
using Tessarn.Game.Ui.Spare;
using Tessarn.Game.Ui.Windows;

namespace Tessarn.Game.Lobby.Chat.Spare;

/// <summary>The chat of the clan's tab as it was before challenges and trades, with a feed of its own.</summary>
public sealed class ClanPanel : BasePanel
{
    public ChatPanelView chatPanelView = null!;
    public Transform wifiIcon = null!;
    public EventTrigger infoBtn = null!, requestBtn = null!, teamMatchBtn = null!, sendBtn = null!, scrollDown = null!;
    ClanFeed? feed;
    /// <summary>
    /// The rank last seen; Step compares it with the owner's to notice a change.
    /// </summary>
    int job;

    public override void Init(MasterControl mc)
    {
        ChatSocket.Instance.AddStateListenner(UpdateWifi);
        UpdateWifi(ChatSocket.Instance.IsOpen());
        job = Owner.job;
        feed = new(Owner) { addAction = chatPanelView.Add, updateAction = chatPanelView.Refresh, removeAction = chatPanelView.Remove, clearAction = chatPanelView.Clear };
        // The actions are joined by now, so this clears the rows in the view as well.
        feed.ClearChatList();
        chatPanelView.masterControl = mc;
        chatPanelView.ResetClan();
        chatPanelView.ShowLoading(true);
        RerodeviIO.FindClanMsg(clan => { if (this.IsAlive()) chatPanelView.UpdateClan(clan); }, Owner.id, Owner.clan);
        BtnBindEvent(infoBtn, static () => ClanWindowMag.inst?.OpenWindow(ClanWindowType.Clan, Owner.clan));
        BtnBindEvent(requestBtn, OpenRequestPanel);
        BtnBindEvent(teamMatchBtn, ShowSelectShip);
        BtnBindEvent(scrollDown, () => chatPanelView.ScrollDwon(false));
        BtnBindEvent(sendBtn, SendChatMsg);
        // Cleared first, so that a second Init doesn't make one submit send twice.
        chatPanelView.chatBtn.onSubmit.Clear();
        chatPanelView.chatBtn.onSubmit.Add(SendChatMsg);
    }

    public override void Show(MasterControl mc) => chatPanelView.ScrollDwon(true);

    /// <summary>The tab has come in.</summary>
    protected override void Shown()
    {
        // Init may have made another feed by the time the reply comes; the comparison keeps a late
        // reply from lifting the new feed's cover too early.
        var loading = feed;
        loading?.Load(() =>
        {
            if (!this.IsAlive() || feed != loading) return;
            chatPanelView.ShowLoading(false);
            chatPanelView.ScrollDwon(true);
        });
    }

    /// <summary>
    /// The socket holds this as a listener, so a call may come when the panel is gone.
    /// </summary>
    void UpdateWifi(bool isOpen) { if (this.IsAlive()) wifiIcon.Object.Active = !isOpen; }

    protected override void Step()
    {
        if (feed == null) return;
        while (SocketStream.Instance.GetAction(SocketActionType.Legion) is { } news)
        {
            if (news.GetCurrentOrder() == PushEvents.ONLINE) chatPanelView.onlineMemNum = news.GetId();
            else if (news.GetCurrentOrder() == PushEvents.LEAGION_JOB && news.GetIndex() < 0)
            {
                // Ends the step at once: the rank check and the feed's own step are passed over.
                KickMySelf();
                return;
            }
            else feed.Follow(news);
        }
        if (job != Owner.job)
        {
            ClanWindowMag.inst?.ClearWindow();
            // Ranks are compared by ClanRank.Height, not by the job numbers themselves.
            ClanWindowMag.inst?.ShowHint(ClanRank.Height(Owner.job) > ClanRank.Height(job) ? "You have been promoted" : "You have been demoted");
            job = Owner.job;
        }
        feed.Step(chatPanelView);
    }

    static void KickMySelf()
    {
        GameCore.Instance.LeaveClan();
        ClanWindowMag.inst?.ShowHint("You have been kicked");
        ClanWindowMag.inst?.ClanChanged();
    }

    void OpenRequestPanel()
    {
        var wait = RerodeviValue.TimeFormatNext(Owner.daily.requestTs, GameConfig.RequestTime);
        // The wait is checked before the arena's limit, so only its hint shows when both apply.
        if (wait.Length > 0) ClanWindowMag.inst?.ShowHint("Next request need wait {0}", wait);
        else if (ShipOutsideDB.shipOutside!.arenaRequest[Owner.arena][1] <= 0) ClanWindowMag.inst?.ShowHint("Max request number is zero");
        else masterControl.Create("PopSelectRequest")?.Get<SelectRequestPop>()!.Show(static (ship, part) => RerodeviIO.ReqeustStuffMsg(static daily => Owner.DailyChanged(daily), Owner.id, ship, part), masterControl);
    }

    /// <summary>Gathers a team, or shows the one that the player is in.</summary>
    void ShowSelectShip()
    {
        // A player in a team is taken to that team's newest line. Anyone else gets the ship
        // choice, but not while the feed awaits team data.
        if (GameCore.Instance.HasInTeam())
            chatPanelView.ScrollToIndex(feed!.chatMsgList.FindLastIndex(static msg => msg is TeamBattleMsg { teamId: var id } && id == Owner.teamId));
        else if (!feed!.TeamBattleLock) masterControl.ShowSelctShipPop(static () => TeamBattle.Create("", static () => { }), true);
    }

    /// <summary>Goes on if the player still has a seat in the team that he thinks he is in.</summary>
    public static void TeamMatchTest(Action ac)
    {
        if (Owner.teamId is not { } team) return;
        if (!Owner.HasLegion()) GameCore.Instance.LeaveTeam(team);
        else RerodeviIO.N_GetTeamMsg(reply =>
        {
            // A missing or failed reply changes nothing: the team is left only when a good reply
            // shows no seat for the player.
            if (reply is not { success: true }) return;
            if (reply.HasInTeam(Owner.id)) ac();
            else GameCore.Instance.LeaveTeam(team);
        }, team);
    }

    public static PopConfirmWindow? ShowPopConfirmWindow(Transform trans) =>
        ResourceLoader.CreateAndInitObject(ResourceLoader.UI_PATH + "PopConfirmWindow", trans)?.Get<PopConfirmWindow>();

    public void SendChatMsg()
    {
        // The field is emptied even if there is nothing to send. The line isn't added here; it
        // shows once the feed has fetched it.
        var text = chatPanelView.GetChatValue();
        chatPanelView.ResetChatValue();
        if (text.Length == 0) return;
        chatPanelView.ScrollDwon(false);
        RerodeviIO.SendChatMsg(Owner.id, text);
    }
}
