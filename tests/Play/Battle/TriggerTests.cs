using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Shared.Tables;
using Tessarn.Workbench;
using Xunit;

namespace Tessarn.Tests.Play.Battle;

/// <summary>What the captain's buttons do, and what his screen says of his weapons.</summary>
public sealed class TriggerTests : SeaTest
{
    const int Tempest = 10, Narwhal = 15;
    static readonly Key[] triggers = [Key.MouseLeft, Key.MouseRight, Key.Space];

    /// <summary>Main guns fire together, tubes and aircraft one mount at a time, secondary guns as long as the button is held.</summary>
    [Theory]
    [InlineData(Tempest), InlineData(Carrier), InlineData(Narwhal)]
    public void Each_button_hurts_the_enemy_with_its_own_weapon_and_the_plate_tells_when_that_may_fire_again(int ship)
    {
        Sail(side: 2, DeathmatchMap, ship);
        // Nobody shoots the aircraft down.
        foreach (var seat in Enemies) seat.Ship.df = 0;
        var (own, weapon, captain) = (Own, ShipDB.pros[ship].weapon, new Captain(Game));
        foreach (var (i, skill) in new[] { weapon.first, weapon.second, weapon.third }.Index())
        {
            if (skill == ShipDB.SKILL_DIVE) continue;
            var (type, line) = skill switch
            {
                ShipDB.SKILL_CANNON => (ShipDB.GUN_CANNON, "Cannon"),
                ShipDB.SKILL_TORPEDO => (ShipDB.GUN_TORPEDO, "Torpedo"),
                ShipDB.SKILL_SUB => (ShipDB.GUN_SUB, "SubGun"),
                _ => (ShipDB.GUN_PLANE, "Plane"),
            };
            LayBeside(Enemies[i], ship == Narwhal ? 0 : 70);
            Assert.True(Game.PlayUntil(() => captain.LookAt(Enemies[i].Body.GetPos() - own.Body.GetPos()) && Battle.viWorld.IsEnemyShipLocked, 20));
            Assert.True(Game.PlayUntil(() => Reloading().Count == 0, 60));
            Game.Play(0.3f);
            Assert.Empty(Shown());
            var (dealt, told) = (own.Tally.Damage, new Dictionary<string, string>());
            Game.Stage.Keyboard.Press(triggers[i]);
            Game.Play(0.6f);
            Game.Stage.Keyboard.Release(triggers[i]);
            Game.Play(0.3f);
            var mounts = own.Body.property.cannons.FindAll(gun => gun.type == type).Count;
            var left = Reloading();
            Assert.Equal((skill, type == ShipDB.GUN_CANNON ? mounts : type == ShipDB.GUN_SUB ? 0 : 1), (skill, left.Count));
            Assert.Equal(left, Shown(), static (server, shown) => Math.Abs(server - shown) <= 1);
            Game.PlayUntil(() =>
            {
                var lines = Hud.killPanel.gridHit.Transform.Children.Where(static item => item.Object.IsActive).ToList();
                foreach (var it in lines) told[it.Object.Name] = it.Object.GetBelow<Label>()!.Text;
                return told.Count > 0 && lines.Count == 0;
            }, 12);
            Assert.Equal([new(line, (own.Tally.Damage - dealt).ToString("N0"))], told);
        }

        // In whole seconds.
        List<int> Reloading() => [.. Fight.Gunnery.Reloading(own, Fight.Frame).Select(static gun => (int)(gun.reload + 9) / 10).Order()];
        static List<int> Shown() => [.. Hud.playerUI!.guns.Where(static cell => cell.cdTime.Enabled).Select(static cell => int.Parse(cell.cdTime.Text)).Order()];
    }
}
