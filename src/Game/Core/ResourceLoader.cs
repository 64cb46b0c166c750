using Tessarn.Engine.Resources;
using Tessarn.Engine.Scenes;

namespace Tessarn.Game.Core;

/// <summary>Loads the game's resources by path. What is missing is null.</summary>
public static partial class ResourceLoader
{
    static readonly Lazy<Content> builtIn = new(Content.Default);

    /// <summary>The stage's resources; a server or a tool without a stage reads the same folder.</summary>
    static Content Content => Stage.HasCurrent ? Stage.Current.Content : builtIn.Value;

    public static string? loadText(string s) => Content.Text(s);

    /// <summary>A configuration table.</summary>
    public static string? LoadConfig(string s) => loadText("shipConfig/" + s);
}
