/*
 * Turns clan messages into a scrolling list of boxes and keeps the rest of the earlier chat panel
 * up to date. MessageRows picks a prefab for a message, measures a trial box to place the row, and
 * later builds and dresses the box that is shown. ChatPanelView adds the scroll hint, the clan's
 * header, the text field and the wait on the request key. Changes come in by row index, so the
 * rows must keep the order and number of the lines in ClanFeed.
 */
using System.Globalization;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Flow;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;
using Tessarn.Game.Ui.Drag;

namespace Tessarn.Game.Lobby.Chat.Spare;

/// <summary>Lines of the clan's stream, with boxes for those in view alone.</summary>
public abstract class MessageRows : RowList<msgbaseop, msgbase, BaseMsg>
{
    public MasterControl? masterControl;

    protected override string? KindOf(msgbaseop row) => KindOf(row.baseMsg);

    /// <summary>
    /// The first match wins. A message that fits no arm, such as a RequestMsg of kind Trade or an
    /// AskLegionMsg with a status other than the three named, gives null and so a row of height 0.
    /// </summary>
    protected virtual string? KindOf(BaseMsg msg) => msg switch
    {
        ChatMsg => "N_ChatBox",
        SysMsg { Kind: >= BaseMsgType.Join and <= BaseMsgType.Demote } => "N_SysBox",
        RequestMsg { Kind: BaseMsgType.Request } => "N_RequestBox",
        AskLegionMsg { Kind: BaseMsgType.AskClan, status: (int)AskChallengeStatus.create } => "N_AskBox",
        AskLegionMsg { Kind: BaseMsgType.AskClan, status: (int)AskChallengeStatus.accept or (int)AskChallengeStatus.reject } => "N_AskConfirm",
        TeamBattleMsg { status: (int)TeamBattleStatus.CREATE } => "N_TeamBattleBox",
        BattleResultMsg => "N_Battleresbox",
        _ => null,
    };

    /// <summary>A line without a box has a row all the same: rows count like the lines.</summary>
    protected override msgbaseop GenerateBox(BaseMsg msg)
    {
        if (KindOf(msg) is not { } kind) return new(msg, Place(0), 0);
        // The height is read from a filled box, so one is made just for measuring and then
        // destroyed; the cast drops any fraction.
        var measure = MakeFace(kind, target!);
        measure.Init(msg, null);
        var height = (int)measure.GetBoxHeight();
        measure.Object.Destroy();
        return new(msg, Place(height), height);
    }

    N_BaseBox MakeFace(string kind, Transform under)
    {
        var made = ResourceLoader.CreateAndInitObject("RerodeviPrefab/" + kind, under)!;
        foreach (var collider in made.AllBelow<BoxCollider>()) collider.Object.GetOrAdd<NDragView>().yPanel = this;
        var face = made.Get<N_BaseBox>()!;
        face.SetMasterControl(masterControl);
        return face;
    }

    /// <summary>
    /// The last arm serves N_Battleresbox but takes any unknown kind too, so a kind added to KindOf
    /// needs its own arm here.
    /// </summary>
    protected override msgbase MakeBox(string kind) => (msgbase)new SceneObject(kind, target).Add(kind switch
    {
        "N_ChatBox" => new ChatBox(),
        "N_SysBox" => new SysBox(),
        "N_RequestBox" => new RequestBox(),
        "N_AskBox" => new AskBox(),
        "N_AskConfirm" => new AskConfirmBox(),
        "N_TeamBattleBox" => new TeamBattleBox(),
        _ => new battleresbox(),
    });

    protected override void Dress(msgbase box, msgbaseop row)
    {
        box.SetParent(row);
        // KindOf must give a kind here: a row of height 0 has no face to make.
        box.Face = MakeFace(KindOf(row)!, box.Transform);
        box.SetBox(row.baseMsg);
        row.SetPos(row.position);
        row.ResetMsgUpdate();
        row.UpdateMsg();
    }
}

/// <summary>The earlier chat: a row for each line of its feed, the clan's name and figures, and the field to write in.</summary>
public sealed class ChatPanelView : MessageRows
{
    public Transform loadingbar = null!, downPanel = null!;
    public ClanFlag clanIcon = null!;
    public Label clanName = null!, clanScore = null!, clanOnline = null!, scrollDownHint = null!;
    public WaitKey requestBtn = null!;
    public TextInput chatBtn = null!;
    int _clanMemNum;
    string _onlineMemNum = "0";

