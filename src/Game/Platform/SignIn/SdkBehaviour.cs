namespace Tessarn.Game.Platform.SignIn;

/// <summary>A sign-in that leads out of the game. It is given up when the player has come back and no answer follows.</summary>
public abstract class SdkBehaviour : Component
{
    /// <summary>Seconds.</summary>
    public const int Timeout = 15;

    long pauseTime;
    bool checkTimeout, enableTimeout;

    public void EnableTimeout() => enableTimeout = true;
    public void DisableTimeout() => enableTimeout = false;
    protected abstract void HandleTimeout();

    protected override void Paused(bool paused)
    {
        if (!paused && enableTimeout) (pauseTime, checkTimeout) = (GameTime.GetLocalTime(), true);
    }

    protected override void Step()
    {
        if (!checkTimeout) return;
        if (!enableTimeout) checkTimeout = false;
        else if (GameTime.GetLocalTime() - pauseTime > Timeout)
        {
            checkTimeout = enableTimeout = false;
            HandleTimeout();
        }
    }
}
