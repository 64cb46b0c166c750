using Tessarn.Game.Services;
using Tessarn.Workbench;

namespace Tessarn.Tests.Play;

/// <summary>The interface framework under a real pointer, in its own gallery.</summary>
public abstract class GalleryTest : GameTest
{
    protected const string Buttons = "Gallery/";

    protected DrivenGame Open()
    {
        var game = StartGame("--scene", "Widgets");
        // Who comes here by the usual way has his texts.
        TextTool.Instance.Init();
        game.Play(0.2f);
        return game;
    }
}
