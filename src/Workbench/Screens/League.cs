using Tessarn.Engine.Scenes;
using Tessarn.Game.Lobby.Home;
using Tessarn.Game.Lobby.League;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Lobby.Spare;
using Tessarn.Game.Services;

namespace Tessarn.Workbench.Screens;

static partial class Open
{
    public static void LeagueModule(MasterControl lobby)
    {
        TessarnFileMgr.Instance.SaveLeagueLv(lobby.player!.arena);
        InHall<LeagueModule>(lobby, "LeagueModule").Show(lobby, 0);
    }

    /// <summary>Without a legion.</summary>
    public static void LeagueModuleLegion(MasterControl lobby) => InHall<LeagueModule>(lobby, "LeagueModule").Show(lobby, 1);
    public static void RankModule(MasterControl lobby) => InHall<RankModule>(lobby, "RankModule").Show(lobby, 2);
    public static void RankModuleLegions(MasterControl lobby) => InHall<RankModule>(lobby, "RankModule").Show(lobby, 3);
    public static void ItemRankUp(MasterControl lobby) => InHall<RankUpView>(lobby, "ItemRankUp").Show(16, 15, false, static () => { });
    public static void ItemRankDown(MasterControl lobby) => InHall<RankUpView>(lobby, "ItemRankUp").Show(12, 13, true, static () => { });
    public static void ItemChestOpen(MasterControl lobby)
    {
        (lobby.player!.crystal, lobby.player.statistic.lastScore, lobby.player.statistic.currentScore) = (612, 5612, 5000);
        InHall<SeasonChest>(lobby, "ItemChestOpen").Show(15, false, static () => { });
    }
    public static void ItemChestOpenLegion(MasterControl lobby) => InHall<SeasonChest>(lobby, "ItemChestOpen").Show(21, true, static () => { });
    public static void PopLeagueReward(MasterControl lobby) => Make<LeagueRewardPop>(lobby).Show(lobby);
    public static void PopIntroduce(MasterControl lobby) => Make<IntroducePop>(lobby).Show(lobby, "Climb up in the League competitions for even bigger reward!", false);
    public static void PopUnlockMap(MasterControl lobby) => Make<UnlockMapPop>(lobby).Show(lobby);

    /// <summary>A view as it stands in the hall.</summary>
    static T InHall<T>(MasterControl lobby, string name) where T : Component
    {
        lobby.activeMP.OrNull()?.Object.Destroy();
        lobby.SwitchCamera(false);
        var hall = Make<HallPanel>(lobby, "ContainerHall");
        hall.Init(lobby);
        foreach (var first in hall.itemRight.Children.ToArray()) first.Object.Destroy();
        return lobby.Create(name, hall.itemRight)!.Get<T>()!;
    }
}
