/*
 * Turns the messages that ChatMsgData hands out into boxes in a table, and keeps the clan's header
 * and the keys up to date. Init empties the chat and hides the keys; FixedStep then runs Fill in
 * batches until no message waits, and from then on Follow, which takes one message a step. Both go
 * through Add, which chooses a prefab by the message and gives the box ResetTable to call when it
 * goes. The request keys open a popup through Ask, and WaitKey shows how long each of them must
 * still wait.
 */
using System.Globalization;
using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Flow;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Notes;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;
using Tessarn.Game.Ui.Windows;

namespace Tessarn.Game.Lobby.Chat;

/// <summary>The clan's chat: a box for each line and the field to write in, and beside them the clan with what one can ask of it.</summary>
public sealed class N_ChatPanelView : BasePanel
{
    /// <summary>Boxes that are made in one step while the chat fills, so that no frame stalls.</summary>
    const int CHACE_READ_COUNT = 10;
    /// <summary>From so many boxes on the chat tells that newer ones lie below.</summary>
    const int LongChat = 15;

    public Table table = null!;
    public ScrollView scrollView = null!;
    public Transform loadingbar = null!, wifiIcon = null!;
    public ClanFlag clanIcon = null!;
    public Label clanName = null!, clanScore = null!, clanOnline = null!, teamBattleLabel = null!;
    public WaitKey tradeBtn = null!, requestBtn = null!;
    public EventTrigger scrollDown = null!, infoBtn = null!, teamMatchBtn = null!, sendBtn = null!;
    public TextInput chatBtn = null!;
    /// <summary>All lines that there were stand in the chat.</summary>
    bool hasInit;
    /// <summary>The popup in which the player chooses a part to ask for.</summary>
    SceneObject? requestBox;
    int _clanMemNum;

    /// <summary>
    /// Both counts redraw the same label when set. The online count is stored in News.Clan and not
    /// in this panel, so it outlasts the panel.
    /// </summary>
    int clanMemNum { get => _clanMemNum; set { _clanMemNum = value; ShowPresence(); } }
    string onlineMemNum { get => News.Clan.onlineMemNum; set { News.Clan.onlineMemNum = value; ShowPresence(); } }

    /// <summary>
    /// The online text must be a whole number, since Presence parses it. With "12" online and 11
    /// members counted it shows 12/12, never 12/11.
    /// </summary>
    void ShowPresence() => clanOnline.Text = Presence(onlineMemNum, clanMemNum);

    /// <summary>Who is there, of how many. Somebody who has just joined may be there before the clan is counted anew.</summary>
    public static string Presence(string online, int members) =>
        $"{online}/{Digits(Math.Max(int.Parse(online, CultureInfo.InvariantCulture), members))}";

    /// <summary>Begins anew with an empty chat.</summary>
    public override void Init(MasterControl mc)
    {
        ChatMsgData.Instance.Active(UpdateClan);
        ClanWindowMag.inst?.SetEidtClanAction(UpdateClanNameAndRegion);
        ChatSocket.Instance.AddStateListenner(UpdateWifi);
        // The listener only serves later changes, so the present state is shown by hand once.
        UpdateWifi(ChatSocket.Instance.IsOpen());
        // Sends FixedStep back to Fill, which shows the keys again when it has finished.
        hasInit = false;
        table.Transform.DestroyChildren();
        clanIcon.Region = clanName.Text = clanScore.Text = clanOnline.Text = "";
        ShowKeys(false);
        scrollDown.Object.Active = false;
        BtnBindEvent(infoBtn, static () => ClanWindowMag.inst?.OpenWindow(ClanWindowType.Clan, Owner.clan));
        BtnBindEvent(EventTrigger.Get(requestBtn.Object), RequestParts);
        BtnBindEvent(EventTrigger.Get(tradeBtn.Object), RequestTrade);
        BtnBindEvent(teamMatchBtn, MatchTeam);
        BtnBindEvent(scrollDown, ScrollToEnd);
        BtnBindEvent(sendBtn, SendChatMsg);
        chatBtn.Limit = Rules.LineLength;
        // Init runs again each time the clan tab is rebuilt. Without clearing first, the handlers
        // would pile up and one submit would call SendChatMsg several times.
        chatBtn.onSubmit.Clear();
        chatBtn.onSubmit.Add(SendChatMsg);
        chatBtn.onFocus.Clear();
        chatBtn.onFocus.Add((_, isIn) => { if (isIn) ScrollToEnd(); });
    }

