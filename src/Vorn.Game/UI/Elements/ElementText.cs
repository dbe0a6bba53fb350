using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>An element's text and its gradient, with the font and the outline that the element has loaded for the text.</summary>
sealed class ElementText
{
    const int OverflowsWidth = 1, OverflowsHeight = 2;

    readonly AssetBinding<FontLab, Font> font = new();
    Material? textMat;

    // The most recently requested outline; results of earlier requests are ignored.
    uint outlineId;

    /// <summary>Null if the element has no text.</summary>
    public Text? Graphic { get; set; }

    /// <summary>Null if the text has no gradient.</summary>
    public TextEffect? Gradient { get; set; }

    /// <summary>Converts a font size from 720 x 1280 reference pixels to screen pixels.</summary>
    public static int ScaleFontSize(float size) => (int)MathF.Round(size * UIRoot.ScaleFactorBaseOn720);

    /// <summary>Returns the text table's entry; an id below 1 or a missing entry gives an empty text.</summary>
    public static string Localize(int id) => id < 1 ? "" : TextTable.GetTextByID(id) ?? "";

    /// <summary>Applies the description and requests its outline and font. Requires <see cref="Graphic"/>.</summary>
    public void Read(TextCompData data)
    {
        Graphic!.Size = ScaleFontSize(data.fontSize);
        Graphic.Style = (FontStyle)data.fontStyle;
        Graphic.Color = data.fontColor;
        Graphic.Content = Localize(data.textId);
        Graphic.LineSpacing = data.lineSpacing;
        Graphic.Anchor = (TextAnchor)data.alignment;
        Graphic.Wrap = (data.overflow & OverflowsWidth) == 0;
        Graphic.Truncate = (data.overflow & OverflowsHeight) == 0;
        RequestOutline(data.outlineId);
        if (Graphic.Font == null && data.fontName.Length > 0) RequestFont(PathManager.UIFontPath(data.fontName));
    }

    /// <summary>Requires <see cref="Gradient"/>.</summary>
    public void Read(TextEffectCompData data)
    {
        Gradient!.topLeftColor = data.topLeftColor;
        Gradient.topRightColor = data.topRightColor;
        Gradient.bottomLeftColor = data.bottomLeftColor;
        Gradient.bottomRightColor = data.bottomRightColor;
        Gradient.gradientType = (TextEffect.GradientType)data.gradientType;
    }

    public void Detach()
    {
        Graphic = null;
        Gradient = null;
    }

    public void SetContent(string? content)
    {
        if (content == null || !Graphic.Exists()) return;
        // Non-breaking spaces prevent wrapping at spaces.
        Graphic.Content = Config.isReplaceBlank ? content.Replace(' ', '\u00A0') : content;
    }

    public void RequestFont(string path) => font.Request(path, ApplyFont);

    public void ApplyFont(string path, object? loaded)
    {
        if (!Graphic.Exists()) font.Release();
        else if (loaded is Font accepted) Graphic.Font = accepted;
    }

    /// <summary>Releases the loaded font. A font from the template is kept.</summary>
    public void ReleaseFont()
    {
        if (font.IsLoaded && Graphic.Exists()) Graphic.Font = null;
        font.Release();
    }

    /// <param name="id">0 removes the outline. An id that is missing from the outline table is ignored.</param>
    public void RequestOutline(uint id)
    {
        if (id == 0) RemoveOutline();
        if (OutLineTable.GetOutLineEcont(id) == null) return;
        outlineId = id;
        OutLineManager.Instance.OrderMaterialRes(id, material =>
        {
            if (outlineId == id) ApplyOutline(material);
        });
    }

    public void ApplyOutline(Material material)
    {
        if (Graphic.Exists()) Graphic.Material = textMat = material;
    }

    /// <summary>The material belongs to <see cref="OutLineManager"/>, so there is no reference to release.</summary>
    public void RemoveOutline()
    {
        if (textMat != null && Graphic.Exists()) Graphic.Material = null;
        textMat = null;
        outlineId = 0;
    }
}
