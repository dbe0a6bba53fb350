/*
 * Runs one job from LoadController's low-priority queue, saving the file in the temporary folder;
 * after a lost connection the controller starts the coroutine again from the top.
 */
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Downloads an update file from the content server. The callback receives true on success.</summary>
/// <param name="url">The stored name.</param>
public sealed class ResServerLoadHelper(string url, LoadResFinishDelegate? loadedFinish) : LoadHelper(url, loadedFinish)
{
    public override IEnumerator<Wait?> StartDown()
    {
        currentState = EDownloadState.downloading;
        var fileUrl = PathManager.WebPath + Name;
        using var request = App.Current.Web.GetFile(
            fileUrl, PathManager.TempInfoPath + Name, checksum: Publisher.Instance.ProofOf(Name));
        yield return request;
        // Leaves without calling End, so the callback stays pending until a later attempt. On the
        // fourth lost connection TryPause returns false, and the job ends as failed below.
        if (request.LostConnection && TryPause()) yield break;
        var succeeded = request.Error.Length == 0;
        if (!succeeded)
        {
            CustomDebug.LogError($"Error:{request.Error}({fileUrl})");
            NativeInterfaceHelp.GameResLoading(request.Error);
        }
        End(succeeded ? EDownloadState.finish : EDownloadState.fail, succeeded);
    }
}
