namespace Tessarn.Harbour.Lobby;

/// <summary>The clan's chat: one numbered stream of lines that tells everything that happens in it.</summary>
static class Chat
{
    const int LinesKept = 800, LineLength = 200;

    public static int Add(World world, Clan clan, BaseMsgType kind, Player by, Reply? more = null)
    {
        var line = new Reply { ["msgType"] = (int)kind, ["idx"] = ++clan.lastLine, ["id"] = by.id, ["name"] = by.name, ["ts"] = world.Now };
        foreach (var (key, value) in more ?? []) line[key] = value;
        clan.lines.Add(new ChatLine { idx = clan.lastLine, text = JSON.Dump(line, skipNull: true) });
        if (clan.lines.Count > LinesKept) clan.lines.RemoveAt(0);
        world.Push(clan.members.Keys, PushEvents.NEW_MSG);
        return clan.lastLine;
    }

    public static Reply Say(Request r)
    {
        var clan = ClanMembers.Own(r);
        var text = r.Written("chatMsg", LineLength);
        Refusal.Unless(text.Length > 0);
        Add(r.World, clan, BaseMsgType.Chat, r.Me, new() { ["msg"] = text, ["job"] = r.Me.job });
        return [];
    }

    public static Reply Read(Request r)
    {
        var clan = ClanMembers.Own(r);
        Refusal.Unless(clan.id == r.Text("clanId"));
        var from = r.Int("chatIdx");
        return new() { ["messages"] = clan.lines.Where(l => l.idx >= from).Select(static l => l.text).ToList(), ["idx"] = clan.lastLine };
    }
}
