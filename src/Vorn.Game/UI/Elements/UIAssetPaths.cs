using Vorn.Core;

namespace Vorn.UI;

/// <summary>Cache paths of the fonts and materials that elements load.</summary>
static class UIAssetPaths
{
    public static string MainFont { get; } = PathManager.UIFontPath("fnt_main");

    public static string GrayMaterial { get; } = Material("mat_image_gray");

    public static string Material(string name) => $"ui/mat/{name}.bndl";
}
