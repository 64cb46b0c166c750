using System.Numerics;
using Tessarn.Engine.Physics;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Battle.Hud;
using Tessarn.Game.Battle.Session;
using Tessarn.Game.Battle.World.Models;
using Tessarn.Shared.Sim;
using Xunit;

namespace Tessarn.Tests.Play.Battle;

/// <summary>Signs on the screen point to where a danger is, wherever the captain looks, and go with it.</summary>
public sealed class WarningTests : SeaTest
{
    static readonly float[] turns = [0, 1200, -2400];

    [Fact]
    public void Who_is_hit_sees_from_where_and_the_worse_he_stands_the_redder()
    {
        Sail(side: 2);
        var danger = Game.Stage.FindAny<ShowDanger>()!;
        var arrow = danger.arrow;
        var (reds, cracks) = (new List<float>(), new List<bool>());
        foreach (var turn in turns)
        {
            Look(turn);
            Game.Play(1);
            Strike(Enemies[0], Own, Own.Body.GetMaxHp() * 0.25f);
            reds.Add(0);
            cracks.Add(false);
            Game.Reach(() => arrow.Alpha > 0.5f, 2);
            Assert.InRange(Away(Enemies[0].Body.GetPos(), arrow.Transform.Children[0].Position - arrow.Transform.Position), 0, 0.2f);
            Game.Reach(() =>
            {
                reds[^1] = MathF.Max(reds[^1], danger.edge.Alpha);
                cracks[^1] |= Hud.brokenGalssAlpha.Object.Get<Sprite>()!.Alpha > 0;
                return arrow.Alpha == 0;
            }, 5);
        }
        Assert.All(reds.Prepend(0).Zip(reds), static step => Assert.True(step.Second > step.First + 0.05f, $"{step}"));
        // The glass breaks when she is nearly lost.
        Assert.Equal([false, false, true], cracks);
        Game.Reach(() => danger.edge.Alpha == 0, 5);
    }

    [Theory]
    [InlineData(Destroyer, "torpedo_cd"), InlineData(Carrier, "ft_cd")]
    public void What_an_enemy_sends_is_marked_and_heard_as_long_as_it_comes_and_what_a_friend_sends_is_not(int ship, string sign)
    {
        Sail(side: 2, DeathmatchMap, ship, friendsSide: ship == Carrier ? 2 : null);
        var enemy = Enemies.Find(seat => seat.Ship.ship_id == ship)!;
        var friend = Mates.Find(seat => Weapon(seat)?.type == Weapon(enemy).type)!;
        var (before, quiet) = (Things(), Loops().ToList());
        // Nothing tells of his own, of a friend's, and of what passes him by.
        LayBeside(friend, 180, 90);
        LayBeside(enemy, 20, 90);
        Send(Own, Weapon(enemy));
        Send(friend, Weapon(enemy));
        Send(enemy, Weapon(enemy), past: 60);
        var (isWarned, heard) = FollowsWhatComes(sign, quiet.Count);
        Assert.False(isWarned);
        Assert.Equal(quiet, heard);

        foreach (var turn in turns)
        {
            Look(turn);
            // Once he lies in the way, and it ends there.
            LayBeside(friend, turn > 0 ? 20 : 180, turn > 0 ? 30 : 150);
            LayBeside(enemy, 20, 90);
            // The last ones have gone.
            Game.Reach(static () => !Threats().Any(), 60);
            Game.Play(1);
            quiet = [.. Loops()];
            Send(enemy, Weapon(enemy));
            (isWarned, heard) = FollowsWhatComes(sign, quiet.Count);
            Assert.True(isWarned);
            Assert.Equal(ship == Carrier ? ["skywarning"] : ["warning", "warningNear"], heard.Except(quiet));
            Assert.Equal(quiet.Count, Loops().Count());
        }
        IsLeftAsBefore(before);

        // Whatever still comes when the battle ends is no danger any more.
        var calm = Loops().ToList();
        Send(enemy, Weapon(enemy));
        Game.Reach(() => Loops().Count() > calm.Count, 15);
        Fight.Finish(Own.Team);
        Game.Reach(static () => Battle.state == BattleState.TO_OVER, 5);
        Game.Play(0.2f);
        Assert.DoesNotContain(Loops(), sound => !calm.Contains(sound));
        Assert.Equal(0, Hud.torpedoUI.torpedoWidget!.Alpha);
    }