    /// <summary>
    /// While the chat fills, the loading bar stands in for the writing field and the request keys.
    /// The trade key also needs enableTrade, and the last two keys are not hidden but only enabled
    /// or disabled.
    /// </summary>
    void ShowKeys(bool areShown)
    {
        loadingbar.Object.Active = !areShown;
        chatBtn.Object.Active = sendBtn.Object.Active = requestBtn.Object.Active = areShown;
        tradeBtn.Object.Active = areShown && Owner.clientConfig.enableTrade;
        BtnEnable(infoBtn, areShown);
        BtnEnable(teamMatchBtn, areShown);
    }

    public void UpdateClan(ClanInfo clan)
    {
        clanIcon.Region = clan.region;
        clanName.Text = TextTool.Instance.Filter(clan.name, out _);
        clanScore.Text = Digits(clan.score);
        clanMemNum = clan.members;
    }

    void UpdateClanNameAndRegion(string region)
    {
        // ClanWindowMag holds this method as a callback and may call it when the panel is already
        // gone.
        if (!this.IsAlive()) return;
        clanIcon.Region = region;
        clanName.Text = TextTool.Instance.Filter(Owner.clanName, out _);
    }

    void UpdateWifi(bool isOpen) { if (this.IsAlive()) wifiIcon.Object.Active = !isOpen; }

    protected override void FixedStep()
    {
        if (hasInit) Follow();
        else if (ChatMsgData.Instance.Initialized()) Fill();
        // Comes after the boxes, so whatever Update changes is seen by Fill or Follow in the next
        // step at the earliest.
        ChatMsgData.Instance.Update();
        if (ChatMsgData.Instance.NeedKick()) KickSelf();
    }

    /// <summary>The clan has sent the player away.</summary>
    void KickSelf()
    {
        (requestBox.OrNull())?.Destroy();
        // The popup may have destroyed itself already, as Take does, while requestBox still refers
        // to it, hence OrNull above. The windows are told last, when the clan has been left.
        GameCore.Instance.LeaveClan();
        ShowLabelWarn("You have been kicked");
        ClanWindowMag.inst?.ClanChanged();
    }

    /// <summary>
    /// Only an empty queue ends the filling, not a short batch. With 25 messages the steps add 10,
    /// 10 and 5; with 20 a third step is needed that finds none and sets hasInit.
    /// </summary>
    void Fill()
    {
        for (var i = 0; i < CHACE_READ_COUNT; i++)
        {
            if (ChatMsgData.Instance.GetWaitMsg() is not { } msg)
            {
                hasInit = true;
                break;
            }
            Add(msg);
        }
        table.Reposition();
        if (!hasInit) return;
        ShowKeys(true);
        ReposionScroll();
        // Overrides the position just set, so that a player who is in a team starts at that team's
        // box.
        if (GetSelfTeamBattleBorder() is { } own) ScrollTo(own);
        ShowControls();
    }

    void Follow()
    {
        // Has to be read before Add, because a new last box changes both the range and the height
        // that IsAtEnd compares. Whoever reads further up is not pulled down.
        var isAtEnd = IsAtEnd;
        if (ChatMsgData.Instance.GetWaitMsg() is { } msg)
        {
            Add(msg);
            table.Reposition();
            if (isAtEnd) ScrollToEnd();
        }
        // No message, or one without a number, leaves the old count standing.
        if (PushMsgData.Instance.GetOnLine() is { num: { } online }) onlineMemNum = online;
        ShowControls();
    }

    void Add(BaseMsg msg)
    {
        if (msg is SysMsg { Kind: BaseMsgType.ReName } renamed)
        {
            // The name must be set first, since UpdateClanNameAndRegion reads it from Owner. The
            // message then goes on and gets its N_SysBox like other system messages.
            Owner.clanName = renamed.msg.name;
            UpdateClanNameAndRegion(renamed.msg.region);
        }
        if (BoxOf(msg) is not { } template) return;
        if (ResourceLoader.CreateAndInitObject("RerodeviPrefab/" + template, table.Transform)?.Get<N_BaseBox>() is not { } box) return;
        box.Init(msg, ResetTable);
        box.Widen();
    }

