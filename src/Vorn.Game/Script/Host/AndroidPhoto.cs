namespace Vorn.Core;

/// <summary>
/// Lets the player pick a photo. The host passes its path to the scripts, which then load it here as a JPEG small enough to
/// upload.
/// </summary>
public sealed class AndroidPhoto
{
    public static AndroidPhoto Instance => Shared.Of<AndroidPhoto>();

    /// <summary>The tag of the latest request. Each callback receives the tag of its own request.</summary>
    public int sign { get; private set; }

    public void OpenGallery() => NativeInterfaceHelp.CallNative("OpenGallery", "");

    public void OpenCamera() => NativeInterfaceHelp.CallNative("TakePhoto", "");

    public void GetPhoto(string? imagePath, int sign, BaseDelegate<int, ByteArray>? callBack)
    {
        if (string.IsNullOrEmpty(imagePath)) return;
        this.sign = sign;
        CustomDebug.Log($"sign:{sign}  ,imagePath:{imagePath}");
        CustomDebug.Log($"imagePath:{imagePath}");
        var load = PhotoLoader.Load(imagePath, "AndroidPhoto LoadImage Error:", photo => callBack?.Invoke(sign, photo));
        MainUpdate.Instance.Start(load);
    }
}
