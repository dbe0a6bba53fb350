using System.Runtime.CompilerServices;
using CusProtobuf;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Net;
using Vorn.Script;

namespace Vorn.UI;

/// <summary>
/// Runs the tutorial. Task events and taps only request checks; the late update then begins and ends steps, and decides which
/// step gets the one pointer.
/// </summary>
public sealed class GuideLogicManager
{
    /// <summary>The <see cref="ShowingGuideId"/> of the pointer that leads back to the main screen.</summary>
    public const uint GUIDE_BACK_ID = 0;

    public const int CHECK_TRIGGER_ARRAY_LENGTH = 6;
    public const string MAIN_ICON_PANEL = MainIconManager.MAIN_ICON_PANEL;

    readonly GuidePointer pointer = new();
    readonly GuideShowInfo guideBackInfo = GuideShowInfo.CreateGuideBackInfo();
    readonly List<GuideDelayShow> delayCountDownTimeList = [];
    readonly MessageHandlers handlers;
    readonly BusHandlers busHandlers;
    List<GuideECont>? econtList;
    GuideSteps? steps;
    // Set by the server's list of completed steps. The first group then waits for the scripts' task list.
    bool isInited, haveCheckNewGroup;
    bool updateCheckInProgressShow, updateCheckInProgressHide;

    public GuideLogicManager()
    {
        handlers = new MessageHandlers(
            (EProtocol.GuideInitRsp, OnReceiveGuideInitRsp), (EProtocol.GuideCompleteRsp, OnReceiveGuideCompleteRsp));
        busHandlers = new BusHandlers
        {
            Messages = [(ENotificationInfo.UIPanelShow, OnNotificationBack), (ENotificationInfo.UIPanelHide, OnNotificationBack)],
            Commands =
            [
                (NoticeCommand.ACCEPT_TASK, OnCommandBack),
                (NoticeCommand.UPDATE_TASK, OnCommandBack),
                (NoticeCommand.FINISH_TASK, OnCommandBack),
                (NoticeCommand.TASK_ITEM_UPDATE, OnCommandBack),
                (NoticeCommand.LeaveOutDoor, OnCommandBack),
            ],
        };
    }

    public enum GuideType
    {
        Main = 1,
    }

    [ForScripts]
    public static GuideLogicManager Instance => Shared.Of<GuideLogicManager>();

    /// <summary>The step whose pointer is shown, if any.</summary>
    [ForScripts]
    public uint? ShowingGuideId { get; private set; }

    /// <inheritdoc cref="GuidePointer.Order"/>
    public int? ShowingOrder => pointer.Order;

    static NotificationManager Bus => NotificationManager.Instance;

    /// <summary>True only without a table. A finished tutorial keeps its manager, which the account's next role needs.</summary>
    bool IsAllFinish => steps == null;

    public void Init()
    {
        UITriggerAera.GuideRelease = OnTriggerRelease;
        handlers.Register();
        busHandlers.Register();
    }

    public void InitInfo(List<GuideECont>? econtList)
    {
        if (econtList is not { Count: > 0 }) return;
        this.econtList = econtList;
        steps = new GuideSteps(econtList);
        delayCountDownTimeList.Clear();
    }

    public void Update() { }

    [MethodImpl(CodePatch.Replaceable)]
    public void LateUpdate()
    {
        if (!isInited) return;
        CheckGroupGuides();
        if (updateCheckInProgressHide || updateCheckInProgressShow) CheckInProgressGuides(!updateCheckInProgressHide);
        pointer.Update();
        for (var i = delayCountDownTimeList.Count - 1; i >= 0; i--)
        {
            delayCountDownTimeList[i].Update(App.Current.Clock.UnscaledDelta);
        }
    }

    /// <param name="isResetRole">Builds the steps again, for the next role.</param>
    public void Reset(bool isResetRole)
    {
        ClearGuide();
        pointer.DestroyTextBox();
        updateCheckInProgressShow = updateCheckInProgressHide = isInited = haveCheckNewGroup = false;
        steps = null;
        if (isResetRole) InitInfo(econtList);
    }

