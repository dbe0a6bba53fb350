namespace Vorn.Engine.Tests;

static class Garbage
{
    /// <summary>
    /// Returns the bytes that each run of the action allocates on this thread. The least of three runs counts, because on a busy
    /// machine the runtime sometimes allocates something itself.
    /// </summary>
    public static long Of(Action action) => Enumerable.Range(0, 3).Min(_ =>
    {
        var before = GC.GetAllocatedBytesForCurrentThread();
        action();
        return GC.GetAllocatedBytesForCurrentThread() - before;
    });
}
