/*
 * Takes a player out of his legion, finds it again by search, and founds a new one with a motto.
 * The steps build on the windows that the previous ones leave open, so their order matters. Unlike
 * the other guests, he leaves the game himself at the end.
 */
using Tessarn.Game.Services;
using Tessarn.Game.Ui.Windows;

namespace Tessarn.Workbench.Evening;

/// <summary>Somebody who had enough of the old legion, and looks it up once more before founding another.</summary>
sealed class Founder(LaunchSettings settings) : Guest(settings)
{
    const string Form = "SettingWindow(Clone)/SpriteBg/Form/Shown/", Motto = "We sail at dusk.";

    public void FoundALegion(string name)
    {
        // Read before leaving, while the account still names it.
        var old = Me.clanName;
        OpenChat();
        LeaveLegion();
        FindLegion(old);
        Press("ClanWindow(Clone)/SpriteBg/CloseWindowBtn", "NoClanBtns/CreateBtn");
        Write("CreatePanelView/Form/NameInput", name);
        Press("RowType/More", "CreatePanelView/CreateClanBtn");
        Need(Me.clanName == name, name + " was not founded");
        Game.Play(1);
        Press("InfoBtn", Legion + "ClanSettingBtn");
        Write(Form + "DescInput", Motto);
        // InfoBtn opens the window anew after saving, so the check reads the label there, not the
        // input field.
        Press(Form + "SaveSettingBtn", "InfoBtn");
        Need(ClanWindowMag.inst!.curWindow != null && Read(Legion + "DescLabel") == Motto, "The new legion has no motto");
        Console.WriteLine($"left {old}, found it among the others, and founded {name}");
        Leave();
    }
}
