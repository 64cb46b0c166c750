namespace Tessarn.Game.Platform;

// What the editions for phones have around the game. On a desktop none of it is there.

public sealed class SocialAccount : KVSingleton<SocialAccount>
{
    public void Init() { }
    public void BindSocial(int type, Action? done) { }
    public void Logout() { }
}

/// <summary>The game service of a phone's shop; it reports an identity when there is one.</summary>
public sealed class GameCenter(Action<string, string, string, string, string> authFinished)
{
    public Action<string, string, string, string, string> AuthFinished => authFinished;
    public void Login() { }
}
