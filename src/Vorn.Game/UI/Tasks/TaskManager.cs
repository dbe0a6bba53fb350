using Vorn.Core;

namespace Vorn.UI;

/// <summary>Stand-in: no tasks exist, so no NPC waits for a task.</summary>
public sealed class TaskManager
{
    public static TaskManager Instance => Shared.Of<TaskManager>();

    public void Init() { }

    public bool IsTaskPass(int npcTypeID) => true;
}
