using Vorn.Engine;
using Vorn.Script;

namespace Vorn.UI;

/// <summary>
/// One change to one element of a list or queue cell. Scripts fill it by calling a single setter. Only the value that belongs
/// to the operation type is valid; the others may be left over from an earlier use.
/// </summary>
public struct DDataUpdateReq
{
    [ForScripts]
    public DDataUpdateReq() { }

    /// <summary>The operation type; 0 or less means no change.</summary>
    public int opertateType { get; set; } // sic

    /// <summary>The element's id in the cell's panel.</summary>
    public string? compID { get; set; }

    public string? compContent { get; set; }

    public bool boolValue { get; set; }

    public int intValue { get; set; }

    public uint uintValue { get; set; }

    public float floatValue { get; set; }

    public float[]? fArray { get; set; }

    public int[]? itemIconProp { get; set; }

    public int itemIconSelected { get; set; }

    public int[]? rawImageProp { get; set; }

    public Sprite? sprite { get; set; }

    public int[]? intArray { get; set; }

    public string[]? stringArray { get; set; }

    public Color[]? colorArray { get; set; }

    public void ClearData() => opertateType = -1;

    /// <summary>Sets the text of a label, or the sprite path of an image or button.</summary>
    [ForScripts]
    public void SetChangeContentReq(string compID, string content)
    {
        SetTarget(1, compID);
        compContent = content;
    }

    [ForScripts]
    public void SetChangeAngleReq(string compID, float[] angles)
    {
        SetTarget(2, compID);
        fArray = angles;
    }

    [ForScripts]
    public void SetChangeScaleReq(string compID, float[] scale)
    {
        SetTarget(3, compID);
        fArray = scale;
    }

    [ForScripts]
    public void SetChangeActiveReq(string compID, bool isActive)
    {
        SetTarget(4, compID);
        boolValue = isActive;
    }

    /// <summary>Sets the item icon shown on a button.</summary>
    [ForScripts]
    public void SetChangePropReq(string compID, int[] itemIconProp)
    {
        SetTarget(5, compID);
        this.itemIconProp = itemIconProp;
    }

    [ForScripts]
    public void SetChangePropActiveReq(string compID, int selectedProp)
    {
        SetTarget(6, compID);
        itemIconSelected = selectedProp;
    }

    [ForScripts]
    public void SetChangeRawImage(string compID, int[] paramArray)
    {
        SetTarget(7, compID);
        rawImageProp = paramArray;
    }

    /// <summary>Changes the cell type of a queue entry.</summary>
    [ForScripts]
    public void SetChangeElementType(int compType)
    {
        opertateType = 8;
        intValue = compType;
    }

    [ForScripts]
    public void SetChangeButtonTextContent(string compID, string content)
    {
        SetTarget(9, compID);
        compContent = content;
    }

    [ForScripts]
    public void SetChangeButtonTextByIDContent(string compID, int contentID)
    {
        SetTarget(10, compID);
        intValue = contentID;
    }

    [ForScripts]
    public void SetChangeButtonProp(string compID, float[] contentArray)
    {
        SetTarget(11, compID);
        fArray = contentArray;
    }

    /// <summary>Like <see cref="SetChangeContentReq"/>, but looks the content up by table id.</summary>
    [ForScripts]
    public void SetChangeContentByIDReq(string compID, int contentID)
    {
        SetTarget(12, compID);
        intValue = contentID;
    }

    [ForScripts]
    public void SetChangeProgress(string compID, float percent)
    {
        SetTarget(13, compID);
        floatValue = percent;
    }

    [ForScripts]
    public void SetChangeColor(string compID, float[] fArray)
    {
        SetTarget(14, compID);
        this.fArray = fArray;
    }

    /// <summary>A first value of 1 shows the element's red dot; an optional second value is the number shown in it.</summary>
    [ForScripts]
    public void SetChangePointActiveReq(string compID, int[] itemIconProp)
    {
        SetTarget(15, compID);
        this.itemIconProp = itemIconProp;
    }

    [ForScripts]
    public void SetChangeImageProgress(string compID, float percent)
    {
        SetTarget(16, compID);
        floatValue = percent;
    }

    [ForScripts]
    public void SetChangeBlinkStateReq(string compID, bool isSelected)
    {
        SetTarget(17, compID);
        boolValue = isSelected;
    }

    [ForScripts]
    public void SetChangeInlineTextWidthNumReq(string compID, int num)
    {
        SetTarget(18, compID);
        intValue = num;
    }

    [ForScripts]
    public void SetChangeImageReq(string compID, Sprite sp)
    {
        SetTarget(19, compID);
        sprite = sp;
    }

    [ForScripts]
    public void SetChangeImageReq(string compID, string spritePath) => SetChangeContentReq(compID, spritePath);

    [ForScripts]
    public void SetChangeEffectReq(string compID, int[] effectArray)
    {
        SetTarget(20, compID);
        intArray = effectArray;
    }

    [ForScripts]
    public void SetChangeStateReq(string compID, int value)
    {
        SetTarget(21, compID);
        intValue = value;
    }

    [ForScripts]
    public void SetChangeButtonRightTopText(string compID, string content)
    {
        SetTarget(22, compID);
        compContent = content;
    }

    [ForScripts]
    public void SetChangeButtonOrderText(string compID, string content)
    {
        SetTarget(23, compID);
        compContent = content;
    }

    [ForScripts]
    public void SetOutline(string compID, uint outlineId)
    {
        SetTarget(30, compID);
        uintValue = outlineId;
    }

    /// <summary>Sets the corner colors: top left, top right, bottom left, bottom right.</summary>
    [ForScripts]
    public void SetGradientColor(string compID, string[] stringArray)
    {
        SetTarget(36, compID);
        this.stringArray = stringArray;
    }

    /// <summary>A width or height of 0 leaves that dimension unchanged.</summary>
    [ForScripts]
    public void SetSize(string compID, float[] size)
    {
        SetTarget(38, compID);
        fArray = size;
    }

    /// <summary>A value of 16777215 leaves that coordinate unchanged.</summary>
    [ForScripts]
    public void SetPos(string compID, float[] pos)
    {
        SetTarget(39, compID);
        fArray = pos;
    }

    [ForScripts]
    public void SetTextAlignment(string compID, int value)
    {
        SetTarget(40, compID);
        intValue = value;
    }

    [ForScripts]
    public void SetTextEmojiSize(string compID, float value)
    {
        SetTarget(41, compID);
        floatValue = value;
    }

    [ForScripts]
    public void SetPercentSize(string compID, float value)
    {
        SetTarget(42, compID);
        floatValue = value;
    }

    [ForScripts]
    public void SetLerpFrontColor(string compID, Color[] colorArray)
    {
        SetTarget(43, compID);
        this.colorArray = colorArray;
    }

    void SetTarget(int opertateType, string compID)
    {
        this.opertateType = opertateType;
        this.compID = compID;
    }
}
