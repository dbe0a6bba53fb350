using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Reads what is at an address, once.</summary>
/// <param name="savePath">Where it's kept below the folder of downloads; empty to keep nothing.</param>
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
