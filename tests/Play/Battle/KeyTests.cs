using System.Numerics;
using Tessarn.Engine.Input;
using Tessarn.Engine.Scenes;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Battle.Controls;
using Tessarn.Game.Battle.Hud;
using Tessarn.Game.Flow;
using Tessarn.Game.Services;
using Tessarn.Game.Ui.Dialogs;
using Tessarn.Harbour.Battle;
using Tessarn.Shared.Protocol.Records;
using Xunit;

namespace Tessarn.Tests.Play.Battle;

/// <summary>What keys, mouse and buttons do in a battle, and what they don't.</summary>
public sealed class KeyTests : SeaTest
{
    [Fact]
    public void Ctrl_gives_the_pointer_back_and_so_does_a_dialog_until_it_is_answered()
    {
        Sail(side: 2, CaptureMap);
        var answers = 0;
        Assert.True(Game.Stage.Platform.HoldsMouse);
        foreach (var key in new[] { Key.LeftControl, Key.RightControl, Key.LeftAlt })
        {
            Game.Stage.Keyboard.Press(key);
            Game.Play(0.1f);
            Assert.False(Game.Stage.Platform.HoldsMouse);
            Game.Stage.Keyboard.Release(key);
            Game.Play(0.1f);
            Assert.True(Game.Stage.Platform.HoldsMouse);
        }
        TipTools.Tell("Warning", "DATA_ERR", () => answers++);
        Game.Play(0.5f);
        Assert.False(Game.Stage.Platform.HoldsMouse);
        Game.AnswerDialog(after: 0.5f);
        Assert.Equal((1, true), (answers, Game.Stage.Platform.HoldsMouse));
    }

    /// <summary>Hands don't stop with the ship: a pointer that came free would click beside the window.</summary>
    [Fact]
    public void Who_goes_on_firing_holds_the_mouse_while_he_is_sunk_and_until_the_winners_have_shown()
    {
        Sail(side: 2, CaptureMap);
        Game.Stage.Keyboard.Press(Key.MouseLeft);
        Game.Play(0.5f);
        Strike(Enemies[0], Own);
        Assert.True(PlayHeld(() => !Controls.Object.IsActive));
        Assert.True(PlayHeld(() => Controls.firstSkillBtn!.skillPressed));
        Fight.Finish(Own.Team);
        Assert.True(PlayHeld(() => Game.Stage.FindAny<GameOverStage>() != null));
        // Nor does it lead out of the game now.
        Game.Hand.Strike(Key.Escape);
        Assert.True(PlayHeld(() => Game.Stage.FindAny<RewardPop>() != null));
        Game.Play(0.1f);
        Assert.False(Game.Stage.Platform.HoldsMouse);

        bool PlayHeld(Func<bool> until) => Game.PlayUntil(() => { Assert.True(Game.Stage.Platform.HoldsMouse); return until(); }, 60);
    }

    [Fact]
    public void Escape_on_the_way_into_a_battle_lays_no_question_over_it()
    {
        Sail(side: 2, CaptureMap);
        GameCore.Instance.ReStart();
        Game.Reach(() => Game.Stage.SceneName == "NewLoading");
        Game.Reach(() =>
        {
            Game.Hand.Strike(Key.Escape);
            Assert.False(TipTools.HasDailog());
            return Game.Stage.FindAny<SettingBorder>() != null;
        });
    }

    [Fact]
    public void Escape_closes_the_quick_chat_before_it_leads_out_of_the_battle()
    {
        Sail(side: 2, CaptureMap);
        foreach (var (key, holdsMouse, asks) in new[] { (Key.T, false, false), (Key.Escape, true, false), (Key.Escape, false, true) })
        {
            Game.Hand.Strike(key);
            // Who strikes twice to be rid of the list doesn't mean the battle.
            if (key == Key.Escape && holdsMouse) Game.Hand.Strike(key);
            Game.Play(0.5f);
            Assert.Equal((key, holdsMouse, asks), (key, Game.Stage.Platform.HoldsMouse, Game.Stage.FindAny<SettingBorder>() != null));
        }
    }

