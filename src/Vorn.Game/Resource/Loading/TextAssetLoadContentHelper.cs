using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Reads the bytes at a URL, without retrying.</summary>
/// <param name="savePath">Where to save a copy, relative to the download folder; empty to skip saving.</param>
public sealed class TextAssetLoadContentHelper(string url, LoadResFinishDelegate? loadedFinish, string savePath)
{
    public string Name => url;

    public IEnumerator<Wait?> StartDown()
    {
        using var request = App.Current.Web.Get(url);
        yield return request;
        if (request.Error.Length > 0)
        {
            CustomDebug.LogWarning($"Error:{request.Error}({url})");
            loadedFinish?.Invoke(url, null);
        }
        else if (loadedFinish != null)
        {
            if (savePath.Length > 0) SaveTool.WriteFileToLocal(request.Bytes, savePath);
            loadedFinish(url, request.Bytes);
        }
    }
}
