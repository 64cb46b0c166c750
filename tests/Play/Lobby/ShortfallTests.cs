/*
 * Asks for a thousand gold that the player lacks and checks what the popup offers with just enough
 * diamonds and with one too few. ShowNotEnoughMark gets a callback that sets a flag, by which the
 * test sees whether the exchange went through.
 */
using Tessarn.Engine.Widgets;
using Tessarn.Shared.Tables;
using Xunit;

namespace Tessarn.Tests.Play.Lobby;

public sealed class ShortfallTests : GameTest
{
    const string Popup = "PopNotEnough(Clone)";

    /// <summary>
    /// 0 leaves the player all 60 diamonds that are needed, 1 leaves 59. Only the first case may
    /// run the callback and close the popup.
    /// </summary>
    [Theory]
    [InlineData(0, true), InlineData(1, false)]
    public void Diamonds_make_up_for_gold_as_far_as_there_are_any(int tooMany, bool isPaid)
    {
        var game = StartInLobby("--account", "rich");
        var paid = false;
        // A thousand gold is worth 60 diamonds.
        game.Lobby.player!.gem = 60 - tooMany;
        game.Lobby.ShowNotEnoughMark(Currency.Gold, 1000, () => paid = true);
        game.Play(0.5f);
        Shows("LabelTitle Not enough gold | LabelInfo Buy the missing gold with diamonds? | SpriteIcon not_enough_gold_icon");
        Assert.Equal("60", game.Hand.Find(Popup + "/SpriteBg/BtnGo/TablePrice/LabelPrice").Get<Label>()!.Text);
        game.Hand.Tap(Popup + "/SpriteBg/BtnGo");
        game.Play(0.1f);
        if (!isPaid)
            Shows("""
                LabelTitle Not enough diamonds | SpriteIcon not_enough_gem_icon
                LabelInfo Diamonds come from achievements, daily rewards, leagues and the pass.
                """);
        // Without enough the same popup says that diamonds are short.
        Assert.Equal((isPaid, isPaid), (paid, game.Stage.Find(Popup) == null));

        void Shows(string parts) => game.Hand.Find(Popup).Transform.Shows(parts);
    }
}
