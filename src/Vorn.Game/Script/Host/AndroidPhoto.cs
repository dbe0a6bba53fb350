using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// Lets the player choose a picture. The host tells the scripts which one it is; they then ask for it here, and get it small
/// enough to be sent.
/// </summary>
public sealed class AndroidPhoto
{
    /// <summary>Belongs to the latest request; the callback of an earlier one gets it, too.</summary>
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
        var picture = request.Error == "" ? App.Current.Pictures.Decode(request.Bytes, imagePath) : null;
        if (picture == null)
        {
            CustomDebug.LogError($"AndroidPhoto LoadImage Error:{request.Error}");
            yield break;
        }
        var bytes = new ByteArray(App.Current.Pictures.EncodeJpeg(picture, quality: 20));
        picture.Destroy();
        callBack?.Invoke(sign, bytes);
    }
}
