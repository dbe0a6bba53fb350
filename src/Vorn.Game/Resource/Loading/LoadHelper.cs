using Vorn.Engine;

namespace Vorn.Core;

/// <summary>The state of a load job or a cached asset.</summary>
public enum EDownloadState
{
    wait,
    downloading,
    finish,
    fail,
    destroy,

    /// <summary>Loaded, but the callbacks have not run yet.</summary>
    loaded,
}

/// <summary>Receives the requested path and the loaded object, which is null on failure.</summary>
public delegate void LoadResFinishDelegate(string resName, object? res);

/// <summary>A load job queued in <see cref="LoadController"/>. It calls its callback once, when it ends.</summary>
public abstract class LoadHelper(string url, LoadResFinishDelegate? loadedFinish)
{
    public const int MaxfailCount = 3;

    /// <summary>Seconds before another attempt, so that a short loss of the network doesn't use up all attempts.</summary>
    internal const float PauseAfterLostConnection = 2;

    /// <summary>The logical path.</summary>
    public string Name => url;

    public EDownloadState currentState { get; protected set; }

    public int failCount { get; protected set; }

    /// <summary>Set by a job that stops for a while. It leaves the queue, and is started again after the pause.</summary>
    internal Wait? Pause { get; set; }

    /// <summary>True while the job counts toward the scheduler's concurrency limit.</summary>
    internal bool IsCounted { get; set; }

    internal bool HasEnded => currentState is EDownloadState.finish or EDownloadState.fail;

    /// <summary>How many of the job's requests have lost the connection.</summary>
    private protected int LostConnections { get; private set; }

    /// <summary>Runs until the job has ended or pauses.</summary>
    public abstract IEnumerator<Wait?> StartDown();

    /// <param name="state">Either finish or fail.</param>
    protected void End(EDownloadState state, object? res)
    {
        currentState = state;
        // An exception in the callback must not keep the job from ending.
        App.Current.Guard(() => loadedFinish?.Invoke(url, res));
    }

    /// <summary>Call it after a lost connection. Returns false if that has happened too often, and the job must end.</summary>
    private protected bool TryPause()
    {
        LostConnections++;
        if (LostConnections > MaxfailCount) return false;
        Pause = Wait.Seconds(PauseAfterLostConnection);
        currentState = EDownloadState.wait;
        return true;
    }
}
