using System.Diagnostics;
using Tessarn.Harbour;

namespace Tessarn.Workbench.Crowd;

/// <summary>
/// An evening of many players: servers in a process of their own, and pairs at the wire who talk, open rooms, join them and fight.
/// It ends by itself and speaks to this machine alone.
/// </summary>
static class CrowdMeasure
{
    const int Pairs = 250, Battles = 200, Minutes = 6, Clans = 10, SigningIn = 8;
    const int UsualFrame = 100, SlowestFrame = 150, SlowestCommand = 50;

    /// <summary>Fails when the servers don't hold in every minute what is asked of them.</summary>
    public static int Run()
    {
        using var data = new ScratchFolder();
        using var server = Process.Start("dotnet", [typeof(HarbourServer).Assembly.Location, "--data", data.Path, "--end-with-games"]);
        try
        {
            Uri? address;
            while ((address = Moorings.Announced(data.Path)) == null)
                if (server.WaitForExit(50)) throw new InvalidOperationException("The servers don't open");
            // As long as this line stands the servers stay, and no longer if the measure is broken off.
            using var http = new HttpClient();
            using var line = http.GetStreamAsync(new Uri(address, "game")).Result;
            return Spend(server, address).Result ? 0 : 1;
        }
        finally
        {
            server.Kill();
            server.WaitForExit();
        }
    }

    static async Task<bool> Spend(Process server, Uri address)
    {
        using var links = new Links();
        using var sea = new SemaphoreSlim(Battles);
        using var evening = new CancellationTokenSource();
        var diary = new Diary();
        var sailors = Enumerable.Range(0, Pairs * 2).Select(number => new Sailor(address, links, diary, number)).ToList();
        var lives = new Task[Pairs];
        var watch = Stopwatch.StartNew();
        for (var clan = 0; clan < Clans; clan++) await sailors[clan].SignIn("veteran");
        await Parallel.ForAsync(0, Pairs, new ParallelOptions { MaxDegreeOfParallelism = SigningIn }, async (pair, _) =>
        {
            var (host, mate) = (sailors[pair], sailors[pair + Pairs]);
            if (pair >= Clans) await host.SignIn("regular");
            await mate.SignIn("regular");
            foreach (var sailor in new[] { host, mate }) await sailor.Join(sailors[pair % Clans].Clan);
            lives[pair] = new Pair(host, mate, sea, diary).Live(evening.Token);
        });
        Console.WriteLine($"""
            {sailors.Count} players have signed in after {watch.Elapsed.TotalSeconds:0} s. Wanted in every minute:
            a battle frame each {UsualFrame} ms, 99 of 100 below {SlowestFrame} ms; 99 of 100 commands below {SlowestCommand} ms
            minute   battles   over   frames, 99 of 100   commands, 99 of 100   servers
            """);
        var holds = true;
        diary.Turn();
        for (var minute = 1; minute <= Minutes; minute++)
        {
            var worked = server.TotalProcessorTime;
            await Task.Delay(TimeSpan.FromMinutes(1));
            var page = diary.Turn();
            server.Refresh();
            var (frame, slowFrame) = (page.Frames.Within(0.5), page.Frames.Within(0.99));
            var (command, slowCommand) = (page.Commands.Within(0.5), page.Commands.Within(0.99));
            var processors = (server.TotalProcessorTime - worked).TotalMinutes;
            var isHeld = Math.Abs(frame - UsualFrame) <= 1 && slowFrame < SlowestFrame && slowCommand < SlowestCommand;
            holds &= isHeld;
            Console.WriteLine($"{minute,6} {Battles - sea.CurrentCount,9} {page.Battles,6} {frame,8} ms {slowFrame,5} ms "
                + $"{command,10} ms {slowCommand,6} ms {server.WorkingSet64 >> 20,7} MB, {processors:0.0} processors{(isHeld ? "" : "  TOO SLOW")}");
        }
        await evening.CancelAsync();
        await Task.WhenAll(lives);
        foreach (var sailor in sailors) sailor.Dispose();
        return holds;
    }
}
