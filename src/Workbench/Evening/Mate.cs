using Tessarn.Game.Flow;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Notes;
using Tessarn.Shared.Account;
using Tessarn.Shared.Base;

namespace Tessarn.Workbench.Evening;

/// <summary>The second player of the evening, in a process of its own: joins the clan, asks for parts, comes along into the room.</summary>
sealed class Mate(LaunchSettings settings) : Guest(settings)
{
    public const string Joined = "Here I am", Thanks = "Thanks for ", Seated = "I sit in place ";
    const int Gift = 10;

    public void Accompany(string clanName)
    {
        var clan = Get<List<ClanInfo>>(done => RerodeviIO.SearchClanMsg(found => done(found!), Id, clanName, "GLOBAL", 1, 100, 0, false)).Single();
        var joined = Get<ResponsePackage>(done => RerodeviIO.JoinClanMsg(done, Id, clan.id));
        (Me.clan, Me.clanName, Me.job) = (joined["clan"]!.ToString(), joined["clanName"]!.ToString(), joined["job"]!.Make<int>());
        EnterClan();
        Me.daily = Get<Daily>(done => RerodeviIO.ReqeustStuffMsg(done, Id, shipId: 1, index: 0));
        Say(Joined);

        DonateRevOp? gift = null;
        Await(() => (gift ??= PushMsgData.Instance.GetDonateRev()) != null, "Nobody gives parts");
        Say(Thanks + gift!.donateCount);

        var (roomId, host, _) = Hear(Host.Invitation);
        EnterRoom(Get<RoomIdRes>(done => RerodeviIO.JoinRoomMsg(done, Id, roomId, "")));
        Get<RechargeRes>(done => RerodeviIO.SendMailMsg(done, Id, host, "Fair winds!", Gift));
        var place = Place();
        Say(Seated + place);
        Await(() => HasNews() && Place() != place, "Nobody moves the second player");
        Say(Seated + Place());
        Hear(Host.Farewell);
        ChatSocket.Instance.Close();
    }

    static bool HasNews()
    {
        var news = News.Room.hasNewNotice;
        News.Room.hasNewNotice = false;
        return news;
    }

    int Place()
    {
        var room = Get<GetRoomRes>(done => RerodeviIO.GetRoomMsg(done, Id, Me.roomId!, needLoading: false)).room!;
        return JSON.toClass<RoomInfo>(room).players.FindIndex(static p => p.id == Id);
    }
}
