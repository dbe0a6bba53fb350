/*
 * Stores tasks in one list, unique by taskID, and derives lists from it by filtering on a range of
 * taskState. The caller passes a version with each query, and a StateList filters again only when
 * that number differs from its last one. Added, removed or changed tasks therefore reach the
 * derived lists only with a new version, while Find by id sees them at once.
 */
namespace Vorn.UI;

/// <summary>The tracked tasks in insertion order, and lists of them by state. Each list is built once per version.</summary>
public sealed class TaskItemContainer
{
    readonly List<TaskItem> taskItemList = [];
    readonly StateList acceptableTaskList = new(TaskItem.Acceptable, TaskItem.Acceptable);
    /// <summary>
    /// Covers states 2 to 3, so a task in state 3 is in this list and in the finished one.
    /// </summary>
    readonly StateList inProgressTaskList = new(TaskItem.InProgress, TaskItem.Reached);
    readonly StateList finishedTaskList = new(TaskItem.Reached, TaskItem.Reached);

    internal static TaskItem? Find(List<TaskItem> tasks, uint id)
    {
        foreach (var task in tasks)
        {
            // C# compares int with uint as long, so a negative taskID matches no id.
            if (task.taskID == id) return task;
        }
        return null;
    }

    internal TaskItem? Find(uint id) => Find(taskItemList, id);

    internal void TryAdd(TaskItem item)
    {
        if (!taskItemList.Exists(other => other.taskID == item.taskID)) taskItemList.Add(item);
    }

    internal void Remove(int id) => taskItemList.RemoveAll(item => item.taskID == id);

    internal void Clear() => taskItemList.Clear();

    internal List<TaskItem> Acceptable(uint version) => acceptableTaskList.Get(taskItemList, version);

    internal List<TaskItem> InProgress(uint version) => inProgressTaskList.Get(taskItemList, version);

    internal List<TaskItem> Finished(uint version) => finishedTaskList.Get(taskItemList, version);

    sealed class StateList(int firstState, int lastState)
    {
        readonly List<TaskItem> items = [];

        // Starts at 0, so the list stays empty until the first version.
        uint builtVersion;

        public List<TaskItem> Get(List<TaskItem> all, uint version)
        {
            if (version == builtVersion) return items;
            builtVersion = version;
            // Refills the same list object, so a result that a caller kept changes too, and a loop
            // still running over it would throw.
            items.Clear();
            foreach (var task in all)
            {
                if (task.taskState >= firstState && task.taskState <= lastState) items.Add(task);
            }
            return items;
        }
    }
}
