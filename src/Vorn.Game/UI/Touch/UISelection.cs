using System.Numerics;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>
/// Dispatches touches to touch areas. A press is offered level by level until an area consumes it, and never goes beyond the
/// frontmost canvas grade with an active area (see <see cref="UISelectionDepth"/>). Unconsumed touches can start a pinch zoom.
/// </summary>
public sealed class UISelection
{
    public const int MAX_DEPTH = 10;

    /// <summary>Zoom steps per screen width of pinch distance. Spreading the fingers zooms in.</summary>
    const float ZoomSpeed = -15;

    /// <summary>
    /// Seconds after a press for which a double click may be ignored. Without this limit, a player who keeps clicking would be
    /// ignored until the clicks stop, because each of them follows the one before.
    /// </summary>
    const float DoubleClickTime = 0.5f;

    readonly Dictionary<int, List<UITriggerAera>> orderTriggerAreaDict = [];
    readonly List<UITriggerAera> noAreas = [];
    readonly Dictionary<string, UITriggerAera> triggerAreaDict = [];
    readonly PressedAreas selectedAreaList = new();
    readonly List<UITriggerAera> cacheArea = [];
    readonly List<BaseDelegate<float>> zoomCallbackList = [];
    PinchTracker? pinch;

    /// <summary>The trigger ids of the areas that took the last press, and of all buttons that it could have hit.</summary>
    HashSet<string> idsAtLastPress = [];

    float lastPressTime;

    public void Init() => pinch = new PinchTracker();

    public void Destroy()
    {
        orderTriggerAreaDict.Clear();
        triggerAreaDict.Clear();
        selectedAreaList.RetainWhere(static (_, _) => false);
        zoomCallbackList.Clear();
        pinch = null;
    }

