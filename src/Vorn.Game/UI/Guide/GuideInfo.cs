using System.Globalization;
using CusProtobuf;
using Vorn.Core;
using Vorn.Net;

namespace Vorn.UI;

public enum GuideStatus
{
    WaitBegin,

    /// <summary>Unused: a step that has begun is in <see cref="WaitEnd"/>.</summary>
    InProgress,
    WaitEnd,
    WaitDestory, // sic
}

/// <summary>One step of the tutorial: its conditions and its state.</summary>
public sealed class GuideInfo
{
    public readonly uint id, audio;

    /// <summary>The steps of a group run together.</summary>
    public readonly uint groupId;

    /// <summary>The step that must be finished first; 0 for none.</summary>
    public readonly uint preGuideId;

    public readonly GuideTrigger beginTrigger, endTrigger;
    public readonly GuideShowTrigger showTrigger;

    /// <summary>The id that a tap on the step's element reports.</summary>
    public readonly string triggerId;

    /// <summary>Seconds until the back pointer shows while the step's element is not visible.</summary>
    public readonly float delayShowReturnUITime;

    /// <summary>Seconds from the element becoming visible until the pointer shows.</summary>
    public readonly float delayShowTime;

    public GuideInfo(GuideECont econt)
    {
        id = econt.id;
        groupId = econt.id / 100 % 1000;
        preGuideId = econt.needGuide;
        audio = econt.audio;
        beginTrigger = new GuideTrigger(econt.triggerCond);
        endTrigger = new GuideTrigger(econt.finishCond);
        showTrigger = new GuideShowTrigger(econt.uiShowCond);
        GuideShow = new GuideShowInfo(econt.uiNameId, econt.pointerTypeId, econt.word, econt.pointerDirection);
        triggerId = $"{GuideShow.uiPnlId}|{GuideShow.uiElemId}";
        delayShowReturnUITime = econt.notShowReturn;
        delayShowTime = econt.delayShow;
    }

    public GuideStatus Status { get; private set; }

    public GuideShowInfo GuideShow { get; }

    /// <summary>The step never shows the back pointer.</summary>
    public bool notShowReturnUI => delayShowReturnUITime < 0;

    static GuideLogicManager Tutorial => GuideLogicManager.Instance;

    public bool TryBegin(GuideTriggerType checkType)
    {
        if (Status != GuideStatus.WaitBegin || (preGuideId != 0 && !Tutorial.CheckGuideFinish(preGuideId))) return false;
        if (!CheckTrigger(beginTrigger, checkType)) return false;
        Status = GuideStatus.WaitEnd;
        return true;
    }

    /// <summary>Reports the step to the server if it ends.</summary>
    public bool TryEnd(GuideTriggerType checkType)
    {
        if (Status != GuideStatus.WaitEnd || !CheckTrigger(endTrigger, checkType)) return false;
        Status = GuideStatus.WaitDestory;
        ReqCompleted();
        return true;
    }

    /// <summary>A condition holds only in a check of its own kind.</summary>
    public bool CheckTrigger(GuideTrigger? trigger, GuideTriggerType checkType)
    {
        if (trigger?.type != checkType) return false;
        if (checkType == GuideTriggerType.ReleaseTrigger) return Tutorial.CheckReleasingTrigger(triggerId);
        var isSigned = checkType is GuideTriggerType.FinishTask or GuideTriggerType.ReleaseTriggerOrFinishTask;
        if (trigger.TaskId is not { } task || (task < 0 && !isSigned))
        {
            // The condition counts as met, so that a broken row doesn't stall the tutorial.
            CustomDebug.LogErrorFormat("[引导]未知任务(id:{0})", 0);
            return true;
        }
        var (tasks, wasTapped) = (TaskManager.Instance, Tutorial.CheckReleasingTrigger(triggerId));
        return checkType switch
        {
            GuideTriggerType.AcceptTask => tasks.IsTaskInProgress((uint)task),
            GuideTriggerType.ReachTask => tasks.IsTaskReach((uint)task),
            GuideTriggerType.FinishTask => tasks.CheckFinishTaskByID(task),
            GuideTriggerType.ReleaseTriggerOrFinishTask => wasTapped || tasks.IsTaskReach((uint)task),
            GuideTriggerType.ReleaseTriggerOrAcceptTask => wasTapped || tasks.IsTaskInProgress((uint)task),
            _ => true,
        };
    }

    public bool CheckShowTrigger(GuideShowTrigger? trigger) => trigger?.showLimitType != GuideShowLimitType.DupType
        || (uint.TryParse(trigger.param, CultureInfo.InvariantCulture, out var type) && Tutorial.CheckCurrentDupType(type));

    /// <summary>Whether the pointer may show now. It replaces another step's only from a higher panel.</summary>
    /// <param name="pnlCid">If given, the result is only whether this is the step's panel.</param>
    public bool CheckShow(string? pnlCid = null)
    {
        if (!string.IsNullOrEmpty(pnlCid)) return pnlCid == GuideShow.uiPnlId;
        if (!CheckShowTrigger(showTrigger) || CheckHide()) return false;
        var isCovered = Tutorial.ShowingGuideId > GuideLogicManager.GUIDE_BACK_ID
            && GuideShow.Panel!.PanelOrder < Tutorial.ShowingOrder;
        return !isCovered;
    }

    /// <summary>Whether the step's element is out of sight.</summary>
    /// <inheritdoc cref="CheckShow"/>
    public bool CheckHide(string? pnlCid = null) => string.IsNullOrEmpty(pnlCid)
        ? GuideShow.Panel?.IsPanelShowing != true || GuideShow.Element?.IsActuallyShowing != true
        : pnlCid == GuideShow.uiPnlId;

    public void ReqCompleted() =>
        NetworkManager.Instance.Send(EProtocol.GuideCompleteReq, new GuideCompleteReq { guideId = (int)id });
}
