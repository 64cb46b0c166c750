using Tessarn.Engine.Graphics;
using Tessarn.Game.Flow;
using Tessarn.Shared.Sim;

namespace Tessarn.Workbench.Evening;

// On the home tab: chests, the way into battle, and recorded ones.
sealed partial class Host
{
    const string Chest = "PopGoldenChest(Clone)/SpriteBg/", Record = "ItemRecord(Clone)/";

    public void OpenChests()
    {
        // The bars come in first.
        Game.Play(2);
        Press("TableGet/Slot0/0/SpriteBg");
        LookThrough();
        UnlockAndOpen(1);
        Agree("opened a chest that was ready, and one for gems");
    }

    void UnlockAndOpen(int slot)
    {
        var chest = $"TableGet/Slot{slot}/{slot}/SpriteBg";
        Press(chest, Chest + "ItemUnlock/BtnUnlock", chest, Chest + "ItemWait/BtnOpen");
        LookThrough();
    }

    /// <summary>A victory brings trophies, gold and a chest, and the bar counts them.</summary>
    public void WinABattle()
    {
        var (score, gold, chests) = (Me.score, Me.gold, Me.bonus.chests.ConvertAll(static chest => chest.empty));
        Press("BtnBattle");
        Fight(null, endBattle);
        // The gains fly in, then the chest.
        Game.Play(6);
        var slot = Enumerable.Range(0, chests.Count).FirstOrDefault(i => chests[i] && !Me.bonus.chests[i].empty, -1);
        var bar = Game.Lobby.topInfo!;
        Need(slot >= 0 && Me.score > score && Me.gold > gold, "The victory has brought nothing");
        Need((bar.scoreRecord, bar.goldRecord) == (Me.score, Me.gold), "The bar hasn't counted the gains");
        UnlockAndOpen(slot);
        Agree($"won a battle, {Me.score - score} trophies and a chest, and opened it");
    }

    /// <summary>A watched battle leads back into the list, which then tells who won.</summary>
    public void WatchItAgain()
    {
        Press("MenuRecord", Record + "ItemBottom/BtnGet");
        Fight(null, LookAtTheFleet);
        Game.Play(3);
        var told = Read(Record + "ItemTop/TableRegionA/LabelResult") + Read(Record + "ItemTop/TableRegionB/LabelResult");
        Need(told != "", "The list doesn't tell who won");
        Press("PopBattleRecord(Clone)/SpriteBg/BtnClose");
        Console.WriteLine("watched it again, and came back to the list");
    }

    /// <summary>A recorded battle begins with ships in view.</summary>
    void LookAtTheFleet()
    {
        Game.Play(1);
        var view = Camera.Main!;
        Need(GameCore.Instance.battle!.remoteWorld!.ships.Exists(IsInView), "The recorded battle begins over an empty sea");

        bool IsInView(PhysicsShipObj ship) =>
            view.WorldToViewport(new(ship.GetPos().X, 0, ship.GetPos().Y)) is { X: > 0 and < 1, Y: > 0 and < 1, Z: > 0 };
    }
}
