using Tessarn.Engine.Widgets;
using Tessarn.Shared.Tables;
using Xunit;

namespace Tessarn.Tests.Play.Lobby;

public sealed class ShortfallTests : GameTest
{
    const string Popup = "PopNotEnough(Clone)";

    [Theory]
    [InlineData(0, true), InlineData(1, false)]
    public void Diamonds_make_up_for_gold_as_far_as_there_are_any(int tooMany, bool isPaid)
    {
        var game = StartInLobby("--account", "rich");
        var paid = false;
        game.Lobby.ShowNotEnough(Currency.Gold, game.Lobby.player!.gem + tooMany, () => paid = true);
        game.Play(0.5f);
        Assert.Equal("Not enough gold", Title());
        game.Hand.Tap(Popup + "/SpriteBg/BtnGo");
        game.Play(0.1f);
        if (!isPaid) Assert.Equal("Not enough diamonds", Title());
        // Without enough the same popup says that diamonds are short.
        Assert.Equal((isPaid, isPaid), (paid, game.Stage.Find(Popup) == null));
        Assert.Empty(game.Faults);

        string Title() => game.Stage.Find(Popup)!.AllBelow<Label>().First(static label => label.Name == "LabelTitle").PlainText;
    }
}
