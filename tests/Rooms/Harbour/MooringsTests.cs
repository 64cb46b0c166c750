using Tessarn.Harbour;
using Xunit;

namespace Tessarn.Tests.Rooms.Harbour;

public sealed class MooringsTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("harbour-").FullName;

    public void Dispose() => Directory.Delete(folder, recursive: true);

    [Fact]
    public async Task A_game_opened_while_the_last_servers_end_gets_new_ones_which_end_after_it()
    {
        var last = Moorings.Take(folder)!;
        var search = Moorings.Find(folder);
        await Task.Delay(1500);
        Assert.False(search.IsCompleted);
        last.Dispose();
        (await search).Dispose();

        IDisposable? free = null;
        for (var tries = 0; free == null && tries < 300; tries++)
        {
            await Task.Delay(100);
            free = Moorings.Take(folder);
        }
        Assert.NotNull(free);
        free.Dispose();
    }
}
