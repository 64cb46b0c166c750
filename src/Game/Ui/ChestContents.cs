using Tessarn.Engine.Widgets;

namespace Tessarn.Game.Ui;

/// <summary>What a chest holds: how many parts, how many good ones for sure, and the chances of more.</summary>
public sealed class ChestContents : Component
{
    public Table tableDesc = null!;
    public Label labelPartsNum = null!, labelLeast = null!;
    public SceneObject spriteThree = null!, spriteFour = null!;
    public Transform tableContain = null!, tableProbability = null!;

    /// <param name="plus">So many times as much, in a festival.</param>
    public void Show(int quality, int arena, bool isMvp, float plus)
    {
        labelPartsNum.Text = BasePanel.ChestProp(quality, arena, isMvp, plus);
        labelLeast.SetText(BasePanel.ChestLeastDesc(quality));
        var certain = BasePanel.ChestLeast(quality, arena, isMvp, plus).ConvertAll(static n => n > 0 ? "x" + BasePanel.Digits(n) : "");
        spriteThree.Active = Fill(tableContain, certain);
        spriteFour.Active = Fill(tableProbability, BasePanel.ChestProbability(quality, arena, isMvp, plus));
        tableDesc.Reposition();
    }

    /// <summary>A cell for each quality; those without a text are gone.</summary>
    static bool Fill(Transform table, List<string> texts)
    {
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
