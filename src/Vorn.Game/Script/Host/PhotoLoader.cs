using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Loads an image and re-encodes it as a JPEG that is small enough to upload, at its own resolution.</summary>
static class PhotoLoader
{
    const int Quality = 20;

    /// <param name="errorPrefix">Starts the log line of a failure, for which <paramref name="done"/> is not called.</param>
    public static IEnumerator<Wait?> Load(string path, string errorPrefix, Action<ByteArray> done)
    {
        var app = App.Current;
        using var request = app.Web.Get(path);
        yield return request;
        if (request.Error != "")
        {
            CustomDebug.LogError(errorPrefix + request.Error);
            yield break;
        }
        // A camera's photo takes many frames to decode.
        var jpeg = app.RunInBackground(() =>
            app.Images.Decode(request.Bytes, path) is { } image ? app.Images.EncodeJpeg(image, Quality) : null);
        yield return Wait.For(jpeg);
        if (jpeg.Result is { } bytes) done(new ByteArray(bytes));
        else CustomDebug.LogError($"{errorPrefix}the file is no image");
    }
}
