/*
 * Shows a gathering team from one TeamBattleMsg, which it shares with the code that raises the
 * message's flags. N_FixedUpdate looks at these flags in each step, redraws, plays sounds and
 * lowers them again. Answers to joining and leaving come back through UpdateBox, which copies the
 * team's data into the message and seats the members. When the team is gone or has started, the
 * box doesn't remove itself but marks the message with destory.
 */
using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Flow;
using Tessarn.Game.Services;
using Tessarn.Game.Ui.Dialogs;
using Tessarn.Game.Ui.Windows;

namespace Tessarn.Game.Lobby.Chat;

/// <summary>A team that gathers for a battle: who sits in it, how long it waits, and the keys to join, leave or begin.</summary>
public sealed class N_TeamBattleBox : N_BaseBox
{
    public List<N_TeamBattlePlayer> slots = [];
    public Label titleLabel = null!, timeRemainLabel = null!, localLabel = null!, battleHint = null!, freeHint = null!;
    public EventTrigger battleBtn = null!, joinBtn = null!, leaveBtn = null!, switchBtn = null!;
    public Sprite spriteTeamArena = null!, startBattleBg = null!;
    public Transform countDown = null!;
    public Layout gridBtn = null!, grids = null!;
    TeamBattleMsg tbmsg = null!;
    /// <summary>
    /// What is drawn now; N_FixedUpdate compares it with the message's isBattle and calls
    /// ShowBattle only on a change.
    /// </summary>
    bool isFighting;

    public override void Init(BaseMsg msg, Action? remove)
    {
        base.Init(msg, remove);
        tbmsg = (TeamBattleMsg)msg;
        titleLabel.SetText("Team Battle");
        spriteTeamArena.SpriteName = "top_arena_" + Digits(tbmsg.GetLeaderArena());
        localLabel.SetText(tbmsg.matchRegion == GameConfig.MATCH_LOCAL ? "Local" : "Global");
        UpdateBox(tbmsg);
        // The id is read when the slot is pressed, not when it is bound, because whoever sits
        // there changes. A free seat opens nothing.
        foreach (var slot in slots) OnClick(slot, () => { if (slot.id.Length > 0) ClanWindowMag.inst?.OpenWindow(ClanWindowType.Player, slot.id); });
        BtnBindChangeEvent(joinBtn, SelectJoinTeam);
        BtnBindChangeEvent(leaveBtn, LeaveTeam);
        BtnBindChangeEvent(battleBtn, BattleReady);
        BtnBindChangeEvent(switchBtn, new Color(0.5f, 0.5f, 0.5f), null);
        switchBtn.onPress.Add(ExplainRegion);
        // Only a sign that the league doesn't fit. The check is made again in SelectJoinTeam,
        // which tells the player what is needed.
        joinBtn.Object.Get<Sprite>()!.Grey = !CheckCanJoinByArenaGap();
    }

    /// <summary>Everybody sits in a place of his own, and keeps it.</summary>
    void UpdateBox(TeamBattleMsg team)
    {
        // The argument may be tbmsg itself or the team from an answer; copying lets HasInTeam and
        // the leader's id speak of the new data. Without data the seats are left as they were.
        tbmsg.teamData = team.teamData;
        if (team.teamData == null)
        {
            tbmsg.destory = true;
            return;
        }
        for (var seat = 0; seat < slots.Count; seat++)
        {
            // The seat comes from the member's idx and not from the order in the data. With
            // members at 0 and 2, seat 1 is cleared and nobody moves up. If no one matches, the
            // default pair has a null member.
            var (id, member) = team.teamData.FirstOrDefault(one => one.Value.idx == seat);
            if (member == null) slots[seat].Clear();
            else slots[seat].SetTeamPlayer(member, id);
        }
        // After the loop, since it looks for a free seat in the slots just filled.
        ShowFreeSeats();
        UpdateBtns();
    }

    void ShowFreeSeats() => freeHint.Object.Active = !isFighting && CheckInTeam("");

    /// <summary>
    /// An outsider sees only the key to join, a member the one to leave, and the leader also the
    /// one to begin.
    /// </summary>
    void UpdateBtns()
    {
        var isIn = tbmsg.HasInTeam(Owner.id);
        leaveBtn.Object.Active = isIn;
        battleBtn.Object.Active = isIn && IsLeader();
        joinBtn.Object.Active = !isIn;
        gridBtn.Reposition();
    }

    public bool IsLeader() => Owner.id == tbmsg.GetRealTeamId();
    /// <summary>
    /// Looks at the seats as drawn, not at the message. The chat finds the player's own team box
    /// this way, so it depends on UpdateBox having run.
    /// </summary>
    public bool CheckInTeam(string id) => slots.Exists(slot => slot.id == id);
    /// <summary>
    /// A player in another team can't join, nor can anybody once the battle runs or when no seat is
    /// free.
    /// </summary>
    public bool AllowJoin() => !GameCore.Instance.HasInTeam() && !tbmsg.isBattle && CheckInTeam("");
    public bool CheckCanJoinByArenaGap() => Rules.FitLeagues(tbmsg.GetLeaderArena(), Owner.arena);

