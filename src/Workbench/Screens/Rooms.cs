using Tessarn.Game.Lobby.Rooms;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Services;
using Tessarn.Shared.Account;

namespace Tessarn.Workbench.Screens;

static partial class Open
{
    public static void RoomModule(MasterControl lobby) => Hall(lobby, HallMenu.Rooms);
    public static void PopPassword(MasterControl lobby) => Make<PasswordPop>(lobby).Show(lobby, static _ => { });
    public static void ItemRoom(MasterControl lobby) => Alone<RoomRow>(lobby).Show(new()
    {
        leader = "2", password = "*",
        players =
        [
            .. Enumerable.Range(0, 10).Select(static i => new RoomPlayer
            {
                id = $"{i}", name = "Deepwater_77", clan = "1", clanName = "Coral Line", region = "BR", status = i % 3,
            }),
        ],
    }, static _ => { });
}
