using System.Globalization;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>Builds the elements from the description and looks them up.</summary>
public sealed partial class UICompInstance
{
    readonly List<ButtonView> buttonElemList = [];
    readonly List<UIComponent> elemList = [];
    readonly Dictionary<string, UIComponent> elemDict = [];
    int elemOrderCount;

    /// <summary>In creation order.</summary>
    internal IReadOnlyList<UIComponent> Elements => elemList;

    /// <summary>Creates an element without adding it to the panel.</summary>
    public UIComponent CreateUIComponent(ElementData elemData)
    {
        var element = ElementKinds.Create(elemData, UIManager.Instance.GetElemPrefab(elemData.elemType));
        element.SetDescription(elemData);
        if (element is ButtonView button) buttonElemList.Add(button);
        return element;
    }

    /// <summary>If the id is a duplicate, logs an error, keeps the first element and destroys the new one.</summary>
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

    /// <summary>Adds an element to a built panel. Returns null if the id is already in use.</summary>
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

    /// <summary>Returns an element id that is unused in this panel.</summary>
    public string CreateElemId() => string.Create(CultureInfo.InvariantCulture, $"elem_{elemOrderCount++}");

    /// <summary>Returns the first element with this custom id, or null.</summary>
    public UIComponent? GetElement(string? customId)
    {
        if (string.IsNullOrEmpty(customId)) return null;
        // A loop, because a lambda would allocate on each of the HUD's calls.
        foreach (var element in elemList)
        {
            if (element.CustomID == customId) return element;
        }
        return null;
    }

    void InitAllElement(UIGroupVO description)
    {
        foreach (var data in description.elemDataList) App.Current.Guard(() => CreateAndAddUIComponent(data));
        gameObject = App.Current.World.Create(CustomId);
        CacheTransform = gameObject.Transform;
        foreach (var element in elemList.ToArray()) App.Current.Guard(() => AttachElement(element));
        // Set the sibling indices again: attaching later elements may have shifted earlier ones.
        foreach (var element in elemList) element.Transform.SiblingIndex = element.Data.elemOrder;
        UIRoot.Instance.AddUIChild(gameObject);
    }

    /// <summary>Positions are in screen space for direct children of a full panel, and anchored otherwise.</summary>
    void AttachElement(UIComponent element)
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
        for (var ancestor = parent.Transform; ancestor != null; ancestor = ancestor.Parent)
        {
            if (ancestor != element.Transform) continue;
            CustomDebug.LogErrorFormat("{0}下的{1}不能成为自己的父节点.", CustomId, element.ElementName);
            return null;
        }
        return parent;
    }
}
