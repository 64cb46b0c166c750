using Tessarn.Shared.Protocol.Links;

namespace Tessarn.Workbench.Crowd;

/// <summary>Keeps the battle links of a crowd going. A thread for each, as the games have it, would be the crowd's own burden.</summary>
sealed class Links : IDisposable
{
    const int Threads = 2;

    readonly List<NetworkClient>[] links = [.. Enumerable.Range(0, Threads).Select(static _ => new List<NetworkClient>())];
    int added;
    volatile bool isOver;

    public Links()
    {
        foreach (var own in links) Network.Machine.Repeat(() => Pump(own));
    }

    public void Add(NetworkClient link)
    {
        var own = links[Interlocked.Increment(ref added) % Threads];
        lock (own) own.Add(link);
    }

    bool Pump(List<NetworkClient> own)
    {
        lock (own)
        {
            foreach (var link in own) link.Update();
            own.RemoveAll(static link => link.IsClosed());
        }
        return !isOver;
    }

    public void Dispose() => isOver = true;
}
