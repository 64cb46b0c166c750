using Tessarn.Engine.Scenes;

namespace Tessarn.Tests.Play;

static class Signs
{
    /// <summary>Which of several parts of the screen show, by their names: so a failure says what is missing, or too much.</summary>
    public static string Showing(params (string Name, SceneObject? Part)[] parts) =>
        string.Join(' ', parts.Where(static it => it.Part is { IsActive: true }).Select(static it => it.Name));
}
