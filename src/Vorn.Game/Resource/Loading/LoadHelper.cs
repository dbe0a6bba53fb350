using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Of load jobs and of cached assets.</summary>
public enum EDownloadState
{
    wait,
    downloading,
    finish,
    fail,
    destroy,

    /// <summary>It's there, and those who wait for it haven't been told yet.</summary>
    loaded,
}

/// <summary>Gets what was loaded, by the path that was asked for; none when that failed.</summary>
public delegate void LoadResFinishDelegate(string resName, object? res);

/// <summary>A load job in a queue of <see cref="LoadController"/>. It answers once, and then it has ended.</summary>
public abstract class LoadHelper(string url, LoadResFinishDelegate? loadedFinish)
{
    public const int MaxfailCount = 3;

    /// <summary>The logical path.</summary>
    public string Name => url;

    public EDownloadState currentState { get; protected set; }

    public int failCount { get; protected set; }

    /// <summary>It takes a part of the scheduler's budget.</summary>
    internal bool IsCounted { get; set; }

    internal bool HasEnded => currentState is EDownloadState.finish or EDownloadState.fail;

    public abstract IEnumerator<Wait?> StartDown();

    /// <param name="state">Finish or fail.</param>
    protected void End(EDownloadState state, object? res)
    {
        currentState = state;
        // The job's own end must not depend on whoever asked for it.
        App.Current.Guard(() => loadedFinish?.Invoke(url, res));
    }
}
