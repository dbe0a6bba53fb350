using Silk.NET.OpenGL;

namespace Vorn.Engine.Platform.Gl;

/// <summary>
/// Keeps the worker threads of a software renderer busy. They paint only what has been flushed, which would otherwise happen at
/// the end of a view, after the main thread has prepared the vertices of all its draws. Flushing whenever they are idle took 8%
/// off the frames of the valley.
/// </summary>
sealed class GlPainters(GL gl, TimeProvider time)
{
    // Each flush costs 0.1 ms on the main thread, and the workers wait for each other at the end of what it gave them.
    static readonly TimeSpan MinPreparation = TimeSpan.FromMilliseconds(0.5);

    nint painted;
    long start;

    /// <summary>Call it before the first draw to another target, where the driver flushes by itself.</summary>
    public void BeginTarget() => start = time.GetTimestamp();

    /// <summary>Call it after each draw.</summary>
    public void Feed()
    {
        if (time.GetElapsedTime(start) >= MinPreparation && IsIdle()) Flush();
    }

    /// <summary>Call it after a draw that keeps them busy by itself, such as a full-screen pass.</summary>
    public void Flush()
    {
        if (painted != 0) gl.DeleteSync(painted);
        painted = gl.FenceSync(SyncCondition.SyncGpuCommandsComplete, SyncBehaviorFlags.None);
        gl.Flush();
        start = time.GetTimestamp();
    }

    bool IsIdle() => painted == 0 || gl.ClientWaitSync(painted, flags: 0u, timeout: 0) != GLEnum.TimeoutExpired;
}
