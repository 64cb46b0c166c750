namespace Tessarn.Game.Lobby.Requests;

/// <summary>Shows its object while a command is on its way, and hides it however that ends.</summary>
public sealed class ShownUntil : Component
{
    /// <summary>The command's name.</summary>
    public string answered = "";

    protected override void Wake()
    {
        if (LobbyCommand.Find(answered) == null) Object.Report($"{Object} waits for \"{answered}\", which is no command");
        HttpConnection.Instance.RequestFinished += Hide;
    }

    protected override void Destroyed() => HttpConnection.Instance.RequestFinished -= Hide;

    void Hide(string order) { if (order == answered) Object.Active = false; }
}
