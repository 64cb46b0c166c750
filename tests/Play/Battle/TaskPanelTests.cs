/*
 * Sets up the panels for the point, the assault and the escort with made-up states, without any
 * battle behind them. The way is the same throughout: a task object is made from a state, an Init
 * call ties it to the screen and to the own side, an Update call draws it, and then the widgets
 * are read. Refresh gives a task that is already tied a new state. Tests that include a transport
 * start a physics world first. The widest check compares a panel with a long past to one that has
 * only just been opened.
 */
using Tessarn.Engine.Sound;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Battle.Hud;
using Tessarn.Game.Battle.Hud.Modes;
using Tessarn.Game.Battle.Spare;
using Tessarn.Game.Services;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;
using Xunit;
using static Tessarn.Shared.Protocol.Records.FOOTHOLD_SCORE_STATE;

namespace Tessarn.Tests.Play.Battle;

/// <summary>What the top of the screen says of a battle's task, and its signs around it.</summary>
public sealed class TaskPanelTests : HudTest
{
    /// <summary>
    /// Both rows show the same point, on which TEAM_1 scores and TEAM_2 has the only ship. Left is
    /// the captain's own side, so all that is read must change sides with him.
    /// </summary>
    [Theory]
    [InlineData(TEAM_TYPE.TEAM_1, "60%", "20%"), InlineData(TEAM_TYPE.TEAM_2, "20%", "60%")]
    public void The_point_is_told_from_the_own_side(TEAM_TYPE own, string left, string right)
    {
        // With 100 for a full score, 60 and 20 frames read as 60% and 20%.
        var point = new FootholdObj(new()
        {
            score_full_frames = 100, team1_score_frames = 60, team2_score_frames = 20, score_state = FOOTHOLD_SCORE_STATE_TEAM1,
            team2_player_cnt = 1, full = 1000,
        });
        hud.InitFoothUI(point, own);
        hud.UpdateFoothUI();
        var panel = hud.foothTrans;
        Assert.Equal((left, right), (panel.foothSelfPer.Text, panel.foothEmyPer.Text));
        var isOurs = own == TEAM_TYPE.TEAM_1;
        // The bar is full for the side that holds the point and empty for the other, whatever
        // their scores. The score is on the smaller bar inside it.
        Assert.Equal((isOurs ? 1 : 0, isOurs ? 0 : 1), (panel.foothSelfPb.FillAmount, panel.foothEmyPb.FillAmount));
        Assert.Equal(isOurs ? 0.6f : 0.2f, panel.foothSelfPb.Transform.Child<Sprite>("Share").FillAmount);
        // The hint goes by the ship in the circle and not by the holder: for TEAM_1 that ship is
        // an enemy.
        Assert.Equal(isOurs ? "Enemy is dominating Point" : "Dominating Point", panel.foothMsgHint.keyText);
    }

    /// <summary>
    /// TEAM_1 is about to win in both rows, so the count is heard by winners and losers alike.
    /// </summary>
    [Theory, InlineData(TEAM_TYPE.TEAM_1), InlineData(TEAM_TYPE.TEAM_2)]
    public void The_last_seconds_before_a_point_is_won_are_heard(TEAM_TYPE own)
    {
        // The sound has to be set up before its manager can be found on the stage.
        AudioTools.Instance.InitWithDefault();
        var audio = stage.FindAny<AudioManager>()!.Object;
        var point = new FootholdObj(new());
        hud.InitFoothUI(point, own);
        // The silent share comes first, because a clip still playing from an earlier round would
        // count as heard. The sound has to begin somewhere above 90 and no later than 97 of 100.
        foreach (var (share, isHeard) in new[] { (90, false), (97, true), (98, true) })
        {
            point = new(new() { score_full_frames = 100, team1_score_frames = share, score_state = FOOTHOLD_SCORE_STATE_TEAM1, full = 1000 });
            hud.InitFoothUI(point, own);
            hud.UpdateFoothUI();
            var sounds = audio.AllBelow<SoundSource>().FindAll(static sound => sound.IsPlaying);
            Assert.Equal((share, isHeard), (share, sounds.Exists(static sound => sound.Clip!.Name == "CountDown")));
        }
    }

    /// <summary>The meter still leans to a side whose ships have left or are sunk.</summary>
    [Theory]
    [InlineData(0, 0, 400, null), InlineData(0, 1, 400, "Enemy is dominating Point")]
    [InlineData(1, 0, -400, "Dominating Point"), InlineData(1, 1, 0, "Dominating Point")]
    public void Only_a_side_with_ships_in_the_circle_is_said_to_be_there(int own, int enemies, int meter, string? told)
    {
        // In the second row the meter stands at 400 for TEAM_1 though only TEAM_2 has a ship
        // there, and the third is its mirror. The hint must follow the ships both times. With
        // ships of both sides, the captain's own is named.
        hud.InitFoothUI(new(new() { full = 1000, current = meter, team1_player_cnt = own, team2_player_cnt = enemies }), TEAM_TYPE.TEAM_1);
        hud.UpdateFoothUI();
        var hint = hud.foothTrans.foothMsgHint;
        // The hint is hidden by its alpha and may keep its old words, so they count only while it
        // can be seen.
        Assert.Equal(told, hint.Alpha > 0 ? hint.keyText : null);
    }

