using System.Numerics;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>
/// Leads each finger to the touch areas that it means. A press goes from level to level until one takes it, and never past
/// the first grade of canvases that has an active area; what none takes is the scene's, where two fingers zoom.
/// </summary>
public sealed class UISelection
{
    public const int MAX_DEPTH = 10;

    /// <summary>Zoom steps for a screen's width; fingers that come apart zoom in.</summary>
    const float ZoomSpeed = -15;

    readonly Dictionary<int, List<UITriggerAera>> orderTriggerAreaDict = [];
    readonly List<UITriggerAera> none = [];
    readonly Dictionary<string, UITriggerAera> triggerAreaDict = [];
    readonly PressedAreas selectedAeraList = new();
    readonly List<UITriggerAera> cacheAera = [];
    readonly List<BaseDelegate<float>> zoomCallbackList = [];
    PinchTracker? pinch;

    public void Init() => pinch = new PinchTracker();

    public void Destroy()
    {
        orderTriggerAreaDict.Clear();
        triggerAreaDict.Clear();
        selectedAeraList.Sift(static (_, _) => false);
        zoomCallbackList.Clear();
        pinch = null;
    }

    /// <summary>Of several areas with one id, the first is found by it.</summary>
    public void RegistUITriggerAera(UITriggerAera area)
    {
        if (!orderTriggerAreaDict.TryGetValue(area.Level, out var level)) orderTriggerAreaDict[area.Level] = level = [];
        level.Add(area);
        triggerAreaDict.TryAdd(area.TriggerId, area);
    }

    public void RemoveUITriggerAera(string id) => RemoveUITriggerAera(GetTriggerArea(id));

    public void RemoveUITriggerAera(UITriggerAera? trigger)
    {
        if (trigger == null) return;
        orderTriggerAreaDict.GetValueOrDefault(trigger.Level)?.Remove(trigger);
        if (triggerAreaDict.GetValueOrDefault(trigger.TriggerId) == trigger) triggerAreaDict.Remove(trigger.TriggerId);
        selectedAeraList.Sift((area, _) => area != trigger);
    }

    public void RegistZoomCallback(BaseDelegate<float> zoomCallback) => zoomCallbackList.Add(zoomCallback);

    public void RemoveZoomCallback(BaseDelegate<float> zoomCallback) => zoomCallbackList.Remove(zoomCallback);

    public void OnPress(Vector2 touchPos, int fingerID)
    {
        var layer = Press(touchPos, fingerID, out var minCheckedGrade);
        if (layer is not -1 and < UISelectionDepth.DEPTH_SCREEN_TO_SCENE_RAY) return;
        pinch?.Start(fingerID, touchPos);
        if (pinch is not { HasTwo: true }) SendOutSide(touchPos, minCheckedGrade);
    }

    /// <summary>Called in each frame, also for a finger that is held still.</summary>
    public void OnMove(Vector2 touchPos, int fingerID)
    {
        Zoom(pinch?.Move(fingerID, touchPos) ?? 0);
        if (IsFingerIDBelongToZoom(fingerID)) return;
        selectedAeraList.Sift((area, finger) => finger != fingerID || area.DoMove(fingerID, touchPos));
    }

    /// <summary>The scene's own area hears of it only when the finger holds no other.</summary>
    public void OnRelease(Vector2 touchPos, int fingerID)
    {
        var hasZoomed = IsFingerIDBelongToZoom(fingerID);
        pinch?.Stop(fingerID);
        var released = hasZoomed;
        selectedAeraList.Sift((area, finger) =>
        {
            if (finger != fingerID || IsScene(area)) return true;
            // Another finger may have taken it over.
            if (hasZoomed || area.TouchId != fingerID) return false;
            released = true;
            area.DoRelease(fingerID, touchPos, checkArea: true);
            return false;
        });
        selectedAeraList.Sift((area, finger) =>
        {
            if (finger != fingerID) return true;
            if (!released) area.DoRelease(fingerID, touchPos, checkArea: false);
            return false;
        });
    }

