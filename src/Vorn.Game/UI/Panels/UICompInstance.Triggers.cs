using System.Numerics;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Script;

namespace Vorn.UI;

/// <summary>Touches of the elements, and moves of all of them together.</summary>
public sealed partial class UICompInstance
{
    readonly List<ViewTrigger> triggerAeraList = [];

    /// <summary>Makes an element take touches, in place of what it did with them. The server hears of its presses.</summary>
    /// <param name="level">1 to 166; a low one comes first.</param>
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

    /// <summary>As the other, but the trigger has an id of its own, and the server isn't told.</summary>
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

    /// <summary>Takes an area that has its callbacks already, such as a whole cell.</summary>
    [ForScripts]
    public ViewTrigger RegistButtonTrigger(UITriggerAera uiTAera)
    {
        DestroyViewTrigger(FindViewTriggerByTriggerID(uiTAera.ElementCid));
        var trigger = new ViewTrigger();
        trigger.SetDelegate(uiTAera.OnPress, uiTAera.OnMove, uiTAera.OnRelease, uiTAera.OnOutSide, uiTAera.OnCancel);
        // Without a listener to moves, leaving the area cancels the touch.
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

    /// <summary>Moves the touch areas to where their elements are now.</summary>
    [ForScripts]
    public void UpdateTriggerPos()
    {
        foreach (var element in elemList) element.UpdateTriggerPos();
    }

    /// <summary>
    /// Moves the elements that lie on the panel itself, and all that hangs on them. Both places count from where they are.
    /// </summary>
    /// <param name="callback">Called for each of them.</param>
    [ForScripts]
    public void LerpPosition(Vector2 startPosition, Vector2 endPosition, float totalTime, BaseDelegate<bool>? callback)
    {
        foreach (var element in elemList.FindAll(static element => !element.UseAnchorPosition))
        {
            var place = element.GetPosition(false).Xy();
            var end = new Vector3(place + endPosition, 0);
            element.PlayPosTween(new Vector3(place + startPosition, 0), end, totalTime, ended =>
            {
                element.SetPosition(end, adaptRelolution: false, directly: false);
                callback?.Invoke(ended);
            });
        }
    }

    /// <summary>Moves all elements from one place to another. They don't stay there.</summary>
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
