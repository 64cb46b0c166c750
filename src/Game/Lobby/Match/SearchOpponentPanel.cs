using Tessarn.Engine.Widgets;

namespace Tessarn.Game.Lobby.Match;

/// <summary>"Searching for opponent" on the loading scene, with dots that run.</summary>
public sealed class SearchOpponentPanel : Component
{
    public Table tableSearch = null!;
    public Label labelSearch = null!, labelAction = null!;

    public void Show()
    {
        labelSearch.SetText("Searching for opponent");
        labelAction.Text = "";
        tableSearch.Reposition();
        Run(Dots());
    }

    IEnumerator<Wait> Dots()
    {
        for (var dots = 1; ; dots = dots % 3 + 1)
        {
            labelAction.Text = new('.', dots);
            yield return Wait.Seconds(0.6f);
        }
    }
}