    /// <summary>
    /// Own side and holder are crossed, for the overtime has to show for attackers and defenders
    /// alike.
    /// </summary>
    [Theory]
    [InlineData(TEAM_TYPE.TEAM_1, FOOTHOLD_SCORE_STATE_TEAM1_OVERTIME), InlineData(TEAM_TYPE.TEAM_1, FOOTHOLD_SCORE_STATE_TEAM2_OVERTIME)]
    [InlineData(TEAM_TYPE.TEAM_2, FOOTHOLD_SCORE_STATE_TEAM1_OVERTIME), InlineData(TEAM_TYPE.TEAM_2, FOOTHOLD_SCORE_STATE_TEAM2_OVERTIME)]
    public void Each_task_tells_what_is_left_of_its_overtime_and_a_transport_that_it_goes_back(TEAM_TYPE own, FOOTHOLD_SCORE_STATE holder)
    {
        XBox2D.InitWorld();
        var point = new PB_TN_SC_Foothold { full = 1000, score_full_frames = 100, score_state = holder, rope_full_frames = 100, rope_curr_frames = 40 };
        hud.InitFoothUI(new(point), own);
        hud.InitAssaultPointUI(new(new() { max_progress = 100, rope_full_frames = 100, rope_curr_frames = 40 }), own);
        // A speed below zero means that the transport goes back, so the sign for that must stand
        // in place of the forward one.
        hud.InitEscortUI(new(new() { cur_progress = 5, payload_vel = -1, rope_full_frames = 100, rope_curr_frames = 40 }), own);
        hud.UpdateFoothUI();
        hud.UpdateAssaultPointUI();
        hud.UpdateEscortUI();
        // All three tasks were given 40 of 100 frames, so each bar must stand at 0.4.
        foreach (var panel in new ModePanel[] { hud.foothTrans, hud.assaultTrans, hud.escortTrans })
            Assert.Equal((true, 0.4f), (panel.foothTimeAdd!.Object.Active, panel.foothTimeAdd.FillAmount));
        Assert.Equal((true, false), (hud.escortTrans.escortBackSpeed.Active, hud.escortTrans.escortSpeed.Active));
    }

    /// <summary>
    /// Takes one transport and one assault through the same times and reads their signs after each.
    /// </summary>
    [Fact]
    public void A_closed_task_shows_its_lock_more_time_lights_up_for_a_moment_and_overtime_takes_the_clock_s_place()
    {
        XBox2D.InitWorld();
        var (payload, point) = (new PhysicsPayloadObj(new() { left_frames = 500 }), new AssaultPointObj(new()));
        // The transport begins with 500 left, the same as in the first two rounds, so that these
        // bring no extra time.
        hud.InitEscortUI(payload, TEAM_TYPE.TEAM_2);
        hud.InitAssaultPointUI(point, TEAM_TYPE.TEAM_2);
        // No battle is there to open the panels, so they are switched on here, together with the
        // part of the screen that holds them.
        hud.topModeTrans.Object.Active = hud.escortTrans.Object.Active = hud.assaultTrans.Object.Active = true;
        // Extra time is known by its growth: from 500 to 900 and on to 1300 the light comes on,
        // from 500 to 500 it does not. With nothing left and 40 frames of overtime, the clock and
        // the task give way.
        foreach (var (closed, left, overtime, shown, isLit) in new[]
        {
            (50, 500, 0, "lock", false), (0, 500, 0, "clock task", false), (0, 900, 0, "clock task", true), (0, 1300, 0, "clock task", true),
            (0, 0, 40, "overtime", false),
        })
        {
            payload.Refresh(new() { lock_frames = closed, left_frames = left, rope_curr_frames = overtime, rope_full_frames = 100 });
            point.Refresh(new()
            {
                lock_frames = closed, left_frames = left, rope_curr_frames = overtime, rope_full_frames = 100, max_progress = 100,
            });
            // Refresh alone changes the task and not the picture, so each panel is updated before
            // it is read.
            hud.UpdateEscortUI();
            hud.UpdateAssaultPointUI();
            var (escort, assault) = (hud.escortTrans, hud.assaultTrans);
            Assert.Equal(shown, Signs.Showing(
                ("lock", escort.escortLockIcon), ("clock", escort.escortTimeAnim), ("task", escort.escortMission.Object),
                ("overtime", escort.foothTimeAdd!.Object)));
            Assert.Equal((left, isLit), (left, escort.escortTimeAddFxAnim.Active));
            // Here the clock tells when the point opens, too.
            Assert.Equal(closed > 0 ? "lock clock task" : shown, Signs.Showing(
                ("lock", assault.locked), ("clock", assault.itemAssaultTime), ("task", assault.itemAssaultDesc),
                ("overtime", assault.foothTimeAdd!.Object)));
            // Long enough for the light to go out, so that the next round can tell a new one from
            // the old.
            Play(2);
            Assert.False(escort.escortTimeAddFxAnim.Active);
        }
    }

