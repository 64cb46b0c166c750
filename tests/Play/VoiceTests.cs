using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Battle.Session;
using Tessarn.Game.Platform;
using Tessarn.Game.Services;
using Tessarn.Workbench.Screens;
using Xunit;

namespace Tessarn.Tests.Play;

public sealed class VoiceTests : GameTest
{
    sealed class Engine : IVoiceEngine
    {
        public readonly List<string> Told = [];
        public void Join(string channel, string info) => Told.Add("join " + channel);
        public void Leave() => Told.Add("leave");
        public void Capture(bool isOn) => Told.Add("microphone " + isOn);
        public void Pause() => Told.Add("pause");
        public void Resume() => Told.Add("resume");
    }

    [Fact]
    public void A_player_talks_to_the_own_team_while_a_battle_lasts_and_as_the_switches_say()
    {
        var engine = new Engine();
        var game = StartGame("--account", "regular");
        AgoraSystem.MakeEngine = _ => engine;
        game.Reach(() => game.Stage.SceneName == "NewOutside");
        game.SkipNotices();
        var voice = AgoraSystem.Instance;
        voice.SetChannelId("b17", 2, isAlone: false);
        Open.PopScoreTotal(game.Lobby);
        game.Play(0.5f);
        engine.Told.Clear();

        game.Stage.Keyboard.Press(Key.V);
        game.Stage.Keyboard.Release(Key.V);
        Expect("join b172", "microphone True");
        Shows(hears: true, speaks: true);
        foreach (var isAway in new[] { true, false })
        {
            game.Stage.Pause(isAway);
            Expect(isAway ? "pause" : "resume");
        }
        Press("BtnHear");
        Expect("leave", "microphone False");
        Shows(hears: false, speaks: false);
        Press("BtnHear");
        Expect("join b172", "microphone False");
        Shows(hears: true, speaks: false);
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
        voice.SetChannelId("b20", 1, isAlone: true);
        Expect();

        void Press(string button)
        {
            game.Hand.Tap("PopScoreTotal(Clone)/Voice/" + button);
            game.Play(0.1f);
        }

        void Shows(bool hears, bool speaks)
        {
            Assert.Equal((hears, speaks), (TessarnFileMgr.Instance.LoadAgoraHear(), TessarnFileMgr.Instance.LoadAgoraSpeak()));
            Assert.Equal(hears ? "btn_hear_enabled" : "btn_hear_disable", Face("BtnHear"));
            Assert.Equal(speaks ? "btn_speak_enabled" : "btn_speak_disable", Face("BtnSpeak"));
        }

        string Face(string button) => game.Hand.Find("PopScoreTotal(Clone)/Voice/" + button).Get<Sprite>()!.SpriteName;

        void Expect(params string[] told)
        {
            game.Play(0.1f);
            Assert.Equal(told, engine.Told);
            engine.Told.Clear();
        }
    }
}
