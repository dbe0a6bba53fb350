using System.Numerics;
using Vorn.Core;

namespace Vorn.UI;

/// <summary>An extra hit test that runs before the area's shape test.</summary>
public delegate bool CheckClickInArea(Vector2 pos);

public enum EAeraType // sic
{
    Circle,
    Square,
    FullScreen,
}

/// <summary>
/// A screen region that receives touches at a given level and tracks the last finger that pressed it. Callbacks receive the
/// element id (or the trigger id, if there is no element) and the touch position.
/// </summary>
public sealed class UITriggerAera // sic
{
    EAeraType areaType;
    float radius;

    /// <summary>Called with the trigger id of every released area. Set by the tutorial while it runs.</summary>
    public static BaseDelegate<string>? GuideRelease
    {
        get => Shared.Of<ReleaseHook>().Call;
        set => Shared.Of<ReleaseHook>().Call = value;
    }

    /// <summary>An inactive area gets no presses or releases.</summary>
    public bool IsActive { get; set; }

    /// <summary>Id of the last finger that pressed the area.</summary>
    public int TouchId { get; set; }

    public int Level { get; set; }

    /// <summary>The area's key in <see cref="UISelection"/>.</summary>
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

    /// <summary>Called for a press outside all areas that have this callback.</summary>
    public BaseDelegate<string, Vector2>? OnOutSide { get; set; }

    public BaseDelegate<string, Vector2>? OnCancel { get; set; }

    /// <summary>Called with the number of notches when the mouse wheel turns over the area.</summary>
    internal Action<float>? OnWheel { get; set; }

    /// <summary>The area covers the scene, so it leaves a pinch and the mouse wheel to the camera.</summary>
    internal bool YieldsToPinch { get; init; }

    string CallbackId => string.IsNullOrEmpty(ElementCid) ? TriggerId : ElementCid;

    /// <summary>Makes this a rectangular area for a panel element.</summary>
    public void SetSquareArea(string pnlCid, string? elemCid, int level, Vector2 minRect, Vector2 maxRect)
    {
        if (elemCid == null) CustomDebug.LogErrorFormat("[触发]尝试为不存在的组件id注册触发!(PnlCid:{0},ElemCid:{1})", pnlCid, "");
        PanelCid = pnlCid;
        ElementCid = elemCid;
        TriggerId = $"{pnlCid}|{elemCid}";
        SetSquare(level, minRect, maxRect);
    }

    /// <summary>Makes this a rectangular area with its own trigger id.</summary>
    public void SetSquareArea(string triggerId, int level, Vector2 minRect, Vector2 maxRect)
    {
        if (string.IsNullOrEmpty(triggerId)) CustomDebug.LogErrorFormat("[触发]尝试为不存在的id注册触发!(TriggerId:{0})", triggerId);
        PanelCid = null;
        ElementCid = null;
        TriggerId = triggerId;
        SetSquare(level, minRect, maxRect);
    }

    /// <summary>Makes this a circular area and activates it. The caller must still set <see cref="TriggerId"/>.</summary>
    public void SetRadiusArea(string id, int level, Vector2 centerPos, float radius)
    {
        areaType = EAeraType.Circle;
        ElementCid = id;
        Level = level;
        Center = centerPos;
        this.radius = radius;
        IsActive = true;
    }

    public void SetFullScreenAera(string id, int level)
    {
        areaType = EAeraType.FullScreen;
        ElementCid = id;
        TriggerId = id;
        Level = level;
    }

    public void SetRect(Vector2 minRect, Vector2 maxRect)
    {
        RectMin = minRect;
        RectMax = maxRect;
    }

    /// <summary>Centres the area on the position.</summary>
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
        BaseDelegate<string, Vector2>? outside = null, BaseDelegate<string, Vector2>? cancel = null)
    {
        OnPress = down;
        OnMove = move;
        OnRelease = release;
        OnOutSide = outside;
        OnCancel = cancel;
    }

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

    /// <summary>Returns true if the area consumed the press.</summary>
    public bool DoPress(int touchId, Vector2 touchPos)
    {
        TouchId = touchId;
        TouchPos = touchPos;
        if (OnPress == null) return OnOutSide != null;
        OnPress(CallbackId, touchPos);
        return true;
    }

    /// <summary>Returns true to keep tracking the finger. An area with OnMove also tracks it outside its bounds.</summary>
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

    /// <param name="checkArea">If true, a release outside the area cancels the touch.</param>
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
        TouchId = touchId;
        TouchPos = touchPos;
        OnCancel?.Invoke(CallbackId, touchPos);
        return OnCancel != null;
    }

    void SetSquare(int level, Vector2 minRect, Vector2 maxRect)
    {
        areaType = EAeraType.Square;
        Level = level;
        SetRect(minRect, maxRect);
        Center = (minRect + maxRect) / 2;
    }

    sealed class ReleaseHook
    {
        public BaseDelegate<string>? Call;
    }
}
