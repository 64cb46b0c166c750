/*
 * Loads the clan that Id names and offers what the player may do with it. Load blanks the window
 * and sends two requests, one for the clan and one for its members, whose answers may come in
 * either order. Fill writes the labels, then lets ShowHint and ShowKeys judge the player's clan,
 * trophies and job. Joining and leaving both end in ChangeClan, which renews the player's
 * membership before it touches the windows.
 */
using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Flow;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Notes;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;
using Tessarn.Game.Ui.Dialogs;
using Tessarn.Game.Ui.Windows;

namespace Tessarn.Game.Lobby.Clan;

/// <summary>A clan under its flag, with its members, and the way in or out.</summary>
public sealed class ClanWindowView : ClanWindowInterface
{
    public SceneObject shown = null!, hint = null!;
    public ClanFlag badgeIcon = null!;
    public Label nameLabel = null!, tagLabel = null!, locLabel = null!, descLabel = null!, scoreLabel = null!, donationsLabel = null!,
        pubTypeLabel = null!, trophiesReqLabel = null!, afkLabel = null!, memberLabel = null!, hintMsg = null!;
    public EventTrigger clanSettingBtn = null!, leaveClanBtn = null!, joinClanBtn = null!, clanRequestJoinBtn = null!, requestChallengeBtn = null!;
    public MemberRows members = null!;

    protected override void Wake()
    {
        base.Wake();
        BtnBindChangeEvent(clanSettingBtn, () => ClanWindowMag.inst?.OpenWindow(ClanWindowType.Setting, Id));
        BtnBindChangeEvent(requestChallengeBtn, RequestChallenge);
        // This key and the next send the same request, and ShowKeys shows at most one of them. The
        // reply tells whether the player is in or has only asked.
        BtnBindChangeEvent(clanRequestJoinBtn, () => TipTools.Ask("Request Join", "Are you sure to request join this legion", Join));
        BtnBindChangeEvent(joinClanBtn, () => TipTools.Ask("Join", "Are you sure to join this legion", Join));
        BtnBindChangeEvent(leaveClanBtn, () => TipTools.Ask("Leave", "Are you sure to leave your legion", Leave));
    }

    protected override void Load()
    {
        // Hidden until the answer is here, so that the previous clan's data doesn't stand under
        // the new Id.
        shown.Active = hint.Active = false;
        (badgeIcon.Region, memberLabel.Text) = ("", "");
        members.Clear();
        // Keeps the id that was asked for. Id may have changed when an answer comes, or the window
        // may be gone; IsWanted then drops the answer.
        var wanted = Id;
        RerodeviIO.FindClanMsg(clan => { if (IsWanted()) Fill(clan); }, Owner.id, wanted);
        // A missing list counts as an empty one.
        RerodeviIO.ListMemberMsg(list => { if (IsWanted()) members.Fill(list ?? [], Owner.id); }, Owner.id, wanted);

        bool IsWanted() => this.IsAlive() && Id == wanted;
    }

    void Fill(ClanInfo clan)
    {
        shown.Active = true;
        badgeIcon.Region = clan.region;
        nameLabel.Text = TextTool.Instance.Filter(clan.name, out _);
        tagLabel.Text = clan.tag;
        locLabel.SetText(RegionRow.NameOf(clan.region));
        descLabel.Text = clan.description;
        scoreLabel.Text = Digits(clan.score);
        donationsLabel.Text = Digits(clan.donations);
        pubTypeLabel.SetText(ClanInfo.GetPubType(clan.publish));
        trophiesReqLabel.Text = Digits(clan.requirement);
        afkLabel.SetText("{0} Week(s)", clan.afk);
        memberLabel.Text = $"{Digits(clan.members)}/{Digits(Rules.ClanCapacity)}";
        ShowHint(clan);
        ShowKeys(clan);
    }

    /// <summary>Tells a player who looks for a clan why this one is out of reach.</summary>
    void ShowHint(ClanInfo clan)
    {
        var core = GameCore.Instance;
        if (core.HasClan() || !core.ClanIsOpen()) return;
        // The first reason that fits is the one told: a player with 500 trophies, before a locked
        // clan that asks for 800, reads only about the trophies.
        if (Owner.score < clan.requirement) Tell("{0} trophies is required to join the Legion.", clan.requirement);
        else if (clan.publish == ClanDoor.Closed) Tell("The Legion is locked to anyone.");
        else if (GameTime.getTime() < Owner.daily.clanTs) Tell("Can't join a new legion for a while after been kicked");
        else if (clan.members >= Rules.ClanCapacity) Tell("Legion is full");

        void Tell(string text, params object?[] values)
        {
            hint.Active = true;
            hintMsg.SetText(text, values);
        }
    }

    void ShowKeys(ClanInfo clan)
    {
        var core = GameCore.Instance;
        var (isOwn, mayJoin) = (core.HasClan() && clan.id == Owner.clan, !core.HasClan() && core.ClanIsOpen());
        var maySet = JobAdapter.Instance.AllowSetting(Owner.job);
        joinClanBtn.Object.Active = mayJoin && clan.publish == ClanDoor.Open;
        clanRequestJoinBtn.Object.Active = mayJoin && clan.publish == ClanDoor.OnRequest;
        // Neither leaving nor changing the settings is offered while the player is in a team.
        leaveClanBtn.Object.Active = isOwn && !core.HasInTeam();
        clanSettingBtn.Object.Active = isOwn && !core.HasInTeam() && maySet;
        // Without a list of challenges the comparison gives false: the clan counts as not asked
        // yet. The key also needs a clan of one's own that isn't this one, and a job that allows
        // settings.
        var isAsked = clan.challenges?.Contains(Owner.clan) == true;
        requestChallengeBtn.Object.Active = !Owner.deniedChallenge && core.HasClan() && !isOwn && maySet && !isAsked;
    }

    void RequestChallenge()
    {
        hasChanged = true;
        // It is the own clan's score that counts here, not that of the clan on show. Below the
        // limit nothing is sent.
        if (News.Clan.myClanScore < Rules.ChallengeTrophies) ShowLabelWarn("LEGION_CHALLENGE_REQUEST", Rules.ChallengeTrophies);
        else RerodeviIO.RequestChallengeMsg(reply => { if (reply.success) ShowLabelWarn("MAIL_SUCCESS"); }, Owner.id, Id);
    }

    void Join()
    {
        hasChanged = true;
        RerodeviIO.JoinClanMsg(reply =>
        {
            // The clan was asked: it answers later.
            if ((reply.errorCode ?? 0) != 0) ClanWindowMag.inst?.ClearWindow();
            else ChangeClan(reply);
        }, Owner.id, Id);
    }

    void Leave()
    {
        hasChanged = true;
        RerodeviIO.LeaveClanMsg(ChangeClan, Owner.id);
    }

    void ChangeClan(MembershipRes reply)
    {
        // The old clan is left first, so that what the reply writes about the membership comes
        // last and stands. HasClan below therefore speaks of the new state: the greeting shows
        // after joining, not after a leave that ends without a clan.
        GameCore.Instance.LeaveClan();
        Owner.CreateInitPlayer(reply);
        if (ClanWindowMag.inst is not { } windows) return;
        if (GameCore.Instance.HasClan()) ShowLabelWarn("{0} joined the legion", TextTool.Instance.LanguageForUI("You"));
        windows.ClanChanged();
        windows.ClearWindow();
        masterControl.CheckChallengeListRefresh();
    }
}
