using Vorn.Engine;

namespace Vorn.Core;

public enum EFileSources : byte
{
    None,

    /// <summary>What was installed.</summary>
    DataPath,

    /// <summary>What was downloaded.</summary>
    PersistentPath,

    /// <summary>The content server.</summary>
    Web,
    CantFind,
}

/// <summary>
/// Looks for a file in the places of the current policy, one after the other. Once reading it has failed, only the content
/// server is asked, and that four times at most.
/// </summary>
public abstract class FileLoadHelper(string url, LoadResFinishDelegate? loadedFinish) : LoadHelper(url, loadedFinish)
{
    /// <summary>After so many failures the file is looked for among the required ones.</summary>
    const int FailuresInOptionalFolder = 2;

    /// <summary>Begins as if this machine's files had failed already.</summary>
    internal bool SkipsLocalFiles
    {
        init => failCount = value ? 1 : 0;
    }

    /// <summary>The stored name, which depends on <see cref="VersionKey"/>.</summary>
    protected string StoredName { get; private set; } = "";

    protected string VersionKey { get; private set; } = "";

    public override IEnumerator<Wait?> StartDown()
    {
        currentState = EDownloadState.downloading;
        UseVersionKey(AES.NewVersionKey);
        var order = LoadResPolicy.GetCurrentPolicyOrders();
        for (var position = 0; position < order.Length;)
        {
            var isLast = position == order.Length - 1;
            var source = failCount > 0 ? EFileSources.Web : GetLoadSource(order[position]);
            if (source == EFileSources.None)
            {
                position++;
                continue;
            }
            var address = GetLoadPath(source);
            if (source != EFileSources.Web && OpenAtOnce(address)) yield break;
            using var request = Send(address);
            yield return request;
            if (request.Error.Length == 0)
            {
                Take(request, source);
                yield break;
            }
            failCount++;
            if (isLast && IsWorthTelling(failCount)) Tell(request.Error);
            if (!isLast || failCount > MaxfailCount) position++;
        }
        End(EDownloadState.fail, null);
    }

    protected abstract string GetStoredName(string versionKey);

    /// <summary>The place to use for one of the policy; none to pass it over.</summary>
    protected abstract EFileSources GetLoadSource(EFileSources policy);

    /// <summary>True when the job has ended with that.</summary>
    protected virtual bool OpenAtOnce(string address) => false;

    protected abstract WebRequest Send(string address);

    /// <summary>Ends the job with what the request has brought.</summary>
    protected abstract void Take(WebRequest request, EFileSources source);

    /// <param name="failures">So far, this one included.</param>
    protected abstract bool IsWorthTelling(int failures);

    string GetLoadPath(EFileSources source)
    {
        if (source == EFileSources.Web)
        {
            var address = PathManager.WebPath + StoredName;
            return failCount < FailuresInOptionalFolder ? address : address.Replace(Config.optionalPath, Config.hot);
        }
        if (source == EFileSources.DataPath) UseVersionKey(AES.PackageVersionKey);
        return PathManager.GetStoredPath(source, StoredName);
    }

    void UseVersionKey(string key) => (VersionKey, StoredName) = (key, GetStoredName(key));

    void Tell(string error)
    {
        error = $"Error:{error}({Name})[{StoredName}]";
        CustomDebug.LogError(error);
        NativeInterfaceHelp.GameResLoading(error);
    }
}
