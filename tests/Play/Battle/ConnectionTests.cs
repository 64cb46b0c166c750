using Tessarn.Engine.Input;
using Tessarn.Game.Battle.Marks;
using Tessarn.Game.Flow;
using Tessarn.Game.Services;
using Tessarn.Shared.Protocol.Links;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Workbench;
using Xunit;

namespace Tessarn.Tests.Play.Battle;

/// <summary>How a captain comes into a battle, loses his line to it and finds back.</summary>
public sealed class ConnectionTests : SeaTest
{
    [Fact]
    public void The_lobby_leads_into_the_next_battle()
    {
        Game.Play(1);
        // The search lasts a few seconds of the servers' time.
        Game.Stage.Input += () => sample.Harbour.World.ClockOffset = (long)(Game.Stage.Clock.UtcNow - DateTime.UtcNow).TotalSeconds;
        Game.Hand.Tap("BtnBattle");
        var helmsman = new Helmsman(Game);
        Game.Reach(() => { helmsman.Play(); return IsAtSea(); }, 60);
    }

    /// <summary>Here there is no TCP: he reads that, too.</summary>
    [Fact]
    public void Whoever_has_lost_a_battle_over_UDP_is_led_back_to_it_over_TCP()
    {
        Sail(side: 2, CaptureMap);
        var (network, lost) = ((MemoryNetwork)Network.Default, Battle);
        Assert.True(lost.batNet.IsAccNetwork());
        network.Loss = 1;
        Game.Reach(() => Game.Question != null, 20);
        network.Loss = 0;
        Game.AnswerDialog();
        Game.Reach(() => GameCore.Instance.battle is { } next && next != lost);
        Assert.False(GameCore.Instance.battle!.batNet.IsAccNetwork());
        Game.Reach(() => Game.Question != null, 20);
    }

    [Fact]
    public void Whoever_fights_on_at_another_device_is_left_in_peace_by_this_one()
    {
        Sail(side: 2, CaptureMap);
        var isSentAway = false;
        var other = Dial(Me.id, message => isSentAway |= message is PB_TN_SC_Kickout);
        Game.Reach(() => Game.Question != null);
        Assert.Equal(TextTool.Instance.Text(FontDB.KICK_OFFLINE), Game.Question);
        Game.AnswerDialog();
        Game.ReachLobby();
        Assert.False(isSentAway);
        // When that one has gone, the battle is his again.
        other.Disconnect();
        GameCore.Instance.ReStart();
        Game.Reach(IsAtSea);
    }

    [Fact]
    public void Whoever_comes_back_while_his_ship_is_sunk_sails_and_aims_as_soon_as_she_is_there_again()
    {
        Sail(side: 2, DeathmatchMap);
        Strike(Enemies[0], Own);
        Game.Play(1);
        GameCore.Instance.ReStart();
        Game.Reach(IsAtSea);
        Game.Play(2);
        Assert.Equal((true, true, false), (Own.Body.IsDead(), Hud.reBorn.Object.IsActive, Hud.pc.Object.IsActive));
        Assert.InRange(int.Parse(Hud.reBorn.Text) - Own.Body.reBorn, -1, 1);
        Game.Reach(() => !Own.Body.IsDead());
        LayBeside(Enemies[0], 60);
        Game.Play(2);
        LookAt(Enemies[0].Body.GetPos() - Own.Body.GetPos());
        Game.Stage.Keyboard.Press(Key.W);
        Game.Play(3);
        Assert.True(Own.Body.GetLinearSpeed() > 1);
        Assert.False(Hud.reBorn.Object.IsActive);
        Assert.NotNull(Game.Stage.FindAny<TargetFrameUI>());
        Assert.Equal(Enemies[0].User.nickname, Assert.Single(Aimed()));
    }
}
