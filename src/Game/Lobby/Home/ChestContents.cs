/*
 * Shows what a chest can contain. Show derives the texts from quality, league, best-player mark
 * and festival bonus through BasePanel, and Fill spreads the guaranteed numbers and the chances
 * over the cells of two tables. Fill also reports whether there was anything to show, so that a
 * section without content disappears as a whole.
 */
using System.Globalization;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Flow;
using Tessarn.Game.Ui;

namespace Tessarn.Game.Lobby.Home;

/// <summary>What a chest holds: how many parts, how many good ones for sure, and the chances of more.</summary>
public sealed class ChestContents : Component
{
    public Label labelChest = null!, labelPartsNum = null!, labelLeast = null!;
    public Sprite spriteChest = null!, ground = null!;
    public SceneObject spriteThree = null!, spriteFour = null!, spriteFestivalValue = null!;
    public Transform tableContain = null!, tableProbability = null!;
    public Table tableDesc = null!;

    public void Show(Chest chest)
    {
        // Without a festival the bonus is 1.
        var (quality, arena, mvp, plus) = (chest.quality, chest.arena, chest.mvp, chest.festival?.plus ?? 1);
        labelChest.SetText(BasePanel.ChestName(quality));
        ChestItem.ShowPicture(spriteChest, chest);
        ground.Color = BasePanel.ChestPaint(quality);
        spriteFestivalValue.Active = !string.IsNullOrEmpty(chest.festival?.name);
        if (spriteFestivalValue.Active)
        {
            spriteFestivalValue.Transform.Child<Label>("LabelNum").Text = "x" + plus.ToString(CultureInfo.InvariantCulture);
            spriteFestivalValue.Transform.Child<Label>("LabelValue").SetText(chest.festival!.name);
        }
        labelPartsNum.Text = BasePanel.ChestProp(quality, arena, mvp, plus);
        labelLeast.SetText(BasePanel.ChestLeastDesc(quality));
        // A number of 0 becomes an empty text, which makes Fill hide the cell: 0, 3 and 1 give a
        // hidden cell, x3 and x1.
        spriteThree.Active = Fill(tableContain, BasePanel.ChestLeast(quality, arena, mvp, plus).ConvertAll(static n => n > 0 ? "x" + BasePanel.Digits(n) : ""));
        spriteFour.Active = Fill(tableProbability, BasePanel.ChestProbability(quality, arena, mvp, plus));
        // Comes last, because the sections above may have just appeared or gone and the rest has
        // to close up.
        tableDesc.Reposition();
    }

    /// <summary>A cell for each quality; those without a text are gone.</summary>
    static bool Fill(Transform table, List<string> texts)
    {
        // Runs over the cells, not the texts, so a cell left from a longer list is emptied and
        // hidden.
        for (var i = 0; i < table.ChildCount; i++)
        {
            var text = i < texts.Count ? texts[i] : "";
            table.GetChild(i).Object.Active = text.Length > 0;
            table.GetChild(i).Child<Label>("LabelPartsNum").Text = text;
        }
        table.Object.Get<Layout>()?.Reposition();
        return texts.Exists(static text => text.Length > 0);
    }
}
