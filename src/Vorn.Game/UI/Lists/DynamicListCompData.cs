using System.Numerics;

namespace Vorn.UI;

/// <summary>A list's cell layout, as stored in a panel description.</summary>
public sealed class DynamicListCompData
{
    public bool isInited;

    /// <summary>The number of visible columns and rows.</summary>
    public Vector2 scrollSize;

    /// <summary>Non-zero for horizontal scrolling.</summary>
    public int isScrollX;

    /// <summary>1 centers the cells and disables scrolling.</summary>
    public int alignType;

    public string childId = "";
    public Vector2 childSize, offset, padding;

    public DynamicListCompData DeepClone() => (DynamicListCompData)MemberwiseClone();
}
