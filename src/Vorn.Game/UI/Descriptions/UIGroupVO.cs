using Vorn.Engine;

namespace Vorn.UI;

/// <summary>
/// The description that a panel is built from. Lengths and font sizes are in 720 x 1280 reference pixels. Owned by the asset
/// cache, so treat it as read-only. Fields that the game never reads are authoring data.
/// </summary>
public sealed class UIGroupVO : Asset
{
    public string uiGroupID = "", defaultStyle = "";
    public int depth;
    public string panelId = "";
    public int panelVersion;

    /// <summary>Default sorting order of the panel.</summary>
    public int panelOrder;

    /// <summary>The first free number for ids of elements created at run time.</summary>
    public int elemOrderCount;

    public List<ElementData> elemDataList = [];
}
