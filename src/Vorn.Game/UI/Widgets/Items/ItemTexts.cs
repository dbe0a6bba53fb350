using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>The labels of an item cell, which share one font and outline.</summary>
sealed class ItemTexts
{
    /// <summary>Id in the outline table.</summary>
    const uint OutlineId = 8;

    readonly List<Text> all;
    readonly AssetBinding<FontLab, Font> font = new();
    bool isDestroyed;

    /// <param name="all">In the order Main, Level, Order, GlassName, TickName; trailing labels may be missing.</param>
    public ItemTexts(List<Text> all)
    {
        this.all = all;
        var sizes = Shared.Of<FontSizeCache>();
        for (var i = 0; i < all.Count; i++) all[i].Size = sizes.Of(i, all[i]);
        OutLineManager.Instance.OrderMaterialRes(OutlineId, material =>
        {
            if (!isDestroyed) all.ForEach(text => text.Material = material);
        });
        if (Main is { Font: null }) font.Request(UIAssetPaths.MainFont, OnFontBack);
    }

    public Text? Main => At(0);

    /// <summary>In the upper right corner.</summary>
    public Text? Level => At(1);

    public Text? Order => At(2);

    public Text? GlassName => At(3);

    public Text? TickName => At(4);

    public static void Set(Text? text, string? content)
    {
        if (text.Exists()) text.Content = content ?? "";
    }

    public void Clear() => all.ForEach(static text => Set(text, ""));

    public void Destroy()
    {
        isDestroyed = true;
        foreach (var text in all.Where(static text => text.Exists()))
        {
            text.Font = null;
            text.Material = null;
        }
        all.Clear();
        font.Release();
    }

    Text? At(int index) => index < all.Count ? all[index] : null;

    void OnFontBack(string name, object? obj)
    {
        if (obj is Font loaded) all.ForEach(text => text.Font = loaded);
    }

    /// <summary>Caches the scaled font sizes of the first cell's labels; all later cells reuse them.</summary>
    sealed class FontSizeCache
    {
        readonly Dictionary<int, int> textFontSize = [];

        public int Of(int index, Text text)
        {
            if (textFontSize.TryGetValue(index, out var size)) return size;
            return textFontSize[index] = ElementText.ScaleFontSize(text.Size);
        }
    }
}
