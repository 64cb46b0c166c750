/*
 * Lets the game's springs run in an opened gallery and checks where they have brought things at
 * chosen moments. The tests drive time themselves, by whole frames, by seconds or until something
 * is true, and read positions, alpha and callbacks in between. Each calls Open first, even where
 * it only reads a curve.
 */
using System.Numerics;
using Tessarn.Engine.Scenes;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Ui.Tweens;
using Xunit;

namespace Tessarn.Tests.Play;

/// <summary>What moves and fades by itself.</summary>
public sealed class SpringTests : GalleryTest
{
    [Fact]
    public void What_one_gets_flies_into_its_counter_and_nothing_of_it_stays()
    {
        var game = Open();
        game.Hand.Tap(Buttons + "BtnReward");
        var (coins, counter) = (game.Hand.Find("RevRes(Clone)").Transform, game.Hand.Find(Buttons + "Counter").Transform.Position);
        var nearest = float.MaxValue;
        Assert.Equal(12, coins.ChildCount);
        // The condition measures as well as asks: on each check it takes the distance of the coins
        // still there, since a coin that has gone can't be measured any more.
        game.Reach(() =>
        {
            foreach (var coin in coins.Children) nearest = MathF.Min(nearest, Vector3.Distance(coin.Position, counter));
            return coins.ChildCount == 0;
        }, 5);
        Assert.InRange(nearest, 0, 0.1f);
    }

    /// <summary>
    /// At half time EaseIn stands at 0.5 * 0.5 = 0.25 and EaseOut at 1 - 0.25 = 0.75. Spring passes
    /// its goal (1.1 at 0.7) and swings below it (0.95 at 0.85).
    /// </summary>
    [Theory]
    [InlineData(NSpringTween.TweenType.Linear, 0.5f, 0.5f)]
    [InlineData(NSpringTween.TweenType.EaseIn, 0.5f, 0.25f)]
    [InlineData(NSpringTween.TweenType.EaseOut, 0.5f, 0.75f)]
    [InlineData(NSpringTween.TweenType.EaseInOut, 0.25f, 0.15625f)]
    [InlineData(NSpringTween.TweenType.Spring, 0.7f, 1.1f)]
    [InlineData(NSpringTween.TweenType.Spring, 0.85f, 0.95f)]
    [InlineData(NSpringTween.TweenType.SpringBack, 0.5f, 0)]
    [InlineData(NSpringTween.TweenType.SpringBackEaseIn, 0.2f, 0.064f)]
    [InlineData(NSpringTween.TweenType.SpringBackEaseOut, 0.2f, 0.224f)]
    public void Springs_follow_their_curves(NSpringTween.TweenType type, float time, float expected)
    {
        Open();
        var it = new SceneObject("spring").Transform;
        NSpringPos.Begin(it, 1, new(1, 0, 0), type);
        Assert.Equal(expected, it.Object.Get<NSpringPos>()!.curve.At(time), 4);
    }

    [Fact]
    public void A_delay_of_nothing_costs_a_frame_and_a_fade_back_calls_nobody()
    {
        var game = Open();
        var it = new SceneObject("spring");
        var widget = it.Add<Sprite>();
        var called = 0;
        NSpringAlpha.BeginBack(it.Transform, 0.1f, 0, 0.1f, 1, 0.1f, NSpringTween.TweenType.Linear);
        // This first frame leaves alpha at 1; the next 0.05 of 0.1 seconds bring it to 0.5.
        game.Stage.Frame(0.05);
        Assert.Equal(1, widget.Alpha);
        game.Stage.Frame(0.05);
        Assert.Equal(0.5f, widget.Alpha, 3);
        it.Get<NSpringAlpha>()!.endCb = () => called++;
        game.Play(0.6f);
        Assert.Equal((1, 0), (widget.Alpha, called));
        // What goes there and back takes its time both ways.
        foreach (var goal in new[] { 10, 0 })
        {
            // The second round starts at the 10 that the first has reached, so both pass 5 half
            // way.
            NSpringPos.Begin(it.Transform, 1, new(goal, 0, 0), NSpringTween.TweenType.Linear);
            game.Play(0.5f);
            Assert.Equal(5, it.Transform.LocalPosition.X, 1f);
            game.Play(1);
        }
        // A follower gone, the object goes too, without a word.
        var friend = new SceneObject("friend");
        NSpringPos.TempBegin(it.Transform, 1, Vector3.One, 0, () => called++, NSpringTween.TweenType.Linear, true, friend);
        friend.Destroy();
        game.Play(0.1f);
        Assert.Equal((false, 0), (it.IsAlive(), called));
    }
}