    /// <summary>The mouse comes free under the question, and a hand that turned and fired goes on for a moment.</summary>
    [Fact]
    public void Shots_that_go_on_under_the_question_to_quit_are_no_answer()
    {
        Sail(side: 2, CaptureMap);
        for (var shots = 0; shots < 2; shots++) Game.Hand.Strike(Key.MouseLeft);
        Game.Hand.Strike(Key.Escape);
        var question = Game.Stage.FindAny<SettingBorder>()!;
        Assert.Contains("lose all rewards", question.labelInfo.keyText);
        var (confirm, aside) = (Picking.PlaceOf(question.btnConfirm.Object)!.Value, new Vector2(10));
        foreach (var at in new[] { confirm, aside, confirm, aside, confirm })
        {
            Game.Play(0.4f);
            Game.Stage.Pointers.Press(0, at);
            Game.Play(0.1f);
            Game.Stage.Pointers.Release(0, at);
        }
        Game.Play(1.5f);
        Assert.True(question.IsAlive() && GameCore.Instance.battle != null);
        // By now it is one.
        Game.Stage.Pointers.Press(0, aside);
        Game.Stage.Pointers.Release(0, aside);
        Game.Play(0.5f);
        Assert.True(!question.IsAlive() && Game.Stage.Platform.HoldsMouse);
        Game.Hand.Strike(Key.Escape);
        Game.Play(1.5f);
        Game.Hand.Tap("SettingBorder(Clone)/Body/BtnConfirm");
        Assert.Null(GameCore.Instance.battle);
    }

    [Fact]
    public void One_hand_turns_while_the_other_drives_or_brakes()
    {
        Sail(side: 2, CaptureMap);
        var (keyboard, helm) = (Game.Stage.Keyboard, Controls.arrowGo!.Transform);
        foreach (var (keys, gear, turn) in new (Key[], int, int)[]
        {
            ([Key.A, Key.W], 5, -5), ([Key.A, Key.S], 0, -5), ([Key.D], 5, 5), ([Key.A, Key.D, Key.W], 5, 0), ([Key.W, Key.S, Key.D], 5, 5),
            ([], 5, 0), ([Key.S, Key.D], 0, 5), ([Key.Q, Key.Z], 5, -5), ([Key.Right, Key.Down], 0, 5), ([Key.Left, Key.Up], 5, -5),
        })
        {
            foreach (var key in keys) keyboard.Press(key);
            Game.Play(1.2f);
            var held = string.Join('+', keys);
            Assert.Equal((held, gear, turn), (held, Order().forward, Order().turn));
            string[] buttons = ["left", "move", "right", "stop"];
            Assert.Equal(keys.Select(Button).Order(), buttons.Where(name => helm.Child<Sprite>(name).SpriteName.EndsWith("_p")));
            foreach (var key in keys) keyboard.Release(key);
        }

        // The bar beside the keys tells how fast she is.
        var (whole, filled) = (helm.Child<Sprite>("powerbar"), helm.Child<Sprite>("powerbar/powerfront"));
        foreach (var (key, least, most) in new[] { (Key.S, 0f, 0.3f), (Key.W, 0.7f, 1f) })
        {
            keyboard.Press(key);
            Game.Play(10);
            keyboard.Release(key);
            Assert.InRange(filled.Alpha * filled.Height / whole.Height, least, most);
        }

        static string Button(Key key) => key switch
        {
            Key.A or Key.Q or Key.Left => "left",
            Key.D or Key.Right => "right",
            Key.S or Key.Down => "stop",
            _ => "move",
        };
    }

