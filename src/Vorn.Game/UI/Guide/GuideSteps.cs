using CusProtobuf;
using Vorn.Core;

namespace Vorn.UI;

/// <summary>
/// The tutorial steps that the server has not confirmed yet. A main step passes through four lists: not started, waiting in the
/// current group, in progress, and reported. The next group starts when the last three are empty.
/// </summary>
sealed class GuideSteps
{
    readonly Dictionary<uint, GuideInfo> guideDict = [];
    readonly List<GuideInfo> leftMainGuides = [], sameGroupGuides = [], inProgressGuides = [], waitCompleteGuides = [];
    readonly HashSet<string> releasingTriggerList = [];
    readonly bool[] needCheckTriggerArray = new bool[GuideLogicManager.CHECK_TRIGGER_ARRAY_LENGTH];

    public GuideSteps(List<GuideECont> rows)
    {
        Array.Fill(needCheckTriggerArray, true);
        foreach (var row in rows)
        {
            var step = new GuideInfo(row);
            if (!guideDict.TryAdd(step.id, step)) CustomDebug.LogError($"The tutorial has two steps with the id {step.id}.");
            else if (row.guideType == (uint)GuideLogicManager.GuideType.Main) leftMainGuides.Add(step);
        }
    }

    /// <summary>In the order in which the steps began.</summary>
    public IReadOnlyList<GuideInfo> InProgress => inProgressGuides;

    /// <summary>True if no main step is left to run.</summary>
    public bool AreAllDone => IsBetweenGroups && leftMainGuides.Count == 0;

    bool IsBetweenGroups => sameGroupGuides.Count == 0 && inProgressGuides.Count == 0 && waitCompleteGuides.Count == 0;

    public GuideInfo? Find(uint id) => guideDict.GetValueOrDefault(id);

    public bool WasReleased(string triggerId) => releasingTriggerList.Contains(triggerId);

    /// <summary>Drops a step that the role completed in an earlier session.</summary>
    public void Skip(uint id)
    {
        if (guideDict.Remove(id, out var step)) leftMainGuides.Remove(step);
    }

    /// <summary>Drops a step whose report the server has stored.</summary>
    public void Confirm(uint id)
    {
        guideDict.Remove(id);
        waitCompleteGuides.RemoveAll(step => step.id == id);
    }

    public void ResendReports() => waitCompleteGuides.ForEach(static step => step.ReqCompleted());

    /// <summary>Makes the next check test the conditions of these kinds.</summary>
    public void RequestCheck(params ReadOnlySpan<GuideTriggerType> kinds)
    {
        foreach (var kind in kinds) needCheckTriggerArray[(int)kind] = true;
    }

    public void RecordRelease(string triggerId)
    {
        if (inProgressGuides.Count == 0) return;
        releasingTriggerList.Add(triggerId);
        RequestCheck(
            GuideTriggerType.ReleaseTrigger, GuideTriggerType.ReleaseTriggerOrFinishTask,
            GuideTriggerType.ReleaseTriggerOrAcceptTask);
    }

    /// <summary>Returns false if a group is still running or no step is left. Steps of finished tasks are skipped.</summary>
    public bool TryStartNextGroup()
    {
        if (!IsBetweenGroups || leftMainGuides.Count == 0) return false;
        leftMainGuides.RemoveRange(0, leftMainGuides.TakeWhile(IsForFinishedTask).Count());
        var group = leftMainGuides.FirstOrDefault()?.groupId;
        // Reversed, because the check walks the list from its end.
        sameGroupGuides.AddRange(leftMainGuides.Where(step => step.groupId == group).Reverse());
        leftMainGuides.RemoveAll(sameGroupGuides.Contains);
        Array.Fill(needCheckTriggerArray, true);
        return true;
    }

    /// <summary>Tests the requested kinds of condition, and returns whether any step began or ended.</summary>
    public (bool HasBegun, bool HasEnded) CheckGroupGuides()
    {
        var (hasBegun, hasEnded) = (false, false);
        for (var i = 0; i < needCheckTriggerArray.Length; i++)
        {
            if (!needCheckTriggerArray[i]) continue;
            needCheckTriggerArray[i] = false;
            hasBegun |= Advance(sameGroupGuides, inProgressGuides, (GuideTriggerType)i, static (s, kind) => s.TryBegin(kind));
            hasEnded |= Advance(inProgressGuides, waitCompleteGuides, (GuideTriggerType)i, static (s, kind) => s.TryEnd(kind));
        }
        releasingTriggerList.Clear();
        return (hasBegun, hasEnded);
    }

    static bool IsForFinishedTask(GuideInfo step) =>
        step.endTrigger.TaskId is { } task && TaskManager.Instance.CheckFinishTaskByID(task);

    static bool Advance(
        List<GuideInfo> from, List<GuideInfo> to, GuideTriggerType kind, Func<GuideInfo, GuideTriggerType, bool> tryAdvance)
    {
        var count = to.Count;
        for (var i = from.Count - 1; i >= 0; i--)
        {
            if (!tryAdvance(from[i], kind)) continue;
            to.Add(from[i]);
            from.RemoveAt(i);
        }
        return to.Count > count;
    }
}
