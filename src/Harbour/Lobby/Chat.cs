namespace Tessarn.Harbour.Lobby;

/// <summary>The clan's chat: one numbered stream of lines that tells everything that happens in it.</summary>
static class Chat
{
    const int LinesKept = 800;
    /// <summary>Of one player: what he says, and the lines that tell what he does.</summary>
    public const int LinesPerMinute = 30;

    public static int Add(World world, Clan clan, BaseMsgType kind, Player by, BaseMsg? line = null)
    {
        world.Clans.Open(clan);
        line ??= new();
        line.msgType = (int)kind;
        line.idx = ++clan.lastLine;
        line.ts = world.Now;
        (line.id, line.name) = (by.id, by.name);
        clan.lines.Add(new ChatLine { idx = clan.lastLine, text = JSON.Dump(line, skipNull: true) });
        if (clan.lines.Count > LinesKept) clan.lines.RemoveAt(0);
        world.Push(clan.members.Keys, PushEvents.NEW_MSG);
        return clan.lastLine;
    }

    public static int Say(World world, Clan clan, Player by, string text) =>
        Add(world, clan, BaseMsgType.Chat, by, new ChatMsg { msg = text, job = by.job });

    public static BaseRes Say(Request r)
    {
        Say(r.World, ClanMembers.Own(r), r.Me, Line(r));
        return new();
    }

    /// <summary>What a player wants to say, here or in a room.</summary>
    public static string Line(Request r)
    {
        r.Pace("line", LinesPerMinute);
        var text = r.Written("chatMsg", Rules.LineLength);
        Refusal.Unless(text.Length > 0);
        return text;
    }

    public static ChatLinesRes Read(Request r)
    {
        var clan = ClanMembers.Seen(r);
        Refusal.Unless(clan.id == r.Text("clanId"));
        var from = r.Int("chatIdx");
        return new() { messages = clan.lines.Where(l => l.idx >= from).Select(static l => l.text).ToList(), idx = clan.lastLine };
    }
}
