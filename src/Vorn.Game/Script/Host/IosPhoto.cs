namespace Vorn.Core;

/// <summary>The iOS counterpart of <see cref="AndroidPhoto"/>. The script facade doesn't route to it.</summary>
public sealed class IosPhoto
{
    const string ErrorPrefix = "IOSPhoto LoadImage Error:";

    public static IosPhoto Instance => Shared.Of<IosPhoto>();

    /// <inheritdoc cref="AndroidPhoto.sign"/>
    public int sign { get; private set; }

    /// <summary>An empty name and a missing callback are logged as failures.</summary>
    public void GetPhoto(string fileName, int sign, BaseDelegate<int, ByteArray>? callBack)
    {
        this.sign = sign;
        CustomDebug.Log($"sign:{sign}  ,imagePath:{fileName}");
        CustomDebug.Log($"url:{fileName}");
        MainUpdate.Instance.Start(PhotoLoader.Load(fileName, ErrorPrefix, photo =>
        {
            if (callBack == null) CustomDebug.LogError(ErrorPrefix);
            else callBack(sign, photo);
        }));
    }
}