    /// <summary>
    /// Gives the common check the parts of the point's panel. The changes are the meter rising for
    /// one side, falling for the other, a score without overtime and a score with it. The two
    /// leaning ones also put a ship in the circle, as the hint needs one.
    /// </summary>
    [Theory, InlineData(TEAM_TYPE.TEAM_1), InlineData(TEAM_TYPE.TEAM_2)]
    public void Each_sign_of_a_point_goes_with_its_reason_and_comes_again(TEAM_TYPE own) =>
        TellsNewcomersTheSame<PB_TN_SC_Foothold, FootholdObj>(
            make: static state => new(state),
            open: (hud, point) => hud.InitFoothUI(point, own),
            update: static hud => hud.UpdateFoothUI(),
            panel: static hud => hud.foothTrans,
            rest: static it => (it.full, it.score_full_frames, it.rope_full_frames) = (1000, 100, 100),
            changes:
            [
                static it => (it.current, it.vel, it.team1_player_cnt) = (400, 10, 1),
                static it => (it.current, it.vel, it.team2_player_cnt) = (-400, -10, 1),
                static it => (it.score_state, it.team1_score_frames) = (FOOTHOLD_SCORE_STATE_TEAM1, 60),
                static it => (it.score_state, it.team2_score_frames, it.rope_curr_frames) = (FOOTHOLD_SCORE_STATE_TEAM2_OVERTIME, 99, 40),
            ]);

    /// <summary>
    /// The same for the assault: closed, one side at work, both there, and the time run out with
    /// overtime begun. The state at rest has time left, so that only the last change takes the
    /// clock away.
    /// </summary>
    [Theory, InlineData(TEAM_TYPE.TEAM_1), InlineData(TEAM_TYPE.TEAM_2)]
    public void Each_sign_of_an_assault_goes_with_its_reason_and_comes_again(TEAM_TYPE own) =>
        TellsNewcomersTheSame<PB_TN_SC_AssaultPoint, AssaultPointObj>(
            make: static state => new(state),
            open: (hud, point) => hud.InitAssaultPointUI(point, own),
            update: static hud => hud.UpdateAssaultPointUI(),
            panel: static hud => hud.assaultTrans,
            rest: static it => (it.max_progress, it.rope_full_frames, it.left_frames) = (100, 100, 500),
            changes:
            [
                static it => it.lock_frames = 50,
                static it => (it.state, it.team1_player_cnt, it.cur_progress) = (ASSAULT_STATE.ASSAULT_STATE_TEAM1, 2, 30),
                static it => (it.state, it.team1_player_cnt) = (ASSAULT_STATE.ASSAULT_STATE_BOTH, 1),
                static it => (it.left_frames, it.rope_curr_frames) = (0, 40),
            ]);

    /// <summary>
    /// The same for the transport, which can also go back and be given more time. The 900 frames
    /// stand against 500 at rest: the old panel sees the time grow and lights up, while the new one
    /// does not know of it.
    /// </summary>
    [Theory, InlineData(TEAM_TYPE.TEAM_1), InlineData(TEAM_TYPE.TEAM_2)]
    public void Each_sign_of_a_transport_goes_with_its_reason_and_comes_again(TEAM_TYPE own) =>
        TellsNewcomersTheSame<PB_TN_SC_Payload, PhysicsPayloadObj>(
            make: static state => new(state),
            open: (hud, ship) => hud.InitEscortUI(ship, own),
            update: static hud => hud.UpdateEscortUI(),
            panel: static hud => hud.escortTrans,
            rest: static it => (it.rope_full_frames, it.left_frames, it.cur_progress) = (100, 500, 5),
            changes:
            [
                static it => it.lock_frames = 50,
                static it => (it.state, it.team1_player_cnt, it.payload_vel) = (PAYLOAD_STATE.PAYLOAD_STATE_TEAM1, 2, 5),
                static it => (it.state, it.team1_player_cnt) = (PAYLOAD_STATE.PAYLOAD_STATE_BOTH, 1),
                static it => it.payload_vel = -1,
                static it => it.left_frames = 900,
                static it => (it.left_frames, it.rope_curr_frames) = (0, 40),
            ]);

