using System.Runtime.CompilerServices;
using CusProtobuf;
using Vorn.Core;
using Vorn.Net;
using Vorn.Script;

namespace Vorn.UI;

/// <summary>
/// The framework's copy of the player's tasks. The scripts own the rules and fill it; the tutorial, the NPCs' marks and the
/// maps query it. It also creates and destroys the NPCs that exist only during a task.
/// </summary>
public sealed class TaskManager
{
    readonly TaskItemContainer taskItemContainer = new();
    readonly MessageHandlers handlers;
    int[] finishTasks = [];

    public TaskManager()
    {
        handlers = new MessageHandlers((EProtocol.TaskInitRsp, OnTaskInitRsp));
        new BusHandlers { Commands = [(NoticeCommand.TASK_ITEM_UPDATE, OnUpdateTaskItem)] }.Register();
    }

    [ForScripts]
    public static TaskManager Instance => Shared.Of<TaskManager>();

    /// <summary>The version of the task list. The lists by state show changes only after it has increased.</summary>
    public uint TaskUpdateSign { get; private set; }

    /// <summary>The ids of the tasks that were open when the server last sent its start list.</summary>
    public List<int> unFinishTasks { get; } = [];

    public void Init() => handlers.Register();

    [MethodImpl(CodePatch.Replaceable)]
    public void OnTaskInitRsp(int id, byte[] body)
    {
        var start = ProtobufTool.PDeserialize<TaskInitRsp>(body);
        unFinishTasks.Clear();
        start.doingList.ForEach(CreateTaskVO);
        finishTasks = [.. start.finishList];
    }

    [ForScripts]
    public void ResetList(TaskItem?[]? taskItemArray)
    {
        TaskUpdateSign++;
        taskItemContainer.Clear();
        foreach (var item in taskItemArray ?? []) UpdateItem(item);
        NotificationManager.Instance.PostCommand(NoticeCommand.TASK_ITEM_UPDATE);
    }

    /// <summary>Adds the task. A tracked task with the same id is kept instead.</summary>
    [ForScripts]
    public void UpdateItem(TaskItem? ti)
    {
        if (ti != null) taskItemContainer.TryAdd(ti);
    }

    [ForScripts]
    public void RemoveItem(TaskItem? ti)
    {
        if (ti != null) taskItemContainer.Remove(ti.taskID);
    }

    [ForScripts]
    public void SetFinishList(int[]? tasks) => finishTasks = tasks ?? [];

    public TaskItem? GetTaskItem(uint taskId) => taskItemContainer.Find(taskId);

    /// <summary>All lists by state are shared: don't change them.</summary>
    public List<TaskItem> GetAcceptableTask() => taskItemContainer.Acceptable(TaskUpdateSign);

    /// <summary>Includes the tasks that are ready to hand in.</summary>
    public List<TaskItem> GetInProgressTask() => taskItemContainer.InProgress(TaskUpdateSign);

    /// <summary>The tasks that are ready to hand in; <see cref="FinishList"/> has the tasks that were handed in.</summary>
    public List<TaskItem> GetFinishedTask() => taskItemContainer.Finished(TaskUpdateSign);

    public bool IsTaskInProgress(uint id) => GetInprogressTaskByID(id) != null;

    public TaskItem? GetInprogressTaskByID(uint id) => TaskItemContainer.Find(GetInProgressTask(), id);

    /// <summary>Whether the task is ready to hand in, or was handed in.</summary>
    public bool IsTaskReach(uint id) => TaskItemContainer.Find(GetFinishedTask(), id) != null || CheckFinishTaskByID((int)id);

    public bool CheckFinishTaskByID(int taskID) => Array.IndexOf(finishTasks, taskID) >= 0;

    public int[] FinishList() => finishTasks;

    public bool IsNPCGotAcceptableTask(int npcID) => HasNpc(GetAcceptableTask(), npcID);

    public bool IsNPCGotProcessingTask(int npcID) => HasNpc(GetInProgressTask(), npcID);

    public bool IsNPCGotFinishedTask(int npcID) => HasNpc(GetFinishedTask(), npcID);

    /// <summary>Whether an NPC type may exist now: it is bound to no task, or its task is tracked and lists it.</summary>
    public bool IsTaskPass(uint npcTypeID)
    {
        var taskId = NPCTable.GetNpcEContUIntByID((int)npcTypeID, "task");
        return taskId == 0 || GetTaskItem(taskId)?.intArrayData.AsSpan().Contains((int)npcTypeID) == true;
    }

    public void OnUpdateTaskItem(string name)
    {
        var npcs = ActorManager.Instance.GetActorsByType(EActorType.Npc);
        for (var i = npcs.Count - 1; i >= 0; i--)
        {
            if (!IsTaskPass((uint)npcs[i].TypeID)) ActorManager.Instance.DestroyActor(npcs[i]);
        }
        DupDataManager.Instance.GetNPCDealer()?.CreateAllowedNPCs();
    }

    static bool HasNpc(List<TaskItem> tasks, int npcID)
    {
        foreach (var task in tasks)
        {
            if (task.npcID == npcID) return true;
        }
        return false;
    }

    void CreateTaskVO(PDoingTask task) => unFinishTasks.Add(task.taskId);
}
