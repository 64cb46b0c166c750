namespace Tessarn.Shared.Sim;

/// <summary>
/// A part of a battle mode that the server owns. Its records set the client's copy; between them the copy goes on by the
/// server's rules, so that meters and clocks run evenly.
/// </summary>
public interface IModeObject<TRecord>
{
    uint id { get; }
    void Refresh(TRecord record);
    void Update(int remoteFrame);
}