    /// <summary>The wheel turned: those hear of it whom a press there would meet.</summary>
    /// <returns>False when that is the scene.</returns>
    public bool OnWheel(Vector2 mousePos, float notches)
    {
        var front = AreasAt(UISelectionDepth.DEPTH_MAX).FindAll(area => area.IsInAera(mousePos));
        var activeGrade = MAX_DEPTH;
        for (var level = 0; level < UISelectionDepth.DEPTH_SCREEN_TO_SCENE_RAY && front.Count == 0; level++)
        {
            var areas = AreasAt(level);
            var isActive = areas.Exists(static area => area.IsActive);
            var grade = UISelectionDepth.GetCanvasGrade(level);
            // What lies behind an open panel is out of reach, the scene too.
            if (isActive && grade > activeGrade) return true;
            if (isActive) activeGrade = grade;
            front = areas.FindAll(area => area.IsInAera(mousePos));
        }
        foreach (var area in front) area.OnWheel?.Invoke(notches);
        return front.Count > 0;
    }

    /// <summary>The grade of the foremost active area, the tutorial's aside; 166 without one.</summary>
    public int FindMaxLevel()
    {
        for (var level = 0; level < UISelectionDepth.DEPTH_MAX; level++)
        {
            if (level == Config.guideTriggerLevel) continue;
            if (AreasAt(level).Exists(static area => area.IsActive)) return UISelectionDepth.GetCanvasGrade(level);
        }
        return UISelectionDepth.DEPTH_MAX;
    }

    public UITriggerAera? GetTriggerArea(string? triggerId) =>
        string.IsNullOrEmpty(triggerId) ? null : triggerAreaDict.GetValueOrDefault(triggerId);

    public bool IsFingerIDBelongToZoom(int fingerID) => pinch?.Has(fingerID) == true;

    static bool IsScene(UITriggerAera area) => area.Level == UISelectionDepth.DEPTH_SCREEN_TO_SCENE_RAY;

    List<UITriggerAera> AreasAt(int level) => orderTriggerAreaDict.GetValueOrDefault(level, none);

    /// <summary>Answers the level that took the press: 0 for the topmost one, -1 for none.</summary>
    /// <param name="minCheckedGrade">The foremost grade that has an active area.</param>
    int Press(Vector2 pos, int finger, out int minCheckedGrade)
    {
        minCheckedGrade = int.MaxValue;
        var top = AreasAt(UISelectionDepth.DEPTH_MAX).FindAll(area => area.IsInAera(pos));
        foreach (var area in top) selectedAeraList.Press(area, finger, pos);
        if (top.Count > 0) return 0;

        var activeGrade = MAX_DEPTH;
        for (var level = 0; level < UISelectionDepth.DEPTH_MAX; level++)
        {
            var areas = AreasAt(level);
            var grade = UISelectionDepth.GetCanvasGrade(level);
            var taken = false;
            // Callbacks may register more, and remove some.
            for (var i = 0; i < areas.Count; i++)
            {
                var area = areas[i];
                if (area.IsActive && grade > activeGrade) return -1;
                if (area.IsActive) activeGrade = grade;
                minCheckedGrade = activeGrade;
                if (area.IsInAera(pos)) taken |= selectedAeraList.Press(area, finger, pos);
            }
            if (taken) return level;
        }
        return -1;
    }

    /// <summary>Tells those who wait for a press beside them, unless it hit one of them.</summary>
    void SendOutSide(Vector2 pos, int grade)
    {
        for (var level = 0; level < UISelectionDepth.DEPTH_MAX; level++)
        {
            if (UISelectionDepth.GetCanvasGrade(level) > grade) continue;
            cacheAera.AddRange(AreasAt(level).Where(static area => area.OnOutSide != null));
        }
        if (!cacheAera.Exists(area => area.IsInAera(pos)))
        {
            for (var i = 0; i < cacheAera.Count; i++)
            {
                var area = cacheAera[i];
                App.Current.Guard(() => area.OnOutSide?.Invoke(area.ElementCid ?? "", pos));
            }
        }
        cacheAera.Clear();
    }

    void Zoom(float pixels)
    {
        var step = pixels / App.Current.Screen.Width * ZoomSpeed;
        for (var i = 0; step != 0 && i < zoomCallbackList.Count; i++)
        {
            var callback = zoomCallbackList[i];
            App.Current.Guard(() => callback(step));
        }
    }
}
