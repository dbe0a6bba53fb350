/*
 * Checks the dungeon nodes that change a character: goal, morph and costume nodes for the player,
 * and a scene character that a second node opens. The records go in through Init, and Activate
 * then posts node ids as messages, the path by which a node takes effect here. The tests also
 * cover activation that comes too early, before the player or the character's model exists.
 */
using System.Numerics;
using Vorn.Core;
using static Vorn.Core.ECharactorStateECont;

namespace Vorn.Game.Tests;

/// <summary>The nodes that act on the player or on a scripted character.</summary>
public sealed class CharacterNodeTests : IDisposable
{
    const int Gate = 62, OpenGate = 63;

    readonly MotionStage stage = new();

    static DupDataManager Nodes => DupDataManager.Instance;

    public void Dispose() => stage.Dispose();

    [Fact]
    public void Goal_morph_and_costume_nodes_act_on_the_player()
    {
        var morphs = new List<int>();
        NotificationManager.Instance.AddMessage(ENotificationInfo.DupMorph, (_, node) => morphs.Add(((MorphVO)node!).id));
        Nodes.Init(new CopyVOData
        {
            refreshTerminalVOArray = [new() { id = 1, position = Vector3.One }, new() { id = 0, position = Vector3.UnitX }],
            morphVOArray = [new() { id = 2, morphId = 7 }, new() { id = 3 }],
            crossDressVOArray = [new() { id = 4, crossDressId = 6 }, new() { id = 5 }],
        });
        // Without a player, only the start of a morph is reported.
        Activate(1, 0, 2, 3, 4);
        Assert.Equal([2], morphs);
        Assert.Equal(Vector3.One, JumpPointManager.Instance.TargetPosInDup);

        var player = stage.AddPlayer();
        Activate(3, 4);
        Assert.Equal([2, 3], morphs);
        Assert.Equal(6, player.CrossDressId);
        // A costume node without a crossDressId takes the costume off.
        Activate(5);
        Assert.Equal(0, player.CrossDressId);
        Assert.Equal((ETriggerType.Story, ETriggerType.Story), (Nodes.GetNodeTypeByNodeID(2), Nodes.GetNodeTypeByNodeID(4)));
    }

    [Theory]
    [InlineData(false, StoryState)]
    [InlineData(true, FunState)]
    public void Scene_character_plays_its_story_or_starts_open_and_stays_so(bool activatedEarly, ECharactorStateECont expected)
    {
        Nodes.Init(new CopyVOData
        {
            sceneAIVOArray = [new() { id = Gate, position = MotionStage.Start }, new() { id = Gate, position = Vector3.One }],
            playSceneAIVOArray = [new() { id = OpenGate, sceneAINodeID = Gate }],
        });
        Nodes.WaitForStart();
        // Two records share the id, and only the first one creates a character, so it stands at
        // Start and not at Vector3.One.
        var gate = Assert.Single(ActorManager.Instance.GetActorsByType(EActorType.SceneAI));
        gate.AssertAt(MotionStage.Start);
        if (activatedEarly) Activate(OpenGate);

        var entity = MotionContent.Entity();
        var story = MotionContent.State(StoryState, MotionContent.Group(1, 2, MotionContent.Motion("open", 1, 1)));
        // The story state has to be in the entity before Add gives it to the character; otherwise
        // the late activation would have nothing to play.
        entity.groupsInStateArray = [.. entity.groupsInStateArray!, story];
        stage.Add(gate, withModel: true, entity);
        gate.aiAgent = new SceneAIAgent(gate);
        stage.Step(1);
        if (!activatedEarly)
        {
            Assert.Equal(IdleState, gate.State());
            Activate(OpenGate);
        }
        // Three motion lengths are enough to show that the character does not fall back to idle
        // once it is open.
        stage.Step(3 * MotionContent.Length);
        Assert.Equal(expected, gate.State());
    }

    /// <summary>
    /// The ids are boxed as double, so a listener has to unbox a double and not an int.
    /// </summary>
    static void Activate(params double[] nodes) =>
        Array.ForEach(nodes, static node => NotificationManager.Instance.PostMessage(ENotificationInfo.aiNode, node));
}
