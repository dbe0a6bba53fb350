using Vorn.Core;

namespace Vorn.UI;

/// <summary>Fills the text of a title or an honour in a style of <see cref="FontInfoTable"/>.</summary>
static class StyledText
{
    public static void Set(TextView view, uint textId, uint fontSize, uint styleId)
    {
        view.SetText(TextTable.GetTextByID((int)textId) ?? "");
        view.SetFontSize((int)fontSize);
        view.SetGradient(FontInfoTable.GetFontConfigGradient(styleId));
        view.SetOutline(FontInfoTable.GetFontInfoUIntByID((int)styleId, "outlineColor"));
    }
}