    /// <summary>If several areas share an id, lookups by id return the first.</summary>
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
        selectedAreaList.RetainWhere((area, _) => area != trigger);
    }

    public void RegistZoomCallback(BaseDelegate<float> zoomCallback) => zoomCallbackList.Add(zoomCallback);

    public void RemoveZoomCallback(BaseDelegate<float> zoomCallback) => zoomCallbackList.Remove(zoomCallback);

    /// <param name="isDoubleClick">
    /// The second press of a double click. It is ignored if the first one has opened or uncovered what it would hit.
    /// </param>
    public void OnPress(Vector2 touchPos, int fingerID, bool isDoubleClick = false)
    {
        var blockedLevel = FindBlockedLevel();
        var front = FindFrontAreas(touchPos, blockedLevel);
        if (isDoubleClick && IsNewSinceLastPress(front)) return;
        // Ids, because a panel that fills itself again also registers its areas again.
        idsAtLastPress = [.. front.Concat(FindButtons(blockedLevel)).Select(static area => area.TriggerId)];
        lastPressTime = App.Current.Clock.Time;
        var layer = Press(touchPos, fingerID, out var minCheckedGrade);
        var isConsumed = layer is not -1 and < UISelectionDepth.DEPTH_SCREEN_TO_SCENE_RAY;
        if (isConsumed && !selectedAreaList.YieldsToPinch(fingerID)) return;
        pinch?.Start(fingerID, touchPos);
        if (pinch is { HasTwoFingers: true }) selectedAreaList.RetainWhere(CancelForPinch);
        else if (!isConsumed) SendOutSide(touchPos, minCheckedGrade);
    }

    /// <summary>Called every frame, even if the finger has not moved.</summary>
    public void OnMove(Vector2 touchPos, int fingerID)
    {
        Zoom(pinch?.Move(fingerID, touchPos) ?? 0);
        if (IsFingerIDBelongToZoom(fingerID)) return;
        selectedAreaList.Move(fingerID, touchPos);
    }

    /// <summary>The scene's area gets the release only if the finger released no other area and did not zoom.</summary>
    public void OnRelease(Vector2 touchPos, int fingerID)
    {
        var hasZoomed = IsFingerIDBelongToZoom(fingerID);
        pinch?.Stop(fingerID);
        var released = hasZoomed;
        selectedAreaList.RetainWhere((area, finger) =>
        {
            if (finger != fingerID || IsScene(area)) return true;
            // Another finger may have pressed the area since.
            if (hasZoomed || area.TouchId != fingerID) return false;
            released = true;
            area.DoRelease(fingerID, touchPos, checkArea: true);
            return false;
        });
        selectedAreaList.RetainWhere((area, finger) =>
        {
            if (finger != fingerID) return true;
            if (!released) area.DoRelease(fingerID, touchPos, checkArea: false);
            return false;
        });
    }

    /// <summary>Sends a mouse wheel event to the areas that a press at this position would hit.</summary>
    /// <returns>False if the UI did not consume the event, so it belongs to the scene.</returns>
    public bool OnWheel(Vector2 mousePos, float notches)
    {
        var blockedLevel = FindBlockedLevel();
        var front = FindFrontAreas(mousePos, blockedLevel);
        foreach (var area in front) area.OnWheel?.Invoke(notches);
        return front.Count == 0 ? blockedLevel < UISelectionDepth.DEPTH_MAX : front.Exists(IsButton);
    }

    /// <summary>Returns the grade of the frontmost active area, ignoring the tutorial's level; 166 if there is none.</summary>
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

    public bool IsFingerIDBelongToZoom(int fingerID) => pinch?.IsPinchFinger(fingerID) == true;

    static bool IsScene(UITriggerAera area) => area.Level == UISelectionDepth.DEPTH_SCREEN_TO_SCENE_RAY;

    /// <summary>False for the areas that cover the whole scene.</summary>
    static bool IsButton(UITriggerAera area) => !area.YieldsToPinch && !IsScene(area);

    /// <summary>Returns whether the area stays pressed.</summary>
    static bool CancelForPinch(UITriggerAera area, int finger)
    {
        if (area.YieldsToPinch && area.TouchId == finger) area.DoCancel(finger, area.TouchPos);
        return !area.YieldsToPinch;
    }

    List<UITriggerAera> AreasAt(int level) => orderTriggerAreaDict.GetValueOrDefault(level, noAreas);

    bool IsNewSinceLastPress(List<UITriggerAera> front)
    {
        // Without the last frame, because the player can't have reacted to it: a long one must not separate the two clicks.
        var elapsed = App.Current.Clock.Time - App.Current.Clock.Delta - lastPressTime;
        return elapsed <= DoubleClickTime && !front.Exists(area => idsAtLastPress.Contains(area.TriggerId));
    }

    /// <summary>Returns the first level that an open panel blocks, with all behind it; DEPTH_MAX if there is none.</summary>
    int FindBlockedLevel()
    {
        var activeGrade = MAX_DEPTH;
        for (var level = 0; level < UISelectionDepth.DEPTH_MAX; level++)
        {
            if (!AreasAt(level).Exists(static area => area.IsActive)) continue;
            var grade = UISelectionDepth.GetCanvasGrade(level);
            if (grade > activeGrade) return level;
            activeGrade = grade;
        }
        return UISelectionDepth.DEPTH_MAX;
    }

    /// <summary>Returns the areas that a press at this position hits first. They are all on one level.</summary>
    List<UITriggerAera> FindFrontAreas(Vector2 pos, int blockedLevel)
    {
        var front = AreasAt(UISelectionDepth.DEPTH_MAX).FindAll(area => area.IsInAera(pos));
        for (var level = 0; level < blockedLevel && front.Count == 0; level++)
        {
            front = AreasAt(level).FindAll(area => area.IsInAera(pos));
        }
        return front;
    }

    /// <summary>Returns the buttons that a press can reach, wherever they are.</summary>
    IEnumerable<UITriggerAera> FindButtons(int blockedLevel) =>
        Enumerable.Range(0, blockedLevel).SelectMany(AreasAt).Where(static area => area.IsActive && IsButton(area));

    /// <summary>Returns the level that consumed the press: 0 for the always-on-top level DEPTH_MAX, -1 for none.</summary>
    /// <param name="minCheckedGrade">The frontmost grade that has an active area.</param>
    int Press(Vector2 pos, int finger, out int minCheckedGrade)
    {
        minCheckedGrade = int.MaxValue;
        var top = AreasAt(UISelectionDepth.DEPTH_MAX).FindAll(area => area.IsInAera(pos));
        foreach (var area in top) selectedAreaList.Press(area, finger, pos);
        if (top.Count > 0) return 0;

        var activeGrade = MAX_DEPTH;
        for (var level = 0; level < UISelectionDepth.DEPTH_MAX; level++)
        {
            var areas = AreasAt(level);
            var grade = UISelectionDepth.GetCanvasGrade(level);
            var consumed = false;
            // Index loop, because callbacks may add or remove areas.
            for (var i = 0; i < areas.Count; i++)
            {
                var area = areas[i];
                if (area.IsActive && grade > activeGrade) return -1;
                if (area.IsActive) activeGrade = grade;
                minCheckedGrade = activeGrade;
                if (area.IsInAera(pos)) consumed |= selectedAreaList.Press(area, finger, pos);
            }
            if (consumed) return level;
        }
        return -1;
    }

    /// <summary>Calls OnOutSide on all areas up to this grade, unless the press hit an area that has that callback.</summary>
    void SendOutSide(Vector2 pos, int grade)
    {
        for (var level = 0; level < UISelectionDepth.DEPTH_MAX; level++)
        {
            if (UISelectionDepth.GetCanvasGrade(level) > grade) continue;
            cacheArea.AddRange(AreasAt(level).Where(static area => area.OnOutSide != null));
        }
        if (!cacheArea.Exists(area => area.IsInAera(pos)))
        {
            for (var i = 0; i < cacheArea.Count; i++)
            {
                var area = cacheArea[i];
                App.Current.Guard(() => area.OnOutSide?.Invoke(area.ElementCid ?? "", pos));
            }
        }
        cacheArea.Clear();
    }

    void Zoom(float pixels)
    {
        var step = pixels / App.Current.Screen.Width * ZoomSpeed;
        for (var i = 0; step != 0 && i < zoomCallbackList.Count; i++)
        {
            App.Current.Guard((Callback: zoomCallbackList[i], Step: step), static zoom => zoom.Callback(zoom.Step));
        }
    }
}
