using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// Lets the player pick a photo. The host passes its path to the scripts, which then load it here as a JPEG small enough to
/// upload.
/// </summary>
public sealed class AndroidPhoto
{
    /// <summary>The tag of the latest request. Callbacks of earlier requests also receive this value.</summary>
    int sign;

    public static AndroidPhoto Instance => Shared.Of<AndroidPhoto>();

    public void OpenGallery() => NativeInterfaceHelp.CallNative("OpenGallery", "");

    public void OpenCamera() => NativeInterfaceHelp.CallNative("TakePhoto", "");

    public void GetPhoto(string? imagePath, int sign, BaseDelegate<int, ByteArray>? callBack)
    {
        if (string.IsNullOrEmpty(imagePath)) return;
        this.sign = sign;
        CustomDebug.Log($"sign:{sign}  ,imagePath:{imagePath}");
        MainUpdate.Instance.Start(Load(imagePath, callBack));
    }

    IEnumerator<Wait?> Load(string imagePath, BaseDelegate<int, ByteArray>? callBack)
    {
        CustomDebug.Log($"imagePath:{imagePath}");
        using var request = App.Current.Web.Get(imagePath);
        yield return request;
        var image = request.Error == "" ? App.Current.Images.Decode(request.Bytes, imagePath) : null;
        if (image == null)
        {
            CustomDebug.LogError($"AndroidPhoto LoadImage Error:{request.Error}");
            yield break;
        }
        var bytes = new ByteArray(App.Current.Images.EncodeJpeg(image, quality: 20));
        image.Destroy();
        callBack?.Invoke(sign, bytes);
    }
}
