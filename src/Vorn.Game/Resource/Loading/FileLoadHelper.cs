using System.Collections.Immutable;
using Vorn.Engine;

namespace Vorn.Core;

public enum EFileSources : byte
{
    None,

    /// <summary>The installed package.</summary>
    DataPath,

    /// <summary>The download folder.</summary>
    PersistentPath,

    /// <summary>The content server.</summary>
    Web,
    CantFind,
}

/// <summary>
/// Searches the current policy's sources for a file, in order. After a failed read, only the content server is tried, at
/// most four times. If the server can't be reached, the job pauses and repeats the attempt, also at most four times.
/// </summary>
public abstract class FileLoadHelper(string url, LoadResFinishDelegate? loadedFinish) : LoadHelper(url, loadedFinish)
{
    /// <summary>After this many failures, the server's required-files folder is tried instead of its optional folder.</summary>
    const int FailuresInOptionalFolder = 2;

    ImmutableArray<EFileSources> order;
    int index;

    /// <summary>Goes straight to the content server, as if the local read had already failed.</summary>
    internal bool SkipsLocalFiles
    {
        init => failCount = value ? 1 : 0;
    }

    /// <summary>True once the job has logged why the file can't be loaded. A file that no source lists fails silently.</summary>
    internal bool HasLoggedFailure { get; private set; }

    /// <summary>The stored name, which depends on <see cref="VersionKey"/>.</summary>
    protected string StoredName { get; private set; } = "";

    protected string VersionKey { get; private set; } = "";

    public override IEnumerator<Wait?> StartDown()
    {
        currentState = EDownloadState.downloading;
        if (order.IsDefault)
        {
            UseVersionKey(AES.NewVersionKey);
            order = LoadResPolicy.GetCurrentPolicyOrders();
        }
        while (index < order.Length)
        {
            var isLast = index == order.Length - 1;
            var source = failCount > 0 ? EFileSources.Web : GetLoadSource(order[index]);
            if (source == EFileSources.None)
            {
                index++;
                continue;
            }
            var path = GetLoadPath(source);
            if (source != EFileSources.Web && TryOpenSync(path)) yield break;
            using var request = Send(path);
            yield return request;
            if (request.Error.Length == 0)
            {
                OnRequestSucceeded(request, source);
                yield break;
            }
            if (request.LostConnection)
            {
                var isPaused = TryPause();
                if (ShouldReportFailure(LostConnections)) ReportFailure(request.Error);
                if (isPaused) yield break;
                break;
            }
            failCount++;
            if (isLast && ShouldReportFailure(failCount)) ReportFailure(request.Error);
            if (!isLast || failCount > MaxfailCount) index++;
        }
        End(EDownloadState.fail, null);
    }

    protected abstract string GetStoredName(string versionKey);

    /// <summary>Returns the source to use for a policy entry, or None to skip the entry.</summary>
    protected abstract EFileSources GetLoadSource(EFileSources policy);

    /// <summary>Opens a local file synchronously. Returns true if that completed the job.</summary>
    protected virtual bool TryOpenSync(string path) => false;

    protected abstract WebRequest Send(string url);

    /// <summary>Completes the job with the result of a successful request.</summary>
    protected abstract void OnRequestSucceeded(WebRequest request, EFileSources source);

    /// <param name="failures">The failure count, including this failure.</param>
    protected abstract bool ShouldReportFailure(int failures);

    private protected void LogFailure(string line)
    {
        HasLoggedFailure = true;
        CustomDebug.LogError(line);
    }

    string GetLoadPath(EFileSources source)
    {
        if (source == EFileSources.Web)
        {
            var fileUrl = PathManager.WebPath + StoredName;
            return failCount < FailuresInOptionalFolder ? fileUrl : fileUrl.Replace(Config.optionalPath, Config.hot);
        }
        if (source == EFileSources.DataPath) UseVersionKey(AES.PackageVersionKey);
        return PathManager.GetStoredPath(source, StoredName);
    }

    void UseVersionKey(string key)
    {
        VersionKey = key;
        StoredName = GetStoredName(key);
    }

    void ReportFailure(string error)
    {
        error = $"Error:{error}({Name})[{StoredName}]";
        LogFailure(error);
        NativeInterfaceHelp.GameResLoading(error);
    }
}
