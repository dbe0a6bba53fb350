using System.Globalization;

namespace Vorn.Core;

/// <summary>The pictures, fonts and texts that the loading screens show: built in, so that they are there before any package is.</summary>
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

    /// <param name="index">Of one of the pictures that take turns.</param>
    /// <param name="isPackage">Answers the built-in picture, else the file that was downloaded.</param>
    public static string GetAdTextureName(int index, bool isPackage)
    {
        var name = index == 0 ? startTexName : startTexName + index.ToString(CultureInfo.InvariantCulture);
        return isPackage ? GetAdTextureName(name) : name + ".png";
    }

    public static string GetAdTextureName(string name) => defaultTexture + name;
}
