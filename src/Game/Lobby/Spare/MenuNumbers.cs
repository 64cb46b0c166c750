using Tessarn.Game.Lobby.Crews;
using Tessarn.Game.Lobby.Home;
using Tessarn.Game.Lobby.Ships;
using Tessarn.Game.Services;

namespace Tessarn.Game.Lobby.Spare;

/// <summary>The pages of the tabs, as each tab could name its own.</summary>
public static class MenuNumbers
{
    extension(HallPanel)
    {
        public static int MENU_MY_LEAGUE_INDEX => HallMenu.MyLeague;
        public static int MENU_LEGION_LEAGUE_INDEX => HallMenu.LegionLeague;
        public static int MENU_MY_RANK_INDEX => HallMenu.TopPlayers;
        public static int MENU_LEGION_RANK_INDEX => HallMenu.TopLegions;
        public static int MENU_ROOM_INDEX => HallMenu.Rooms;
    }

    extension(ShipPanel)
    {
        public static int MENU_SHIP_INDEX => ShipMenu.Ships;
        public static int MENU_CREW_INDEX => ShipMenu.Crews;
        public static int MENU_TT_INDEX => ShipMenu.Tokens;
    }

    extension(CrewModule)
    {
        public static int menuAllotIndex => CrewMenu.Allocate;
        public static int menuArchivesIndex => CrewMenu.Files;
        public static int menuGainIndex => CrewMenu.Recruit;
    }
}
