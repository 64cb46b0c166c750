using Tessarn.Game.Flow;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Ui.Windows;

namespace Tessarn.Game.Lobby.Chat;

/// <summary>Whether the player can give parts to a member who asks, and why not.</summary>
public enum HelpState { Ready, OwnRequest, EnoughGiven, NoParts, DayFull, NewMember, CommonOnly = 7 }

/// <summary>
/// What the player gives to a member who asks for parts, for nothing or for trade tokens. Clicks are gathered: they go out when one
/// more would be too many, or half a second after the last.
/// </summary>
sealed class PartHelp(RequestMsg asked)
{
    const float waitDonateTime = 0.5f;

    int pending;
    double lastClick;

    static Player Own => GameCore.Instance.pd!;
    static Daily Today => Own.daily;
    static ShipOutside Tables => ShipOutsideDB.shipOutside!;

    bool IsTrade => asked.Kind == BaseMsgType.Trade;
    public int Quality => Tables.shipsBase[asked.shipId].quality;
    int Tokens => Own.extData.trade_tokens.GetValueOrDefault(Quality);
    int Owned => Own.dock.ships[asked.shipId].modules[asked.index];
    /// <summary>Parts that go with a click.</summary>
    public int Once => IsTrade ? Tables.tradeInfo[Quality].once : 1;
    /// <summary>What the player has given to this request.</summary>
    public int Given => IsTrade ? asked.receive.trade : asked.receive.donate;
    public int Received => asked.max - asked.receive.count;

    int Allowance => Rules.DonationAllowance(Own.arena);

    public HelpState State
    {
        get
        {
            var isNew = GameTime.getTime() < Today.donateTs;
            if (asked.id == Own.id) return HelpState.OwnRequest;
            if (IsTrade && isNew) return HelpState.NewMember;
            if (IsTrade && Today.trades >= GameDB.gameBase.TRADE_LIMIT) return HelpState.DayFull;
            if (IsTrade) return Owned < Once ? HelpState.NoParts : HelpState.Ready;
            if (Today.donates >= Allowance) return HelpState.DayFull;
            if (isNew) return HelpState.NewMember;
            if (Allowance - Today.donates < Rules.DonationCost(Quality)) return HelpState.CommonOnly;
            if (Given >= Rules.DonationLimit(Own.arena, Quality)) return HelpState.EnoughGiven;
            return Owned == 0 ? HelpState.NoParts : HelpState.Ready;
        }
    }

    /// <summary>All that can be given now: the server refuses the whole of what is too much.</summary>
    int Most
    {
        get
        {
            var most = Math.Min(asked.receive.count, Owned);
            return IsTrade
                ? Math.Min(most / Once, GameDB.gameBase.TRADE_LIMIT - Today.trades) * Once
                : Math.Min(most, Rules.DonationsLeft(Own, Quality, Given));
        }
    }

    /// <summary>How much of the day's help is used up.</summary>
    public string UsedToday => IsTrade ? $"{Today.trades}/{GameDB.gameBase.TRADE_LIMIT}" : $"{Math.Max(0, Today.donates)}/{Allowance}";

    /// <summary>A click on the key: it counts, or the player learns why not.</summary>
    public void DonateRequest(double now)
    {
        var state = State;
        if (state == HelpState.Ready) (pending, lastClick) = (pending + Once, now);
        else ClanWindowMag.inst?.ShowHint(state switch
        {
            HelpState.OwnRequest => "You can't donate parts to yourself",
            HelpState.EnoughGiven => "You can only donate {0} parts",
            HelpState.NoParts => "Not enough parts to donate",
            HelpState.DayFull => "Your donated resource is full.",
            HelpState.NewMember => "New member can't donate part",
            _ => "You can only donate common part",
        }, Given);
    }

    /// <summary>Sends the clicks that are due.</summary>
    public void Send(double now, MasterControl? lobby)
    {
        if (pending > 0 && (pending + Once > Most || now >= lastClick + waitDonateTime)) SendAll(lobby);
    }

    public void SendAll(MasterControl? lobby)
    {
        if (pending == 0 || GameCore.Instance.pd == null) return;
        var count = Math.Min(pending, Most);
        pending = 0;
        if (count <= 0) return;
        if (IsTrade) RerodeviIO.Trade(reply => UpdateParts(reply, lobby), asked.id!, asked.shipId, asked.index, count);
        else RerodeviIO.DonateStuffMsg(reply => UpdateParts(reply, lobby), Own.id, asked.id!, asked.shipId, asked.index, count);
    }

    void UpdateParts(PartHelpRes reply, MasterControl? lobby)
    {
        var tokensBefore = Tokens;
        Own.UpdatePartHelp(reply);
        if (IsTrade) lobby?.topInfo?.RefreshTT(Tokens - tokensBefore, Quality);
        else lobby?.topInfo?.RefreshGold();
        if (reply.result is not { } result) return;
        if (!result.success) ClanWindowMag.inst?.ShowHint("Donation failed");
        if (result.requestCount is not { } left) return;
        asked.receive.count = left;
        asked.receive.trade = result.tradeCount ?? asked.receive.trade;
        asked.receive.donate = result.donateCount ?? asked.receive.donate;
        asked.receive.ts = result.ts;
    }
}
