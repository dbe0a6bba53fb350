using System.Collections.Concurrent;
using Silk.NET.OpenGL;

namespace Vorn.Engine.Platform.Gl;

/// <summary>
/// The OpenGL objects behind an asset. They are freed immediately when the asset is destroyed, or otherwise some time
/// after it has been garbage-collected.
/// </summary>
abstract class GlResource(GlDevice device) : IDisposable
{
    ~GlResource() => device.DeletionQueue.Enqueue(this);

    protected GlDevice Device => device;

    protected GL Gl => device.Gl;

    public void Dispose()
    {
        GC.SuppressFinalize(this);
        if (!device.Closed) Free();
    }

    protected abstract void Free();
}

/// <summary>Collects resources from the finalizer thread, so that the main thread can free them.</summary>
sealed class GlDeletionQueue
{
    readonly ConcurrentQueue<GlResource> queue = new();

    public void Enqueue(GlResource resource) => queue.Enqueue(resource);

    public void Free()
    {
        while (queue.TryDequeue(out var resource)) resource.Dispose();
    }
}
