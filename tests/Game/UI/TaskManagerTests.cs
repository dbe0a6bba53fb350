/*
 * Checks how TaskManager sorts tasks by state, when its lists take in changes, how finished ids
 * are replaced, and how tracked tasks decide which bound NPCs exist. The manager is a singleton,
 * so each test works through the shared instance while its own MapStage is alive. Item gives each
 * task an NPC id of ten times its own id, which the NPC queries rely on.
 */
using CusProtobuf;
using Vorn.Core;
using Vorn.UI;

namespace Vorn.Game.Tests;

public sealed class TaskManagerTests : IDisposable
{
    readonly MapStage maps = new();

    static TaskManager Tasks => TaskManager.Instance;

    /// <summary>
    /// Sorted, so that comparisons do not depend on the order in which NPCs were created.
    /// </summary>
    static IEnumerable<int> Npcs =>
        ActorManager.Instance.GetActorsByType(EActorType.Npc).Select(static npc => npc.TypeID).Order();

    public void Dispose() => maps.Dispose();

    [Fact]
    public void Tasks_are_listed_by_state_and_the_first_of_an_id_wins()
    {
        // State 1 is acceptable, 2 is in progress, and 3 counts as both in progress and finished,
        // while state 0 appears in no list. The null entry is skipped, and the second item with id
        // 1 is ignored, or task 1 would be listed as finished.
        Tasks.ResetList([Item(1, state: 1), Item(2, state: 2), null, Item(3, state: 3), Item(1, state: 3), Item(4, state: 0)]);

        Assert.Equal([1], Ids(Tasks.GetAcceptableTask()));
        Assert.Equal([2, 3], Ids(Tasks.GetInProgressTask()));
        Assert.Equal([3], Ids(Tasks.GetFinishedTask()));
        // One tuple per task from 1 to 3. Task 3 is in state 3, so its NPC 30 has both a
        // processing and a finished task.
        Assert.Equal(
            [(false, false, true, false, false), (true, false, false, true, false), (true, true, false, true, true)],
            Enumerable.Range(1, 3).Select(static id => (Tasks.IsTaskInProgress((uint)id), Tasks.IsTaskReach((uint)id),
                Tasks.IsNPCGotAcceptableTask(10 * id), Tasks.IsNPCGotProcessingTask(10 * id),
                Tasks.IsNPCGotFinishedTask(10 * id))));
    }

    [Fact]
    public void Lists_change_only_with_the_next_version()
    {
        var (first, second) = (Item(1, state: 2), Item(2, state: 2));
        Tasks.UpdateItem(first);
        Assert.Empty(Tasks.GetInProgressTask());

        Tasks.ResetList([first]);
        Assert.True(Tasks.IsTaskInProgress(1));
        // Neither this change nor the next two calls touch the list built by ResetList, yet
        // GetTaskItem reflects the removal and the addition at once.
        first.taskState = 1;
        Tasks.RemoveItem(Item(1, state: 0));
        Tasks.UpdateItem(second);
        Assert.Equal([1], Ids(Tasks.GetInProgressTask()));
        Assert.Equal((null, second), (Tasks.GetTaskItem(1), Tasks.GetTaskItem(2)));

        Tasks.ResetList([first, second]);
        // The rebuilt list reads the states again: the first task now has state 1 and drops out.
        Assert.Equal([2], Ids(Tasks.GetInProgressTask()));
    }

    [Fact]
    public void Server_and_scripts_both_replace_the_finished_tasks()
    {
        Tasks.Init();
        Tasks.SetFinishList([9]);
        var start = new TaskInitRsp { finishList = { 1, 2 }, doingList = { new() { taskId = 3, target = new() } } };
        maps.Receive(start, start);
        // The message replaces the finished ids instead of adding to them, so 9 from the earlier
        // call is gone.
        Assert.Equal([3], Tasks.unFinishTasks);
        Assert.Equal((true, false, false), (Tasks.IsTaskReach(2), Tasks.IsTaskReach(3), Tasks.CheckFinishTaskByID(9)));

        Tasks.SetFinishList(null);
        Assert.False(Tasks.IsTaskReach(2));
    }

    [Fact]
    public void Bound_npc_exists_only_while_its_task_lists_it_and_only_on_its_line()
    {
        // NPC 1 is free, 2 and 3 are bound to task 7, and 3 exists only on line 5.
        Shared.Of<ScriptTables>().Rows = static (_, npc) =>
        {
            TableDataReq[] row = [new(), new(), new()];
            row[0].SetUIntData("id", (uint)npc);
            row[1].SetUIntData("task", npc == 1 ? 0u : 7u);
            row[2].SetStringData("lineExist", npc == 3 ? "[5]" : "");
            return row;
        };
        var nodes = Enumerable.Range(1, 3).Select(static i => $$"""{ "id": {{i}}, "npcTypeID": {{i}}, "position": [1, 0, 5] }""");
        maps.SetNodes(MapStage.Valley, $""" "npcBornArray": [{string.Join(',', nodes)}] """);
        maps.Enter(MapStage.Valley);
        var free = ActorManager.Instance.GetNPCByNPCType(1);

        (TaskItem[] Tracked, int[] Expected)[] steps =
        [
            ([Item(7, state: 1), Item(8, state: 2, npcs: [2])], [1]),
            ([Item(7, state: 1, npcs: [2, 3])], [1, 2]),
            ([Item(7, state: 2, npcs: [2])], [1, 2]),
            ([], [1]),
        ];
        foreach (var (tracked, expected) in steps)
        {
            Tasks.ResetList(tracked);
            Assert.Equal(expected, Npcs);
        }
        // The same object after every step shows that updates do not recreate unaffected NPCs.
        Assert.Same(free, ActorManager.Instance.GetNPCByNPCType(1));
    }

    static TaskItem Item(int id, int state, int[]? npcs = null) =>
        new() { taskID = id, taskState = state, npcID = 10 * id, intArrayData = npcs };

    static IEnumerable<int> Ids(List<TaskItem> tasks) => tasks.Select(static task => task.taskID);
}
