using System.Globalization;
using System.Numerics;
using Tessarn.Engine.Graphics;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Battle.Hud;
using Tessarn.Game.Battle.Session;
using Tessarn.Game.Battle.World;
using Tessarn.Game.Ui.Dialogs;
using Tessarn.Shared.Account;
using Tessarn.Shared.Base;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;
using Tessarn.Workbench.Battle;
using Xunit;

namespace Tessarn.Tests.Play.Battle;

/// <summary>Who watches a recorded battle, by mouse and toolbar.</summary>
public sealed class RecordingTests : SeaTest
{
    const string Bar = "ItemReplayToolbar(Clone)/Bar/";

    /// <summary>All tests watch the same one.</summary>
    static readonly Lazy<(byte[] Recording, int Seconds)> battle = new(Record);

    public RecordingTests() : base(account: null)
    {
        _ = battle.Value;
        Begin("regular");
        sample.Harbour.Change(() =>
        {
            var world = sample.Harbour.World;
            var fought = new Replay { battleId = "b1", timestamp = world.Now, team1 = new() { players = [] }, team2 = new() { players = [] } };
            world.Accounts.Open(Me.id)!.replays = [fought];
        });
        Game.Play(2);
        Game.Hand.Tap("MenuRecord");
    }

    /// <summary>Two minutes in which the player sinks two ships and is sunk once, by nobody's chance, and wins.</summary>
    static (byte[], int) Record()
    {
        using var match = new Match(new("deathmatch"), static _ => { });
        var (fight, own) = (match.Fight, match.Seat);
        var enemies = fight.Seats.Where(seat => seat.Team != own.Team).ToList();
        foreach (var seat in fight.Seats) seat.Pilot.MayFire = false;
        match.Play(60);
        foreach (var (by, victim) in new[] { (own, enemies[0]), (own, enemies[1]), (enemies[2], own) })
        {
            using (fight.Enter()) fight.Gunnery.Hit(by, victim, victim.Body.GetPos(), GUN_TYPE.GUN_HE_CANNON, Deadly, fight.Frame);
            match.Play(1);
        }
        match.Play(60);
        fight.Finish(own.Team);
        var seconds = match.Play().Frames / GameConfig.PHYSIC_FRAME;
        return (Convert.FromBase64String(match.Recording), seconds);
    }

    CameraFllow Camera => Game.Stage.FindAny<CameraFllow>()!;
    static PhysicsShipObj Followed => Battle.remoteWorld!.ships[0];

    /// <param name="share">How much of it the servers still have.</param>
    void Watch(float share = 1)
    {
        var whole = battle.Value.Recording;
        sample.Harbour.World.Recordings.Keep(Me.id, "b1", whole[..(int)(whole.Length * share)]);
        Game.ReachLive(() => Game.Hand.Sees("ItemRecord(Clone)"));
        Game.Play(1);
        Game.Hand.Tap("BtnGet");
        Game.Reach(() => Game.Stage.FindAny<ReplayToolbarModules>() != null);
    }

    [Fact]
    public void A_recorded_battle_follows_the_player_s_ship_until_the_view_is_dragged_and_the_wheel_comes_closer()
    {
        Watch();
        Assert.Equal((true, Battle.map.name), (Hud.startUI.mapName.Object.IsActive, Hud.startUI.mapName.keyText));
        Game.Play(8);
        Assert.Equal((false, false), (Game.Stage.Platform.HoldsMouse, Hud.startUI.mapName.Object.IsActive));
        // There is nobody to talk to, and nothing to lose.
        Assert.Equal("", Signs.Showing(
            ("deeds", Hud.itemKDA), ("chat", Hud.itemChat.Object), ("way out", Hud.settingBtn), ("controls", Hud.pc.Object)));
        Assert.InRange(Aside(), 0, 0.2f);

        var far = Camera.Transform.Position.Y;
        Game.Stage.Pointers.Hover(new(Game.Stage.Display.Width / 2, Game.Stage.Display.Height / 2));
        foreach (var steps in new[] { -30, 30 })
        {
            Game.Stage.Pointers.Wheel(steps);
            Game.Play(1.5f);
            // Neither into the sea nor out of sight of it.
            Assert.InRange(Camera.Transform.Position.Y / far, steps < 0 ? 1.2f : 0.3f, steps < 0 ? 4 : 0.8f);
        }
        Assert.InRange(Aside(), 0, 0.2f);

        Assert.True(IsFramed());
        Drag(new(0.2f, 0));
        Assert.InRange(Aside(), 0.2f, 0.5f);
        // The sea goes with the hand.
        foreach (var way in new Vector2[] { new(0, 0.1f), new(0, -0.1f), new(-0.1f, 0), new(0.1f, 0) })
        {
            var (place, before) = (Followed.GetPos(), View(Followed.GetPos()));
            Drag(way);
            Assert.InRange(Vector2.Distance(Vector2.Normalize(way), Vector2.Normalize(View(place) - before)), 0, 0.3f);
        }
        // There is nothing to be seen beyond the map.
        for (var i = 0; i < 6; i++) Drag(Vector2.UnitX);
        Assert.InRange(MathF.Abs(Camera.Position.X), 10, Battle.map.minimapSize[2] / 2);
        Assert.False(IsFramed());
    }

