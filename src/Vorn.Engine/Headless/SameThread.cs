namespace Vorn.Engine.Headless;

/// <summary>Does all work at once, where it is asked for, so that a test finds it done in the same frame each time.</summary>
public sealed class SameThread : TaskScheduler
{
    protected override void QueueTask(Task task) => TryExecuteTask(task);

    protected override bool TryExecuteTaskInline(Task task, bool taskWasPreviouslyQueued) =>
        !taskWasPreviouslyQueued && TryExecuteTask(task);

    protected override IEnumerable<Task> GetScheduledTasks() => [];
}
