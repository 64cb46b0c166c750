/*
 * Shows a member's request for a ship part and lets the player give some. PartHelp holds the state
 * and the counts; Init makes it, each press on the key goes to it, and N_FixedUpdate lets it send
 * before Refresh draws what it now says. When the box is hidden or destroyed, the presses still
 * held are sent at once. N_TradeBox keeps this course and changes only the key's look and caption
 * and adds the token.
 */
using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Flow;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Services;

namespace Tessarn.Game.Lobby.Chat;

/// <summary>A member asks for parts of a ship: how far it has got, what the player has of them, and the key to give some.</summary>
public class N_RequestBox : N_BaseBox
{
    public Label nameLabel = null!, selfDonatedLabel = null!, ownLabel = null!, receivedLabel = null!, countdownLabel = null!, countdownDesc = null!;
    public Label labelDonate = null!, donatedLabel = null!, donatedTs = null!, shipName = null!, shipPartName = null!;
    public Sprite partIcon = null!, partBackDrop = null!, spritePropBg = null!, shipIcon = null!, shipStar = null!, shipPicture = null!,
        donateBtn = null!;
    public ProgressBar receivedFill = null!;
    public Area ownObj = null!;
    public Transform waitObj = null!, hintDiag = null!;
    RequestMsg asked = null!;
    PartHelp help = null!;
    /// <summary>
    /// The state drawn last; null at first, so that the first Refresh sets the key in any case.
    /// </summary>
    HelpState? donateRef;
    /// <summary>
    /// The frame in which the hint was opened, which Step needs to spare it.
    /// </summary>
    long informedIn;

    /// <summary>The key's picture while giving is possible.</summary>
    protected virtual string ReadyKey => "PromoteBtn";
    protected virtual string ReadyText => "foam";
    private protected PartHelp Help => help;

    public override void Init(BaseMsg msg, Action? remove)
    {
        base.Init(msg, remove);
        asked = (RequestMsg)msg;
        // Must exist before InitBox and Refresh, which read the quality, state and counts from it.
        help = new(asked);
        ShowSender(nameLabel);
        InitBox(Digits(help.Quality));
        BtnBindEvent(EventTrigger.Get(donateBtn.Object), () => help.DonateRequest(Clock.RealTime));
        OnClick(ownObj, ShowInformation);
        Refresh();
    }

    void InitBox(string quality)
    {
        partIcon.SpriteName = ShipPropImg(asked.shipId, asked.index);
        spritePropBg.SpriteName = "shop_part_bg_rect_" + quality;
        partBackDrop.SpriteName = "shop_part_bg_circle_" + quality;
        shipStar.SpriteName = "logo_star_" + quality;
        shipPicture.SpriteName = ShipImg(asked.shipId);
        shipIcon.SpriteName = ShipTypeImg(asked.shipId);
        shipName.SetText(ShipName(asked.shipId));
        shipPartName.SetText(ShipPropName(asked.shipId, asked.index));
    }

    public override void N_FixedUpdate()
    {
        // Sending comes first, so that Refresh shows the state after it and not the one before.
        help.Send(Clock.RealTime, masterControl);
        Refresh();
    }

    /// <summary>What was clicked goes out also when the player leaves at once.</summary>
    void SendClicks() => help.SendAll(masterControl);
    protected override void Hidden() => SendClicks();
    protected override void Destroyed() => SendClicks();

    void Refresh()
    {
        var state = help.State;
        // Key, colour and the choice between stock and countdown change only with the state; the
        // texts below are written in each step, as times and counts move on without it.
        if (donateRef != state)
        {
            donateRef = state;
            donateBtn.SpriteName = state == HelpState.Ready ? ReadyKey : "GrayNBtn_n";
            labelDonate.Color = Color.Palette[state == HelpState.Ready ? ReadyText : "ice"];
            var waits = state is HelpState.DayFull or HelpState.NewMember;
            (ownObj.Object.Active, waitObj.Object.Active) = (!waits, waits);
        }
        if (state == HelpState.DayFull) ShowWait("Resets in:", Owner.daily.refreshTs);
        else if (state == HelpState.NewMember) ShowWait("Donation cooldown:", Owner.daily.donateTs);
        else ownLabel.Text = GameCore.Instance.DonateShipPropInfoNew(asked.shipId, asked.index);
        selfDonatedLabel.Text = help.Given > 0 ? "x" + Digits(help.Given) : "";
        receivedLabel.Text = $"{Digits(help.Received)}/{Digits(asked.max)}";
        // The cast keeps the fraction: 3 of 10 gives 0.3, where whole numbers would give 0 until
        // the request is full.
        receivedFill.Value = (float)help.Received / asked.max;
        if (hintDiag.Object.Active) UpdateInformation();
    }

    /// <summary>
    /// The press that opens the hint is itself a press that began in this frame. Without the
    /// comparison it could close the hint it has just opened.
    /// </summary>
    protected override void Step() { if (Stage.Pointers.BeganNow && informedIn != Clock.Frame) hintDiag.Object.Active = false; }

    void ShowWait(string why, long until)
    {
        countdownDesc.SetText(why);
        countdownLabel.Text = RerodeviValue.Until(until);
    }

    /// <summary>How much help the day still allows; the next press anywhere closes it.</summary>
    public void ShowInformation()
    {
        (hintDiag.Object.Active, informedIn) = (true, Clock.Frame);
        UpdateInformation();
    }

    void UpdateInformation()
    {
        donatedLabel.Text = help.UsedToday;
        // While the refresh order is under way no time is shown.
        donatedTs.Text = HttpConnection.Instance.IsOnItsWay(GameOrders.RefreshShop) ? "" : RerodeviValue.Until(Owner.daily.refreshTs);
    }
}

/// <summary>The same for trade tokens: parts go in fixed numbers.</summary>
public sealed class N_TradeBox : N_RequestBox
{
    public Sprite token = null!;

    protected override string ReadyKey => "YellowNBtn_n";
    protected override string ReadyText => "rust";

    public override void Init(BaseMsg msg, Action? remove)
    {
        // First, because it makes the PartHelp from which quality and fixed number are read below.
        // Refresh later changes only the caption's colour, so the text set here once remains.
        base.Init(msg, remove);
        token.SpriteName = "s_tt_" + Digits(Help.Quality);
        labelDonate.Text = $"{TextTool.Instance.LanguageForUI("Donate")} (x{Digits(Help.Once)})";
    }
}