    [Fact]
    public void Who_has_chosen_the_wheel_sails_by_the_same_keys()
    {
        SailByTheWheel();
        var (keyboard, hull) = (Game.Stage.Keyboard, Battle.remoteWorld!.selfShip.box2d);
        Game.Reach(() => hull.GetLinearVelocity().Length() > 3, 30);
        Assert.Equal("power_move", Engine());
        keyboard.Release(Key.W);
        Assert.True(TurnBy(Key.A) < -0.1f);
        Assert.True(TurnBy(Key.D) > 0.1f);
        keyboard.Press(Key.S);
        Game.Reach(() => hull.GetLinearVelocity().Length() < 0.5f, 30);
        Assert.Equal("power_stop", Engine());

        string Engine() => Controls.helmGo!.Transform.Child<Sprite>("power/inside").SpriteName;

        // Radians to starboard.
        float TurnBy(Key key)
        {
            var before = hull.bodyForward;
            keyboard.Press(key);
            Game.Play(3);
            Assert.Equal(key == Key.A ? 1 : -1, MathF.Sign(Controls.helmGo!.Transform.Child<AutoRotation>("helm").curAngle));
            keyboard.Release(key);
            var after = hull.bodyForward;
            Game.Play(3);
            return MathF.Atan2(before.Y * after.X - before.X * after.Y, Vector2.Dot(before, after));
        }
    }

    /// <summary>Ctrl sets the mouse free for it.</summary>
    [Fact]
    public void The_mouse_takes_hold_of_the_wheel()
    {
        SailByTheWheel();
        Game.Stage.Keyboard.Release(Key.W);
        Game.Stage.Keyboard.Press(Key.LeftControl);
        Game.Play(0.5f);
        foreach (var side in new[] { 1, -1 })
        {
            Game.Stage.Pointers.Press(0, Rim(0));
            Game.Play(0.1f);
            Assert.Equal(0, Order().turn);
            Game.Stage.Pointers.Move(0, Rim(side * 20));
            Game.Play(0.1f);
            Assert.Equal(side * 2, Order().turn);
            Game.Stage.Pointers.Release(0, Rim(side * 20));
            Game.Play(0.1f);
            Assert.Equal(0, Order().turn);
        }

        // So many degrees to the right of its top.
        Vector2 Rim(float angle)
        {
            var (sin, cos) = MathF.SinCos(float.DegreesToRadians(angle));
            var middle = Picking.PlaceOf(Controls.helmGo!.Transform.Find("helmControl")!.Object)!.Value;
            return middle + new Vector2(sin, cos) * 120 * Game.Stage.Display.PixelsPerUnit;
        }
    }

    /// <summary>W is held since before the battle began.</summary>
    void SailByTheWheel()
    {
        TessarnFileMgr.Instance.SaveRudder(1);
        Game.Stage.Keyboard.Press(Key.W);
        Sail(side: 2, CaptureMap);
        Assert.Equal((true, false), (Controls.helmGo!.IsActive, Controls.arrowGo!.IsActive));
    }

    /// <summary>Held while the battle opens, under the scores, and on the way back from a line that was lost.</summary>
    [Theory]
    [InlineData(0), InlineData(1)]
    public void Keys_that_are_held_steer_as_soon_as_the_ship_may_sail(int rudder)
    {
        var keyboard = Game.Stage.Keyboard;
        TessarnFileMgr.Instance.SaveRudder(rudder);
        keyboard.Press(Key.W);
        Sail(side: 2, CaptureMap);
        Assert.Equal((true, 0), Heeds());
        keyboard.Press(Key.Tab);
        Game.Play(0.5f);
        keyboard.Press(Key.D);
        Game.Play(0.5f);
        Assert.Equal((true, 0), Heeds());
        keyboard.Release(Key.Tab);
        Assert.Equal((true, 1), Heeds());
        GameCore.Instance.ReStart();
        Game.Play(1);
        TakeTheHelm();
        Assert.Equal((true, 1), Heeds());

        (bool Sails, int Turn) Heeds()
        {
            Game.Play(0.5f);
            return (Order().forward > 0, Math.Sign(Order().turn));
        }
    }

