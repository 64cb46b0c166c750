/*
 * Draws one chest for its state on the home tab. Show sets the status shape, moves the picture to
 * suit it and turns on one of four views; while the chest unlocks, the panel's countdown then
 * calls Tick once a second. ShowPicture is static because the chest popup and the arriving chest
 * use it as well, so a chest looks the same in all three.
 */
using Tessarn.Engine.Input;
using Tessarn.Engine.Tweens;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;

namespace Tessarn.Game.Lobby.Home;

/// <summary>
/// Locked and CanUnlock are both chests not yet begun; they differ in whether another chest is
/// unlocking.
/// </summary>
public enum ChestState { Locked, CanUnlock, Unlocking, Ready }

/// <summary>A chest in its place on the home tab. Its shape tells how far it is.</summary>
public sealed class ChestItem : Component
{
    /// <summary>Where the chest's picture stands while it waits to be unlocked.</summary>
    public const float Waits = -90;

    public Sprite spriteStatus = null!, spriteGC = null!;
    public Label labelUnlockTime = null!, labelLockTime = null!, labelWaitTime = null!, labelOpenGem = null!;
    public SceneObject itemUnlock = null!, itemLock = null!, itemWait = null!, itemOpen = null!;
    public Table tablePrice = null!;
    public EventTrigger Touch = null!;
    /// <summary>
    /// The cost last written. It starts at -1 so that a first cost of 0 is still written.
    /// </summary>
    int price = -1;

    public void Show(Chest chest, ChestState state)
    {
        (spriteStatus.SpriteName, var x) = state switch
        {
            ChestState.Locked => ("battle_chest_locked", Waits),
            ChestState.CanUnlock => ("battle_chest_unlock", Waits),
            ChestState.Unlocking => ("battle_chest_wait", 115),
            _ => ("battle_chest_open", 105f),
        };
        // Just the sideways position depends on the state; height and depth stay as they are.
        spriteGC.Transform.LocalPosition = spriteGC.Transform.LocalPosition with { X = x };
        // A chest that can be opened draws the eye by swelling to 1.05 and back without end.
        if (state == ChestState.Ready)
        {
            var pulse = TweenScale.Begin(spriteGC.Object, 0.6f, new(1.05f, 1.05f, 1), Easing.EaseInOut);
            pulse.Repeat = Repeat.PingPong;
        }
        (itemLock.Active, itemUnlock.Active) = (state == ChestState.Locked, state == ChestState.CanUnlock);
        (itemWait.Active, itemOpen.Active) = (state == ChestState.Unlocking, state == ChestState.Ready);
        ShowPicture(spriteGC, chest);
        // Both labels get the full unlocking time, since either view may be the one on show.
        labelUnlockTime.Text = labelLockTime.Text = Markup.Strip(RerodeviValue.GetGoldChestTime(chest.quality, chest.arena == 0));
    }

    /// <summary>A second of the unlocking has passed.</summary>
    public void Tick(string left, int gems)
    {
        labelWaitTime.Text = Markup.Strip(left);
        // The time changes each second, the cost more rarely, so an equal cost skips the text and
        // the new layout.
        if (gems == price) return;
        price = gems;
        labelOpenGem.Text = BasePanel.AutoAddComma(gems);
        tablePrice.Reposition();
    }

    /// <summary>The chest with its league, the festival's look and the best player's mark.</summary>
    public static void ShowPicture(Sprite picture, Chest chest)
    {
        picture.SpriteName = BasePanel.ChestImg(chest.quality);
        BasePanel.SetChestArenaImg(picture.Transform.Child<Transform>("SpriteArena"), chest.arena, chest.quality);
        // Needs the SpriteName set above, which it is given as an argument.
        BasePanel.ShowFestival(picture.Transform, chest.festival, picture.SpriteName);
        var mvp = picture.Transform.Child<Transform>("SpriteMvp");
        BasePanel.ShowSpecialMVP(mvp);
        mvp.Object.Active = chest.mvp;
    }
}
