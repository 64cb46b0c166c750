/*
 * Lists the clans open to a challenge and lets the player open a room against one or strike one
 * off the list. Show clears the news mark, prepares the table and requests the clans. Each row
 * then leads to Challenge, which creates the room and closes the popup, or by way of a
 * confirmation to Remove. The list in challengeLegions and the rows of the table must keep the
 * same order, because Remove uses one index for both.
 */
using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Notes;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;
using Tessarn.Game.Ui.Drag;
using Tessarn.Game.Ui.Popups;

namespace Tessarn.Game.Lobby.Challenges;

/// <summary>The clans that have agreed to be challenged. Against each of them a room can be opened, as often as one likes.</summary>
public sealed class SelectChallengePop : BasePop
{
    const int RowHeight = 140;

    public EventTrigger btnDisable = null!, btnClose = null!;
    public Label labelTitle = null!, labelPrompt = null!;
    public EntryList wrapChallengeLegion = null!;
    public SceneObject itemEmpty = null!;
    public List<ClanInfo> challengeLegions = [];
    /// <summary>
    /// Runs only after a successful creation. Closing the popup without one does not call it.
    /// </summary>
    Action? createRoomCallback;

    /// <param name="closed">Runs once a room was opened.</param>
    public override void Show(MasterControl mc, Action? closed)
    {
        SetMasterControl(mc, OverTab);
        createRoomCallback = closed;
        // Lowered here in memory, where ChallengeModule.Step reads it for its mark, and on the
        // next line in the saved settings.
        News.Challenge.challengeListRefresh = false;
        TessarnFileMgr.Instance.SaveChallengListRefresh(false);
        labelTitle.SetText("CHALLENGE_LIST");
        labelPrompt.SetText("CHALLENGE_LIST_EMPTY");
        BindWaysOut(btnClose, btnDisable);
        wrapChallengeLegion.Show<ClanInfo>("RerodeviPrefab/ItemChallengeLegion", RowHeight, ShowLegion);
        itemEmpty.Active = false;
        PopAnimation();
        RerodeviIO.ListChallengesMsg(reply =>
        {
            // After a refusal the hint stays hidden too, since an unanswered list is not known to
            // be empty.
            if (!reply.success || !this.IsAlive()) return;
            challengeLegions = reply.clans ?? [];
            wrapChallengeLegion.Fill(challengeLegions);
            Keep();
        }, Owner.id);
    }

    /// <summary>What is listed now is no news any more.</summary>
    void Keep()
    {
        // Also runs after a removal, so the saved ids match what is still listed.
        TessarnFileMgr.Instance.SaveChallengListInfo(challengeLegions.ConvertAll(static legion => legion.id));
        itemEmpty.Active = challengeLegions.Count == 0;
    }

    void ShowLegion(Transform row, ClanInfo legion)
    {
        row.Child<ClanFlag>("SpriteRegion").Region = legion.region;
        row.Child<Label>("LabelClan").Text = TextTool.Instance.Filter(legion.name, out _);
        BtnBindChangeEvent(row.Child<EventTrigger>("BtnDelete"), () => AskToRemove(legion));
        BtnBindChangeEvent(row.Child<EventTrigger>("BtnChallenge"), () => Challenge(legion));
    }

    void AskToRemove(ClanInfo legion)
    {
        // Checked at the press, before any question is asked.
        if (!JobAdapter.Instance.AllowSetting(Owner.job)) ShowLabelWarn("No permission");
        else
        {
            var question = TextTool.Instance.Text("CHALLENGE_REMOVE_TIPS", TextTool.Instance.Filter(legion.name, out _));
            AskToConfirm("MAIL_DELETE", question, () => Remove(legion));
        }
    }

    void Remove(ClanInfo legion) => RerodeviIO.RemoveChallengeMsg(reply =>
    {
        if (!this.IsAlive()) return;
        // A refused removal closes the popup with its list.
        if (!reply.success)
        {
            Object.Destroy();
            return;
        }
        // The index is looked up when the reply arrives, because other removals may have moved the
        // row. With A, B, C and both A and C being removed, C is at 2 when pressed but at 1 once A
        // is gone. A clan already removed gives -1 and is ignored.
        var place = challengeLegions.IndexOf(legion);
        if (place < 0) return;
        challengeLegions.RemoveAt(place);
        wrapChallengeLegion.Remove(place, 1);
        Keep();
    }, Owner.id, legion.id);

    void Challenge(ClanInfo legion) => RerodeviIO.CreateChallengeRoomMsg(reply =>
    {
        if (reply.success)
        {
            (Owner.roomId, Owner.teamMode) = (reply.roomId, reply.teamMode);
            // Owner must hold the new room first, as the callback goes straight into it. It runs
            // even if this popup was closed while waiting.
            createRoomCallback?.Invoke();
        }
        // Closes after a refusal as well.
        if (this.IsAlive()) Object.Destroy();
    }, Owner.id, legion.id);
}
