/*
 * Runs a scripted evening against a harbour and a battle server of its own, and turns the outcome
 * into an exit code. Play leads one player after the other through the lobby in this process,
 * where the current game is shared static state, so each leaves before the next logs in. The
 * second player needs a game at the same time and therefore gets a process of his own, which
 * enters through Run again with other arguments.
 */
using System.Diagnostics;
using Tessarn.Game.Battle.Session;
using Tessarn.Harbour;
using Tessarn.Harbour.Battle;

namespace Tessarn.Workbench.Evening;

/// <summary>Plays an evening in the lobby without a window, with a second player beside, and restarts game and servers in between.</summary>
static class EveningCommand
{
    public const string Use = "plays an evening in the lobby without a window, with a second player beside";
    const string Beside = "--beside";

    public static int Run(string[] args)
    {
        if (args is [Beside, var address, var data, var clanName])
        {
            new Mate(Guest.Settings(data, new(address), "veteran")).Accompany(clanName);
            return 0;
        }
        if (args.Length > 0) throw new ArgumentException("It takes no arguments");
        var watch = Stopwatch.StartNew();
        try
        {
            Play(isAshore: false);
            Console.WriteLine($"evening: a good one, in {watch.Elapsed.TotalSeconds:0.0} s");
            return 0;
        }
        catch (InvalidOperationException fault)
        {
            // Need throws this type, so a failed check becomes a message and exit code 1; other
            // exceptions pass through.
            Console.Error.WriteLine(fault.Message);
            return 1;
        }
    }

    /// <summary>Throws if something isn't as it has to be.</summary>
    /// <param name="isAshore">It is over in seconds, without battles and the second player.</param>
    public static void Play(bool isAshore)
    {
        // Declared first, so disposed last, after the harbour and the battle server that work
        // beside it.
        using var scratch = new ScratchFolder();
        var folder = scratch.Path;
        using var battles = new BattleServer();
        HarbourServer Open(int port)
        {
            var options = new HarbourOptions { DataFolder = Path.Combine(folder, "harbour"), Port = port, Battles = battles, Neighbours = false };
            return HarbourServer.Start(options).Result;
        }
        // Port 0 lets the system pick a free one.
        var harbour = Open(0);
        // The host gets a function, not the server itself, so that he sees the new one after a
        // restart.
        Host Login() => new(Guest.Settings(Path.Combine(folder, "host"), harbour.Address, "rich"), () => harbour, EndBattle);
        // Needs a running battle: Fight calls it only once the game's own state says so.
        void EndBattle() => battles.Latest!.Fight.Finish(GameBattle.selfTeamId);
        try
        {
            new Founder(Guest.Settings(Path.Combine(folder, "founder"), harbour.Address, "rich")).FoundALegion("Salt Wind");
            var host = Login();
            // Kept as a value, because Guest.Id follows whichever game was started last.
            var id = Guest.Id;
            host.Agree("logged in as " + Guest.Me.name);
            host.OpenChests();
            if (!isAshore)
            {
                host.WinABattle();
                host.WatchItAgain();
            }
            host.GoShopping();
            host.WorkInTheDock();

            harbour.DisposeAsync().AsTask().Wait();
            // The same port and data folder let the host, still in his game, reconnect to his
            // account.
            harbour = Open(harbour.Address.Port);
            host.FindTheServersAgain();
            host.HireCrews();
            host.Collect();

            host.Leave();
            // 7 × 86400 = 604800 seconds, one week, added while nobody is logged in.
            harbour.World.ClockOffset += 7 * 86400;
            host = Login();
            Guest.Need(Guest.Id == id, "The restarted game has another account");
            host.Agree("restarted the game a week later");
            host.EndTheSeason();
            host.TakeName("Marlow");
            var code = host.MakeCode();
            if (!isAshore) MeetTheMate(host);
            host.Leave();

            var second = new SecondDevice(Guest.Settings(Path.Combine(folder, "second"), harbour.Address, "regular"));
            second.Follow(code);
            Guest.Need(Guest.Id == id, "The second device has another account");
            second.Leave();
            if (isAshore) return;

            var climber = new Climber(Guest.Settings(Path.Combine(folder, "climber"), harbour.Address, "regular"), EndBattle);
            climber.Climb();
            climber.Leave();
        }
        finally
        {
            harbour.DisposeAsync().AsTask().Wait();
        }

        void MeetTheMate(Host host)
        {
            // Run matches only the four arguments from Beside on; the word before them selects the
            // command.
            string[] accompany = ["evening", Beside, harbour.Address.ToString(), Path.Combine(folder, "mate"), Guest.Me.clanName];
            using var mate = Process.Start("dotnet", [typeof(EveningCommand).Assembly.Location, .. accompany]);
            try
            {
                host.SpendTimeTogether();
                // The wait comes first, since ExitCode throws while the process is still running.
                Guest.Need(mate.WaitForExit(5000) && mate.ExitCode == 0, "The second player did not get home");
            }
            finally
            {
                // Reached with a living process when the host fails midway or the wait runs out.
                if (!mate.HasExited) mate.Kill();
            }
        }
    }
}
