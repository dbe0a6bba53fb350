using System.Numerics;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Script;

namespace Vorn.UI;

// Adding and finding elements, registering their touch callbacks, and tweening them together; the state is in PanelElements and
// PanelTriggers. The geometry getters return zero for a missing element.
public sealed partial class UICompInstance
{
    /// <summary>In creation order.</summary>
    internal IReadOnlyList<UIComponent> Elements => elements.All;

    /// <summary>Creates an element without adding it to the panel.</summary>
    public UIComponent CreateUIComponent(ElementData elemData) => elements.Create(elemData);

    /// <inheritdoc cref="PanelElements.Add"/>
    public UIComponent CreateAndAddUIComponent(ElementData elemData) => elements.Add(elemData, CustomId);

    /// <summary>Adds an element to a built panel. Returns null if the id is already in use.</summary>
    public UIComponent? AddElement(ElementData? elemData, bool useAnchorPosition)
    {
        if (panelData == null || gameObject == null || elemData == null || elements.Contains(elemData.elemId)) return null;
        var element = CreateAndAddUIComponent(elemData);
        elements.Attach(element, gameObject.Transform, CustomId);
        element.ReadElemData(elemData, useAnchorPosition);
        element.PlayEnterTween(null);
        return element;
    }

    /// <inheritdoc cref="PanelElements.NextId"/>
    public string CreateElemId() => elements.NextId();

    /// <inheritdoc cref="PanelElements.Find"/>
    public UIComponent? GetElement(string? customId) => elements.Find(customId);

    [ForScripts]
    public UIComponent? GetViewByID(string? id) => GetElement(id);

    [ForScripts]
    public TextView? GetTextViewByID(string? id) => Find<TextView>(id);

    [ForScripts]
    public ImageView? GetImageViewByID(string? id) => Find<ImageView>(id);

    [ForScripts]
    public ButtonView? GetButtonViewByID(string? id) => Find<ButtonView>(id);

    [ForScripts]
    public RawImageView? GetRawImageViewByID(string? id) => Find<RawImageView>(id);

    [ForScripts]
    public ProgressBarElem? GetProgressBarElemByID(string? id) => Find<ProgressBarElem>(id);

    [ForScripts]
    public ScrollView? GetScrollViewByID(string? id) => Find<ScrollView>(id);

    [ForScripts]
    public DynamicListView? GetDynamicListViewByID(string? id) => Find<DynamicListView>(id);

    [ForScripts]
    public DynamicQueueView? GetDQueueViewByID(string? id) => Find<DynamicQueueView>(id);

    [ForScripts]
    public InputFieldView? GetInputfieldViewByID(string? id) => Find<InputFieldView>(id);

    /// <summary>In creation order.</summary>
    public List<ButtonView> GetAllButtonView() => elements.buttonElemList;

    [ForScripts]
    public Vector2 GetPosByID(string? id) => GetElement(id)?.GetPosition(false).Xy() ?? Vector2.Zero;

    [ForScripts]
    public Vector2 GetPivotByID(string? id) => GetElement(id)?.GetPivot() ?? Vector2.Zero;

    /// <summary>Returns the size from the description, scaled to the screen, rather than the current size.</summary>
    [ForScripts]
    public Vector2 GetSizeByID(string? id) => GetElement(id)?.DescribedSize ?? Vector2.Zero;

    [ForScripts]
    public Rect GetRectByID(string? id) => GetElement(id)?.GetRect(false) ?? default;

    [ForScripts]
    public Vector2 GetScaleByID(string? id) => GetElement(id)?.GetScale(false) ?? Vector2.Zero;

    /// <summary>Returns the world-space position.</summary>
    [ForScripts]
    public Vector3 Get3DPosById(string? id) => GetElement(id)?.Transform.Position ?? Vector3.Zero;

    /// <summary>Registers an element's touch callbacks, replacing earlier ones. Presses are reported to the server.</summary>
    /// <param name="level">Touch level from 1 to 166; lower levels get touches first.</param>
    [ForScripts]
    public void RegistButtonTrigger(
        string uiElemCid, int level, BaseDelegate<string, Vector2>? OnPress, BaseDelegate<string, Vector2>? OnMove = null,
        BaseDelegate<string, Vector2>? OnRelease = null, BaseDelegate<string, Vector2>? OnOutSide = null,
        BaseDelegate<string, Vector2>? OnCancel = null)
    {
        if (FindForTrigger(uiElemCid) is not { } element) return;
        UnregistTrigger(uiElemCid);
        var trigger = new ViewTrigger(element) { PanelViewName = CustomId };
        trigger.SetDelegate(OnPress, OnMove, OnRelease, OnOutSide, OnCancel);
        var rect = element.GetRect(true);
        var area = new UITriggerAera();
        area.SetSquareArea(CustomId, uiElemCid, level, rect.Min, rect.Max);
        AddTrigger(trigger, area, element);
    }

