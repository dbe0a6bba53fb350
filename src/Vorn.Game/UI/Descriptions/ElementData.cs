namespace Vorn.UI;

/// <summary>One element of a panel. A part counts only when it is there and its isInited is set.</summary>
public sealed class ElementData
{
    public bool hasConverted;

    /// <summary>The place among the children of the parent.</summary>
    public int elemOrder;

    /// <summary>Names the template; how it begins decides what kind of element it is.</summary>
    public string elemType = "";

    /// <summary>No other element of the panel has it; parents are named by it.</summary>
    public string elemId = "";

    /// <summary>What scripts call it; may be empty.</summary>
    public string customId = "";

    /// <summary>Empty for the panel itself.</summary>
    public string parentId = "";

    public bool supportOutLine;

    /// <summary>How it answers a press: see <see cref="UIFeedBack.FeedBackType"/>.</summary>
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

    /// <summary>A copy that shares nothing which may change.</summary>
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
