/*
 * Fills a popup from Owner.festivalNotice and the text list kept under the festival's lower-cased
 * name: the last text is the title, the others go line by line into tableInfo, whose last child is
 * reserved for the bonus.
 */
using System.Globalization;
using Tessarn.Engine.Input;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Root;
using Tessarn.Game.Services;
using Tessarn.Game.Ui.Popups;

namespace Tessarn.Game.Lobby.Tasks;

/// <summary>Announces a festival after the sign-in.</summary>
public sealed class FestivalPop : BasePop
{
    public EventTrigger btnDisable = null!, btnClose = null!;
    public Picture textureBg = null!;
    public Label labelTitle = null!, labelTime = null!;
    /// <summary>Lines of text, then what the festival adds.</summary>
    public Table tableInfo = null!;

    public override void Show(MasterControl mc)
    {
        SetMasterControl(mc, OverTab);
        // Without a notice the labels and the picture stay as they are, but the popup still opens
        // and can be closed.
        if (Owner.festivalNotice is { } festival) InitUI(festival);
        BindWaysOut(btnClose, btnDisable);
        PopAnimation();
    }

    void InitUI(Festival festival)
    {
        var name = festival.name.ToLowerInvariant();
        var texts = ShipOutsideDB.shipOutside!.festival[name];
        textureBg.Path = ResourceLoader.loadTexture($"TextureBg/{name}_adv") ?? "";
        labelTitle.SetText(texts[^1]);
        labelTime.SetText("Activity Time:{0}", festival.GetSEDate().Trim());
        var lines = tableInfo.Transform.Children;
        for (var i = 0; i < lines.Count - 1; i++)
        {
            lines[i].Object.Active = i < texts.Count - 1;
            if (i >= texts.Count - 1) continue;
            // A text may name another one that is put into it.
            if (texts[i].Split('|') is [var format, var value]) lines[i].Object.Get<Label>()!.SetText(format, TextTool.Instance.LanguageForUI(value));
            else lines[i].Object.Get<Label>()!.SetText(texts[i]);
        }
        // The factor becomes a percentage: 1.5 gives "+50%".
        lines[^1].Object.Get<Label>()!.Text = "+" + ((festival.plus - 1) * 100).ToString("0.##", CultureInfo.InvariantCulture) + "%";
        tableInfo.Reposition();
    }
}
