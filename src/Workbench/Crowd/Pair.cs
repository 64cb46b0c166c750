using Tessarn.Shared.Account;
using Tessarn.Shared.Base;

namespace Tessarn.Workbench.Crowd;

/// <summary>Two friends: one opens a room, the other joins it, and they fight each other as often as the sea has room for them.</summary>
sealed class Pair(Sailor host, Sailor mate, SemaphoreSlim sea, Diary diary)
{
    const int ShortestLook = 10_000, LongestLook = 30_000;

    public async Task Live(CancellationToken evening)
    {
        while (!evening.IsCancellationRequested)
        {
            var room = (await host.Do(GameOrders.CreateRoom, "", Array.Empty<object>()))["roomId"]!.ToString();
            await mate.Do(GameOrders.ListRooms, 0);
            await mate.Do(GameOrders.JoinRoom, room, "", Array.Empty<object>());
            using (var talk = CancellationTokenSource.CreateLinkedTokenSource(evening))
            {
                var talking = Task.WhenAll(host.Talk(room, talk.Token), mate.Talk(room, talk.Token));
                await sea.WaitAsync(evening).ContinueWith(static _ => { }, TaskScheduler.Default);
                await talk.CancelAsync();
                await talking;
            }
            if (evening.IsCancellationRequested) return;
            await Part(room);
            await host.Do(GameOrders.RoomMatch, room, 0, "");
            await Task.WhenAll(host.Fight(evening), mate.Fight(evening));
            Interlocked.Increment(ref diary.Today.Battles);
            // Nobody is back in a room before he has seen the winners and his reward, and everybody takes his own time for it.
            await Task.Delay(Random.Shared.Next(ShortestLook, LongestLook), evening).ContinueWith(static _ => { }, TaskScheduler.Default);
            sea.Release();
        }
    }

    /// <summary>Puts the friend on the other side.</summary>
    async Task Part(string room)
    {
        var places = JSON.toClass<RoomInfo>((await host.Do(GameOrders.GetRoom, room))["room"]!.ToString()).players;
        var (own, other) = (places.FindIndex(p => p.id == host.Id), places.FindIndex(p => p.id == mate.Id));
        if (own / 5 == other / 5) await host.Do(GameOrders.ChangeRoomMember, room, other, (int)RoomHostOperate.change);
    }
}
