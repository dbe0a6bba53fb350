using System.Globalization;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>Creates a panel's elements, and finds them by id.</summary>
sealed class PanelElements
{
    readonly List<UIComponent> elemList = [];
    readonly Dictionary<string, UIComponent> elemDict = [];
    int elemOrderCount;

    /// <summary>In creation order.</summary>
    public IReadOnlyList<UIComponent> All => elemList;

    /// <summary>In creation order.</summary>
    public List<ButtonView> buttonElemList { get; } = [];

    /// <summary>Does not allocate. Enumerate <see cref="ToArray"/> instead where callbacks may add or remove elements.</summary>
    public List<UIComponent>.Enumerator GetEnumerator() => elemList.GetEnumerator();

    public UIComponent[] ToArray() => [.. elemList];

    public bool Contains(string elemId) => elemDict.ContainsKey(elemId);

    /// <summary>Returns the first element with this custom id, or null.</summary>
    public UIComponent? Find(string? customId)
    {
        if (string.IsNullOrEmpty(customId)) return null;
        // A loop, because a lambda would allocate on each of the HUD's calls.
        foreach (var element in elemList)
        {
            if (element.CustomID == customId) return element;
        }
        return null;
    }

    /// <summary>Returns an element id that is unused in this panel.</summary>
    public string NextId() => string.Create(CultureInfo.InvariantCulture, $"elem_{elemOrderCount++}");

    /// <summary>Creates all described elements, still without parents. An element that throws is logged and left out.</summary>
    public void AddAll(UIGroupVO description, string panelName)
    {
        elemOrderCount = description.elemOrderCount;
        foreach (var data in description.elemDataList) App.Current.Guard(() => Add(data, panelName));
    }

    /// <summary>Creates an element that cannot be found by id.</summary>
    public UIComponent Create(ElementData data)
    {
        var element = ElementKinds.Create(data, UIManager.Instance.GetElemPrefab(data.elemType));
        element.SetDescription(data);
        if (element is ButtonView button) buttonElemList.Add(button);
        return element;
    }

    /// <summary>If the id is a duplicate, logs an error, keeps the first element and destroys the new element.</summary>
    public UIComponent Add(ElementData data, string panelName)
    {
        var element = Create(data);
        if (elemDict.TryAdd(data.elemId, element))
        {
            elemList.Add(element);
            return element;
        }
        var first = elemDict[data.elemId];
        CustomDebug.LogErrorFormat(
            "{0}下的{1}和{2}存在重复ElemId:{3}.", panelName, first.ElementName, element.ElementName, data.elemId);
        if (element is ButtonView button) buttonElemList.Remove(button);
        element.Object.Destroy();
        return element;
    }

    /// <summary>Parents an element to its described parent element, or else to the panel's root.</summary>
    /// <returns>The parent element; null for the root.</returns>
    public UIComponent? Attach(UIComponent element, Transform root, string panelName)
    {
        var parent = elemDict.GetValueOrDefault(element.Data.parentId);
        if (parent != null && IsSelfOrAncestor(element.Transform, parent.Transform))
        {
            CustomDebug.LogErrorFormat("{0}下的{1}不能成为自己的父节点.", panelName, element.ElementName);
            parent = null;
        }
        element.Transform.SetParent(parent?.Transform ?? root);
        element.Transform.SiblingIndex = element.Data.elemOrder;
        return parent;
    }

    public void DestroyAll()
    {
        foreach (var element in elemList) App.Current.Guard(element.Destroy);
        elemList.Clear();
        elemDict.Clear();
        buttonElemList.Clear();
    }

    static bool IsSelfOrAncestor(Transform candidate, Transform? node)
    {
        while (node != null && node != candidate) node = node.Parent;
        return node != null;
    }
}
