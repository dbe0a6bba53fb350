using Vorn.Engine;

namespace Vorn.UI;

/// <summary>
/// What a panel is built from. Lengths and font sizes in it are meant for a screen of 720 x 1280 pixels. It belongs to the
/// asset cache: nobody changes it. Members without a reader here are the authors'.
/// </summary>
public sealed class UIGroupVO : Asset
{
    public string uiGroupID = "", defaultStyle = "";
    public int depth;
    public string panelId = "";
    public int panelVersion;

    /// <summary>The sorting order of a panel that was given none.</summary>
    public int panelOrder;

    /// <summary>The first number that is free for the id of an element made while the game runs.</summary>
    public int elemOrderCount;

    public List<ElementData> elemDataList = [];
}
