using System.Collections.Concurrent;
using Silk.NET.OpenGL;

namespace Vorn.Engine.Platform.Gl;

/// <summary>
/// What the device keeps for an asset. It goes with the asset: at once when that is destroyed, else some time after the
/// last reference to it is gone.
/// </summary>
abstract class GlCopy(GlDevice device) : IDisposable
{
    ~GlCopy() => device.Dropped.Enqueue(this);

    protected GlDevice Device => device;

    protected GL Gl => device.Gl;

    public void Dispose()
    {
        GC.SuppressFinalize(this);
        if (!device.Closed) Free();
    }

    protected abstract void Free();
}

/// <summary>Takes the copies that the garbage collector has found, on its thread, until the main thread frees them.</summary>
sealed class DroppedCopies
{
    readonly ConcurrentQueue<GlCopy> dropped = new();

    public void Enqueue(GlCopy copy) => dropped.Enqueue(copy);

    public void Free()
    {
        while (dropped.TryDequeue(out var copy)) copy.Dispose();
    }
}
