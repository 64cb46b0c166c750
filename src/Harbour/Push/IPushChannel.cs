namespace Tessarn.Harbour.Push;

/// <summary>The way to the games that are running, as the lobby sees it.</summary>
public interface IPushChannel
{
    bool IsOnline(string account);

    /// <summary>Sends an event to every connected client of these players.</summary>
    void Push(IReadOnlySet<string> accounts, string name, object? argument);
}
