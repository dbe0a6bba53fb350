using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Fetches a file from the content server for an update. The callback gets whether it's there.</summary>
/// <param name="url">The stored name.</param>
public sealed class ResServerLoadHelper(string url, LoadResFinishDelegate? loadedFinish) : LoadHelper(url, loadedFinish)
{
    public override IEnumerator<Wait?> StartDown()
    {
        currentState = EDownloadState.downloading;
        var address = PathManager.WebPath + Name;
        using var request = App.Current.Web.GetFile(
            address, PathManager.TempInfoPath + Name, proof: Publisher.Instance.ProofOf(Name));
        yield return request;
        var isThere = request.Error.Length == 0;
        if (!isThere)
        {
            CustomDebug.LogError($"Error:{request.Error}({address})");
            NativeInterfaceHelp.GameResLoading(request.Error);
        }
        End(isThere ? EDownloadState.finish : EDownloadState.fail, isThere);
    }
}
