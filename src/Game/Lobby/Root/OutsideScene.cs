namespace Tessarn.Game.Lobby.Root;

/// <summary>The lobby's sea has a morning and an afternoon.</summary>
public sealed class OutsideScene : Component
{
    const int AfternoonFrom = 13;

    public Sea sea = null!;
    /// <summary>Weathers: the afternoon's, then the morning's.</summary>
    public string sceneOps = "";

    protected override void Start() => ChangeScene(GameTime.GetTimeFromSec(GameTime.getTime()).Hour < AfternoonFrom ? 1 : 0);

    public void ChangeScene(int idx)
    {
        var looks = sceneOps.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        if (idx >= 0 && idx < looks.Length) sea.Look = looks[idx];
    }
}
