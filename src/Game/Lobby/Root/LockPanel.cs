using System.Globalization;
using Tessarn.Engine.Tweens;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;

namespace Tessarn.Game.Lobby.Root;

/// <summary>Stands where a tab or a page would be that isn't open to the player, and says what opens it.</summary>
public sealed class LockPanel : BasePanel
{
    const string Opens = "Unlocks at", IsClosed = "This function is closed!";

    public Sprite spriteLock = null!;
    public Label labelName = null!, labelDesc = null!, labelNum = null!;

    public void Show(int m_index) => Show(Opens, FontDB.BOTTOM_TITLE[m_index], ShipOutsideDB.shipOutside!.unlockMenu[m_index]);

    public void ShowLockCrew()
    {
        ShowInside("Unlocks with the first crystals from your quests", FontDB.SHIP_MENU[ShipMenu.Crews], null);
        // The ship tab's menu takes the left side.
        spriteLock.Transform.LocalPosition = new(180, 0, 0);
    }

    public void ShowLockRoom() => ShowInside(Opens, FontDB.HALL_MENU[HallMenu.Rooms], Rules.CrewTrophies);
    public void ShowCloseRoom() => ShowInside(IsClosed, FontDB.HALL_MENU[HallMenu.Rooms], null);
    public void ShowCloseChallenge() => ShowInside(IsClosed, "CHALLENGE", null);

    /// <summary>As a part of a tab, over what that shows.</summary>
    void ShowInside(string desc, string name, int? trophies)
    {
        if (Object.Get<Panel>() is { } panel && Transform.Parent?.Object.GetAbove<Panel>() is { } tab) panel.Depth = tab.Depth + 1;
        Show(desc, name, trophies);
    }

    void Show(string desc, string name, int? trophies)
    {
        labelDesc.SetText(desc);
        labelName.SetText(name);
        labelNum.Text = trophies?.ToString(CultureInfo.InvariantCulture) ?? "";
        labelNum.Transform.Parent!.Object.Active = trophies != null;
        labelNum.Transform.Parent.Object.Get<Table>()!.Reposition();
        spriteLock.Alpha = 0.3f;
        TweenAlpha.Begin(spriteLock.Object, 0.3f, 1, Easing.EaseIn);
    }

    public override void HideSelf() => Object.Destroy();
}
