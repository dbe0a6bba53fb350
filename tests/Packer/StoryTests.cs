/*
 * Checks that a .stories source becomes a bundle with a scene template and an animation clip, and
 * that mistakes in it are reported at their line and column. The constructor writes entity 7,
 * which the actor in Story needs; a test then writes Story, unchanged or with one replacement, and
 * packs it.
 */
using System.Numerics;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.Packing.Tests;

public sealed class StoryTests : IDisposable
{
    /// <summary>
    /// The story lasts 2 seconds. The camera covers 0 to 1.5 and the actor starts at 0.5, and the
    /// expected positions below count lines and columns in this text.
    /// </summary>
    const string Story = """
        story bow 2
          camera 30 until 1.5
            key 0  0 1 -4  look 0 1 0
            key 1  4 1 0   look 0 1 0
          actor 7 motion 3 at .5
            key 0  0 0 1 turn 180
        """;

    readonly PackWorkspace workspace = new();

    public StoryTests() => workspace.Write("actor/config/entity_7.EntityVO.json",
        """{ "groupsInStateArray": [{ "groupType": 6, "groupInGroupsArray": [{ "groupID": 1 }, { "groupID": 3 }] }] }""");

    public void Dispose() => workspace.Dispose();

    [Fact]
    public void Story_becomes_a_template_whose_clip_moves_and_switches_its_nodes()
    {
        workspace.Write("a.stories", Story);
        Assert.Empty(workspace.Pack().Problems);
        using var loader = new BundleLoader(workspace.Output);
        var assets = loader.Open("story/bow.bndl").LoadAll();
        var template = (SceneObject)assets[0];
        var clip = template.Get<Animator>()!.Controller!.DefaultState!.Clip!;

        // The actor's node is inactive until 0.5, so it is found only with includeInactive. Motion
        // 3 is stored as 1, the index of group 3 in the entity's list.
        var actor = Assert.Single(template.GetAll<StoryCreateActorNode>(includeInactive: true));
        Assert.Equal((7, 7, 1, false), (actor.actorID, actor.actorState, actor.motionID, actor.Object.Active));
        Assert.Equal([new(0, true), new(1.5f, false)], clip.Toggles[0].Keys);
        // The actor has no end time, so its node is switched on at 0.5 and not off again.
        Assert.Equal([new(0, false), new(0.5f, true)], clip.Toggles[1].Keys);
        var flight = clip.Transforms[0];
        Assert.True(flight.Positions[^1].Value.Near(new Vector3(4, 1, 0)));
        // At its last key the camera is at (4, 1, 0) and looks at (0, 1, 0), so its forward axis,
        // +Z, must point along -X.
        Assert.True(Vector3.Distance(Vector3.Transform(Vector3.UnitZ, flight.Rotations[^1].Value), -Vector3.UnitX) < 0.001);
    }

    [Theory]
    [InlineData("actor 7", "actor 8", "a.stories:5:9: There is no entity 8.")]
    [InlineData("motion 3", "motion 2", "a.stories:5:18: The entity has no 'story 2'.")]
    [InlineData("motion 3", "weapon axe", "a.stories:5:18: There is no prop 'axe'.")]
    [InlineData("key 1 ", "key 0 ", "a.stories:4:9: Keys must be in time order.")]
    [InlineData("key 1 ", "key 3 ", "a.stories:4:9: This time is outside the story.")]
    [InlineData("actor 7 motion 3", "camera 40", "a.stories:5:3: A camera must start after the previous one has ended.")]
    public void Mistake_is_reported_at_its_line(string right, string wrong, string problem)
    {
        // The second key is refused at 0 because equal times do not count as ordered, and at 3
        // because the story ends at 2. The second camera would start at 0.5, while the first runs
        // until 1.5.
        workspace.Write("a.stories", Story.Replace(right, wrong, StringComparison.Ordinal));
        Assert.Equal(problem, Assert.Single(workspace.Pack().Problems).ToString());
    }
}
