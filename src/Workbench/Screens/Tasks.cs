using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Lobby.Tasks;
using Tessarn.Shared.Account;

namespace Tessarn.Workbench.Screens;

static partial class Open
{
    public static void PopTaskNew(MasterControl lobby)
    {
        var today = lobby.player!.daily;
        (today.statistic.battle, today.statistic.kill, today.statistic.win, today.statistic.chest) = (6, 7, 3, 2);
        (today.statistic.total, today.statistic.progress, today.weekly.total, today.weekly.progress) = (65, 1, 320, 1);
        today.finish = [0, 3];
        Make<TaskPopNew>(lobby).Show(lobby);
    }

    public static void PopAch(MasterControl lobby)
    {
        var player = lobby.player!;
        player.clan = "c1";
        (player.statistic.clan, player.statistic.donate, player.statistic.win, player.statistic.kill, player.statistic.mvp) = (1, 164, 512, 96, 2000);
        player.ach = new() { timely = 3, steady = 5, arms = 5, ever = 6, trembling = 2, combat = Achievement.All };
        Make<AchPop>(lobby).Show(lobby);
    }

    public static void PopSign(MasterControl lobby)
    {
        (lobby.player!.daily.checkin.progress, lobby.player.daily.checkin.active) = (3, true);
        Make<SignPop>(lobby).Show(lobby, false);
    }

    public static void PopSignTaken(MasterControl lobby)
    {
        (lobby.player!.daily.checkin.progress, lobby.player.daily.checkin.active) = (6, false);
        Make<SignPop>(lobby, "PopSign").Show(lobby, false);
    }

    public static void PopFestival(MasterControl lobby)
    {
        lobby.player!.festivalNotice = new() { name = "Regatta", plus = 1.5f, start = "2026-07-01", end = "2026-07-07" };
        Make<FestivalPop>(lobby).Show(lobby);
    }
}
