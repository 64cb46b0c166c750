namespace Tessarn.Game.Platform.SignIn;

/// <summary>
/// The game service of a shop. After each login it tells, unasked, who is signed in there:
/// service id, name, and three ids that this service lacks.
/// </summary>
public sealed class GameCenter(Action<string, string, string, string, string> authFinished)
{
    public string GCID { get; private set; } = "";

    public void Login()
    {
        if (GameConfig.GAME_CHANNEL != GameChannel.GOOGLEPLAY) return;
        NativeMgr.Instance.Answer(() =>
        {
            GCID = "play" + Person.IdAt("Play");
            authFinished(GCID, Person.Name, "", "", "");
        });
    }
}
