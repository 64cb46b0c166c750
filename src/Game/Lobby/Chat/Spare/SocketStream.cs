/*
 * Drains the push channel and sorts its events by their order into queues for legion, league,
 * donations and new teams, or into one slot for a clan's confirmation. The getters drain the
 * channel first and then take one entry, so a caller asks again until it gets null. Events with an
 * order that Sort doesn't list are dropped.
 */
using Tessarn.Game.Flow;
using Tessarn.Game.Lobby.Requests;

namespace Tessarn.Game.Lobby.Chat.Spare;

public enum SocketActionType { Legion, League }

/// <summary>Sorts what the push channel brings. It empties the queue that the present chat reads too, so only one of the two may be open.</summary>
public sealed class SocketStream : KVSingleton<SocketStream>
{
    readonly Queue<BatAction> LegionAction = new(), LeagueAction = new();
    readonly Queue<DonateRevOp> DonateRev = new(), NewTeamRev = new();
    ClanConfirm? clanConfirm;

    public void RefreshAction()
    {
        while (ChatSocket.Instance.GetAction() is { } news) Sort(news);
    }

    void Sort(BatAction news)
    {
        switch (news.GetCurrentOrder())
        {
            case PushEvents.CLAN_CONFIRM: clanConfirm = news.Read<ClanConfirm>(); break;
            case PushEvents.LEAGUE_CHECK_IN or PushEvents.LEAGUE_NEW_MSG: LeagueAction.Enqueue(news); break;
            case PushEvents.NEW_TEAM: Keep(NewTeamRev); break;
            case PushEvents.CHECK_IN or PushEvents.NEW_MSG or PushEvents.ONLINE or PushEvents.REFRESH_TEAM: LegionAction.Enqueue(news); break;
            // Two readers want this: the event goes to the legion's queue and its payload to
            // DonateRev, so neither takes it from the other.
            case PushEvents.NEW_DONATE or PushEvents.NEW_TRADE:
                LegionAction.Enqueue(news);
                Keep(DonateRev);
                break;
            case PushEvents.LEAGION_JOB:
                LegionAction.Enqueue(news);
                // A negative index puts the player out of the clan; with 0 or more the own data
                // stays as it is.
                if (news.GetIndex() >= 0) break;
                var player = GameCore.Instance.pd!;
                (player.clan, player.clanName, player.job) = ("", "", -1);
                break;
        }

        void Keep(Queue<DonateRevOp> queue) { if (news.Read<DonateRevOp>() is { } told) queue.Enqueue(told); }
    }

    /// <summary>The oldest event of that kind that nobody has taken.</summary>
    public BatAction? GetAction(SocketActionType type) => Next(type == SocketActionType.Legion ? LegionAction : LeagueAction);
    public DonateRevOp? GetDonateRev() => Next(DonateRev);
    public DonateRevOp? GetNewTeamRev() => Next(NewTeamRev);

    /// <summary>
    /// A slot, not a queue: a newer confirmation replaces one that wasn't taken, and taking it
    /// empties the slot.
    /// </summary>
    public ClanConfirm? GetClanConfirm()
    {
        RefreshAction();
        var confirmed = clanConfirm;
        clanConfirm = null;
        return confirmed;
    }

    T? Next<T>(Queue<T> queue) where T : class
    {
        RefreshAction();
        return queue.TryDequeue(out var next) ? next : null;
    }
}
