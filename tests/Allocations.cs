namespace Tessarn.Tests;

static class Allocations
{
    /// <summary>The least memory one of a few runs takes: the runtime itself allocates now and then, while it recompiles a method that has grown hot.</summary>
    public static long Of(Action work) => Enumerable.Range(0, 5).Min(_ =>
    {
        var before = GC.GetAllocatedBytesForCurrentThread();
        work();
        return GC.GetAllocatedBytesForCurrentThread() - before;
    });
}
