using Tessarn.Engine.Scenes;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Battle.Session;
using Tessarn.Game.Flow;
using Tessarn.Game.Lobby.Match;
using Tessarn.Harbour.Battle;
using Tessarn.Harbour.Lobby;
using Tessarn.Shared.Protocol;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Base;
using Tessarn.Workbench;
using Tessarn.Workbench.Battle;
using Xunit;

namespace Tessarn.Tests.Play.Lobby;

/// <summary>A player chooses a ship beside a mate, over a slow line.</summary>
public sealed class ShipChoiceTests : IDisposable
{
    const int Gannet = 1, Petrel = 2, Lantern = 4;

    readonly SampleGame sample;
    readonly KVBattleNetworkMT mate;

    public ShipChoiceTests()
    {
        ClassWide.Reset();
        sample = new("regular", delay: 150);
        Assert.True(sample.Arrive());
        var (world, other) = (sample.Harbour.World, "");
        sample.Harbour.Lobby.Do(() =>
        {
            var friend = Newcomer.Create(world, new() { ["udId"] = "mate" }, "SE", "vip");
            world.Matches.Open(world, BattleKind.Normal, 2, [(world.Accounts.Open(GameCore.Instance.pd!.id)!, 1), (friend, 1)], choose: true);
            other = friend.Id;
        });
        new MatchGame(GameCore.Instance.pd!.id, null).StartPolling();
        Assert.True(sample.Game.PlayUntil(static () => Choice != null));
        mate = new(GameConfig.SERVER, GameConfig.BAT_PORT);
        mate.AddConnectedListener(() => mate.SendPacket(NetPacket.Build(new PB_TN_CS_Login { user_id = other })));
        mate.Connect();
        Play(2);
    }

    public void Dispose() => sample.Dispose();

    static SelectShipPanel? Choice => Stage.Current.FindAny<SelectShipPanel>();

    void Play(float seconds) => sample.Game.PlayUntil(() => { mate.Update(); return false; }, seconds);

    static string CardOf(int place) => Choice!.itemTop.Find("SpriteTB/GridShip")!.GetChild(place).Child<Sprite>("ItemSelect/SpriteShip").SpriteName;

    static void Tap(SampleGame sample, int ship) => sample.Game.Hand.Tap($"ScrollShip/GridShip/{ship}/ItemSelect");

    [Fact]
    public void Who_begins_the_game_anew_comes_back_to_the_choice()
    {
        Tap(sample, Gannet);
        Play(1);
        var left = Choice!;
        GameCore.Instance.ReStart();
        Assert.True(sample.Game.PlayUntil(() => { mate.Update(); return Choice is { selectShipIndex: Gannet } choice && choice != left; }, 20));
        Assert.Empty(sample.Game.Faults);
    }

    [Theory, InlineData(false), InlineData(true)]
    public void Only_a_hand_that_has_rested_or_chosen_confirms(bool chooses)
    {
        var left = Choice!;
        GameCore.Instance.ReStart();
        Assert.True(sample.Game.PlayUntil(() => { mate.Update(); return Choice is { selectShipIndex: >= 0 } choice && choice != left; }, 20));
        var (button, pointers) = (Choice!.btnConfirm, sample.Game.Stage.Pointers);
        var place = Places.CameraOf(button.Object)!.WorldToScreen(button.Transform.Position);
        for (var i = 0; i < 8; i++)
        {
            pointers.Press(0, new(place.X, place.Y));
            Play(0.1f);
            pointers.Release(0, new(place.X, place.Y));
            Play(i % 2 == 0 ? 0.2f : 1);
        }
        Assert.False(Choice.GetConfirmState());
        if (chooses) Tap(sample, Gannet);
        else Play(0.5f);
        sample.Game.Hand.Tap("BtnConfirm");
        Play(1);
        // The line is slower than a hand that goes from the card to the key.
        Assert.Equal((true, chooses ? Gannet : Petrel), (Choice.GetConfirmState(), Choice.selectShipIndex));
        Assert.Empty(sample.Game.Faults);
    }

    [Fact]
    public void Cards_show_what_the_server_has_told()
    {
        Assert.Equal((Petrel, "arena_petrel"), (Choice!.selectShipIndex, CardOf(0)));
        mate.SendPacket(NetPacket.Build(new PB_TN_PlayerShipSelect { ship_data = new() { ship_id = Lantern } }));
        Play(1);
        Assert.Equal(("arena_petrel", "arena_lantern"), (CardOf(0), CardOf(1)));
        mate.SendPacket(NetPacket.Build(new PB_TN_ChatMsg { msg = "[FF0000FF]Ahoy" }));
        Play(1);
        Assert.Equal("Ahoy", Choice.itemTop.Find("SpriteTB/GridShip")!.GetChild(1).Child<Label>("ItemChatMsg/LabelMsg").Text);

        Tap(sample, Gannet);
        Assert.Equal((Petrel, "arena_petrel"), (Choice.selectShipIndex, CardOf(0)));
        Play(1);
        Assert.Equal((Gannet, "arena_gannet"), (Choice.selectShipIndex, CardOf(0)));

        sample.Game.Hand.Tap("BtnConfirm");
        Play(1);
        Assert.True(Choice.GetConfirmState());
        Tap(sample, Petrel);
        Play(1);
        Assert.Equal(Gannet, Choice.selectShipIndex);

        mate.SendPacket(NetPacket.Build(new PB_TN_PlayerShipSelect { state = SHIP_SELECT_STATE.SHIP_SELECT_STATE_CONFIRM, ship_data = new() { ship_id = Petrel } }));
        Play(2.5f);
        Assert.Equal("BattleInfoPop", Stage.Current.FindAny<BattleInfoPop>()?.GetType().Name);
        var captain = new Captain(sample.Game);
        Assert.True(sample.Game.PlayUntil(() => { captain.Play(); mate.Update(); return GameCore.Instance.battle is { state: BattleState.RUN_GAME }; }, 90));
        Assert.Equal(Gannet, GameCore.Instance.battle!.remoteWorld!.selfShip.property.shipId);
        Assert.Empty(sample.Game.Faults);

        // The recording begins with the choice.
        sample.Fight.Finish(TEAM_TYPE.TEAM_1);
        var own = sample.Harbour.World.Accounts.Find(GameCore.Instance.pd!.id)!;
        Assert.True(sample.Game.Await(() => own.replays.Count > 0));
        var recording = sample.Harbour.World.Recordings.Find(own.Id, own.replays[0].battleId)!;
        Assert.Equal(Gannet, Assert.Single(Match.Replay(Convert.ToBase64String(recording)).Rows.Self, static row => row.isSelf).shipId);
    }
}
