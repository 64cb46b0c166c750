using Tessarn.Harbour;

namespace Tessarn;

/// <summary>The servers on this machine, in a process of their own that other games may share. Should they go down, they are opened again.</summary>
sealed class OwnServers : IDisposable
{
    readonly string folder;
    Task<Moorings> found;
    bool isOver;

    public OwnServers(string folder)
    {
        this.folder = folder;
        found = Open();
    }

    public async Task<Uri> Find()
    {
        if (found.IsFaulted) found = Open();
        return (await found).Address;
    }

    async Task<Moorings> Open()
    {
        var moorings = await Moorings.Find(folder);
        _ = Watch(moorings);
        return moorings;
    }

    async Task Watch(Moorings moorings)
    {
        await moorings.Lost();
        moorings.Dispose();
        if (!isOver) found = Open();
    }

    public void Dispose()
    {
        isOver = true;
        if (found.IsCompletedSuccessfully) found.Result.Dispose();
    }
}
