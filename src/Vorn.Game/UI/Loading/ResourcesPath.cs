using System.Globalization;

namespace Vorn.Core;

/// <summary>Paths of the loading screens' images, fonts and texts. Built in, so available before any package loads.</summary>
public static class ResourcesPath
{
    public const string defaultTexture = "Loading/";
    public const string LoadingBg = "Loading/background_yinliangtiao";
    public const string loadingImg = "Loading/sign_yinliangtiao";
    public const string effectImg = "Loading/effect";
    public const string logImg = "Loading/logbg";
    public const string fontTh = "Loading/font_th";
    public const string fontVn = "Loading/font_vn";
    public const string tipbg = "Loading/tipbg";
    public const string surebg = "Loading/surebg";
    public const string connectImg = "Loading/reconnect_img";
    public const string reconnectImg = "Loading/reconnect_tip";
    public const string hot_tip = "Loading/hot_tip";
    public const string startTexName = "nalvi_start";

    /// <param name="index">The index of the image in the rotation.</param>
    /// <param name="isPackage">True returns the built-in path, false the downloaded file's name.</param>
    public static string GetAdTextureName(int index, bool isPackage)
    {
        var name = index == 0 ? startTexName : startTexName + index.ToString(CultureInfo.InvariantCulture);
        return isPackage ? GetAdTextureName(name) : name + ".png";
    }

    public static string GetAdTextureName(string name) => defaultTexture + name;
}
