using System.Runtime.CompilerServices;
using Tessarn.Harbour;

namespace Tessarn.Tests.Rooms;

static class Ground
{
    /// <summary>What every test finds, whichever runs first or alone.</summary>
    [ModuleInitializer]
    internal static void Lay()
    {
        Tables.Load();
        // Servers and links of many tests wait at once: with a thread for each core, some would wait past their time-outs.
        ThreadPool.SetMinThreads(64, 64);
    }
}
