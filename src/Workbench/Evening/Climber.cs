/*
 * Wins battles until the captain's league changes, then follows the new league through the hall,
 * the trophy road and the ship tab. Each stage reads the account that the battles have changed,
 * and Need ends the evening at the first mismatch. Leaving the game remains the caller's task.
 */
using Tessarn.Game.Lobby.League;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;
using Tessarn.Shared.Tables;

namespace Tessarn.Workbench.Evening;

/// <summary>A captain shortly before the league that opens the hall.</summary>
/// <param name="endBattle">Nobody has ten minutes for a battle.</param>
sealed class Climber(LaunchSettings settings, Action endBattle) : Guest(settings)
{
    public void Climb()
    {
        // The bars come in first.
        Game.Play(2);
        // Me.arena is read afresh after each battle, so the first one that changes the league ends
        // the loop.
        for (var league = Me.arena; Me.arena == league;)
        {
            Press("BtnBattle");
            Fight(null, endBattle);
            // The gains fly in, then the chest.
            Game.Play(6);
        }

        Press("BtnGlory");
        var risen = Game.Stage.FindAny<RankUpView>() ?? throw new InvalidOperationException("The hall doesn't tell of the new league");
        Need(risen.labelLeague.Text == BasePanel.GetArenaName(Me.arena), "The hall names another league");
        Press("ItemRankUp(Clone)/BtnConfirm", "BtnBattle", "MenuArena");
        var (ship, part) = ShipOutsideDB.shipOutside!.trophyRewards[Me.arena].Part!.Value;
        // Counted before the claims below, which add to it.
        var parts = Me.dock.ships[ship].modules[part];
        while (Me.statistic.road is var stop && stop <= Me.arena)
        {
            Press($"ItemArenaIcon/{stop}/ItemReward/BtnClaim");
            // Without progress here the loop would press the same stop forever.
            Need(Me.statistic.road > stop, "A stop of the trophy road can't be claimed");
        }
        Press("PopLeagueReward(Clone)/ItemTop/BtnClose", "BtnShip", ShipOutsideDB.shipOutside.shipsBase[ship].name + "/SpriteBg");
        var held = Read($"PopBuild(Clone)/SpriteBg/SpritePB/{part}/SpriteInfoBack/LabelLvInfo");
        // The slash keeps longer numbers out: after 4 parts, "5/" passes and "50/" does not.
        Need(held.StartsWith($"{parts + 1}/", StringComparison.Ordinal), $"The ship tab has {held} parts, not {parts + 1}");
        Console.WriteLine("won the way into a new league: the hall shows it, the road has given its part, and the ship tab counts it");
    }
}