    /// <summary>Plays until its signs have gone again. All the while they point to it, and one alarm sounds.</summary>
    /// <param name="quiet">How many sounds go on by themselves.</param>
    /// <returns>Whether there were any signs, and all that went on sounding.</returns>
    (bool IsWarned, List<string> Sounds) FollowsWhatComes(string sign, int quiet)
    {
        var (isWarned, heard) = (false, new List<string>());
        Game.PlayUntil(() =>
        {
            var marks = Hud.torpedoUI.Object.AllBelow<Sprite>().FindAll(mark => mark.SpriteName == sign && mark.Alpha > 0);
            var sounds = Loops().ToList();
            var alarms = marks.Count > 0 ? 1 : 0;
            Assert.True(sounds.Count == quiet + alarms, $"{marks.Count} signs show, while these sound: {string.Join(' ', sounds)}");
            foreach (var mark in marks) Assert.True(Threats().Any(place => IsThere(place, mark)), $"Nothing comes from where {mark} points");
            AircraftAreSeen();
            heard.AddRange(sounds.Except(heard));
            isWarned |= marks.Count > 0;
            return isWarned && marks.Count == 0;
        }, 15);
        return (isWarned, heard);

        // Each stands for a quarter of the horizon. What is nearly there passes from one to the next faster than they change.
        static bool IsThere(Vector2 place, Sprite mark) => Vector2.Distance(place, Battle.remoteWorld!.selfShip.GetPos()) < 25
            || Away(place, mark.Transform.Position - Hud.torpedoUI.Transform.Position) < 0.8f;
    }

    /// <summary>Torpedoes and aircraft.</summary>
    static IEnumerable<Vector2> Threats() =>
        Battle.remoteWorld!.torpedosObj.Select(static it => it.GetPos()).Concat(Battle.remoteWorld.planeObjs.Select(static it => it.curPos));

    void AircraftAreSeen()
    {
        var flying = Battle.remoteWorld!.planeObjs
            .FindAll(static it => it is { dead: false, over: false, fstate: FighterState.FlyForward or FighterState.FlyBack });
        if (flying.Count == 0) return;
        var models = Game.Stage.Roots.SelectMany(static root => root.AllBelow<Fighter>(hiddenToo: false));
        var seen = models.Select(static it => FromAbove(it.Transform.Position)).ToList();
        foreach (var plane in flying)
            Assert.True(seen.Exists(place => Vector2.Distance(place, plane.curPos) < 15), $"An aircraft flies unseen at {plane.curPos}");
    }

    [Fact]
    public void Land_ahead_is_pointed_at_until_the_ship_has_turned_away()
    {
        Sail(side: 2);
        var (sign, words) = (Game.Stage.FindAny<ShowDanger>()!, Controls.touchHintTip!);
        var from = Own.Body.GetPos();
        var land = Enumerable.Range(0, 36).Select(i => Shore(from + FromBow(i * 10) * 1000)).MinBy(place => Vector2.Distance(from, place));
        var way = Vector2.Normalize(land - from);
        // Only newcomers are told in words.
        Me.statistic.win = 0;
        foreach (var turn in turns)
        {
            Put(Own, land - way * 35, way);
            Look(turn);
            Game.Play(1);
            Assert.Equal((1, true), (sign.teArrow.Alpha, words.Active));
            Assert.InRange(Away(land, sign.teIcon.Transform.Position - sign.teArrow.Transform.Position), 0, 0.3f);
            Put(Own, land - way * 35, -way);
            Game.Play(1);
            Assert.Equal((0, false), (sign.teArrow.Alpha, words.Active));
        }
        // So are shallows, and the end of the map.
        foreach (var wall in new[] { XBox2D.LOW_WALL_DEF, XBox2D.AIR_WALL_DEF })
        {
            var barrier = new b2BodyDef(XBox2D.b2dWorld, false, null);
            barrier.CreateFixture(b2PolygonShape.Box(5, 5), wall);
            barrier.SetTransform(Own.Body.GetPos() - way * 35, 0);
            Game.Play(1);
            Assert.Equal((wall, 1), (wall, sign.teArrow.Alpha));
            barrier.Remove();
            Game.Play(1);
            Assert.Equal(0, sign.teArrow.Alpha);
        }

        // Where the way there comes to land.
        Vector2 Shore(Vector2 to) => Vector2.Lerp(from, to, XBox2D.FreeShare(from, to, static hit => hit.Tag == XBox2D.NORMAL_WALL_DEF));
    }

    /// <summary>How far a sign points past a place. On the screen up is where the captain looks.</summary>
    static float Away(Vector2 place, Vector3 sign)
    {
        var (ahead, way) = (Battle.camFllow.GetCameraPlaneForward(), Vector2.Normalize(place - Battle.remoteWorld!.selfShip.GetPos()));
        return Vector2.Distance(new(way.X * ahead.Y - way.Y * ahead.X, Vector2.Dot(way, ahead)), Vector2.Normalize(new(sign.X, sign.Y)));
    }
}