    public int clanMemNum { get => _clanMemNum; set { _clanMemNum = value; ShowPresence(); } }
    public string onlineMemNum { get => _onlineMemNum; set { _onlineMemNum = value; ShowPresence(); } }

    void ShowPresence() => clanOnline.Text = N_ChatPanelView.Presence(onlineMemNum, clanMemNum);

    public override bool isBottom
    {
        get => base.isBottom;
        set
        {
            // Leaves the hint alone unless the state changes, so that "New Message" stays while
            // the player is still away from the bottom.
            if (value == base.isBottom) return;
            base.isBottom = value;
            Hint(value ? "" : "Scroll Down");
        }
    }

    void Hint(string text)
    {
        scrollDownHint.SetText(text);
        scrollDownHint.Transform.Parent!.Object.Active = text.Length > 0;
    }

    public override void Add(List<BaseMsg> messages)
    {
        base.Add(messages);
        if (isBottom) ScrollDwon(true);
        else if (messages.Count > 0) Hint("New Message");
    }

    /// <summary>Shows lines anew that have changed.</summary>
    public override void Refresh(List<BaseMsg> messages)
    {
        // The kind must match as well as the number. The list is emptied afterwards, so a caller
        // must hand over one that it no longer needs, as ClanFeed does with its list of changed
        // teams.
        foreach (var msg in messages)
            if (boxes.FindIndex(row => row.baseMsg.idx == msg.idx && row.type == msg.Kind) is >= 0 and var index) Redraw(index);
        messages.Clear();
    }

    public void ScrollDwon(bool forceDown) => JumpToEnd(!forceDown);
    public void ScrollToIndex(int index) => JumpTo(index, share: 0, glides: true);

    public void UpdateRequestBox(int index, DonateReceive receive) => UpdateRequestBox(index, receive.id, receive.count, receive.donate, receive.ts);

    public void UpdateRequestBox(int index, string? targetId, int count, int donate, long ts)
    {
        // An index outside the list, such as the -1 of a failed search, finds no row and changes
        // nothing. The id is compared too, in case the index points to another member's request.
        if (boxes.ElementAtOrDefault(index) is { type: BaseMsgType.Request } row && row.id == targetId)
            row.UpdateMsg(new RequestUpdateMsg { count = count, donate = donate, ts = ts });
    }

    public void UpdateTeamBattleBox(int index, string? targetId, Dictionary<string, TeamPlayerMsg>? msgDic, long ts)
    {
        if (boxes.ElementAtOrDefault(index) is { baseMsg: TeamBattleMsg team } row && team.teamId == targetId)
            row.UpdateMsg(new TeamBattleUpdateMsg { msgDic = msgDic, ts = ts });
    }

    /// <summary>Covers the chat until its first lines are there.</summary>
    public void ShowLoading(bool isLoading) => (loadingbar.Object.Active, downPanel.Object.Active) = (isLoading, !isLoading);

    protected override void FixedStep()
    {
        // Without a player there is no wait to show; with one, it ends at requestTs plus
        // RequestTime.
        if (GameCore.Instance.pd is { } own) requestBtn.Show(own.daily.requestTs + GameConfig.RequestTime, true);
    }

    public void UpdateClan(ClanInfo info)
    {
        (clanIcon.Region, clanName.Text, clanScore.Text) = (info.region, info.name, info.score.ToString(CultureInfo.InvariantCulture));
        clanMemNum = info.members;
    }

    /// <summary>
    /// Blanks the display only: the stored member figures stay, and setting either one writes both
    /// again.
    /// </summary>
    public void ResetClan() => clanIcon.Region = clanName.Text = clanScore.Text = clanOnline.Text = "";

    /// <summary>
    /// Reading also writes: the filtered text replaces what is in the field.
    /// </summary>
    public string GetChatValue() => chatBtn.Value = TextTool.Instance.Filter(chatBtn.Value, out _);
    public void ResetChatValue() => chatBtn.Value = "";
}

/// <summary>Boxes of the chat find the lobby by themselves.</summary>
public static class BoxRoot
{
    extension(N_BaseBox box) { public void SetMasterControl(MasterControl? mc) => box.masterControl = mc!; }
}
