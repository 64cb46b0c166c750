using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Lobby.Shop;
using Tessarn.Game.Notes;
using Tessarn.Game.Platform;

namespace Tessarn.Game.Lobby.Root;

// The player's chests are opened here, wherever the button stands.
partial class MasterControl
{
    const int TrainingChest = -1;

    /// <summary>Opens a chest and reveals what was in it.</summary>
    /// <param name="gems">What it costs before its time.</param>
    public void OpenChest(int place, int gems = 0, Action? opened = null)
    {
        var player = this.player!;
        RerodeviIO.OpenChestMsg(reply =>
        {
            if (!reply.success) return;
            var haul = player.UpdateOpenInfo(reply);
            if (place != Rules.FreeChest) player.FinishLesson(GameConfig.GUIDE_CHEST_OPEN);
            if (!this.IsAlive()) return;
            RefreshNowPanelGemOrGold();
            if (place == Rules.FreeChest) OpenChestEffect(haul, Transform, 0, TalkingDataReport.FREE_CHEST, player.arena, 0, false, "");
            else
            {
                var chest = player.bonus.chests[place];
                OpenChestEffect(haul, Transform, chest.quality == 0 ? TrainingChest : chest.quality, TalkingDataReport.BATTLE_CHEST,
                    chest.arena, gems, chest.mvp, chest.festival?.name ?? "");
            }
            opened?.Invoke();
        }, player.id, place, gems);
    }

    /// <summary>Reveals what a chest held.</summary>
    /// <param name="origin">Where the chest came from, as the reports count it.</param>
    /// <param name="cost">Gems paid for it.</param>
    public void OpenChestEffect(ChestHaul haul, Transform parent, int quality, int origin, int arena, int cost, bool isMvp, string holiday)
    {
        var shownArena = quality is 7 or 8 or 9 ? -1 : arena;
        Open<OpenChestPop>("PopOpenChest", parent)?.Show(this, haul, quality, origin, cost, shownArena, isMvp, holiday);
    }
}
