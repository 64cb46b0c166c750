using System.Globalization;

namespace Tessarn.Harbour.Lobby;

/// <summary>Letters between players, from the server, and about parts that arrived.</summary>
static class Post
{
    const int MostMails = 200;

    public static void Deliver(World world, string to, string category, object content)
    {
        if (world.Accounts.Open(to) is not { isComputer: false } account) return;
        var number = ++account.mailCount;
        account.mails.Add(new Mail { mailId = "m" + number.ToString(CultureInfo.InvariantCulture), category = category, content = JSON.Dump(content) });
        if (account.mails.Count > MostMails) account.mails.RemoveAt(0);
        world.Push(to, PushEvents.NEW_MAIL);
    }

    /// <summary>A letter about what a member of the clan decided.</summary>
    public static void Tell(World world, string to, BaseMsgType kind, Clan clan, Player by) => Deliver(world, to, "EMAIL", new LegionNotice
    {
        msgType = (int)kind, ts = world.Now, id = by.id, name = by.name, clan = clan.id, clanName = clan.name, region = clan.region,
    });

    public static GetMailsRes List(Request r) => new()
    {
        mails = r.Account.mails.ConvertAll(static m => $$"""{"mailId":"{{m.mailId}}","category":"{{m.category}}","content":{{m.content}}}"""),
    };

    public static GetMailsRes Remove(Request r)
    {
        var gone = r.List<string>("mailIds");
        r.Account.mails.RemoveAll(m => gone.Contains(m.mailId));
        return List(r);
    }

    public static RechargeRes Send(Request r)
    {
        r.Pace("letter");
        var (text, gems) = (r.Written("mailContent", Rules.LetterLength), r.Int("gem"));
        var target = r.World.Accounts.Open(r.Text("targetId"));
        Refusal.Unless(target is { isDeleted: false } && target != r.Account);
        Refusal.Unless(!target.Ignores(r.Me.id), Refusal.MailBlocked);
        Refusal.Unless(r.Account.IsVip(r.Now));
        Refusal.Unless(gems is >= 0 and <= Rules.LargestGift && (gems > 0 ? r.Me.giftMail : text.Length > 0));
        r.Me.PayGems(gems + Rules.Postage(gems));
        Give(r.World, target, r.Me, text, gems);
        return Balance(r);
    }

    /// <summary>A letter from another player, with gems in it.</summary>
    public static void Give(World world, Account to, Player from, string text, int gems)
    {
        world.Accounts.Open(to).player.EarnGems(gems);
        Deliver(world, to.Id, "EMAIL", new LegionNotice
        {
            msgType = (int)BaseMsgType.Gift, ts = world.Now, content = text, gem = gems,
            id = from.id, name = from.name, clan = from.clan, clanName = from.clanName, region = from.region,
        });
    }

    public static RechargeRes Balance(Request r) => new() { gem = r.Me.gem };

    public static GetSpansRes Ignored(Request r) => new() { spans = r.Account.ignored.ConvertAll(static i => JSON.Dump(i)) };

    public static GetSpansRes StopIgnoring(Request r)
    {
        r.Account.ignored.RemoveAll(i => i.id == r.Text("targetId"));
        return Ignored(r);
    }

    public static ReportSpanRes Ignore(Request r)
    {
        var sender = r.World.Accounts.Find(r.Text("targetId"))?.player;
        Refusal.Unless(sender != null && sender.id != r.Me.id);
        if (!r.Account.Ignores(sender.id))
            r.Account.ignored.Add(new SpanInfo { id = sender.id, name = sender.name, region = sender.region, ts = r.Now });
        return new();
    }
}
