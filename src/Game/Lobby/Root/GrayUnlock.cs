namespace Tessarn.Game.Lobby.Root;

/// <summary>Lets the camera's picture shine up and calm down again, as when a ship has been built.</summary>
public sealed class GrayUnlock : Component
{
    /// <summary>Seconds for each of the two ways.</summary>
    public float unlockTime = 2;
    float unlockCount;
    bool isRising;

    public bool isPlaying { get; private set; }

    public void Play() => (unlockCount, isRising, isPlaying) = (0, true, true);

    protected override void Step()
    {
        if (!isPlaying || Object.Get<Camera>() is not { } camera) return;
        unlockCount += isRising ? Clock.Delta : -Clock.Delta;
        camera.Shine = Math.Clamp(unlockCount / unlockTime, 0, 1);
        isPlaying = isRising || unlockCount > 0;
        isRising &= unlockCount < unlockTime;
    }
}
