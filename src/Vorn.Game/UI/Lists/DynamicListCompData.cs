using System.Numerics;

namespace Vorn.UI;

/// <summary>How the cells of a list lie, in a panel's description.</summary>
public sealed class DynamicListCompData
{
    public bool isInited;

    /// <summary>Columns and rows that are seen.</summary>
    public Vector2 scrollSize;

    /// <summary>Other than 0: it scrolls sideways.</summary>
    public int isScrollX;

    /// <summary>1: in the middle, without scrolling.</summary>
    public int alignType;

    public string childId = "";
    public Vector2 childSize, offset, padding;

    public DynamicListCompData DeepClone() => (DynamicListCompData)MemberwiseClone();
}
