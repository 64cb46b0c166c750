using Tessarn.Engine.Widgets;

namespace Tessarn.Game.Ui.Spare;

/// <summary>A figure on its way to a new one, in twenty steps.</summary>
public sealed class ProgressObj(ProgressBar? progress, Label? label, int b_num, int l_num, int a_num, int max, string which)
{
    public ProgressBar? progress = progress;
    public Label? label = label;
    /// <summary>Shown now, wanted, added, and the value of the full bar.</summary>
    public int b_num = b_num, l_num = l_num, a_num = a_num, max = max;
    /// <summary>"Enhance" where what is added comes on top of what is wanted.</summary>
    public string which = which;

    public ProgressObj() : this(null, null, 0, 0, 0, 0, "") { }

    /// <returns>Whether there is more to come.</returns>
    public static bool AddProgress(ProgressObj po)
    {
        var step = (int)MathF.Ceiling(po.a_num / 20f);
        var target = po.which == "Enhance" ? po.l_num + po.a_num : po.l_num;
        var isUnderWay = po.b_num < target - step;
        po.b_num = isUnderWay ? po.b_num + step : target;
        po.label!.Text = BasePanel.Digits(po.b_num);
        po.progress!.Value = (float)po.b_num / po.max;
        return isUnderWay;
    }
}
