/*
 * Runs as a coroutine that LoadController starts directly, outside its job queue and concurrency
 * limit: request, background decode, optional PNG copy, then callback.
 */
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Loads the image at a URL, without retrying. Decoding can exceed a frame, so it runs on a worker thread.</summary>
/// <inheritdoc cref="TextAssetLoadContentHelper"/>
public sealed class TextureLoadHelper(string url, LoadResFinishDelegate? loadedFinish, string savePath)
{
    public string Name => url;

    public IEnumerator<Wait?> StartDown()
    {
        var app = App.Current;
        using var request = app.Web.Get(url);
        yield return request;
        if (request.Error.Length > 0)
        {
            CustomDebug.LogWarning($"Error:{request.Error}({url})");
            loadedFinish?.Invoke(url, null);
            yield break;
        }
        var file = request.Bytes;
        var work = app.RunInBackground(() => Decode(app.Images, file));
        yield return Wait.For(work);
        var (texture, png) = work.Result;
        if (png != null) SaveTool.WriteFileToLocal(png, savePath);
        loadedFinish?.Invoke(url, texture);
    }

    (Texture2D? Texture, byte[]? Png) Decode(Images images, byte[] file)
    {
        var texture = images.Decode(file, url);
        // The PNG is null when there is no texture or the save path is empty, so the null check in
        // StartDown is enough to decide on saving. Encoding here also keeps that work off the main
        // thread.
        return (texture, texture != null && savePath.Length > 0 ? images.EncodePng(texture) : null);
    }
}
