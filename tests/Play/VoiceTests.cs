/*
 * Checks what AgoraSystem asks of a voice engine by handing it one that only writes down its
 * orders. Begin brings the game into a battle's channel and leaves that record empty. After each
 * step, Expect compares the whole record in order and empties it, so a superfluous order fails the
 * test as surely as a missing one.
 */
using Tessarn.Engine.Input;
using Tessarn.Game.Battle.Session;
using Tessarn.Game.Platform;
using Tessarn.Game.Services;
using Tessarn.Workbench;
using Tessarn.Workbench.Screens;
using Xunit;

namespace Tessarn.Tests.Play;

public sealed class VoiceTests : GameTest
{
    readonly Engine engine = new();
    DrivenGame game = null!;

    sealed class Engine : IVoiceEngine
    {
        /// <summary>
        /// The orders in the order they came; a join keeps its channel but not its info.
        /// </summary>
        public readonly List<string> Told = [];
        public void Join(string channel, string info) => Told.Add("join " + channel);
        public void Leave() => Told.Add("leave");
        public void Capture(bool isOn) => Told.Add("microphone " + isOn);
        public void Pause() => Told.Add("pause");
        public void Resume() => Told.Add("resume");
    }

    /// <summary>In the second team of a battle, with the table before him in which the switches stand.</summary>
    void Begin()
    {
        game = StartGame("--account", "regular");
        // Must be set before a channel is chosen, so that the orders reach this record.
        AgoraSystem.MakeEngine = _ => engine;
        game.ReachLobby();
        game.SkipNotices();
        AgoraSystem.Instance.SetChannelId("b17", 2, isAlone: false);
        Open.PopScoreTotal(game.Lobby);
        game.Play(0.5f);
        engine.Told.Clear();
    }

    void Tap(string button)
    {
        game.Hand.Tap("PopScoreTotal(Clone)/Voice/" + button);
        game.Play(0.1f);
    }

    /// <summary>What the engine has been told since.</summary>
    void Expect(params string[] told)
    {
        // Time passes first, so that orders given a few frames later count as well.
        game.Play(0.1f);
        Assert.Equal(told, engine.Told);
        engine.Told.Clear();
    }

    [Fact]
    public void A_player_hears_and_speaks_as_the_switches_say()
    {
        Begin();
        // One stroke of V turns on both hearing and speaking. Later BtnHear turns both off, but
        // brings back only the hearing.
        game.Stage.Keyboard.Press(Key.V);
        game.Stage.Keyboard.Release(Key.V);
        Expect("join b172", "microphone True");
        Shows(hears: true, speaks: true);
        game.Stage.Pause(true);
        Expect("pause");
        game.Stage.Pause(false);
        Expect("resume");
        Tap("BtnHear");
        Expect("leave", "microphone False");
        Shows(hears: false, speaks: false);
        Tap("BtnHear");
        Expect("join b172", "microphone False");
        Shows(hears: true, speaks: false);

        // Compares the saved choices as well as the pictures on the switches.
        void Shows(bool hears, bool speaks)
        {
            Assert.Equal((hears, speaks), (TessarnFileMgr.Instance.LoadAgoraHear(), TessarnFileMgr.Instance.LoadAgoraSpeak()));
            var keys = game.Hand.Find("PopScoreTotal(Clone)/Voice").Transform;
            keys.Shows($"BtnHear {(hears ? "btn_hear_enabled" : "btn_hear_disable")} | BtnSpeak {(speaks ? "btn_speak_enabled" : "btn_speak_disable")}");
        }
    }

    [Fact]
    public void Each_battle_has_a_channel_of_its_own_while_it_lasts()
    {
        Begin();
        // Hearing has to be on, or the battles below would join nothing.
        Tap("BtnHear");
        engine.Told.Clear();
        var voice = AgoraSystem.Instance;
        // The channel is the battle's name and the team's number: "b18" and 1 give "b181". Moving
        // there from b172 takes a single join, with no leave before it.
        voice.SetChannelId("b18", 1, isAlone: false);
        Expect("join b181");
        voice.LeaveBattle();
        Expect("leave");
        voice.SetChannelId("b19", 2, isAlone: false);
        Expect("join b192");
        var battle = new GameBattle("");
        battle.ErrorDailog(FontDB.KICK_OFFLINE);
        battle.Dispose();
        Expect("leave");
        // Who plays alone joins no channel, so nothing is told.
        voice.SetChannelId("b20", 1, isAlone: true);
        Expect();
    }
}