    /// <summary>
    /// The order of the arms decides: trades are caught before other requests, and the last
    /// AskLegionMsg arm takes what the narrower ones leave. A challenge with status create that the
    /// own clan asked for fails the sourceId test and so becomes N_AskConfirm. Null means that the
    /// message is used up without a box.
    /// </summary>
    static string? BoxOf(BaseMsg msg) => msg switch
    {
        ChatMsg => "N_ChatBox",
        SysMsg => "N_SysBox",
        RequestMsg { Kind: BaseMsgType.Trade } => "N_TradeBox",
        RequestMsg => "N_RequestBox",
        TeamBattleMsg => "N_TeamBattleBox",
        BattleResultMsg => "N_Battleresbox",
        AskLegionMsg { Kind: BaseMsgType.Challenge } => "N_ChallengeBox",
        AskLegionMsg { Kind: BaseMsgType.AskClan, status: (int)AskChallengeStatus.create } => "N_AskBox",
        AskLegionMsg { Kind: BaseMsgType.AskChallenge, status: (int)AskChallengeStatus.create } ask when ask.msg.sourceId != Owner.clan => "N_AskBox",
        AskLegionMsg { Kind: BaseMsgType.AskChallenge, status: (int)AskChallengeStatus.overtime or (int)AskChallengeStatus.notExist } => null,
        AskLegionMsg => "N_AskConfirm",
        _ => null,
    };

    void ShowControls()
    {
        teamBattleLabel.SetText(GameCore.Instance.HasInTeam() ? "Waiting for Teammate" : "Team Battle");
        if (table.Transform.ChildCount > LongChat) scrollDown.Object.Active = !IsAtEnd;
        var daily = Owner.daily;
        tradeBtn.Show(daily.tradeRequestTs + GameConfig.TradeReqTime, true);
        // The key stays slate even after the wait when the arena's entry is not above zero.
        requestBtn.Show(daily.requestTs + GameConfig.RequestTime, ShipOutsideDB.shipOutside!.arenaRequest[Owner.arena][1] > 0);
    }

    /// <summary>The end counts as in view while the last box is, and while the chat moves there.</summary>
    bool IsAtEnd => table.Transform.ChildCount == 0
        || scrollView.Range - scrollView.Bound < table.Transform.Children[^1].Object.Get<N_BaseBox>()!.GetBoxHeight();

    /// <summary>
    /// The division is between whole numbers, so strength grows in steps of ten boxes: 19 boxes
    /// give 5, 25 give 10, 34 give 15. Below ten the product is 0 and the lower bound of 5 holds.
    /// </summary>
    float Strength => Math.Max(5, 5 * (table.Transform.ChildCount / 10));
    void ScrollToEnd() => scrollView.SpringTo(scrollView.Range, Strength);

    void ScrollTo(Transform box)
    {
        const float Above = 0.15f;
        // Boxes further down have a lower Y, so the sign is turned to get a scroll position. A box
        // at -900 with a W of 600 gives 900 - 90 = 810, held between 0 and the range.
        scrollView.SpringTo(Math.Clamp(-box.LocalPosition.Y - Above * scrollView.Panel.ClipRegion.W, 0, scrollView.Range), Strength);
    }

    /// <summary>The chat's page was chosen.</summary>
    public override void Show(MasterControl mc) => ReposionScroll();

    public void ReposionScroll()
    {
        table.Reposition();
        scrollView.Value = 1;
    }

    /// <summary>A box has gone. What one reads stays where it is.</summary>
    void ResetTable()
    {
        // All three values are taken before the table moves the boxes. If the first box in view
        // goes from -800 to -700 because 100 above it went, the position changes by -800 + 700 =
        // -100 and the box stays put on the screen.
        var isAtEnd = IsAtEnd;
        var read = table.Transform.Children.FirstOrDefault(box => -box.LocalPosition.Y >= scrollView.Position);
        var before = read?.LocalPosition.Y ?? 0;
        table.Reposition();
        if (isAtEnd) ScrollToEnd();
        else if (read != null) scrollView.Position += before - read.LocalPosition.Y;
    }

