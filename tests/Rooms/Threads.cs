using System.Runtime.CompilerServices;

namespace Tessarn.Tests.Rooms;

static class Threads
{
    /// <summary>Servers and links of many tests wait at once: with a thread for each core, some would wait past their time-outs.</summary>
    [ModuleInitializer]
    internal static void Allow() => ThreadPool.SetMinThreads(64, 64);
}
