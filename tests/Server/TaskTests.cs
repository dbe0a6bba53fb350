/*
 * Checks tasks from acceptance to reward on a stepped map stage, using the task rules that
 * TestWorld writes into its world file. A test joins a RecordingClient, moves its character
 * between the NPC and a far point, and sends requests through Accept and Finish, which return the
 * reply's error code. Reaching a place is noticed in a tick, so stage.Wait has to come between
 * arriving and finishing the task.
 */
using System.Numerics;
using CusProtobuf;
using static Vorn.Server.Tests.TestFights;

namespace Vorn.Server.Tests;

public sealed class TaskTests : IDisposable
{
    /// <summary>Task 1 leads to the field's point 1, where the NPC of both tasks stands. Task 2 asks for two hares.</summary>
    public const string Rules = """
        [
          { "id": 1, "goal": { "kind": "reach", "place": { "map": 1, "x": 30, "z": 1 } },
            "to": { "place": { "map": 1, "x": 30, "z": 1 } }, "exp": 25, "coins": 7, "items": [{ "kind": 1001, "count": 1 }],
            "opens": [5], "gift": { "item": { "kind": 1002, "count": 1 }, "seconds": 10 } },
          { "id": 2, "from": { "place": { "map": 1, "x": 30, "z": 1 } }, "goal": { "kind": "kill", "target": 7, "count": 2 },
            "to": { "place": { "map": 1, "x": 30, "z": 1 } }, "items": [] }
        ]
        """;

    /// <summary>
    /// The points are 29 m apart with the field's wall between them, so the tests teleport instead
    /// of walking.
    /// </summary>
    static readonly Vector3 atNpc = new(30, 0, 1), farAway = new(1, 0, 1);

    readonly MapStage stage = new();

    public void Dispose() => stage.Dispose();

    [Fact]
    public async Task Reward_is_given_once_and_only_at_the_npc_for_a_reached_task()
    {
        var mira = await stage.Join("Mira");
        Assert.Equal((1, 2), mira.Last<TaskInitRsp>().doingList.Select(static task => (task.taskId, task.state)).Single());
        mira.Character.TeleportTo(atNpc);
        // The character already stands at the goal, but no tick has run since, so the task is not
        // yet in state 3 and can't be finished.
        Assert.Equal(404, Finish(mira, 1));
        stage.Wait(0.1);
        Assert.Equal(3, mira.Last<UpdateTaskRsp>().taskList[0].state);
        mira.Character.TeleportTo(farAway);
        Assert.Equal(404, Finish(mira, 1));

        mira.Character.TeleportTo(atNpc);
        // The requests go out one by one in the order of the array. Task 2 has not been accepted
        // and 0 and int.MinValue are no tasks, so they give 404; task 1 pays once and then gives
        // 404 too.
        Assert.Equal([404, 404, 404, 0, 404, 404], ((int[])[2, 0, int.MinValue, 1, 1, 2]).Select(task => Finish(mira, task)));
        stage.Wait(0.1);

        Assert.Equal(Sword, Assert.Single(mira.All<CreatePackItemRsp>()).packItemList.Single().itemId);
        // assetNum is the new balance and not the gain: 200 coins plus the reward of 7.
        Assert.Equal(207, Assert.Single(mira.All<UpdateAssetRsp>()).assets[0].assetNum);
        Assert.Equal(25, Assert.Single(mira.All<AddExpRsp>()).addExp);
    }

    [Fact]
    public async Task Only_the_right_kills_count_and_only_after_accepting()
    {
        var mira = await JoinAtNpc();
        Assert.Equal(401, Accept(mira, 2));
        Finish(mira, 1);
        // This hare dies before task 2 is accepted, so it must not show up in the progress below.
        Kill(mira, Hare);
        mira.Character.TeleportTo(farAway);
        Assert.Equal(401, Accept(mira, 2));
        mira.Character.TeleportTo(atNpc);
        Assert.Equal(0, Accept(mira, 2));
        mira.Received.Clear();

        Kill(mira, Boar);
        Kill(mira, Hare);
        // Accepting again must not reset the count.
        Assert.Equal(401, Accept(mira, 2));
        Kill(mira, Hare);
        Kill(mira, Hare);

        var updates = mira.All<UpdateTaskRsp>().Select(static update => update.taskList[0]);
        // The first hare gives progress 1 in state 2, the second progress 2 in state 3. The boar
        // and the third hare cause no update.
        Assert.Equal([(2, 1L), (3, 2L)], updates.Select(static task => (task.state, task.target!.progress)));
        Assert.Equal([0, 401], [Finish(mira, 2), Accept(mira, 3)]);
    }

    [Fact]
    public async Task Full_bag_keeps_the_whole_reward_for_later()
    {
        var mira = await JoinAtNpc();
        var pills = mira.Last<BagInitRsp>().packItemList.Single(static item => item.itemId == Pills);
        // Splits one pill at a time into a slot of its own until the bag has no free slot, so the
        // reward's item can't fit.
        for (var i = mira.Last<BagInitRsp>().freeSlotNum; i > 0; i--) mira.Request(new SplitItemReq { uid = pills.uid, num = 1 });
        Assert.Equal(100, Finish(mira, 1));
        stage.Wait(0.1);
        Assert.Empty(mira.All<AddExpRsp>());
        Assert.Empty(mira.All<UpdateAssetRsp>());

        // Sorting puts the single pills back together, which frees the slot that the reward needs.
        mira.Request(new SortBagReq());
        Assert.Equal(0, Finish(mira, 1));
    }

    static int Accept(RecordingClient client, int task)
    {
        client.Request(new AcceptTaskReq { taskId = task });
        return client.Last<AcceptTaskRsp>().errCode;
    }

    /// <summary>
    /// Reads the reply without letting time pass, so the server has to answer within the request
    /// itself.
    /// </summary>
    static int Finish(RecordingClient client, int task)
    {
        client.Request(new FinishTaskReq { taskId = task });
        return client.Last<FinishTaskRsp>().errCode;
    }

    async Task<RecordingClient> JoinAtNpc()
    {
        var client = await stage.Join("Mira");
        client.Character.TeleportTo(atNpc);
        stage.Wait(0.1);
        return client;
    }

    /// <summary>
    /// The attacker comes first and the victim second; 1000 points of damage kill the monster in
    /// one blow.
    /// </summary>
    void Kill(RecordingClient client, uint monster) => stage.Hurt(client.Character, stage.Spawn(monster, client, 1), 1000);
}
