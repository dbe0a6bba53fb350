using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>Helpers shared by the loading screens: built-in textures, the font, tips and back-end visibility flags.</summary>
static class LoadingResources
{
    const int FirstTip = 700131, TipEndExclusive = 700141;

    public static Texture2D? FindTexture(string path) => App.Current.BuiltIn.Find<Texture2D>(path);

    /// <summary>Returns the Thai or Vietnamese font; for other languages null, which selects the engine's default font.</summary>
    public static Font? FindFont() => MultiLanguageManager.Instance.getLanguageShortName() switch
    {
        "_th" => Shared.Of<FontCache>().Get(ResourcesPath.fontTh),
        "_vn" => Shared.Of<FontCache>().Get(ResourcesPath.fontVn),
        _ => null,
    };

    public static string? RandomTip() => TextTable.GetTextByID(App.Current.Random.Next(FirstTip, TipEndExclusive));

    /// <summary>Finds the loading image configured for the player's destination. The preloaded bundle owns the texture.</summary>
    /// <returns>False if no image is configured.</returns>
    public static bool FindNextBackground(out Texture2D? texture)
    {
        var name = LoadingTable.FindNextLoadingImg();
        texture = string.IsNullOrEmpty(name) ? null : ResourcesHelper.Load(name) as Texture2D;
        return !string.IsNullOrEmpty(name);
    }

    /// <summary>Reads a visibility flag from a back-end response. An invalid response leaves the flag unchanged.</summary>
    public static void ReadVisibilityFlag(object? response, string handler, ref bool shown)
    {
        var text = response as string ?? "";
        if (Records.Read<ServerScreenData>(text) is { state: "success" } read) shown = read.data == 1;
        else CustomDebug.LogError($"{handler}:content={text}");
    }

    /// <summary>All loading screens share one instance of a font for the whole run.</summary>
    sealed class FontCache
    {
        readonly Dictionary<string, Font?> fonts = [];

        public Font? Get(string path) =>
            fonts.TryGetValue(path, out var font) ? font : fonts[path] = App.Current.BuiltIn.Find<Font>(path);
    }
}
