using System.Numerics;
using Vorn.Engine;

// The kinds of elements that panels are made of, until they are built: they show what their descriptions say, and no more.
namespace Vorn.UI;

public sealed class TextView : UIComponent
{
    public override void UpdateColor(Color? assignColor)
    {
        if (textComp.Exists()) textComp.Color = Tint(assignColor);
    }

    public override Color GetColor(bool ignoreTemp) =>
        ignoreTemp || !hasReadElemData || !textComp.Exists() ? base.GetColor(ignoreTemp) : textComp.Color;

    public override void SetAlpha(float alpha)
    {
        if (textComp.Exists()) textComp.Color = textComp.Color.WithAlpha(alpha);
    }

    public void SetCharNumInLine(int num) { }

    public void SetGradient(string[]? strColorArr) { }

    public void SetGradient(string topLeftColor, string topRightColor, string bottomLeftColor, string bottomRightColor) { }

    public void SetOutline(uint id) { }

    public void SetFontSize(int size) { }

    public void SetAlignment(TextAnchor alignment) { }

    public void SetEmojiSize(float size) { }
}

public sealed class InlineText : Text;

public sealed class TextEffect : MeshModifier
{
    public GradientType gradientType;
    public Color topLeftColor, topRightColor, bottomLeftColor, bottomRightColor;

    public enum GradientType
    {
        all,
        line,
    }

    protected override void Modify(Geometry geometry) { }
}

public sealed class OutLineManager
{
    public static OutLineManager Instance => Core.Shared.Of<OutLineManager>();

    public void OrderMaterialRes(uint id, Core.BaseDelegate<Material> cb) { }

    public void Destory() { } // sic
}

public static class TextTool
{
    public static (string? Text, int Weight) ClampString(string? inpuString, int length, bool nameLimitState) // sic
    {
        if (string.IsNullOrEmpty(inpuString) || inpuString.Length <= length) return (inpuString, 2 * (inpuString?.Length ?? 0));
        var weight = 0;
        var end = 0;
        while (end < inpuString.Length && (weight += inpuString[end] > '\x7F' ? 2 : 1) <= length * 2) end++;
        return (inpuString[..end], weight);
    }
}
