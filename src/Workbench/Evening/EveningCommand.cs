using System.Diagnostics;
using Tessarn.Game.Battle.Session;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Harbour;
using Tessarn.Harbour.Battle;

namespace Tessarn.Workbench.Evening;

/// <summary>Plays an evening in the lobby without a window, with a second player beside, and restarts game and servers in between.</summary>
static class EveningCommand
{
    const string Beside = "--beside";

    public static int Run(string[] args)
    {
        if (args is [Beside, var address, var data, var clanName])
        {
            new Mate(Guest.Settings(data, new(address), "veteran")).Accompany(clanName);
            return 0;
        }
        if (args.Length > 0) throw new ArgumentException("It takes no arguments");
        var folder = Directory.CreateTempSubdirectory("evening").FullName;
        var watch = Stopwatch.StartNew();
        try
        {
            Play(folder);
            Console.WriteLine($"lobby: a good evening, in {watch.Elapsed.TotalSeconds:0.0} s");
            return 0;
        }
        catch (InvalidOperationException fault)
        {
            Console.Error.WriteLine(fault.Message);
            return 1;
        }
        finally
        {
            Directory.Delete(folder, recursive: true);
        }
    }

    static void Play(string folder)
    {
        using var battles = new BattleServer();
        HarbourServer Open(int port) =>
            HarbourServer.Start(new HarbourOptions { DataFolder = Path.Combine(folder, "harbour"), Port = port, Battles = battles, Neighbours = false }).Result;
        var harbour = Open(0);
        Host Login() => new(Guest.Settings(Path.Combine(folder, "host"), harbour.Address, "rich"), () => harbour, EndBattle);
        void EndBattle() => battles.Latest!.Fight.Finish(GameBattle.selfTeamId);
        try
        {
            new Founder(Guest.Settings(Path.Combine(folder, "founder"), harbour.Address, "rich")).FoundALegion("Salt Wind");
            var host = Login();
            var id = Guest.Id;
            host.Agree("logged in as " + Guest.Me.name);
            host.OpenChests();
            host.WinABattle();
            host.WatchItAgain();
            host.GoShopping();
            host.WorkInTheDock();

            harbour.DisposeAsync().AsTask().Wait();
            harbour = Open(harbour.Address.Port);
            host.Agree("restarted the servers");
            host.HireCrews();
            host.Collect();

            ChatSocket.Instance.Close();
            harbour.World.ClockOffset += 7 * 86400;
            host = Login();
            if (Guest.Id != id) throw new InvalidOperationException("The restarted game has another account");
            host.Agree("restarted the game a week later");
            host.EndTheSeason();
            host.TakeName("Marlow");
            var code = host.MakeCode();
            using var mate = Process.Start("dotnet", [typeof(EveningCommand).Assembly.Location, "lobby", Beside, harbour.Address.ToString(), Path.Combine(folder, "mate"), Guest.Me.clanName]);
            try
            {
                host.SpendTimeTogether();
                if (!mate.WaitForExit(5000) || mate.ExitCode != 0) throw new InvalidOperationException("The second player did not get home");
            }
            finally
            {
                if (!mate.HasExited) mate.Kill();
            }
            if (host.Game.Faults.Count > 0) throw new InvalidOperationException(string.Join("\n", host.Game.Faults));

            ChatSocket.Instance.Close();
            var second = new SecondDevice(Guest.Settings(Path.Combine(folder, "second"), harbour.Address, "regular"));
            second.Follow(code);
            if (Guest.Id != id) throw new InvalidOperationException("The second device has another account");
            if (second.Game.Faults.Count > 0) throw new InvalidOperationException(string.Join("\n", second.Game.Faults));

            ChatSocket.Instance.Close();
            var climber = new Climber(Guest.Settings(Path.Combine(folder, "climber"), harbour.Address, "regular"), EndBattle);
            climber.Climb();
            if (climber.Game.Faults.Count > 0) throw new InvalidOperationException(string.Join("\n", climber.Game.Faults));
        }
        finally
        {
            harbour.DisposeAsync().AsTask().Wait();
        }
    }
}
