using Tessarn.Engine.Widgets;
using Tessarn.Game.Battle.Session;
using Tessarn.Game.Ui;

namespace Tessarn.Game.Battle.Hud;

/// <summary>One team's half of the board.</summary>
public sealed class ScoreSide : QuorveObject
{
    public Grid gridScore = null!;
    public Label labelTask = null!;
    public SceneObject headKDA = null!, headPercent = null!;
    public Label headDefense = null!, headScore = null!;
    List<ScoreRow> rows = [];

    public List<ScoreRow> Fill(List<ResultData> players, int seats, bool isOwnSide, bool showsScore)
    {
        rows = [];
        for (var i = 0; i < seats; i++)
        {
            if (ResourceLoader.CreateAndInitObject("RerodeviPrefab/ItemScore", gridScore.Transform)?.Get<ScoreRow>() is not { } row) continue;
            row.Fill(players.ElementAtOrDefault(i), isOwnSide, showsScore);
            rows.Add(row);
        }
        var first = players.FirstOrDefault();
        labelTask.SetText(first?.GetTeamDesc() ?? "");
        labelTask.Color = SideColors.Of(isOwnSide);
        headDefense.SetText(first?.Texts.Share ?? "");
        headScore.Object.Active = showsScore;
        headPercent.Active = false;
        gridScore.Reposition();
        return rows;
    }

    public void FillData()
    {
        var best = new float[4];
        foreach (var row in rows) for (var i = 0; i < best.Length; i++) best[i] = MathF.Max(best[i], ScoreRow.Part(row.Data?.pScore, i).Share);
        foreach (var row in rows) row.FillData(best);
    }

    public void ShowData(bool showsData)
    {
        foreach (var row in rows) row.ShowData(showsData);
        (headPercent.Active, headKDA.Active) = (showsData, !showsData);
    }

    public void Rank()
    {
        gridScore.Sorting ??= static (a, b) => b.Object.Get<ScoreRow>()!.LiveWorth.CompareTo(a.Object.Get<ScoreRow>()!.LiveWorth);
        gridScore.Reposition();
    }

    /// <summary>The result, large over the rows.</summary>
    public void Stamp(string text)
    {
        var label = new SceneObject("Result", Transform).Add<Label>();
        (label.Style, label.FontSize, label.Depth, label.Fit, label.Size) = (TextStyle.Display, 250, 100, LabelFit.Shrink, new(880, 250));
        (label.GradientTop, label.GradientBottom) = (Color.FromRgb(0xffda94), Color.FromRgb(0xffba00));
        label.SetText(text);
        label.Alpha = 0.5f;
    }
}