    public void Destroy()
    {
        UITriggerAera.GuideRelease = null;
        handlers.Remove();
        busHandlers.Remove();
        Reset(isResetRole: false);
        Shared.Forget<GuideLogicManager>();
    }

    /// <summary>Called for a map's guide nodes, which have no effect.</summary>
    public void StartNode(int id) { }

    /// <summary>Reports the steps again that the server has not confirmed.</summary>
    public void CompleteGuideReConnect()
    {
        if (isInited) steps?.ResendReports();
    }

    [MethodImpl(CodePatch.Replaceable)]
    public void OnReceiveGuideInitRsp(int protoID, byte[] content)
    {
        foreach (var id in ProtobufTool.PDeserialize<GuideInitRsp>(content).guideComplete) steps?.Skip((uint)id);
        isInited = true;
        haveCheckNewGroup = false;
        if (IsAllFinish) Finish();
        else Bus.PostCommand(NoticeCommand.GUIDE_RECEIVED_INIT_RSP);
    }

    [MethodImpl(CodePatch.Replaceable)]
    public void OnReceiveGuideCompleteRsp(int protoID, byte[] content)
    {
        var response = ProtobufTool.PDeserialize<GuideCompleteRsp>(content);
        if (response.errCode != 0)
        {
            CustomDebug.LogErrorFormat("新手引导进度保存失败(id:{0} errCode:{1})", response.guideId, response.errCode);
            return;
        }
        if (IsAllFinish) Finish();
        else OnStepConfirmed(steps!, (uint)response.guideId);
    }

    public void OnCommandBack(string command)
    {
        if (!isInited) return;
        switch (command)
        {
            case NoticeCommand.ACCEPT_TASK:
                steps?.RequestCheck(GuideTriggerType.AcceptTask, GuideTriggerType.ReleaseTriggerOrAcceptTask);
                break;
            case NoticeCommand.UPDATE_TASK:
                steps?.RequestCheck(GuideTriggerType.ReachTask, GuideTriggerType.ReleaseTriggerOrFinishTask);
                break;
            case NoticeCommand.FINISH_TASK:
                steps?.RequestCheck(GuideTriggerType.FinishTask, GuideTriggerType.ReleaseTriggerOrFinishTask);
                break;
            case NoticeCommand.LeaveOutDoor:
                // The shown step may be limited to the kind of map that the player leaves.
                updateCheckInProgressHide = true;
                break;
            case NoticeCommand.TASK_ITEM_UPDATE when !haveCheckNewGroup:
                haveCheckNewGroup = true;
                CheckNewGroup();
                break;
        }
    }

    public void OnNotificationBack(int notice, object? obj)
    {
        if (!isInited) return;
        updateCheckInProgressShow |= notice == (int)ENotificationInfo.UIPanelShow;
        updateCheckInProgressHide |= notice == (int)ENotificationInfo.UIPanelHide;
    }

    /// <summary>Called for each tap. Scripts also call it when a key has done what a tap on the element would do.</summary>
    /// <param name="triggerId">"panel|element".</param>
    [ForScripts]
    public void OnTriggerRelease(string triggerId) => steps?.RecordRelease(triggerId);

    public void OnMainIconShowOrHide(bool show)
    {
        updateCheckInProgressShow |= show;
        updateCheckInProgressHide |= !show;
    }

    /// <summary>Also true for an id that never was a step.</summary>
    public bool CheckGuideFinish(uint id) => isInited && steps?.Find(id) == null;

    /// <summary>Whether the element was tapped since the last check.</summary>
    public bool CheckReleasingTrigger(string? triggerId) =>
        !string.IsNullOrEmpty(triggerId) && steps?.WasReleased(triggerId) == true;

    public bool CheckCurrentDupType(uint dupType) => LevelManager.Instance.DupConfig?.dupType == dupType;

    /// <inheritdoc cref="GuidePointer.Show"/>
    public bool ShowGuide(GuideShowInfo? showInfo) => pointer.Show(showInfo);

    public void ClearGuide()
    {
        pointer.Clear();
        ShowingGuideId = null;
    }

