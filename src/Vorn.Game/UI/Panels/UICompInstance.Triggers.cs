using System.Numerics;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Script;

namespace Vorn.UI;

/// <summary>Touch registration for elements, and tweens of the whole panel.</summary>
public sealed partial class UICompInstance
{
    readonly List<ViewTrigger> triggerAeraList = [];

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
        Regist(trigger, area, element);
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
        Regist(trigger, area, element);
    }

    /// <summary>Registers an area whose callbacks are already set, such as a whole list cell.</summary>
    [ForScripts]
    public ViewTrigger RegistButtonTrigger(UITriggerAera uiTAera)
    {
        DestroyViewTrigger(FindViewTriggerByTriggerID(uiTAera.ElementCid));
        var trigger = new ViewTrigger();
        trigger.SetDelegate(uiTAera.OnPress, uiTAera.OnMove, uiTAera.OnRelease, uiTAera.OnOutSide, uiTAera.OnCancel);
        // Without a move callback, leaving the area cancels the touch.
        Forward(uiTAera, trigger, withMoves: uiTAera.OnMove != null);
        return trigger;
    }

    [ForScripts]
    public void UnregistTrigger(string triggerId) => DestroyViewTrigger(FindViewTriggerByTriggerID(triggerId));

    public ViewTrigger? FindViewTriggerByTriggerID(string? id) => triggerAeraList.Find(trigger => trigger.ID == id);

    public ViewTrigger? FindViewTriggerWithCompID(string? id) => triggerAeraList.Find(trigger => trigger.CompID == id);

    public void DestroyViewTrigger(ViewTrigger? vt)
    {
        vt?.Destroy();
        if (vt != null) triggerAeraList.Remove(vt);
    }

    public void ClearAllViewTrigger()
    {
        foreach (var trigger in triggerAeraList) trigger.Destroy();
        triggerAeraList.Clear();
    }

    /// <summary>Moves the touch areas to their elements' current positions.</summary>
    [ForScripts]
    public void UpdateTriggerPos()
    {
        foreach (var element in elemList) element.UpdateTriggerPos();
    }

    /// <summary>
    /// Tweens the panel's top-level elements along with their children. Both positions are offsets from the current position.
    /// </summary>
    /// <param name="callback">Called once per tweened element.</param>
    [ForScripts]
    public void LerpPosition(Vector2 startPosition, Vector2 endPosition, float totalTime, BaseDelegate<bool>? callback)
    {
        foreach (var element in elemList.FindAll(static element => !element.UseAnchorPosition))
        {
            var position = element.GetPosition(false).Xy();
            var end = new Vector3(position + endPosition, 0);
            element.PlayPosTween(new Vector3(position + startPosition, 0), end, totalTime, ended =>
            {
                element.SetPosition(end, adaptRelolution: false, directly: false);
                callback?.Invoke(ended);
            });
        }
    }

    /// <summary>Tweens every element between two positions, without changing the rest positions.</summary>
    [ForScripts]
    public void LerpCurvePosition(Vector2 startPosition, Vector2 endPosition, float totalTime, BaseDelegate<bool>? callback)
    {
        foreach (var element in elemList.ToArray())
        {
            element.PlayPosTween(new Vector3(startPosition, 0), new Vector3(endPosition, 0), totalTime, callback);
        }
    }

    [ForScripts]
    public void LerpScale(float startScale, float endScale, float totalTime, BaseDelegate<bool>? callback)
    {
        foreach (var element in elemList.ToArray())
        {
            var scale = element.GetScale(false);
            element.PlayScaleTween(new Vector3(scale * startScale, 0), new Vector3(scale * endScale, 0), totalTime, callback);
        }
    }

    UIComponent? FindForTrigger(string uiElemCid)
    {
        var element = GetElement(uiElemCid);
        if (element == null)
        {
            CustomDebug.LogErrorFormat("[触发]尝试为不存在的组件注册触发!(PnlCid:{0} ElemCid:{1})", CustomId, uiElemCid);
        }
        return element;
    }

    void Regist(ViewTrigger trigger, UITriggerAera area, UIComponent element)
    {
        Forward(area, trigger, withMoves: true);
        if (element.IsActuallyShowing) trigger.Active();
        else trigger.DeActive();
    }

    void Forward(UITriggerAera area, ViewTrigger trigger, bool withMoves)
    {
        area.SetDelegate(
            trigger.TriggerOnPress, withMoves ? trigger.TriggerOnMove : null, trigger.TriggerOnRelease, trigger.TriggerOnOutSide,
            trigger.TriggerOnCancel);
        trigger.SetTriggerAera(area);
        InputManager.Instance.RegistUITrigger(area);
        triggerAeraList.Add(trigger);
    }
}
