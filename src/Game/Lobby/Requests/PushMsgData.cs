using Tessarn.Game.Flow;
using Tessarn.Game.Notes;
using Tessarn.Game.Services;

namespace Tessarn.Game.Lobby.Requests;

/// <summary>Hears every push: keeps the account up to date and puts notices aside for the screens that show them.</summary>
public sealed class PushMsgData : KVSingleton<PushMsgData>
{
    readonly Queue<DonateRevOp> donateRev = new(), newTeamRev = new();
    readonly Queue<OnlineMsg> onlineRev = new();
    readonly Queue<string> kickRev = new(), joinRev = new();

    static Player Own => GameCore.Instance.pd!;

    public void Init()
    {
        donateRev.Clear();
        newTeamRev.Clear();
        onlineRev.Clear();
        kickRev.Clear();
        joinRev.Clear();
    }

    public DonateRevOp? GetDonateRev() => donateRev.TryDequeue(out var next) ? next : null;
    public DonateRevOp? GetNewTeamRev() => newTeamRev.TryDequeue(out var next) ? next : null;
    public OnlineMsg? GetOnLine() => onlineRev.TryDequeue(out var next) ? next : null;
    public string? GetKickRev() => kickRev.TryDequeue(out var next) ? next : null;
    public string? GetJoinRev() => joinRev.TryDequeue(out var next) ? next : null;

    public void AddNewMsg(BatAction action)
    {
        switch (action.GetCurrentOrder())
        {
            case PushEvents.CLAN_CONFIRM: Join(action.Read<ClanConfirm>()!); break;
            case PushEvents.LEAGION_JOB: SetJob(action.GetIndex()); break;
            case PushEvents.NEW_DONATE: Receive(action.Read<DonateRevOp>()!, isTrade: false); break;
            case PushEvents.NEW_TRADE: Receive(action.Read<DonateRevOp>()!, isTrade: true); break;
            case PushEvents.PARTS:
                var own = action.Read<Player>()!;
                Own.ModuleChanged(own.dock);
                Own.extData = own.extData;
                break;
            case PushEvents.NEW_TEAM: newTeamRev.Enqueue(action.Read<DonateRevOp>()!); break;
            case PushEvents.ONLINE: onlineRev.Enqueue(new() { msgType = (int)BaseMsgType.Online, num = action.GetId() }); break;
            case PushEvents.NEW_MAIL: MailSystem.Instance.GetMails(); break;
            case PushEvents.DEVICE_LINKED: Own.statistic.gameCenter = 1; break;
            case PushEvents.CHALLENGE_REFRESH: News.Challenge.listRoomsRefresh = true; break;
            case PushEvents.ROOM_REFRESH:
                if (GameCore.Instance.CheckInRoom()) News.Room.hasNewNotice = true;
                else if (GameCore.Instance.CheckInChallenge()) News.Challenge.hasNewNotice = true;
                break;
        }
    }

    void Join(ClanConfirm clan)
    {
        if (Own.HasLegion()) return;
        joinRev.Enqueue(TextTool.Instance.Text("{0} joined the legion", TextTool.Instance.Text("You")));
        (Own.job, Own.clan, Own.clanName) = (clan.job, clan.clan, clan.clanName);
        (Own.daily.donateTs, Own.statistic.clan) = (clan.donateTs, clan.statisticClan);
        GameCore.Instance.JoinClan();
    }

    /// <summary>A negative rank: the player was sent away. The clan's screens see to the rest.</summary>
    void SetJob(int job)
    {
        if (job >= 0)
        {
            Own.job = job;
            return;
        }
        Own.daily.clanTs = GameTime.getTime() + GameConfig.CLAN_TS;
        kickRev.Enqueue(TextTool.Instance.LanguageForUI("You've been kicked out from the legion"));
    }

    void Receive(DonateRevOp gift, bool isTrade)
    {
        if (gift.id != Own.id || Own.dock.ships.ElementAtOrDefault(gift.shipId) is not { } ship) return;
        if (gift.moduleIdx < 0 || gift.moduleIdx >= ship.modules.Count) return;
        ship.AddModule(gift.moduleIdx, gift.parts, gift.realCount);
        News.Ships.propHasChange = true;
        if (isTrade) Own.extData.AddTrade(gift.trade_tokens_key, gift.trade_tokens_value);
        donateRev.Enqueue(gift);
    }
}