    /// <param name="share">Of the screen, to the right and upwards.</param>
    void Drag(Vector2 share)
    {
        Game.Hand.Press("ItemReplayToolbar(Clone)/Drag");
        var (mouse, screen) = (Game.Stage.Pointers.Current!.Position, new Vector2(Game.Stage.Display.Width, Game.Stage.Display.Height));
        // A real mouse tells of several steps in one frame.
        for (var i = 0; i < 8; i++) Game.Stage.Pointers.Move(0, mouse += share * screen / 8);
        Game.Stage.Pointers.Release(0, mouse);
        Game.Play(1.5f);
    }

    /// <summary>On the small map, a frame stands around what is seen.</summary>
    static bool IsFramed()
    {
        var ship = Hud.battleMap.mapTrans.Children.First(static it => it.Object.Name.StartsWith("BMShip")).Position;
        var sides = Hud.battleMap.CameraLines.Select(static side => side.Transform.Position).ToList();
        return IsBetween(ship.X, sides.Select(static at => at.X)) && IsBetween(ship.Y, sides.Select(static at => at.Y));
    }

    static bool IsBetween(float place, IEnumerable<float> sides) => place > sides.Min() && place < sides.Max();

    /// <summary>How far the ship that is followed lies from the middle.</summary>
    float Aside() => Vector2.Distance(View(Followed.GetPos()), new(0.5f));

    Vector2 View(Vector2 place) => Camera.Object.Get<Camera>()!.WorldToViewport(new(place.X, 0, place.Y)).AsVector2();

    [Fact]
    public void A_recording_runs_as_fast_as_it_is_told_to_until_the_winners_are_stamped()
    {
        Watch();
        Game.Play(8);
        var seconds = battle.Value.Seconds;
        var (toolbar, clock) = (Game.Stage.FindAny<ReplayToolbarModules>()!, Game.Hand.Find(Bar + "Time").Get<Label>()!);
        Assert.EndsWith($"/{TimeSpan.FromSeconds(seconds):mm\\:ss}", clock.Text);
        foreach (var (key, speed) in new[] { ("Up", 2), ("Down", 1), ("Up", 2) })
        {
            Game.Hand.Tap(Bar + key);
            var from = Shown();
            Game.Play(10);
            Assert.InRange((Shown() - from).TotalSeconds, 10 * speed - 1, 10 * speed + 1);
            Assert.Equal($"{speed}x", toolbar.labelSpeed.Text);
            Assert.Equal(Shown().TotalSeconds / seconds, toolbar.progressTime.Value, 0.02);
        }
        var own = Followed;
        Game.Reach(static () => Battle.state == BattleState.TO_OVER, seconds);
        // Once sunk, the ship has come back.
        Assert.Equal((1, false, 1), (own.deadCount, own.IsDead(), Hud.Object.AllBelow<ReplayToolbarModules>().Count));
        var last = Camera.Position;
        Game.Stage.Pointers.Wheel(-2);
        Game.Play(2);
        Assert.InRange(Vector2.Distance(last, Camera.Position), 0, 1);

        // The winners are told, and the double speed ends with the recording.
        Game.Reach(() => Game.Stage.FindAny<ScoreTotalPop>() != null);
        Game.Play(2);
        Assert.True(Game.Hand.Sees("PopScoreTotal(Clone)/Self/Result"));
        Assert.False(Game.Hand.Sees("PopScoreTotal(Clone)/Enemy/Result"));
        Assert.False(Game.Hand.Sees("ItemReplayToolbar(Clone)"));
        Game.Hand.Tap("PopScoreTotal(Clone)/BtnClose");
        Game.ReachLobby();
        var (time, real) = (Game.Stage.Clock.Time, Game.Stage.Clock.RealTime);
        Game.Play(2);
        Assert.Equal(Game.Stage.Clock.RealTime - real, Game.Stage.Clock.Time - time, 0.01);

        TimeSpan Shown() => TimeSpan.ParseExact(clock.Text[..5], "mm\\:ss", CultureInfo.InvariantCulture);
    }

    [Fact]
    public void Who_has_seen_enough_or_all_that_is_left_comes_back_to_the_list_which_knows_it()
    {
        Watch(share: 0.1f);
        Game.Reach(TipTools.HasDailog, 60);
        Game.AnswerDialog();
        Game.ReachLobby();
        Watch();
        Game.Hand.Tap(Bar + "Close");
        Game.ReachLobby();
        Game.ReachLive(() => Game.Hand.Sees("ItemRecord(Clone)"));
        Assert.Equal("Watched", Game.Hand.Find("ItemRecord(Clone)").Transform.Read("LabelView"));
    }
}