    [Fact]
    public void A_key_that_is_let_go_under_a_window_no_longer_steers()
    {
        Sail(side: 2);
        var keyboard = Game.Stage.Keyboard;
        foreach (var window in new[] { Key.Escape, Key.T, Key.Tab })
        {
            keyboard.Press(Key.A);
            Game.Play(1);
            Assert.Equal(-1, Math.Sign(Order().turn));
            keyboard.Press(window);
            // The table of scores stays while its key is held.
            if (window != Key.Tab) keyboard.Release(window);
            Game.Play(0.5f);
            keyboard.Release(Key.A);
            Game.Play(0.5f);
            if (window == Key.Tab) keyboard.Release(window);
            else Game.Hand.Strike(window);
            Game.Play(1);
            Assert.Equal((window, true, 0), (window, Game.Stage.Platform.HoldsMouse, Order().turn));
        }
    }

    static PB_TN_UserCmd Order() => Battle.pc.GetUserCmd(Battle.remoteWorld!.selfShip, 0)!;

    [Fact]
    public void The_score_button_opens_the_board_and_closes_it_and_its_key_shows_it_while_held()
    {
        Sail(side: 2, CaptureMap);
        foreach (var (tapped, isOpen) in new[] { ("ScoreBtn", true), ("touchMask", false), ("ScoreBtn", true) })
        {
            Game.Hand.Tap(tapped);
            Game.Play(0.5f);
            Assert.Equal(isOpen, IsOpen());
        }
        // The mouse belongs to the battle below, and yet it closes the board.
        Game.Hand.Strike(Key.MouseLeft);
        Game.Play(0.5f);
        Assert.False(IsOpen());
        foreach (var isHeld in new[] { true, false })
        {
            if (isHeld) Game.Stage.Keyboard.Press(Key.Tab);
            else Game.Stage.Keyboard.Release(Key.Tab);
            Game.Play(0.5f);
            Assert.Equal(isHeld, IsOpen());
        }
        Game.Hand.Tap("ScoreBtn");
        Game.Play(0.5f);
        FollowsTheBattle();
        Game.Hand.Strike(Key.Tab);
        Game.Play(0.5f);
        Assert.False(IsOpen());

        bool IsOpen() => Game.Stage.FindAny<ScoreTotalPop>() != null;
    }

    void FollowsTheBattle()
    {
        var enemy = Enemies[0];
        Strike(Own, enemy);
        Game.Play(1.5f);
        Assert.Equal($"{Own.Tally.Kills}", Row(Own).labelElim.Text);
        Assert.Equal((true, "1"), (Row(enemy).spriteDead.Active, Row(enemy).labelDead.Text));
        Assert.InRange(int.Parse(Row(enemy).labelReborn.Text), 1, 60);
        // The best of each side stands above, and whoever was sunk below.
        Assert.Equal(Row(Own).Transform, Beside(Own).MaxBy(static row => row.LocalPosition.Y));
        Assert.Equal(Row(enemy).Transform, Beside(enemy).MinBy(static row => row.LocalPosition.Y));
        foreach (var isGone in new[] { true, false })
        {
            var status = isGone ? PLAYER_STATUS_TYPE.ROBOT_MANAGED_PLAYER_STATUS : PLAYER_STATUS_TYPE.RECONNECT_PLAYER_STATUS;
            Own.Send(new PB_TN_SC_PlayerInfo { frame = (uint)Fight.Frame, player_id = enemy.Id, status = status });
            Game.Play(0.5f);
            Assert.Equal(isGone, Row(enemy).spriteWifi.Active);
        }

        IEnumerable<Transform> Beside(Seat seat) => Row(seat).Transform.Parent!.Children;
    }
}
