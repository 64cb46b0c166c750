/*
 * Checks how ChatMsgData takes in, hands out and closes the lines of a clan's chat while a driven
 * game is connected to a server. Each test begins with Join, which sets the game, clan and mate
 * that the helpers share. Do, Tell and Say then write lines on the server in the mate's name and
 * return the number of the last one. ReadTo and Closes call Store.Update themselves, since no open
 * tab does it here, and wait for a line to come or to be closed.
 */
using Tessarn.Game.Flow;
using Tessarn.Game.Lobby.Chat;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Services;
using Tessarn.Harbour.Lobby;
using Tessarn.Shared.Account;
using Tessarn.Shared.Base;
using Tessarn.Workbench;
using Xunit;

namespace Tessarn.Tests.Play.Lobby;

/// <summary>The store of the clan's chat, against the real server.</summary>
public sealed class ChatTests : GameTest
{
    DrivenGame game = null!;
    /// <summary>
    /// Tell and Say write to whatever clan stands here, so a test that moves the account to another
    /// clan has to replace it.
    /// </summary>
    Clan clan = null!;
    Player mate = null!;

    static ChatMsgData Store => ChatMsgData.Instance;

    /// <summary>Signs in a member of a clan of two. The other one does what the test wants.</summary>
    void Join(Action? before = null)
    {
        // The first start is there to have an account whose Me.id can enter the clan; the second
        // one then starts the game as a member. The two entries leave the two Join lines that
        // later show up at the head of the chat.
        game = StartInLobby("--account", "vip");
        Do(world =>
        {
            var leader = Newcomer.Create(world, [], "SE", "vip");
            (mate, clan) = (leader.player, ClanMembers.New(world, "Low Water", "SE"));
            ClanMembers.Enter(world, clan, leader, ClanRank.Commander);
            ClanMembers.Enter(world, clan, world.Accounts.Open(Me.id)!, ClanRank.Recruit);
        });
        before?.Invoke();
        game = StartInLobby("--account", "vip");
        // Waits for the socket too, so that what a test tells next reaches a game that is already
        // listening.
        game.ReachLive(() => Store.Initialized() && ChatSocket.Instance.IsOpen());
    }

    void Do(Action<World> change) => Harbour.Change(() => change(Harbour.World));

    int Tell(BaseMsgType kind, BaseMsg line)
    {
        Do(world => Chat.Add(world, world.Clans.Open(clan.id)!, kind, mate, line));
        // Read after the change, because the line gets its number while it is added.
        return line.idx;
    }

    /// <summary>So many lines at once.</summary>
    int Say(int lines)
    {
        // The whole batch goes into a single change, and the number of its last line is what
        // ReadTo can wait for.
        var last = 0;
        Do(world => { for (var i = 0; i < lines; i++) last = Chat.Say(world, world.Clans.Open(clan.id)!, mate, "Line " + i); });
        return last;
    }

    int Say(string text) => Tell(BaseMsgType.Chat, new ChatMsg { msg = text, job = ClanRank.Commander });

    /// <summary>Does as the open tab does, until that line has come.</summary>
    List<BaseMsg> ReadTo(int line)
    {
        // Gathers over several rounds: each one updates the store and empties its queue until
        // GetWaitMsg gives null. Lines that come along with the awaited one are returned as well.
        var read = new List<BaseMsg>();
        game.ReachLive(() =>
        {
            Store.Update();
            while (Store.GetWaitMsg() is { } msg) read.Add(msg);
            return read.Exists(msg => msg.idx == line);
        });
        return read;
    }

    /// <summary>
    /// Takes no new lines but watches the object handed out earlier, whose own flag the store has
    /// to set. False means that it did not happen in time.
    /// </summary>
    bool Closes(BaseMsg msg) => game.Await(() =>
    {
        Store.Update();
        return msg.destory;
    });

    [Fact]
    public async Task Lines_come_in_order_also_after_the_connection_was_lost_and_close_when_they_are_done()
    {
        Join();
        Do(world => Parts.Open(world, world.Clans.Open(clan.id)!, mate, new PartRequest { shipId = 1, part = 0, left = 1 }));
        var ask = Tell(BaseMsgType.AskClan, new AskLegionMsg { msg = new() { id = "p1", name = "Wren" } });
        Do(world =>
        {
            // Adds a line whose status cannot be read as a number, past Chat.Add and with its own
            // place in the count. It is missing from the kinds expected below, so the store has to
            // skip it and still deliver what follows.
            var chat = world.Clans.Open(clan.id)!;
            chat.lines.Add(new() { idx = ++chat.lastLine, text = """{"msgType":7,"status":"not a number"}""" });
        });
        var read = ReadTo(Say("Good wind today."));
        BaseMsgType[] kinds = [BaseMsgType.Join, BaseMsgType.Join, BaseMsgType.Request, BaseMsgType.AskClan, BaseMsgType.Chat];
        Assert.Equal(kinds, read.Select(static msg => msg.Kind));

        // Closes the earlier question by naming its number in msgIdx; read[3] is that question.
        Tell(BaseMsgType.AskClan, new AskLegionMsg { status = 1, msgIdx = ask, msg = new() { id = "p1", name = "Wren" } });
        Assert.True(Closes(read[3]));
        Do(world =>
        {
            var members = world.Clans.Open(clan.id)!;
            // Gives the account parts to hand over. The request has one left to fill, so giving 1
            // completes it and its line has to close.
            world.Accounts.Open(Me.id)!.player.dock.ships[1].modules[0] = 5;
            Parts.Give(world, members, members.requests[0], world.Accounts.Open(Me.id)!, 1);
        });
        Assert.True(Closes(read[2]));

        // Kept so that the new server opens where the game looks for the old one. Of the chat
        // lines just the missed one may come, not "Good wind today." again.
        var port = Harbour.Address.Port;
        await Harbour.DisposeAsync();
        await OpenHarbour(port);
        var missed = Say("Anyone there?");
        Assert.Equal(["Anyone there?"], ReadTo(missed).OfType<ChatMsg>().Select(static msg => msg.msg));
    }

