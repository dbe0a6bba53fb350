/*
 * Checks what an NPC does under its agent: idling, following the player, walking to a point,
 * greeting and talking. AddNpc writes the NPC's script row, creates the actor with a model that
 * has story motions, and attaches the agent. The tests then give orders through ChangeNpcMove or
 * OnClick, or move the player, and step the stage until the agent has reacted. Results are read
 * from the NPC's state, its position and the motion group it plays.
 */
using System.Numerics;
using Vorn.Core;
using Vorn.Engine;
using static Vorn.Core.ECharactorStateECont;
using static Vorn.Game.Tests.CompanionStage;
using static Vorn.Game.Tests.MotionContent;

namespace Vorn.Game.Tests;

public sealed class NpcAITests : IDisposable
{
    const uint NpcTable = 9, FollowTable = 10, Greeting = 21, Talk = 22;
    /// <summary>
    /// Positions of the groups in the list that AddNpc builds from the ids 0, Greeting and Talk,
    /// not the ids themselves.
    /// </summary>
    const int GreetingGroup = 1, TalkGroup = 2;

    readonly CompanionStage stage = new();

    Actor Player => stage.Player;

    public void Dispose() => stage.Dispose();

    [Fact]
    public void Npc_stays_put_and_fidgets_after_each_ten_seconds_of_idling()
    {
        var (npc, agent) = AddNpc(8);
        var start = npc.Pos;
        // Neither the order with another born id nor the tap, for which the row has no story, may
        // move the NPC or end its idling.
        agent.ChangeNpcMove(new NPCMoveVO { npcBornId = 99, isFollower = true });
        agent.OnClick();
        while (npc.State() == IdleState && App.Current.Clock.Time < 30) stage.Step();
        // The loop gives up when the clock reaches 30 seconds, so a fidget that never comes fails
        // here and does not hang the run.
        Assert.Equal(FunState, npc.State());

        // The ten seconds count from the end of the fidget: 9.9 seconds after it the NPC still
        // idles, and 0.3 later it fidgets again.
        stage.Step(Length + 9.9f);
        Assert.Equal(IdleState, npc.State());
        stage.Step(0.3f);
        Assert.Equal((FunState, start), (npc.State(), npc.Pos));
    }

    /// <summary>
    /// The target lies half the range from the player, at the given angle from +X. Range 3 at 90
    /// degrees gives 1.5 along +Z. An unreadable angle counts as 0, and without a row the range is
    /// 5.
    /// </summary>
    [Theory]
    [InlineData(null, 5, 2.5f, 0)]
    [InlineData("90", 3, 0, 1.5f)]
    [InlineData("north", 3, 1.5f, 0)]
    public void Following_npc_heads_for_its_side_of_the_player_and_never_teleports(string? angle, float range, float x, float z)
    {
        if (angle != null) stage.SetRow(FollowTable, 1, ("followrange", 15f), ("idlerange", range), ("followangle", angle));
        var (npc, agent) = AddNpc(14, ("followId", 1u));

        agent.ChangeNpcMove(new NPCMoveVO { isFollower = true });
        stage.Step(0.1f);

        Assert.Equal(0, Vector3.Distance(Player.Pos + new Vector3(x, 0, z), npc.TodoPos), 0.05f);
        // The NPC stops as soon as it is in range, so it ends about a full range away and not at
        // the nearer point that it was heading for.
        stage.Control.StepUntil(() => npc.State() == IdleState);
        Assert.InRange(Vector3.Distance(Player.Pos, npc.Pos), range - 0.1f, range);
    }

    [Fact]
    public void Npc_walks_into_range_of_its_point()
    {
        var (npc, agent) = AddNpc(1);
        agent.ChangeNpcMove(new NPCMoveVO { VirtualPointId = ControlStage.Node });
        stage.Step(2);
        // The same default range of 5 applies to a point: the NPC comes from the south and stops 5
        // short of it.
        npc.AssertAt(ControlStage.NodePos - (Vector3.UnitZ * 5), 0.1f);
    }

    [Fact]
    public void Npc_greets_once_for_each_approach_even_if_a_fidget_is_due_and_talks_when_tapped()
    {
        // The clock is past ten seconds before the NPC exists, so the greeting competes with a
        // fidget in the first frame and has to win.
        stage.Step(10);
        var (npc, agent) = AddNpc(GreetingDistance - 0.1f, ("close", Greeting), ("click", Talk));
        stage.Step();
        Assert.Equal((StoryState, GreetingGroup), (npc.State(), npc.PlayingGroup()));
        stage.Step(3);
        Assert.Equal(IdleState, npc.State());

        // The NPC starts at 1.9. Moving the player back makes it 2.1, which is out of range and
        // rearms the greeting; returning to 1.9 triggers it again.
        foreach (var step in (float[])[-0.2f, 0.2f])
        {
            Player.Pos += Vector3.UnitZ * step;
            stage.Step();
            Assert.Equal(step > 0 ? StoryState : IdleState, npc.State());
        }
        // The second greeting is still playing here, so the tap has to interrupt it.
        agent.OnClick();
        stage.Step();
        Assert.Equal((StoryState, TalkGroup), (npc.State(), npc.PlayingGroup()));
    }

    /// <param name="distance">North of the player.</param>
    (Actor Npc, NPCAIAgent Agent) AddNpc(float distance, params (string, object)[] row)
    {
        // The row is stored before the NPC and its agent are created, so that they find it
        // whenever they read it.
        stage.SetRow(NpcTable, 1, row);
        var pos = Player.Pos + (Vector3.UnitZ * distance);
        var npc = ActorManager.Instance.CreateNPCFL(10000, ActorInfoCreator.OfType(1), pos, 0);
        var stories = State(StoryState, [.. ((uint[])[0, Greeting, Talk]).Select(static id => Group((int)id, 2, Motion("bow")))]);
        // The stories are added to the normal states, as the NPC must still be able to idle, walk
        // and fidget.
        var agent = new NPCAIAgent(Embody(npc, new EntityVO { groupsInStateArray = [.. Entity().groupsInStateArray!, stories] }));
        npc.aiAgent = agent;
        return (npc, agent);
    }
}
