using System.Numerics;
using Vorn.Script;

namespace Vorn.UI;

/// <summary>A task as the scripts report it to the <see cref="TaskManager"/>.</summary>
[ForScripts]
public sealed class TaskItem
{
    internal const int Acceptable = 1, InProgress = 2, Reached = 3;

    public int taskID;

    /// <summary>1 acceptable, 2 in progress, 3 ready to hand in.</summary>
    public int taskState;

    /// <summary>The NPC that shows the task's mark.</summary>
    public int npcID;

    /// <summary>Where the small and the big map show the task's mark, on the map <see cref="mapId"/>.</summary>
    public Vector3 taskPos;

    public int mapId;

    /// <summary>The task-bound NPC types that this task lets appear.</summary>
    public int[]? intArrayData = [];
}
