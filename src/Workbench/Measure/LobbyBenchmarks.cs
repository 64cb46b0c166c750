/*
 * Measures the lobby: frames during a tab change against usual ones, a small saved command against
 * a bare write and packing, and a login against packing its reply. The lobby runs in this process
 * on a database in a scratch folder, and requests go straight to Handle without a network. Folder
 * and store are disposed when the iterator in All ends, so each benchmark has to be run before the
 * next is fetched.
 */
using System.Text;
using Microsoft.Extensions.Logging.Abstractions;
using Tessarn.Harbour;
using Tessarn.Harbour.Lobby;
using Tessarn.Harbour.Store;
using Tessarn.Shared.Base;

namespace Tessarn.Workbench.Measure;

static class LobbyBenchmarks
{
    const int Repeats = 500;

    public static IEnumerable<Benchmark> All()
    {
        // Both figures come out of a single run, started by whichever is read first. Further
        // rounds read the same pair again.
        var tabs = new Lazy<(double Dearest, double Usual)>(TabMeasure.Run);
        yield return new("the dearest frame while the tab changes, 95 times of a hundred", "a usual frame", 2,
            () => tabs.Value.Dearest,
            () => tabs.Value.Usual);

        Tables.Load();
        using var data = new ScratchFolder();
        using var store = new Store(Path.Combine(data.Path, "harbour.db"));
        var world = new World(store, new Random(1), null);
        var lobby = new LobbyServer(world, NullLogger.Instance);
        var login = """
            {"gameId":{"udId":"measure+rich"},"loginType":0,"channel":0,"bundleId":"","deviceType":"","language":"en","needCreate":true,
            "fps":0,"ctrMode":0,"region":"SE"}
            """u8.ToArray();
        var cookie = lobby.Handle("login", login, null)!.Cookie;
        // The login above created the account, as needCreate asks. Single throws unless exactly
        // one account is not a computer's.
        var account = world.Accounts.All.Single(static a => !a.isComputer);
        // Two texts in turn: a command that changes nothing would not be saved.
        byte[][] guides = [Guide("10"), Guide("11")];
        // Tries both texts before any timing, so a refused command stops the run here.
        foreach (var guide in guides) Accepted("changeGuide", guide, cookie);
        var row = JSON.Dump(account, skipNull: true);
        // Shared by both sides: it alternates the two guides, and makes each bare row differ from
        // the one before.
        var next = 0;

        yield return new("a small command, saved and packed", "a bare row written and a bare reply packed", 8,
            () => Benchmark.Each(Repeats, () => lobby.Handle("changeGuide", guides[next++ % 2], cookie)),
            () => Benchmark.Each(Repeats, () =>
            {
                store.Write([("measure", "row", row + next++)]);
                SecureTools.CompressLZMA("""{"gameGuide":-1,"success":true,"ts":1800000000}"""u8);
            }));

        // Accepted returns the reply unpacked, which is what the yardstick needs in order to pack
        // it again.
        var reply = Accepted("login", login, null);
        yield return new("a login", "packing its reply", 4,
            () => Benchmark.Each(Repeats, () => lobby.Handle("login", login, null)),
            () => Benchmark.Each(Repeats, () => SecureTools.CompressLZMA(reply)));

        byte[] Guide(string lessons)
        {
            // Zeros fill the text up to GUIDE_CODE digits, so the two guides differ in their
            // second digit alone.
            var digits = lessons.PadRight(GameConfig.GUIDE_CODE, '0');
            return Encoding.UTF8.GetBytes($$"""{"id":"{{account.Id}}","gameNewGuide":"{{digits}}"}""");
        }

        // Refusals are fast, and would pass for a good figure.
        byte[] Accepted(string command, byte[] arguments, string? session)
        {
            var answer = SecureTools.DecompressFileLZMA(lobby.Handle(command, arguments, session)!.Body)!;
            var isAccepted = answer.AsSpan().IndexOf("\"success\":true"u8) >= 0;
            return isAccepted ? answer : throw new InvalidOperationException($"The lobby refuses {command}: {Encoding.UTF8.GetString(answer)}");
        }
    }
}