    /// <summary>What comes while another tab is open costs one fetch; what one can act on stays with the newest lines.</summary>
    [Fact]
    public void Of_a_thousand_lines_that_nobody_saw_few_are_kept()
    {
        Join();
        var seen = ReadTo(Say("Seen")).Count;
        Say(500);
        // The server lets nobody fall behind by more than a thousand events.
        HearAll(game);
        Do(world =>
        {
            Parts.Open(world, world.Clans.Open(clan.id)!, mate, new() { shipId = 1, part = 0, left = 3 });
            Parts.Open(world, world.Clans.Open(clan.id)!, mate, new() { shipId = 1, part = 0, left = 3, isTrade = true });
        });
        Tell(BaseMsgType.AskClan, new AskLegionMsg { msg = new() { id = "p1", name = "Wren" } });
        Tell(BaseMsgType.TeamBattle, new TeamBattleMsg { teamId = "t1", leader = new() { [mate.id] = "{}" } });
        var last = Say(500);
        HearAll(game);
        // Forgets the requests made so far, so that the count below covers what opening the chat
        // costs.
        Requests.Clear();
        Store.Active(null);
        var read = ReadTo(last);
        var open = read.FindAll(static msg => msg.Kind is not (BaseMsgType.Chat or BaseMsgType.Join));
        // Three lines were seen before, two Join and "Seen", so 67 are expected: the four that can
        // be acted on and 63 others. Those four are older than the last 500 lines and would be
        // lost if age alone decided.
        Assert.Equal(seen + 64, read.Count);
        Assert.Equal([BaseMsgType.Request, BaseMsgType.Trade, BaseMsgType.AskClan, BaseMsgType.TeamBattle], open.Select(static msg => msg.Kind));
        Assert.Equal(1, Asked("getChatMsg"));

        // A full chat lets its oldest line go, but none that waits for an answer.
        ReadTo(Say(200));
        Assert.True(read[0].destory);
        Assert.DoesNotContain(open, static msg => msg.destory);
    }

    [Fact]
    public void Who_is_sent_away_learns_it_and_reads_the_next_clan_from_its_first_line()
    {
        Join();
        ReadTo(Say("Out with him."));
        Do(world =>
        {
            ClanMembers.Remove(world, world.Accounts.Open(Me.id)!);
            world.Push(Me.id, PushEvents.LEAGION_JOB, -1);
        });
        game.ReachLive(() =>
        {
            Store.Update();
            return Store.NeedKick();
        });
        GameCore.Instance.LeaveClan();

        Do(world =>
        {
            clan = ClanMembers.New(world, "Paper Lanterns", "SE");
            ClanMembers.Enter(world, clan, world.Accounts.Open(Me.id)!, ClanRank.Recruit);
        });
        Me.clan = clan.id;
        Store.Active(null);
        var read = ReadTo(Say("Welcome!"));
        // The old clan's chat had been read beyond number 1. If the store kept that place, it
        // would take the new clan's first line for one already read.
        Assert.Equal((1, "Welcome!"), (read[0].idx, Assert.Single(read.OfType<ChatMsg>()).msg));
        Assert.False(Store.NeedKick());

        // Nor does another captain on this device read what was said to him.
        var before = Me.id;
        LaunchSettings.Current.account = "rich";
        GameCore.Instance.ChangeAccount();
        // Waits for another id as well, since the store of the captain before may still count as
        // initialized.
        game.Reach(() => Me.id != before && Store.Initialized());
        clan = Harbour.World.Clans.Find(Me.clan)!;
        Store.Active(null);
        Assert.DoesNotContain(ReadTo(Say("Ahoy!")), static msg => msg is ChatMsg { msg: "Welcome!" });
    }

    /// <param name="told">How a challenge went, line by line.</param>
    /// <param name="left">What of it still stands in the chat.</param>
    [Theory]
    [InlineData(new[] { 0 }, new[] { 0 })]
    [InlineData(new[] { 0, 2 }, new int[0])]
    [InlineData(new[] { 0, 1 }, new[] { 1 })]
    [InlineData(new[] { 0, 1, 3 }, new[] { 3 })]
    public void Of_a_challenge_only_the_last_news_stands(int[] told, int[] left)
    {
        Join();
        // The shared roomId makes these lines news of one challenge, and the end 900 seconds ahead
        // keeps them from running out. Told 0, 1 and 3, the store closes the first two and leaves
        // 3; a 2 closes what came before and does not stay itself.
        foreach (var status in told)
            Tell(BaseMsgType.Challenge, new AskLegionMsg { status = status, roomId = "r1", ttl = GameTime.getTime() + 900 });
        var read = ReadTo(Say("Well?")).OfType<AskLegionMsg>().ToList();
        // One more round after the last line has been read, so that the store can close what is
        // outdated before the flags are compared.
        Store.Update();
        Assert.Equal(left, read.Where(static msg => !msg.destory).Select(static msg => msg.status));
    }
}
