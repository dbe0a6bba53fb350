using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>What the loading screens share: built-in pictures, the typeface, tips, and an answer of the back end.</summary>
static class LoadingResources
{
    const int FirstTip = 700131, BehindLastTip = 700141;

    public static Texture2D? Picture(string path) => App.Current.BuiltIn.Find<Texture2D>(path);

    /// <summary>Thai and Vietnamese have one of their own; for the others, none chooses the engine's.</summary>
    public static Font? Typeface() => MultiLanguageManager.Instance.getLanguageShortName() switch
    {
        "_th" => App.Current.BuiltIn.Find<Font>(ResourcesPath.fontTh),
        "_vn" => App.Current.BuiltIn.Find<Font>(ResourcesPath.fontVn),
        _ => null,
    };

    public static string? RandomTip() => TextTable.GetTextByID(App.Current.Random.Next(FirstTip, BehindLastTip));

    /// <summary>The picture that the tables name for the place the player goes to; it belongs to the preloaded bundle.</summary>
    /// <returns>False when they name none.</returns>
    public static bool FindNextPicture(out Texture2D? picture)
    {
        var name = LoadingTable.FindNextLoadingImg();
        picture = string.IsNullOrEmpty(name) ? null : ResourcesHelper.Load(name) as Texture2D;
        return !string.IsNullOrEmpty(name);
    }

    /// <summary>The back end says whether something may be shown. An answer that says nothing leaves it as it is.</summary>
    public static void ReadScreening(object? answer, string handler, ref bool shown)
    {
        var text = answer as string ?? "";
        if (Records.Read<ScreeningAnswer>(text) is { state: "success" } read) shown = read.data == 1;
        else CustomDebug.LogError($"{handler}:content={text}");
    }

    sealed class ScreeningAnswer
    {
        public string state { get; set; } = "";
        public int data { get; set; }
    }
}
