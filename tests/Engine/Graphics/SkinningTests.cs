/*
 * Checks how skinned figures are posed, culled, sorted and animated, judged by the bone matrices
 * and order of the recorded draws. The constructor builds a template with a two-bone skeleton and
 * binds the shared triangle to the second bone. Spawn copies the template and adds a renderer to
 * the copy, so a change to the template or to the mesh weights must come before the Spawn that is
 * to show it. xUnit creates a new instance per test case, hence such changes don't reach other
 * tests.
 */
using System.Numerics;
using Vorn.Engine.Headless;

namespace Vorn.Engine.Tests;

public sealed class SkinningTests : IDisposable
{
    /// <summary>
    /// Straight ahead of the camera, so that a figure is visible unless a test moves it.
    /// </summary>
    static readonly Vector3 FigurePosition = new(0, 0, 10);

    readonly RenderStage fixture = new();
    readonly SceneObject template;

    /// <summary>The template's bones are "hips" at height 1 and its child "arm" at height 2.</summary>
    public SkinningTests()
    {
        template = fixture.World.CreateTemplate("figure");
        var hips = fixture.World.Create("hips", template.Transform).Transform;
        var arm = fixture.World.Create("arm", hips).Transform;
        // Both offsets are local, and the arm hangs below the hips, which puts it at height 1 + 1
        // = 2.
        hips.LocalPosition = arm.LocalPosition = Vector3.UnitY;
        template.Add<Skeleton>().Bones = [hips, arm];
        // The first index is 1 and UnitX gives it the full weight, so all three vertices follow
        // the arm alone.
        fixture.Triangle.Weights = [.. Enumerable.Repeat(new BoneWeight(1, 0, 0, 0, Vector4.UnitX), 3)];
    }

    public void Dispose() => fixture.Dispose();

    /// <summary>
    /// The tracked point (1, 2, 0) lies one unit to the right of the arm at rest. Turned by 90
    /// degrees it comes to (0, 3, 0), doubled by the scale to (0, 6, 0), and at the figure's place
    /// to (0, 6, 10). The resting copy keeps (1, 2, 10), which shows that the copies don't share
    /// bones.
    /// </summary>
    [Fact]
    public void Each_copy_is_skinned_by_its_own_bones_relative_to_the_rest_pose()
    {
        var (bent, resting) = (Spawn(), Spawn());
        var arm = bent.Transform.Find("hips/arm")!;
        arm.LocalEuler = new Vector3(0, 0, 90);
        bent.Transform.LocalScale = new Vector3(2);
        AssertHands(new Vector3(0, 6, 10), new Vector3(1, 2, 10));

        arm.LocalEuler = new Vector3(0, 0, 180);
        resting.Transform.Position += Vector3.UnitX;
        AssertHands(new Vector3(-2, 4, 10), new Vector3(2, 2, 10));

        void AssertHands(params Vector3[] expected)
        {
            // Vectors are multiplied from the left, so the bone matrix acts first, within the
            // figure, and ToWorld then places the result.
            var hands = fixture.Draw().Select(draw => Vector3.Transform(new Vector3(1, 2, 0), draw.Bones[1] * draw.ToWorld));
            Assert.Equal(expected, hands, (a, b) => Vector3.Distance(a, b) < 1e-4f);
        }
    }

    [Fact]
    public void Given_bind_poses_replace_the_rest_pose()
    {
        template.Get<Skeleton>()!.BindPoses = [Matrix4x4.Identity, Matrix4x4.Identity];
        Spawn();
        // With identity bind poses nothing cancels the arm's rest position, so its height of 2
        // stays in the matrix. The figure's own distance of 10 is absent, because bones are
        // relative to the figure.
        Assert.Equal(new Vector3(0, 2, 0), Assert.Single(fixture.Draw()).Bones[1].Translation);
    }

    [Fact]
    public void Culling_follows_the_root_bone()
    {
        var figure = Spawn();
        figure.Transform.Position = new Vector3(100, 0, 10);
        Assert.Empty(fixture.Draw());
        // Only the hips return to the view; the figure's own transform stays at X = 100.
        figure.Transform.Find("hips")!.Position = FigurePosition;
        Assert.Single(fixture.Draw());
    }

    [Fact]
    public void Mesh_without_weights_is_drawn_undeformed()
    {
        fixture.Triangle.Weights = [];
        Spawn();
        Assert.Empty(Assert.Single(fixture.Draw()).Bones);
    }

    /// <summary>
    /// The skin is at distance 10, the rock at 20 and the ground at 5. The ground queue comes after
    /// the other opaque draws in spite of its nearness, and a software device moves the skin behind
    /// both.
    /// </summary>
    [Theory]
    [InlineData(false, "skin rock ground")]
    [InlineData(true, "rock ground skin")]
    public void Software_renderer_draws_figures_after_the_ground(bool isSoftware, string expected)
    {
        ((RecordingDevice)fixture.Pipeline.Device).IsSoftware = isSoftware;
        const string Ground = "properties\n  _MainTex texture\npass\n  queue ground\nfragment\n  void main() { }\n";
        fixture.Pipeline.Shaders.Add(Shader.Parse(Ground, "ground"));
        fixture.Add("ground", 5, "ground");
        fixture.Add("rock", 20);
        Spawn();
        Assert.Equal(expected, fixture.DrawOrder());
    }

    [Fact]
    public void Animated_and_skinned_frames_do_not_allocate()
    {
        var turn = new TransformTrack("hips/arm") { Rotations = [new(0, Quaternion.Identity), new(9, new(0, 0, 1, 0))] };
        var clip = new AnimationClip { Length = 9, Transforms = [turn] };
        template.Add<Animator>().Controller = new AnimatorController([new AnimatorState("wave", clip)]);
        for (var i = 0; i < 20; i++) Spawn();
        // These frames let first-time allocations happen before the measurement.
        fixture.Stage.Step(frames: 10);
        var pose = fixture.Draw()[0].Bones[1];
        Assert.Equal(0, Garbage.Of(() => fixture.Stage.Step(frames: 50)));
        // Matrix4x4 is a struct, so pose kept the earlier values. The difference proves that the
        // measured frames really animated the arm.
        Assert.NotEqual(pose, fixture.Draw()[0].Bones[1]);
    }

    SkinnedMeshRenderer Spawn()
    {
        var renderer = template.Copy().Add<SkinnedMeshRenderer>();
        renderer.Mesh = fixture.Triangle;
        renderer.SharedMaterial = fixture.MakeMaterial("skin");
        renderer.Transform.Position = FigurePosition;
        return renderer;
    }
}
