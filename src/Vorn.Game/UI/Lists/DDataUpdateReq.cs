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
    public void SetChangeContentReq(string compID, string content) => (Target, compContent) = ((1, compID), content);

    [ForScripts]
    public void SetChangeAngleReq(string compID, float[] angles) => (Target, fArray) = ((2, compID), angles);

    [ForScripts]
    public void SetChangeScaleReq(string compID, float[] scale) => (Target, fArray) = ((3, compID), scale);

    [ForScripts]
    public void SetChangeActiveReq(string compID, bool isActive) => (Target, boolValue) = ((4, compID), isActive);

    /// <summary>Sets the item icon shown on a button.</summary>
    [ForScripts]
    public void SetChangePropReq(string compID, int[] itemIconProp) => (Target, this.itemIconProp) = ((5, compID), itemIconProp);

    [ForScripts]
    public void SetChangePropActiveReq(string compID, int selectedProp) =>
        (Target, itemIconSelected) = ((6, compID), selectedProp);

    [ForScripts]
    public void SetChangeRawImage(string compID, int[] paramArray) => (Target, rawImageProp) = ((7, compID), paramArray);

    /// <summary>Changes the cell type of a queue entry.</summary>
    [ForScripts]
    public void SetChangeElementType(int compType) => (opertateType, intValue) = (8, compType);

    [ForScripts]
    public void SetChangeButtonTextContent(string compID, string content) => (Target, compContent) = ((9, compID), content);

    [ForScripts]
    public void SetChangeButtonTextByIDContent(string compID, int contentID) => (Target, intValue) = ((10, compID), contentID);

    [ForScripts]
    public void SetChangeButtonProp(string compID, float[] contentArray) => (Target, fArray) = ((11, compID), contentArray);

    /// <summary>Like <see cref="SetChangeContentReq"/>, but looks the content up by table id.</summary>
    [ForScripts]
    public void SetChangeContentByIDReq(string compID, int contentID) => (Target, intValue) = ((12, compID), contentID);

    [ForScripts]
    public void SetChangeProgress(string compID, float percent) => (Target, floatValue) = ((13, compID), percent);

    [ForScripts]
    public void SetChangeColor(string compID, float[] fArray) => (Target, this.fArray) = ((14, compID), fArray);

    /// <summary>A first value of 1 shows the element's red dot; an optional second value is the number shown in it.</summary>
    [ForScripts]
    public void SetChangePointActiveReq(string compID, int[] itemIconProp) =>
        (Target, this.itemIconProp) = ((15, compID), itemIconProp);

    [ForScripts]
    public void SetChangeImageProgress(string compID, float percent) => (Target, floatValue) = ((16, compID), percent);

    [ForScripts]
    public void SetChangeBlinkStateReq(string compID, bool isSelected) => (Target, boolValue) = ((17, compID), isSelected);

    [ForScripts]
    public void SetChangeInlineTextWidthNumReq(string compID, int num) => (Target, intValue) = ((18, compID), num);

    [ForScripts]
    public void SetChangeImageReq(string compID, Sprite sp) => (Target, sprite) = ((19, compID), sp);

    [ForScripts]
    public void SetChangeImageReq(string compID, string spritePath) => SetChangeContentReq(compID, spritePath);

    [ForScripts]
    public void SetChangeEffectReq(string compID, int[] effectArray) => (Target, intArray) = ((20, compID), effectArray);

    [ForScripts]
    public void SetChangeStateReq(string compID, int value) => (Target, intValue) = ((21, compID), value);

    [ForScripts]
    public void SetChangeButtonRightTopText(string compID, string content) => (Target, compContent) = ((22, compID), content);

    [ForScripts]
    public void SetChangeButtonOrderText(string compID, string content) => (Target, compContent) = ((23, compID), content);

    [ForScripts]
    public void SetOutline(string compID, uint outlineId) => (Target, uintValue) = ((30, compID), outlineId);

    /// <summary>Sets the corner colors: top left, top right, bottom left, bottom right.</summary>
    [ForScripts]
    public void SetGradientColor(string compID, string[] stringArray) => (Target, this.stringArray) = ((36, compID), stringArray);

    /// <summary>A width or height of 0 leaves that dimension unchanged.</summary>
    [ForScripts]
    public void SetSize(string compID, float[] size) => (Target, fArray) = ((38, compID), size);

    /// <summary>A value of 16777215 leaves that coordinate unchanged.</summary>
    [ForScripts]
    public void SetPos(string compID, float[] pos) => (Target, fArray) = ((39, compID), pos);

    [ForScripts]
    public void SetTextAlignment(string compID, int value) => (Target, intValue) = ((40, compID), value);

    [ForScripts]
    public void SetTextEmojiSize(string compID, float value) => (Target, floatValue) = ((41, compID), value);

    [ForScripts]
    public void SetPercentSize(string compID, float value) => (Target, floatValue) = ((42, compID), value);

    [ForScripts]
    public void SetLerpFrontColor(string compID, Color[] colorArray) => (Target, this.colorArray) = ((43, compID), colorArray);

    (int Code, string ElementId) Target { set => (opertateType, compID) = value; }
}
