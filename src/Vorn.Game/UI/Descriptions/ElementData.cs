namespace Vorn.UI;

/// <summary>Describes one element of a panel. A "CompData" part applies only if it is non-null and has isInited set.</summary>
public sealed class ElementData
{
    public bool hasConverted;

    /// <summary>Sibling index under the parent.</summary>
    public int elemOrder;

    /// <summary>Template name. Its prefix selects the element class; see <see cref="ElementKinds"/>.</summary>
    public string elemType = "";

    /// <summary>Unique within the panel; <see cref="parentId"/> refers to this id.</summary>
    public string elemId = "";

    /// <summary>The id that scripts use to find the element; may be empty.</summary>
    public string customId = "";

    /// <summary>Empty for a direct child of the panel.</summary>
    public string parentId = "";

    public bool supportOutLine;

    /// <summary>Visual feedback on press, as a <see cref="UIFeedBack.FeedBackType"/> value.</summary>
    public int feedBackType;

    public bool active = true;
    public RectTransformCompData? rtCompData, enterRtCompData, exitRtCompData;
    public ImageCompData? imageCompData;
    public TextCompData? textCompData;
    public DynamicListCompData? dynamicListCompData;
    public DynamicQueueCompData? dynamicQueueCompData;
    public InputFieldCompData? inputFieldCompData;
    public TextEffectCompData? textEffectCompData;
    public RectTransformCompData[]? childRtCompDataArray;
    public List<ElemPresetData> presetDataList = [];

    public ElementData DeepClone()
    {
        var copy = (ElementData)MemberwiseClone();
        copy.rtCompData = rtCompData?.DeepClone();
        copy.enterRtCompData = enterRtCompData?.DeepClone();
        copy.exitRtCompData = exitRtCompData?.DeepClone();
        copy.imageCompData = imageCompData?.DeepClone();
        copy.textCompData = textCompData?.DeepClone();
        copy.dynamicListCompData = dynamicListCompData?.DeepClone();
        copy.dynamicQueueCompData = dynamicQueueCompData?.DeepClone();
        copy.inputFieldCompData = inputFieldCompData?.DeepClone();
        copy.textEffectCompData = textEffectCompData?.DeepClone();
        copy.childRtCompDataArray = childRtCompDataArray?.Select(static rect => rect.DeepClone()).ToArray();
        copy.presetDataList = presetDataList.ConvertAll(static preset => preset.DeepClone());
        return copy;
    }
}