    /// <param name="delayTime">Seconds of unscaled time. A step keeps the delay of its first request.</param>
    public void SetDelayShowGuide(uint guideId, float delayTime, GuideShowInfo showInfo)
    {
        var delay = delayCountDownTimeList.FindLast(entry => entry.GuideId == guideId);
        if (delay == null) delayCountDownTimeList.Add(delay = new GuideDelayShow(guideId, delayTime, showInfo, OnDelayEnded));
        delay.Start();
    }

    public void DelayShowGuide(uint guideId, GuideShowInfo guideShowInfo)
    {
        if (ShowGuide(guideShowInfo)) ShowingGuideId = guideId;
    }

    /// <summary>During the delay the step may have ended, its panel may have closed, or another pointer appeared.</summary>
    void OnDelayEnded(uint guideId, GuideShowInfo showInfo)
    {
        var isStillDue = guideId == GUIDE_BACK_ID
            ? ShowingGuideId == null && steps?.InProgress.Count > 0
            : steps?.Find(guideId) is { Status: GuideStatus.WaitEnd } step && MayTakeOver(step) && step.CheckShow();
        if (isStillDue) DelayShowGuide(guideId, showInfo);
    }

    void OnStepConfirmed(GuideSteps steps, uint id)
    {
        var wereAllDone = steps.AreAllDone;
        steps.Confirm(id);
        delayCountDownTimeList.RemoveAll(entry => entry.GuideId == id);
        if (ShowingGuideId == id)
        {
            ClearGuide();
            CheckInProgressGuides(checkShow: true);
        }
        CheckNewGroup();
        if (steps.AreAllDone && !wereAllDone) Bus.PostCommand(NoticeCommand.GUIDE_COMPLETE);
    }

    void Finish()
    {
        Destroy();
        Bus.PostCommand(NoticeCommand.GUIDE_COMPLETE);
    }

    void CheckNewGroup()
    {
        if (steps?.TryStartNextGroup() == true) CheckGroupGuides();
    }

    void CheckGroupGuides()
    {
        var (hasBegun, hasEnded) = steps?.CheckGroupGuides() ?? default;
        updateCheckInProgressShow |= hasBegun;
        updateCheckInProgressHide |= hasEnded;
    }

    void CheckInProgressGuides(bool checkShow)
    {
        if (steps is not { InProgress.Count: > 0 })
        {
            if (ShowingGuideId != null) ClearGuide();
            updateCheckInProgressShow = updateCheckInProgressHide = false;
        }
        else if (checkShow || HideStalePointer(steps))
        {
            ShowNextPointer(steps.InProgress);
        }
    }

    /// <summary>Returns true if a step's pointer was removed, so that another may take its place.</summary>
    bool HideStalePointer(GuideSteps steps)
    {
        updateCheckInProgressHide = false;
        if (ShowingGuideId is not { } id) return false;
        var isStale = id == GUIDE_BACK_ID
            ? guideBackInfo.Element == null
            : steps.Find(id) is { } step && (step.CheckHide() || !step.CheckShowTrigger(step.showTrigger));
        if (isStale) ClearGuide();
        return isStale && id != GUIDE_BACK_ID;
    }

    void ShowNextPointer(IReadOnlyList<GuideInfo> inProgress)
    {
        updateCheckInProgressShow = false;
        var (needsBackPointer, backDelay) = (true, 0f);
        for (var i = 0; i < inProgress.Count; i++)
        {
            var step = inProgress[i];
            if (!MayTakeOver(step)) continue;
            var isVisible = step.CheckShow();
            if (isVisible && step.delayShowTime > 0) SetDelayShowGuide(step.id, step.delayShowTime, step.GuideShow);
            else if (isVisible) DelayShowGuide(step.id, step.GuideShow);
            needsBackPointer &= !isVisible && !step.notShowReturnUI;
            backDelay = step.delayShowReturnUITime;
        }
        if (!needsBackPointer || ShowingGuideId != null) return;
        if (backDelay > 0) SetDelayShowGuide(GUIDE_BACK_ID, backDelay, guideBackInfo);
        else DelayShowGuide(GUIDE_BACK_ID, guideBackInfo);
    }

    bool MayTakeOver(GuideInfo step) => ShowingGuideId is not { } shown || step.id > shown;
}