    /// <summary>The box of the player's team.</summary>
    public Transform? GetSelfTeamBattleBorder() =>
        table.Transform.Children.FirstOrDefault(static box => box.Object.Get<N_TeamBattleBox>()?.CheckInTeam(Owner.id) ?? false);

    void RequestParts() => Ask<SelectRequestPop>(
        "PopSelectRequest", RerodeviValue.TimeFormatNext(Owner.daily.requestTs, GameConfig.RequestTime),
        choice => choice.Show((ship, part) => RerodeviIO.ReqeustStuffMsg(UpdateDaily, Owner.id, ship, part), masterControl));

    void RequestTrade() => Ask<SelectTradeReqPop>(
        "PopSelectTradeReq", RerodeviValue.TimeFormatNext(Owner.daily.tradeRequestTs, GameConfig.TradeReqTime),
        choice => choice.Show((ship, part) => RerodeviIO.TradeRequest(UpdateDaily, ship, part), masterControl));

    /// <summary>
    /// A wait text that is not empty means that the last request is too recent, and no popup opens.
    /// If the popup can't be made, requestBox becomes null and nothing is asked.
    /// </summary>
    void Ask<T>(string template, string wait, Action<T> show) where T : PartChoicePop
    {
        if (wait.Length > 0)
        {
            ShowLabelWarn("Next request need wait {0}", wait);
            return;
        }
        ReposionScroll();
        var choice = Open<T>(template);
        requestBox = choice?.Object;
        if (choice != null) show(choice);
    }

    /// <summary>
    /// ShowControls reads Owner.daily anew in each step of Follow, so the keys need no redraw here.
    /// </summary>
    static void UpdateDaily(Daily daily) => Owner.DailyChanged(daily);

    void MatchTeam()
    {
        // A player without a team chooses a ship and then founds one; a player who has a team is
        // only taken to its box, if the chat holds it.
        if (IsHeldByRoom()) return;
        if (!GameCore.Instance.HasInTeam()) masterControl.ShowSelctShipPop(() => ConfirmCreateTeam(""), true);
        else if (GetSelfTeamBattleBorder() is { } own) ScrollTo(own);
    }

    public void ConfirmCreateTeam(string pwd)
    {
        ScrollToEnd();
        // Stays off until TeamBattle.Create calls back, so that a second press can't ask for a
        // second team.
        BtnEnable(teamMatchBtn, false);
        TeamBattle.Create(pwd, () => BtnEnable(teamMatchBtn, true));
    }

    void SendChatMsg()
    {
        var text = TextTool.Instance.Filter(chatBtn.Value, out _);
        // The field is emptied before the test, so a line of which the filter leaves nothing
        // vanishes unsent.
        chatBtn.Value = "";
        if (text.Length > 0) RerodeviIO.SendChatMsg(Owner.id, text);
    }
}

/// <summary>A key that can have to wait: it is slate then, and shows how long in place of what it does.</summary>
public sealed class WaitKey : Component
{
    public Label labelTs = null!;
    public Transform icon = null!, mark = null!, labelName = null!, tsIcon = null!;
    public string Ready = "";
    /// <summary>
    /// Null until the first Show, so that the first call always draws the key.
    /// </summary>
    bool? isReady;

    /// <param name="moment">Until then it has to wait.</param>
    public void Show(long moment, bool isAllowed)
    {
        // The time is written at each call, but pictures change only when readiness does. A key
        // that is not allowed stays slate with an empty time once its wait is over.
        var wait = labelTs.Text = RerodeviValue.Until(moment);
        var ready = wait.Length == 0 && isAllowed;
        if (isReady == ready) return;
        isReady = ready;
        Object.Get<Sprite>()!.SpriteName = ready ? Ready : "GrayNBtn_n";
        icon.Object.Active = mark.Object.Active = labelName.Object.Active = ready;
        tsIcon.Object.Active = !ready;
    }
}