    public override void N_FixedUpdate()
    {
        if (tbmsg.needUpdate) UpdateBox(tbmsg);
        var isIn = tbmsg.HasInTeam(Owner.id);
        if (isIn && tbmsg.hasPlayerJoin) AudioTools.Instance.PlayOE("TeamJoin");
        if (isIn && tbmsg.hasPlayerLeave) AudioTools.Instance.PlayOE("TeamLeave");
        // Lowered after use, so that each sound is played once per change. Only those in the team
        // hear them, but the flags are lowered for others too.
        tbmsg.needUpdate = tbmsg.hasPlayerJoin = tbmsg.hasPlayerLeave = false;
        if (tbmsg.isBattle != isFighting) ShowBattle(tbmsg.isBattle);
        if (!isFighting) timeRemainLabel.Text = RerodeviValue.Until(tbmsg.ts + GameConfig.TeamBattleTime);
        BtnEnable(joinBtn, AllowJoin());
    }

    /// <summary>Once the team has sailed only those who are in it still show.</summary>
    void ShowBattle(bool isOn)
    {
        // Set before ShowFreeSeats below, which reads it to hide the hint during the battle.
        isFighting = isOn;
        battleHint.SetText(isOn ? "Battle in progress" : "");
        startBattleBg.Object.Active = isOn;
        foreach (var part in (Component[])[gridBtn, switchBtn, countDown.Object.Get<Widget>()!, spriteTeamArena, titleLabel])
            part.Object.Active = !isOn;
        foreach (var slot in slots) slot.Object.Active = !isOn || slot.id.Length > 0;
        ShowFreeSeats();
        // Last, when it is settled which slots still show, so that the grid lays out only after
        // they have changed.
        grids.Reposition();
    }

    void ExplainRegion()
    {
        var first = TextTool.Instance.LanguageForUI("GLOBAL_MATCH_TIPS_0");
        var second = TextTool.Instance.LanguageForUI("GLOBAL_MATCH_TIPS_1");
        // A local team gets the second text alone, any other team both, one under the other.
        ShowLabelWarn(tbmsg.matchRegion == GameConfig.MATCH_LOCAL ? second : first + "\n" + second);
    }

    void SelectJoinTeam()
    {
        // The cheap refusals come first: a player held by a room or in the wrong league never gets
        // to choose a ship.
        if (IsHeldByRoom()) return;
        if (!CheckCanJoinByArenaGap())
            ShowLabelWarn("Your league level does not match team's requirements, you need {0}",
                TeamBattle.GetArenaDescByJoinTeam(tbmsg.GetLeaderArena()));
        else masterControl.ShowSelctShipPop(() => ConfirmJoinTeam(""), false);
    }

    public void ConfirmJoinTeam(string pwd) => TeamBattle.Join(tbmsg, pwd, UpdateBox);

    void LeaveTeam()
    {
        // The leader's leaving dissolves the team for everybody, so only the leader is asked
        // first.
        if (!IsLeader()) ConfirmLeaveTeam();
        else TipTools.Ask("Leave", "Are you sure you want to team the dissolution?", ConfirmLeaveTeam);
    }

    void ConfirmLeaveTeam() => TeamBattle.Leave(tbmsg, UpdateBox);

    /// <summary>Leaves without a question, and does something then.</summary>
    public void AutoLeaveTeam(Action left) => TeamBattle.Leave(tbmsg, team =>
    {
        // The box is brought up to date before the caller's action runs, so that this finds the
        // new team data in the message.
        UpdateBox(team);
        left();
    });

    void BattleReady()
    {
        // Both keys are off while the start is under way, so that nobody leaves or begins twice
        // meanwhile. A failed start gives them back; a successful one marks the message and sets
        // its time to 0.
        SetBtns(false);
        TeamBattle.Start(tbmsg, isStarted =>
        {
            if (isStarted) (tbmsg.destory, tbmsg.ts) = (true, 0);
            else SetBtns(true);
        });

        void SetBtns(bool areEnabled) { foreach (var btn in (EventTrigger[])[leaveBtn, battleBtn]) BtnEnable(btn, areEnabled); }
    }
}

/// <summary>A place in a team.</summary>
public sealed class N_TeamBattlePlayer : Component
{
    public Transform shipPanel = null!, emptyIcon = null!;
    public Sprite emptyDrop = null!, flagIcon = null!;
    public Label nameLabel = null!;
    /// <summary>Who sits here; empty for nobody.</summary>
    public string id = "";

    public void SetTeamPlayer(TeamPlayerMsg tpm, string id)
    {
        Sit(id);
        nameLabel.Text = TextTool.Instance.Filter(tpm.name, out _);
        flagIcon.SpriteName = tpm.region ?? "";
    }

    public void Clear() => Sit("");

    /// <summary>
    /// The one place where id changes, so the id and what the seat shows can't drift apart. The
    /// player's own seat gets a different backdrop.
    /// </summary>
    void Sit(string id)
    {
        this.id = id;
        (shipPanel.Object.Active, emptyIcon.Object.Active) = (id.Length > 0, id.Length == 0);
        emptyDrop.SpriteName = GameCore.Instance.IsSelfId(id) ? "legion_host_bg" : "legion_name_bg";
    }
}
