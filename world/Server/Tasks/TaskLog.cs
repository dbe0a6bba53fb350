using CusProtobuf;

namespace Vorn.Server;

/// <summary>The values are those that clients use.</summary>
enum TaskState
{
    Offered = 1,
    InProgress,
    Reached,
}

/// <summary>A role's position in the chain of tasks: all tasks before <paramref name="Task"/> are finished.</summary>
sealed record TaskLog(int Task, TaskState State, int Progress = 0)
{
    public PDoingTask ToMessage() => new()
    {
        taskId = Task,
        state = (int)State,
        target = new PGameTargetState { state = (int)State, progress = Progress },
    };
}
