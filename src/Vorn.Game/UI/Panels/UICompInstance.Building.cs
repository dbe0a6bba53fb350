using System.Globalization;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>How the elements come out of the description, and how they are found.</summary>
public sealed partial class UICompInstance
{
    readonly List<ButtonView> buttonElemList = [];
    readonly List<UIComponent> elemList = [];
    readonly Dictionary<string, UIComponent> elemDict = [];
    int elemOrderCount;

    /// <summary>In the order of their creation.</summary>
    internal IReadOnlyList<UIComponent> Elements => elemList;

    /// <summary>Makes an element that isn't yet part of the panel.</summary>
    public UIComponent CreateUIComponent(ElementData elemData)
    {
        var element = ElementKinds.Create(elemData, UIManager.Instance.GetElemPrefab(elemData.elemType));
        element.Describe(elemData);
        if (element is ButtonView button) buttonElemList.Add(button);
        return element;
    }

    /// <summary>An id that is taken already stays with the first element: the other one is destroyed.</summary>
    public UIComponent CreateAndAddUIComponent(ElementData elemData)
    {
        var element = CreateUIComponent(elemData);
        if (elemDict.TryAdd(elemData.elemId, element))
        {
            elemList.Add(element);
            return element;
        }
        CustomDebug.LogErrorFormat(
            "{0}下的{1}和{2}存在重复ElemId:{3}.", CustomId, elemDict[elemData.elemId].ElementName, element.ElementName, elemData.elemId);
        if (element is ButtonView button) buttonElemList.Remove(button);
        element.Object.Destroy();
        return element;
    }

    /// <summary>Adds an element to a panel that stands. None when its id is taken.</summary>
    public UIComponent? AddElement(ElementData? elemData, bool useAnchorPosition)
    {
        if (panelData == null || gameObject == null || elemData == null || elemDict.ContainsKey(elemData.elemId)) return null;
        var element = CreateAndAddUIComponent(elemData);
        element.Transform.SetParent(ParentOf(element)?.Transform ?? gameObject.Transform);
        element.Transform.SiblingIndex = elemData.elemOrder;
        element.ReadElemData(elemData, useAnchorPosition);
        element.PlayEnterTween(null);
        return element;
    }

    /// <summary>An id that no element of the panel has.</summary>
    public string CreateElemId() => string.Create(CultureInfo.InvariantCulture, $"elem_{elemOrderCount++}");

    /// <summary>The first element that the description calls so.</summary>
    public UIComponent? GetElement(string? customId) =>
        string.IsNullOrEmpty(customId) ? null : elemList.Find(element => element.CustomID == customId);

    void InitAllElement(UIGroupVO description)
    {
        foreach (var data in description.elemDataList) App.Current.Guard(() => CreateAndAddUIComponent(data));
        gameObject = App.Current.World.Create(CustomId);
        CacheTransform = gameObject.Transform;
        foreach (var element in elemList.ToArray()) App.Current.Guard(() => Place(element));
        // Each that came to its place may have moved others from theirs.
        foreach (var element in elemList) element.Transform.SiblingIndex = element.Data.elemOrder;
        UIRoot.Instance.AddUIChild(gameObject);
    }

    /// <summary>On the panel itself a described place is one of the screen, in another element one of that.</summary>
    void Place(UIComponent element)
    {
        var parent = ParentOf(element);
        element.Transform.SetParent(parent?.Transform ?? CacheTransform);
        element.Layer = parent == null ? 1 : parent.Layer + 1;
        element.Transform.SiblingIndex = element.Data.elemOrder;
        element.UiPanel = this;
        element.ReadElemData(element.Data, useAnchorPosition: parent != null || !hasSelfCanvas);
    }

    UIComponent? ParentOf(UIComponent element)
    {
        if (!elemDict.TryGetValue(element.Data.parentId, out var parent)) return null;
        for (var above = parent.Transform; above != null; above = above.Parent)
        {
            if (above != element.Transform) continue;
            CustomDebug.LogErrorFormat("{0}下的{1}不能成为自己的父节点.", CustomId, element.ElementName);
            return null;
        }
        return parent;
    }
}
