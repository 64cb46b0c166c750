/*
 * Tries the game's widgets in an opened gallery. The button tests bind an action through the
 * gallery's panel, press with the game's hand, and compare the picture, caption or scale with the
 * count or text that the action leaves. The others go below the buttons: to the sheets and glyphs
 * that SkiaPictures keeps, and to the children that TransPool remembers.
 */
using Tessarn.Engine.Desktop.Interface;
using Tessarn.Engine.Input;
using Tessarn.Engine.Scenes;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Ui;
using Tessarn.Game.Ui.Spare;
using Xunit;

namespace Tessarn.Tests.Play;

/// <summary>Buttons, and the pictures and letters of which all widgets are made.</summary>
public sealed class WidgetTests : GalleryTest
{
    /// <summary>
    /// The moves add up from the point of the press: 400 leaves the button, and -400 after it comes
    /// back. A 0 makes no move at all.
    /// </summary>
    [Theory]
    [InlineData(0, 0, 1)]
    [InlineData(400, 0, 0)]
    [InlineData(400, -400, 1)]
    public void A_button_acts_once_when_the_touch_ends_on_it(float away, float back, int expected)
    {
        var game = Open();
        var acted = 0;
        var (panel, button) = (game.Hand.Find("Gallery").Get<WidgetGallery>()!, game.Hand.Find(Buttons + "BtnDialog"));
        panel.BtnBindChangeEvent(EventTrigger.Get(button), () => acted++);
        var picture = button.Get<Sprite>()!;
        var place = Picking.PlaceOf(picture.Object)!.Value;
        // The veil shows only under the pointer; the 0.2 seconds let it come and go.
        foreach (var isOver in new[] { true, false })
        {
            game.Stage.Pointers.Hover(isOver ? place : default);
            game.Play(0.2f);
            Assert.Equal(isOver, game.Hand.Find(Buttons + "BtnDialog/Veil").Get<Sprite>()!.Alpha > 0);
        }
        // Taken before the press, since a held button's caption sits 5 lower.
        var caption = game.Hand.Find(Buttons + "BtnDialog/LabelName").Transform;
        var rest = caption.LocalPosition;
        game.Hand.Press(Buttons + "BtnDialog");
        game.Play(0.1f);
        Assert.Equal(("key_p", rest.Y - 5), (picture.SpriteName, caption.LocalPosition.Y));
        if (away != 0) game.Hand.Move(new(away, 0));
        if (back != 0) game.Hand.Move(new(back, 0));
        // The picture follows the finger while it is still down: away from the button it is at
        // rest before the release.
        Assert.Equal(expected == 1 ? "key_p" : "key_n", picture.SpriteName);
        game.Hand.Release();
        Assert.Equal((expected, "key_n"), (acted, picture.SpriteName));
        game.Play(0.2f);
        Assert.Equal(rest, caption.LocalPosition);
        // However quickly it is pressed again.
        foreach (var _ in "123") game.Hand.Tap(Buttons + "BtnDialog");
        // The caption has to return to where it stood at first, not to where a quick second press
        // found it on its way.
        game.Play(0.2f);
        Assert.Equal(rest, caption.LocalPosition);
    }

    [Fact]
    public void A_button_that_is_bound_anew_while_it_is_held_looks_at_rest_and_acts_as_it_was_told_last()
    {
        var game = Open();
        var panel = game.Hand.Find("Gallery").Get<WidgetGallery>()!;
        var button = EventTrigger.Get(game.Hand.Find(Buttons + "BtnDialog"));
        var acted = "";
        panel.BtnBindEvent(button, () => acted += "old");
        game.Hand.Press(Buttons + "BtnDialog");
        Assert.Equal(0.95f, button.Transform.LocalScale.X);
        // The new binding ends the old press at once: the scale goes from 0.95 back to 1, and the
        // release calls only the new action.
        panel.BtnBindEvent(button, () => acted += "new");
        Assert.Equal(1, button.Transform.LocalScale.X);
        game.Hand.Release();
        Assert.Equal("new", acted);
        // Nor does one stay down that goes away under the finger.
        game.Hand.Press(Buttons + "BtnDialog");
        // Switched off and on again while pressed, the button must show its picture of rest before
        // the finger lifts.
        foreach (var isThere in new[] { false, true }) button.Object.Active = isThere;
        Assert.Equal("key_n", button.Object.Get<Sprite>()!.SpriteName);
        game.Hand.Release();
    }

    [Fact]
    public void A_sheet_that_nobody_shows_gives_its_memory_back_and_comes_again_by_itself()
    {
        var game = Open();
        var pictures = new SkiaPictures(game.Stage.Content, 1);
        // A fresh store of pictures, so that what it has loaded comes from this test's drawing
        // alone.
        game.Stage.Interface.Pictures = pictures;
        var chest = new SceneObject("Chest", game.Hand.Find("Gallery").Transform).Add<Sprite>();
        (chest.Atlas, chest.SpriteName) = ("Chests", "s_chest_0");
        game.Stage.Interface.Refresh();
        // The refresh has loaded what the gallery shows; after the unloading only the sheet in use
        // may be left.
        AtlasResource.UnloadUnusedResource();
        Assert.Equal(["Chests"], pictures.LoadedSheets);

        var (held, drawn) = (pictures.Pages.Pixels, Pixels());
        chest.Object.Active = false;
        AtlasResource.UnloadUnusedResource();
        // Hiding the chest must free at least 500,000 pixels, though not everything.
        Assert.InRange(pictures.Pages.Pixels, 1, held - 500_000);
        chest.Object.Active = true;
        // Nothing here asks for the sheet: drawing the chest again has to load it, to the same
        // size and the same pixels.
        game.Stage.Interface.Refresh();
        Assert.Equal(held, pictures.Pages.Pixels);
        Assert.Equal(drawn, Pixels());

        // Looks the page up at each call, as the sheet may lie on another one after it has come
        // back.
        byte[] Pixels() => pictures.Pages.All[chest.Image!.Page]!.Changes[0].Pixels;
    }

    [Fact]
    public void A_letter_can_be_larger_than_all_before_it()
    {
        var pictures = new SkiaPictures(Open().Stage.Content, 1);
        var digit = new List<PlacedGlyph>();
        // One store serves all three sizes, so each glyph needs more room than any before it. The
        // top of the "3" must lie between 0.6 and 1 times the size: from 360 to 600 for 600.
        foreach (var size in (int[])[20, 600, 1500])
        {
            var lettering = new Lettering(size);
            pictures.Set("3", lettering, digit);
            Assert.InRange(pictures.Glyph(digit[^1].Glyph, lettering, 0, default, 1)!.Value.Max.Y, size * 0.6f, size);
        }
    }

    [Fact]
    public void A_child_is_remembered_until_it_is_gone()
    {
        Open();
        var parent = new SceneObject("parent").Transform;
        // Asked before the child exists, so that a miss, too, is shown not to be remembered.
        Assert.Null(TransPool.FindChild(parent, "A/B", "test"));
        var child = new SceneObject("B", new SceneObject("A", parent).Transform);
        Assert.Same(child.Transform, TransPool.FindChild(parent, "A/B", "test"));
        child.Destroy();
        Assert.Null(TransPool.FindChild(parent, "A/B", "test"));
    }
}
