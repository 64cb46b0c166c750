using Tessarn.Engine.Widgets;
using Tessarn.Game.Flow;

namespace Tessarn.Game.Battle.World;

/// <summary>Shows the last picture of the scene before, until this one is ready to be seen.</summary>
public sealed class ScreenShootCamera : Component
{
    protected override void Wake()
    {
        if (Object.Get<Picture>() is { } picture) picture.Target = GameCore.Instance.GetScreenShoot();
    }
}
