using System.Numerics;
using Vorn.Core;

namespace Vorn.UI;

/// <summary>A further test of a point, before that of the shape.</summary>
public delegate bool CheckClickInArea(Vector2 pos);

public enum EAeraType // sic
{
    Circle,
    Square,
    FullScreen,
}

/// <summary>
/// A part of the screen that takes touches at its level. It follows the finger that pressed it last. Its callbacks get the
/// id of the element, or else its own, and where the finger is.
/// </summary>
public sealed class UITriggerAera // sic
{
    EAeraType areaType;
    float radius;

    /// <summary>Gets the id of each area that was released; the tutorial listens while it runs.</summary>
    public static BaseDelegate<string>? GuideRelease
    {
        get => Shared.Of<ReleaseHook>().Call;
        set => Shared.Of<ReleaseHook>().Call = value;
    }

    /// <summary>Off, it is neither hit nor released.</summary>
    public bool IsActive { get; set; }

    /// <summary>The finger that pressed it last.</summary>
    public int TouchId { get; set; }

    public int Level { get; set; }

    /// <summary>What the dispatcher files it under.</summary>
    public string TriggerId { get; set; } = "";

    public string? PanelCid { get; set; }

    public string? ElementCid { get; set; }

    public Vector2 TouchPos { get; set; }

    public Vector2 Center { get; set; }

    public Vector2 RectMin { get; set; }

    public Vector2 RectMax { get; set; }

    public CheckClickInArea? checkClickInArea { get; set; }

    public BaseDelegate<string, Vector2>? OnPress { get; set; }

    public BaseDelegate<string, Vector2>? OnMove { get; set; }

    public BaseDelegate<string, Vector2>? OnRelease { get; set; }

    /// <summary>Somebody pressed where no area of its kind is.</summary>
    public BaseDelegate<string, Vector2>? OnOutSide { get; set; }

    public BaseDelegate<string, Vector2>? OnCancel { get; set; }

    /// <summary>Gets the notches by which the mouse's wheel turned over it.</summary>
    internal Action<float>? OnWheel { get; set; }

    string CallbackId => string.IsNullOrEmpty(ElementCid) ? TriggerId : ElementCid;

    /// <summary>A rectangle that belongs to an element of a panel.</summary>
    public void SetSquareArea(string pnlCid, string? elemCid, int level, Vector2 minRect, Vector2 maxRect)
    {
        if (elemCid == null) CustomDebug.LogErrorFormat("[触发]尝试为不存在的组件id注册触发!(PnlCid:{0},ElemCid:{1})", pnlCid, "");
        (PanelCid, ElementCid, TriggerId) = (pnlCid, elemCid, $"{pnlCid}|{elemCid}");
        SetSquare(level, minRect, maxRect);
    }

    /// <summary>A rectangle with an id of its own.</summary>
    public void SetSquareArea(string triggerId, int level, Vector2 minRect, Vector2 maxRect)
    {
        if (string.IsNullOrEmpty(triggerId)) CustomDebug.LogErrorFormat("[触发]尝试为不存在的id注册触发!(TriggerId:{0})", triggerId);
        (PanelCid, ElementCid, TriggerId) = (null, null, triggerId);
        SetSquare(level, minRect, maxRect);
    }

    /// <summary>A circle, active at once. It still needs a <see cref="TriggerId"/>.</summary>
    public void SetRadiusArea(string id, int level, Vector2 centerPos, float radius)
    {
        (areaType, ElementCid, Level, Center) = (EAeraType.Circle, id, level, centerPos);
        this.radius = radius;
        IsActive = true;
    }

    public void SetFullScreenAera(string id, int level) =>
        (areaType, ElementCid, TriggerId, Level) = (EAeraType.FullScreen, id, id, level);

    public void SetRect(Vector2 minRect, Vector2 maxRect) => (RectMin, RectMax) = (minRect, maxRect);

    /// <summary>Moves its centre there.</summary>
    public void Set2DPos(Vector2 pos)
    {
        if (areaType == EAeraType.FullScreen) return;
        if (areaType == EAeraType.Square)
        {
            var half = (RectMax - RectMin) / 2;
            SetRect(pos - half, pos + half);
        }
        Center = pos;
    }

    public void SetActive(bool result) => IsActive = result;

    public void SetDelegate(
        BaseDelegate<string, Vector2>? down, BaseDelegate<string, Vector2>? move, BaseDelegate<string, Vector2>? release,
        BaseDelegate<string, Vector2>? outside = null, BaseDelegate<string, Vector2>? cancel = null) =>
        (OnPress, OnMove, OnRelease, OnOutSide, OnCancel) = (down, move, release, outside, cancel);

    public bool IsInAera(Vector2 pos)
    {
        if (!IsActive || checkClickInArea?.Invoke(pos) == false) return false;
        return areaType switch
        {
            EAeraType.Circle => Vector2.Distance(pos, Center) <= radius,
            EAeraType.Square => pos.X >= RectMin.X && pos.X <= RectMax.X && pos.Y >= RectMin.Y && pos.Y <= RectMax.Y,
            _ => true,
        };
    }

    /// <summary>Answers whether the press has found its aim here.</summary>
    public bool DoPress(int touchId, Vector2 touchPos)
    {
        (TouchId, TouchPos) = (touchId, touchPos);
        if (OnPress == null) return OnOutSide != null;
        OnPress(CallbackId, touchPos);
        return true;
    }

    /// <summary>Answers whether it goes on following the finger. One that listens to moves does so anywhere.</summary>
    public bool DoMove(int touchId, Vector2 touchPos)
    {
        if (touchId != TouchId) return false;
        TouchPos = touchPos;
        if (OnMove == null && !IsInAera(touchPos))
        {
            DoCancel(touchId, touchPos);
            return false;
        }
        OnMove?.Invoke(CallbackId, touchPos);
        return true;
    }

    /// <param name="checkArea">A finger that has left the area cancels the touch.</param>
    public bool DoRelease(int touchId, Vector2 touchPos, bool checkArea)
    {
        if (!IsActive || touchId != TouchId) return false;
        TouchPos = touchPos;
        if (checkArea && !IsInAera(touchPos))
        {
            DoCancel(touchId, touchPos);
            return false;
        }
        if (OnRelease == null) return false;
        OnRelease(CallbackId, touchPos);
        GuideRelease?.Invoke(TriggerId);
        NotificationManager.Instance.PostCommand(NoticeCommand.UI_TRIGGER_POINT_UP);
        return true;
    }

    public bool DoCancel(int touchId, Vector2 touchPos)
    {
        (TouchId, TouchPos) = (touchId, touchPos);
        OnCancel?.Invoke(CallbackId, touchPos);
        return OnCancel != null;
    }

    void SetSquare(int level, Vector2 minRect, Vector2 maxRect)
    {
        (areaType, Level) = (EAeraType.Square, level);
        SetRect(minRect, maxRect);
        Center = (minRect + maxRect) / 2;
    }

    sealed class ReleaseHook
    {
        public BaseDelegate<string>? Call;
    }
}