    /// <summary>Whatever was there before, a panel says what it says to somebody who has only just come.</summary>
    /// <param name="rest">How the task stands while nothing happens.</param>
    /// <param name="changes">What may happen to it: each comes, goes and comes again, and then they follow each other.</param>
    void TellsNewcomersTheSame<TState, TTask>(
        Func<TState, TTask> make, Action<BatUISource, TTask> open, Action<BatUISource> update, Func<BatUISource, ModePanel> panel,
        Action<TState> rest, Action<TState>[] changes) where TState : BattleRecord, new() where TTask : IModeObject<TState>
    {
        // Two screens are compared in each round. One lives through all the changes with a single
        // task, the other is made anew from the present state, so anything the first has kept from
        // earlier rounds shows as a difference.
        XBox2D.InitWorld();
        Action<TState> none = static _ => { };
        var task = make(State(none));
        Open(hud, task);
        // For changes a and b the rounds are a, rest, a, rest, b, rest, b, rest, then a, b and b,
        // a. This tries each sign's coming, going and return, and also steps from one change to
        // another with no rest between. With 4 changes it makes 24 rounds, with 6 it makes 36.
        foreach (var change in changes.SelectMany(change => new[] { change, none, change, none }).Concat(changes).Concat(changes.Reverse()))
        {
            // The old task is refreshed and stays the same object. The newcomer below gets a task
            // of its own, made from an equal state.
            task.Refresh(State(change));
            var newcomer = stage.Content.Instantiate("Prefab/BattleHud", null)!.Get<BatUISource>()!;
            Open(newcomer, make(State(change)));
            update(hud);
            update(newcomer);
            // Signs that light up for a moment, such as the one for added time, are seen by the
            // old panel alone. They must have faded before the two are compared.
            Play(2);
            // Two empty lists are equal as well, so a panel that showed nothing at all would pass
            // without this.
            Assert.NotEmpty(Shown(panel(hud)));
            Assert.Equal(Shown(panel(newcomer)), Shown(panel(hud)));
            // Each round makes a whole screen, and the last one has to go before the next is made.
            newcomer.Object.Destroy();
        }

        // The panel is switched on after it is opened, since Shown leaves out whatever is not
        // active.
        void Open(BatUISource screen, TTask task)
        {
            open(screen, task);
            screen.topModeTrans.Object.Active = panel(screen).Object.Active = true;
        }

        // Each state begins from rest and takes one change alone. Nothing is carried over from the
        // change before, and a change need only name what it touches.
        TState State(Action<TState> change)
        {
            var state = new TState();
            rest(state);
            change(state);
            return state;
        }
    }

    /// <summary>
    /// Writes down each visible widget with its name, colour, words or sprite, and how far it is
    /// filled. The lists are compared in order, and places and sizes are not part of them.
    /// </summary>
    static List<string> Shown(ModePanel panel)
    {
        var widgets = panel.Object.AllBelow<Widget>().Where(static it => it is { Object.IsActive: true, Alpha: > 0 });
        return [.. widgets.Select(static it => $"{it.Object.Name} {it.Color} {(it as Label)?.Text}{(it as Sprite)?.SpriteName} {(it as Sprite)?.FillAmount}")];
    }

    /// <summary>
    /// The signs are read before the end as well as after it. Only because they were there can
    /// their absence say anything.
    /// </summary>
    [Fact]
    public void At_the_end_nothing_is_fought_over_any_more()
    {
        XBox2D.InitWorld();
        // Point and transport are both given a ship, a speed and time, so that fire, hint, speed
        // and order all have a reason to show.
        hud.InitFoothUI(new(new() { full = 1000, current = 400, vel = 10, team1_player_cnt = 1, rope_full_frames = 100 }), TEAM_TYPE.TEAM_1);
        hud.InitEscortUI(new(new() { cur_progress = 5, payload_vel = 5, team1_player_cnt = 1, left_frames = 500 }), TEAM_TYPE.TEAM_1);
        hud.topModeTrans.Object.Active = hud.foothTrans.Object.Active = hud.escortTrans.Object.Active = true;
        hud.UpdateFoothUI();
        hud.UpdateEscortUI();
        Assert.Equal("fire hint speed order", Fought());
        // No update follows, so the call itself must clear the signs.
        hud.ShowGameOverState();
        Assert.Equal("", Fought());

        string Fought()
        {
            var (point, transport) = (hud.foothTrans, hud.escortTrans);
            // An unseen hint stays an object like any other, so null is handed over in its place
            // when its alpha is 0.
            var hint = point.foothMsgHint.Alpha > 0 ? point.foothMsgHint.Object : null;
            return Signs.Showing(
                ("fire", point.foothCenterFire.Object), ("hint", hint), ("speed", transport.escortSpeed), ("order", transport.escortMission.Object));
        }
    }
}