    /// <summary>Like RegistButtonTrigger, but with a separate trigger id and no reporting to the server.</summary>
    [ForScripts]
    public void RegistButtonTrigger2(
        string uiElemCid, string triggerId, int level, BaseDelegate<string, Vector2>? OnPress,
        BaseDelegate<string, Vector2>? OnMove = null, BaseDelegate<string, Vector2>? OnRelease = null,
        BaseDelegate<string, Vector2>? OnOutSide = null, BaseDelegate<string, Vector2>? OnCancel = null)
    {
        if (FindForTrigger(uiElemCid) is not { } element) return;
        UnregistTrigger(triggerId);
        var trigger = new ViewTrigger(element);
        trigger.SetDelegate(OnPress, OnMove, OnRelease, OnOutSide, OnCancel);
        var rect = element.GetRect(true);
        var area = new UITriggerAera();
        area.SetSquareArea(triggerId, level, rect.Min, rect.Max);
        AddTrigger(trigger, area, element);
    }

    /// <summary>Registers an area whose callbacks are already set, such as a whole list cell.</summary>
    [ForScripts]
    public ViewTrigger RegistButtonTrigger(UITriggerAera uiTArea)
    {
        triggers.Remove(triggers.FindByTriggerId(uiTArea.ElementCid));
        var trigger = new ViewTrigger();
        trigger.SetDelegate(uiTArea.OnPress, uiTArea.OnMove, uiTArea.OnRelease, uiTArea.OnOutSide, uiTArea.OnCancel);
        triggers.Add(trigger, uiTArea, withMoves: uiTArea.OnMove != null);
        return trigger;
    }

    [ForScripts]
    public void UnregistTrigger(string triggerId) => triggers.Remove(triggers.FindByTriggerId(triggerId));

    public ViewTrigger? FindViewTriggerByTriggerID(string? id) => triggers.FindByTriggerId(id);

    public ViewTrigger? FindViewTriggerWithCompID(string? id) => triggers.FindByElementId(id);

    public void DestroyViewTrigger(ViewTrigger? vt) => triggers.Remove(vt);

    public void ClearAllViewTrigger() => triggers.Clear();

    /// <summary>Moves the touch areas to their elements' current positions.</summary>
    [ForScripts]
    public void UpdateTriggerPos()
    {
        foreach (var element in elements) element.UpdateTriggerPos();
    }

    /// <summary>
    /// Tweens the panel's top-level elements along with their children. Both positions are offsets from the current position.
    /// </summary>
    /// <param name="callback">Called once per tweened element.</param>
    [ForScripts]
    public void LerpPosition(Vector2 startPosition, Vector2 endPosition, float totalTime, BaseDelegate<bool>? callback)
    {
        foreach (var element in elements.All.Where(static element => !element.UseAnchorPosition).ToArray())
        {
            var position = element.GetPosition(false).Xy();
            var end = new Vector3(position + endPosition, 0);
            element.PlayPosTween(new Vector3(position + startPosition, 0), end, totalTime, ended =>
            {
                element.SetPosition(end, adaptResolution: false, directly: false);
                callback?.Invoke(ended);
            });
        }
    }

    /// <summary>Tweens every element between two positions, without changing the rest positions.</summary>
    [ForScripts]
    public void LerpCurvePosition(Vector2 startPosition, Vector2 endPosition, float totalTime, BaseDelegate<bool>? callback)
    {
        foreach (var element in elements.ToArray())
        {
            element.PlayPosTween(new Vector3(startPosition, 0), new Vector3(endPosition, 0), totalTime, callback);
        }
    }

    [ForScripts]
    public void LerpScale(float startScale, float endScale, float totalTime, BaseDelegate<bool>? callback)
    {
        foreach (var element in elements.ToArray())
        {
            var scale = element.GetScale(false);
            element.PlayScaleTween(new Vector3(scale * startScale, 0), new Vector3(scale * endScale, 0), totalTime, callback);
        }
    }

    T? Find<T>(string? id) where T : UIComponent => GetElement(id) as T;

    UIComponent? FindForTrigger(string uiElemCid)
    {
        var element = GetElement(uiElemCid);
        if (element == null)
        {
            CustomDebug.LogErrorFormat("[触发]尝试为不存在的组件注册触发!(PnlCid:{0} ElemCid:{1})", CustomId, uiElemCid);
        }
        return element;
    }

    void AddTrigger(ViewTrigger trigger, UITriggerAera area, UIComponent element)
    {
        // An element that has scrolled out of view must not take the taps of what is seen there.
        area.checkClickInArea = point => !Mask.Clips(element.Transform, point);
        triggers.Add(trigger, area, withMoves: true);
        if (element.IsActuallyShowing) trigger.Active();
        else trigger.DeActive();
    }
}
