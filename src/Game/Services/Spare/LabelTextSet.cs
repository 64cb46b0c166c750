using Tessarn.Engine.Widgets;

namespace Tessarn.Game.Services.Spare;

/// <summary>Gives a label its text key when it starts.</summary>
public sealed class LabelTextSet : Component
{
    public Label? label;
    public string labelString = "";

    protected override void Start() => (label ?? Object.Get<Label>())?.SetText(labelString);
}

public static class StringExtention
{
    public static string[] SplitWithString(this string sourceString, string splitString) => sourceString.Split(splitString);
}
